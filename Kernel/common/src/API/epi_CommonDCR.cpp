/*
 * Keeps the records of a carrier in a counted record set that several carriers can share. Two
 * levels of sharing meet here: carriers may point to one set, and different sets may hold the same
 * object. Reading goes straight to the object, while writing passes through own(), which copies an
 * object that others hold, or through renew(), which clears the place for a new one. Stored data
 * go through fields(), which leaves out temporary records and converts old ids. The operators at
 * the end put images in, and epi_carrierImage() gets them out again.
 */
#include "epi_CommonDCR.h"

#include "ebs_Fields.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectCopies.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "egp_SpatialGraph.h"
#include "eim_ImageInfo.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "evc_IdCue.h"

// In the status: the ids of the records are those of epi_DCRID.
static constexpr uint32 currentNumbering = 1u << 24;

epi_CommonDCR::epi_CommonDCR()
{
    markCurrentNumbering();
    newRecordSet();
}

epi_CommonDCR::epi_CommonDCR( const epi_CommonDCR& otherA ) : ert_RefCounter(), ebs_DataCarrier( otherA )
{
    share( otherA );
}

void epi_CommonDCR::share( const epi_CommonDCR& otherA )
{
    // From here on both carriers point to one set, so a record added or removed through one is
    // added or removed for the other.
    status( otherA );
    recordsE = otherA.recordsE;
}

epi_CommonDCR& epi_CommonDCR::operator=( const epi_CommonDCR& otherA )
{
    share( otherA );
    return *this;
}

ebs_DataCarrier& epi_CommonDCR::operator=( const ebs_DataCarrier& dataCarrierA )
{
    const auto* const other = ebs_as<epi_CommonDCR>( &dataCarrierA );
    if( !other )
        ert_raiseError( "ebs_DataCarrier& epi_CommonDCR::operator=( const ebs_DataCarrier& dataCarrierA ): cannot "
                        "convert class '%s&' into '%s&'",
                        dataCarrierA.classId().name(), record().name() );
    share( *other );
    return *this;
}

ebs_Object& epi_CommonDCR::operator=( const ebs_Object& objectA )
{
    if( !ebs_as<epi_CommonDCR>( &objectA ) )
        ebs_refuse( record(), objectA );
    return copy( objectA );
}

// What the other one lacks stays.
ebs_Object& epi_CommonDCR::copy( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<epi_CommonDCR>( &objectA );
    if( !other )
        ert_raiseError( "ebs_Object& epi_CommonDCR::copy( const ebs_Object& objectA ): cannot copy object '%s'",
                        objectA.classId().name() );
    // Without this, copying a carrier onto itself would find its own set as the source and lose
    // the temporary records.
    if( other == this )
        return *this;
    status( *other );
    const ebs_ObjectSetPtr source = other->recordsE;
    // Both carriers share one set. This one needs its own, or the loop would change the set it
    // runs through and the other carrier with it.
    if( recordsE == source )
        newRecordSet();
    for( int32 i = 0; i < source->size(); ++i )
    {
        const uint32 id = uint32( source->id( i ) );
        const ebs_Object* const object = source->at( i );
        // Empty places are skipped, so what stands under such an id here stays. renew() also takes
        // away the chrominance of a grey image that is replaced.
        if( object && !epi_isTemporaryDcrId( id ) )
            renew( id ).share( ebs_deepCopy( object ) );
    }
    return *this;
}

void epi_CommonDCR::newRecordSet()
{
    recordsE.adopt( new ebs_ObjectSet );
}

void epi_CommonDCR::separate()
{
    // Holds the old set while it is read, as this carrier may have been the only one to keep it.
    const ebs_ObjectSetPtr shared = recordsE;
    newRecordSet();
    recordsE->share( *shared );
}

epi_CommonDCR epi_CommonDCR::branch() const
{
    // This copy still shares the set; only separate() makes adding and removing records in the
    // branch invisible to this carrier. The objects remain common until one side writes to them.
    epi_CommonDCR carrier = *this;
    carrier.separate();
    carrier.setApproved( true );
    return carrier;
}

void epi_CommonDCR::markCurrentNumbering()
{
    statusE.mask( currentNumbering, true );
}

void epi_CommonDCR::free()
{
    // A new set instead of clearing the old one, which other carriers may use. The numbering mark
    // stays in the status, so data written afterwards are not taken for old ones.
    newRecordSet();
    setApproved( false );
}

