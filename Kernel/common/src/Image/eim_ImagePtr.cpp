#include "eim_FloatImage.h"
#include "eim_IntImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_ShortImage.h"

eim_ImagePtr& eim_ImagePtr::operator=( const ebs_ObjectPtr& objectPtrA )
{
    eim_Image* const image = ebs_as<eim_Image>( static_cast<ebs_Object*>( objectPtrA ) );
    if( objectPtrA && !image )
        ert_raiseError( "eim_ImagePtr& eim_ImagePtr::operator=( const ebs_ObjectPtr& objectPtrA ): pointer references "
                        "wrong object '%s'",
                        objectPtrA->classId().name() );
    *this = image;
    return *this;
}

eim_ImagePtr& eim_ImagePtr::create( eim_ImageType typeA )
{
    const char* const name = ebs_names( typeA ).name( typeA );
    switch( int32( typeA ) )
    {
    case eim_BYTE_IMAGE:
        adopt( new eim_ByteImage );
        return *this;
    case eim_FLOAT_IMAGE:
        adopt( new eim_FloatImage );
        return *this;
    case eim_INT_IMAGE:
        adopt( new eim_IntImage );
        return *this;
    case eim_RGB_BYTE_IMAGE:
        adopt( new eim_RGBByteImage );
        return *this;
    case eim_SEGM_LC_BYTE_IMAGE:
        adopt( new eim_SegmLCByteImage );
        return *this;
    case eim_SHORT_IMAGE:
        adopt( new eim_ShortImage );
        return *this;
    }
    ert_raiseError( "eim_ImagePtr& eim_ImagePtr::create( eim_ImageType typeA ): unhandled type '%s'", name );
}

eim_ImagePtr& eim_ImagePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( eim_Image::record() ) )
        ert_raiseError( "eim_ImagePtr::create( const ebs_ClassId& classIdA ): request to create a class '%s' that is "
                        "not derived from eim_Image",
                        classIdA.name() );
    return *this = ebs_ObjectPtr().create( classIdA );
}

esm_InStream& eim_ImagePtr::load( esm_InStream& inA )
{
    if( !eim_Image::record().isNext( inA ) )
        ert_raiseError( "esm_InStream& eim_ImagePtr::load( esm_InStream& inA ): unsupported file format" );
    ebs_ObjectPtr object;
    object.load( inA );
    *this = object;
    return inA;
}