void epi_CommonDCR::fields( ebs_Fields& f )
{
    ebs_DataCarrier::fields( f );
    if( !f.reading() )
    {
        // The temporary records are removed from a second set with the same objects, so writing
        // leaves the carrier as it is.
        ebs_ObjectSet stored;
        stored.share( *recordsE );
        epi_removeTemporaryRecords( stored );
        f.value( stored );
        return;
    }
    newRecordSet(); // carriers that share the old one keep it
    // The base class has just read statusE, which therefore describes the data that follow.
    if( statusE & currentNumbering )
        f.value( *recordsE );
    else
        readOldLayout( f );
}

// Text has the ids of today, binary data have old ones.
void epi_CommonDCR::readOldLayout( ebs_Fields& f )
{
    ebs_ObjectSet old;
    f.value( old );
    for( int32 i = 0; i < old.size(); ++i )
    {
        const int32 id = old.id( i );
        recordsE->add( f.text() ? id : epi_dcrId( epi_OldDCRID( id ) ) ).share( old.objectPtr( id ) );
    }
    markCurrentNumbering();
    if( contains( epi_MAIN_IMAGE_INFO ) )
    {
        // Looks like a no-op but fills both places: the getter falls back to the image information
        // when epi_IMAGE_ID is missing, and the setter writes the value to the record and to the
        // information. The tag is treated alike.
        imageID( imageID() );
        imageTag( imageTag() );
    }
    if( const auto* const graph = find<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) )
    {
        set( epi_TOOLKIT_GRAPH, *graph );
        set<ets_FloatRect>( epi_TOOLKIT_BOUNDING_BOX ) = graph->boundingBox();
    }
}

static void refuseUnused( uint32 idA, const char* signatureA )
{
    if( idA == epi_UNUSED )
        ert_raiseError( "%s: attempt to set drc id epi_UNUSED", signatureA );
}

ebs_ObjectRef& epi_CommonDCR::set( uint32 idA )
{
    refuseUnused( idA, "ebs_ObjectRef& epi_CommonDCR::set( uint32 dcrIdA )" );
    return recordsE->set( int32( idA ) );
}

static const char* const setSignature = "ebs_Object& epi_CommonDCR::set( uint32 dcrIDA, ebs_ClassId pidA )";

ebs_Object& epi_CommonDCR::set( uint32 idA, const ebs_ClassId& cidA )
{
    refuseUnused( idA, setSignature );
    const ebs_Object* const object = find<ebs_Object>( idA );
    // The class must match exactly; an object of a derived class is replaced. This uses set() and
    // not renew(), so epi_MAIN_UV_IMAGE stays even if a new grey image begins, which
    // epi_shadedImage() relies on.
    return object && object->classId().id() == cidA.id() ? own( idA ) : set( idA ).create( cidA );
}

ebs_Object& epi_CommonDCR::set( uint32 idA, const ebs_Object& objectA )
{
    ebs_ObjectRef copy( objectA ); // first: it may be the record that goes
    ebs_ObjectRef& ref = renew( idA );
    ref = std::move( copy );
    return *ref.get();
}

ebs_Object& epi_CommonDCR::create( uint32 idA, const ebs_ClassId& cidA )
{
    return renew( idA ).create( cidA );
}

// The place for another object than the one that is there.
ebs_ObjectRef& epi_CommonDCR::renew( uint32 idA )
{
    refuseUnused( idA, setSignature );
    if( idA == epi_MAIN_BYTE_IMAGE )
        remove( epi_MAIN_UV_IMAGE );
    return set( idA );
}

ebs_Object& epi_CommonDCR::own( uint32 idA )
{
    // The record must be there, which set() and change() make sure of before they call this.
    ebs_ObjectRef& ref = recordsE->objectRef( int32( idA ) );
    const ebs_Object& object = *ref.get();
    // A count above one means that another set or a hold() has the object too, so a copy takes its
    // place here. Carriers that share this set add nothing to the count and see the change.
    return object.refCount() > 1 ? ref = object : *ref.get();
}

int32 epi_CommonDCR::trackID() const
{
    // Unlike the image id, this has no second source in the image information.
    if( const auto* const value = find<ebs_IntObj>( epi_TRACK_ID ) )
        return value->value();
    ert_raiseError( "int32 epi_CommonDCR::trackID() const: no track id information found" );
}

int32 epi_CommonDCR::imageID() const
{
    // The single record wins over the image information. The setters write both, so the two agree
    // unless one is changed directly.
    if( const auto* const value = find<ebs_IntObj>( epi_IMAGE_ID ) )
        return value->value();
    if( const auto* const info = find<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ) )
        return info->id;
    ert_raiseError( "int32 epi_CommonDCR::imageID() const: no image id information found" );
}

int32 epi_CommonDCR::imageNr() const
{
    if( const auto* const info = find<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ) )
        return info->imageNumber;
    ert_raiseError( "int32 epi_CommonDCR::imageNr() const: no image info available" );
}

const ebs_String& epi_CommonDCR::imageTag() const
{
    if( const auto* const value = find<ebs_StringObj>( epi_IMAGE_TAG ) )
        return value->value();
    if( const auto* const info = find<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ) )
        return info->imageTag;
    ert_raiseError( "const ebs_String& epi_CommonDCR::imageTag() const: no image tag information availabe" );
}

const ets_FloatRect& epi_CommonDCR::boundingBox() const
{
    if( const auto* const box = find<ets_FloatRect>( epi_TOOLKIT_BOUNDING_BOX ) )
        return *box;
    ert_raiseError( "const ets_FloatRect& epi_CommonDCR::boundingBox() const: no bounding box available" );
}

float epi_CommonDCR::confidence() const
{
    if( const auto* const value = find<ebs_FloatObj>( epi_CONFIDENCE ) )
        return value->value();
    if( const auto* const info = find<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ) )
        return float( info->confidence );
    ert_raiseError( "float epi_CommonDCR::confidence() const: no image info or confidence object available" );
}

double epi_CommonDCR::acquisitionTime() const
{
    if( const auto* const value = find<ebs_DoubleObj>( epi_ACQUISITION_TIME ) )
        return value->value();
    if( const auto* const info = find<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ) )
        return info->acquisitionTime.seconds();
    ert_raiseError( "double epi_CommonDCR::acquisitionTime() const: no image info or acquisition time object "
                    "available" );
}

void epi_CommonDCR::imageID( int32 idA )
{
    // set() begins an image information if there is none. The cue below is only updated when it
    // exists, since change() would fail without it.
    set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).id = idA;
    set<ebs_IntObj>( epi_IMAGE_ID ) = ebs_IntObj( idA );
    if( find<evc_IdCue>( epi_MAIN_VISUAL_CUE ) )
        change<evc_IdCue>( epi_MAIN_VISUAL_CUE ).id( idA );
}

void epi_CommonDCR::imageTag( const ebs_String& tagA )
{
    // For example, readOldLayout() passes the reference that imageTag() returned.
    const ebs_String tag = tagA; // which may stand in one of the records
    set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).imageTag = tag;
    set<ebs_StringObj>( epi_IMAGE_TAG ) = ebs_StringObj( tag );
}

void epi_CommonDCR::confidence( float confidenceA )
{
    set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).confidence = confidenceA;
    set<ebs_FloatObj>( epi_CONFIDENCE ) = ebs_FloatObj( confidenceA );
}

void epi_CommonDCR::acquisitionTime( double timeA )
{
    set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).acquisitionTime = ebs_Time( timeA );
    set<ebs_DoubleObj>( epi_ACQUISITION_TIME ) = ebs_DoubleObj( timeA );
}

void epi_removeResultRecords( ebs_ObjectSet& recordsA )
{
    // The image, its information and the image and track ids are not in the list, so the carrier
    // can go on with the next object in the same picture.
    for( const int32 id : { epi_MAIN_SPATIAL_GRAPH, epi_TOOLKIT_GRAPH, epi_FACE_POSE_INFO, epi_CLASS_INFO, epi_PRE_CUE,
                            epi_MAIN_VISUAL_CUE, epi_CLASS_TYPE, epi_CLASS_VALUE, epi_AGE, epi_LIGHT_INFO, epi_LM_ID,
                            epi_ATTRIBUTES, epi_SURFACE_GRAPH } )
        recordsA.remove( id );
}

void epi_removeTemporaryRecords( ebs_ObjectSet& recordsA )
{
    // Backwards, because a removal moves the later records down; those still to be visited keep
    // their index.
    for( int32 i = recordsA.size() - 1; i >= 0; --i )
        if( epi_isTemporaryDcrId( uint32( recordsA.id( i ) ) ) )
            recordsA.remove( recordsA.id( i ) );
}

epi_CommonDCR& operator>>( const eim_ImagePtr& imagePtrA, epi_CommonDCR& commonDCRA )
{
    // A null pointer matches none of the classes and ends in the error below, before any record is
    // changed.
    eim_Image* const image = imagePtrA;
    if( ebs_as<eim_ByteImage>( image ) )
    {
        commonDCRA.set( epi_MAIN_BYTE_IMAGE ).share( image );
        // Set by its place, the grey image does not pass through renew(), so the old chrominance
        // has to go here.
        commonDCRA.remove( epi_MAIN_UV_IMAGE );
    }
    else if( const auto* const planes = ebs_as<eim_SegmLCByteImage>( image ) )
    {
        eim_SegmLCByteImage aligned; // since the records don't tell that chrominance begins before the first pixel
        const bool isShifted = planes->uvOffsetX() || planes->uvOffsetY();
        if( isShifted )
        {
            aligned = *planes;
            // With a ratio of 2 to the power of 0, each pixel has its own chrominance and no
            // offset is needed. This happens in a copy, so the caller's image keeps its layout.
            aligned.log2SizeRatio( 0, UVSampleFast );
        }
        commonDCRA.set( epi_MAIN_BYTE_IMAGE ).share( planes->yPlane() );
        // The record holds the plane, which thus outlives the local image.
        commonDCRA.set( epi_MAIN_UV_IMAGE ).share( isShifted ? aligned.uvPlane() : planes->uvPlane() );
    }
    else if( ebs_as<eim_RGBByteImage>( image ) )
        return *image >> commonDCRA;
    else
        ert_raiseError( "epi_CommonDCR& operator>>( const eim_ImagePtr& imagePtrA, epi_CommonDCR& commonDCRA ): cannot "
                        "assign '%s' to data carrier",
                        image ? image->classId().name() : "ebs_NoClass" );
    // These two only make sure that the records exist: values that are there stay, and missing
    // ones begin with their defaults.
    commonDCRA.set<ebs_StringObj>( epi_IMAGE_TAG );
    commonDCRA.set<ebs_IntObj>( epi_IMAGE_ID );
    commonDCRA.setApproved( true );
    return commonDCRA;
}

ert_TmplPtr<const eim_Image> epi_carrierImage( const epi_CommonDCR& commonDCRA, bool allowColorA )
{
    const auto& luminance = commonDCRA.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    if( !allowColorA || !commonDCRA.contains( epi_MAIN_UV_IMAGE ) )
        return &luminance;
    const auto& chrominance = commonDCRA.record<eim_UVByteImage>( epi_MAIN_UV_IMAGE );
    auto* const picture = new eim_SegmLCByteImage;
    ert_TmplPtr<const eim_Image> image;
    image.adopt( picture );
    // setPlanes() wants planes it could write to, but the picture is handed out as constant, since
    // its planes are the records themselves.
    picture->setPlanes( const_cast<eim_ByteImage*>( &luminance ), const_cast<eim_UVByteImage*>( &chrominance ) );
    return image;
}

eim_ByteImage& epi_shadedImage( epi_CommonDCR& commonDCRA, uint32 inIdA, uint32 outIdA )
{
    // create() would remove epi_MAIN_UV_IMAGE when the result goes to epi_MAIN_BYTE_IMAGE, while
    // set() keeps it. That is right only where the result shows the same picture, hence the
    // comparison of the ids.
    return inIdA == outIdA ? commonDCRA.set<eim_ByteImage>( outIdA ) : commonDCRA.create<eim_ByteImage>( outIdA );
}

epi_CommonDCR& operator>>( const eim_Image& imageA, epi_CommonDCR& commonDCRA )
{
    const bool isColored = ebs_as<eim_SegmLCByteImage>( &imageA ) || ebs_as<eim_RGBByteImage>( &imageA );
    if( !isColored && !ebs_as<eim_ByteImage>( &imageA ) )
        ert_raiseError( "epi_CommonDCR& operator>>( const eim_Image& imageA, epi_CommonDCR& commonDCRA ): unhandled "
                        "image type '%s'",
                        imageA.classId().name() );
    eim_ImagePtr copy;
    // Colour images become luminance with chrominance, which the other operator takes directly. An
    // RGB image comes here from there, and this conversion keeps the two from calling each other
    // without end.
    copy.create( isColored ? eim_SEGM_LC_BYTE_IMAGE : eim_BYTE_IMAGE );
    *copy = imageA;
    return copy >> commonDCRA;
}
