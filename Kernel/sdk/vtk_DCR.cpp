#include "vtk_DCR.h"

#include "ebs_FloatArr.h"
#include "ebs_ScalarObj.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_ColorModel.h"
#include "eim_UVByteImage.h"
#include "ert_Parts.h"
#include "ets_FloatRect.h"
#include "evc_IdCue.h"
#include "vde_Pose.h"

void vtk_report( const char* formatA, ... )
{
    static thread_local vtk_Error last; // one that ends takes the text along
    va_list arguments;
    va_start( arguments, formatA );
    last.format( formatA, arguments );
    va_end( arguments );
    ert_setTerminationMessage( last.message() );
}

static void putGray( epi_CommonDCR& carrierA, const uint8* pixelsA, int32 widthA, int32 heightA )
{
    auto& image = carrierA.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    image.size( widthA, heightA );
    std::copy_n( pixelsA, image.size(), image.row( 0 ) );
}

static void putColor( epi_CommonDCR& carrierA, const ebs_RGBByte* pixelsA, int32 widthA, int32 heightA )
{
    auto& luminance = carrierA.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    auto& chrominance = carrierA.create<eim_UVByteImage>( epi_MAIN_UV_IMAGE );
    luminance.size( widthA, heightA );
    chrominance.size( widthA, heightA );
    ert_shareParts( heightA,
                    [&]( int32 yA )
                    {
                        const ebs_RGBByte* const row = pixelsA + int64( widthA ) * yA;
                        std::transform( row, row + widthA, luminance.row( yA ),
                                        []( const ebs_RGBByte& rgbA ) { return rgbA.gray(); } );
                        std::transform( row, row + widthA, chrominance.row( yA ), eim_rgbToUV );
                    } );
}

bool vtk_DCR::putImage( const void* bufferPtrA, uint32 widthA, uint32 heightA, vtk_ImageType typeA )
{
    const char* const signature =
        "void vtk_DCR::putImage( const void* bufferPtrA, uint32 widthA, uint32 heightA, vtk_ImageType typeA )";
    epi_removeResultRecords( carrierE.records() );
    carrierE.setApproved( true );
    if( typeA != vtk_GRAY_BYTE && typeA != vtk_RGB_BYTE )
    {
        vtk_report( "%s:\ninvalid type value '%i'", signature, typeA );
        return false;
    }
    constexpr uint64 largest = ( 1u << 31 ) - 1; // bytes
    const uint64 pixelSize = typeA == vtk_GRAY_BYTE ? 1 : sizeof( ebs_RGBByte );
    if( uint64( widthA ) * heightA > largest / pixelSize )
    {
        vtk_report( "%s:\nImage is too large.\nImages bigger than 2 Gigabytes are currently not supported by the SDK.",
                    signature );
        return false;
    }
    if( typeA == vtk_GRAY_BYTE )
        putGray( carrierE, static_cast<const uint8*>( bufferPtrA ), int32( widthA ), int32( heightA ) );
    else
        putColor( carrierE, static_cast<const ebs_RGBByte*>( bufferPtrA ), int32( widthA ), int32( heightA ) );
    return true;
}

bool vtk_DCR::boundingBox( float& xMinA, float& yMinA, float& xMaxA, float& yMaxA ) const
{
    const auto* const box = carrierE.find<ets_FloatRect>( epi_TOOLKIT_BOUNDING_BOX );
    if( !box )
    {
        vtk_report( "void vtk_DCR::boundingBox( float& xMinA, float& yMinA, float& xMaxA, float& yMaxA ) const:\n"
                    "No bounding box information available in data carrier." );
        return false;
    }
    xMinA = box->vecMin.x;
    yMinA = box->vecMin.y;
    xMaxA = box->vecMax.x;
    yMaxA = box->vecMax.y;
    return true;
}

static bool answer( const ets_Float3DVec& vecA, float* xA, float* yA, float* zA )
{
    for( const auto& [value, target] : { std::pair( vecA.x, xA ), { vecA.y, yA }, { vecA.z, zA } } )
        if( target )
            *target = value;
    return true;
}

bool vtk_DCR::getPoseAngles( float* tiltA, float* panA, float* rollA ) const
{
    if( carrierE.contains( epi_FACE_POSE_INFO ) )
    {
        const auto* const angles = carrierE.find<ebs_FloatArr>( epi_FACE_POSE_INFO );
        return angles && angles->size() >= 3 &&
               answer( { ( *angles )[0], ( *angles )[1], ( *angles )[2] }, tiltA, panA, rollA );
    }
    const auto* const graph = carrierE.find<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    return graph && answer( vde_poseVec( graph->principalMat, 1 ), tiltA, panA, rollA );
}

std::optional<float> vtk_DCR::age() const
{
    const auto* const age = carrierE.find<ebs_FloatObj>( epi_AGE );
    if( age )
        return age->value();
    vtk_report( "%s:\n%s.\n", "float vtk_DCR::age() const",
                carrierE.contains( epi_AGE ) ? "Invalid age object in data carrier"
                                             : "Data Carrier does not contain an age value" );
    return std::nullopt;
}

static const egp_SpatialGraph* landmarksOf( const epi_CommonDCR& carrierA )
{
    return carrierA.find<egp_SpatialGraph>( epi_TOOLKIT_GRAPH );
}

int32 vtk_DCR::nodeCount() const
{
    const egp_SpatialGraph* const graph = landmarksOf( carrierE );
    return graph ? graph->nodeCount() : 0;
}

// The node in that place; none, with that report, when there are no landmarks or fewer.
static const egp_SpatialNode* nodeAt( const epi_CommonDCR& carrierA, int32 indexA, const char* reportA )
{
    const egp_SpatialGraph* const graph = landmarksOf( carrierA );
    if( graph && indexA >= 0 && indexA < graph->nodeCount() )
        return &graph->node( indexA );
    vtk_report( "%s", reportA );
    return nullptr;
}

std::optional<float> vtk_DCR::nodeXPosition( int32 indexA ) const
{
    const egp_SpatialNode* const node = nodeAt(
        carrierE, indexA, "float vtk_DCR::nodeXPosition( int32 indexA ) const: no position information available" );
    return node ? std::optional( node->position.x ) : std::nullopt;
}

std::optional<float> vtk_DCR::nodeYPosition( int32 indexA ) const
{
    const egp_SpatialNode* const node = nodeAt(
        carrierE, indexA, "float vtk_DCR::nodeYPosition( int32 indexA ) const: no position information available" );
    return node ? std::optional( node->position.y ) : std::nullopt;
}

std::optional<int32> vtk_DCR::nodeID( int32 indexA ) const
{
    const egp_SpatialNode* const node =
        nodeAt( carrierE, indexA, "int32 vtk_DCR::nodeID( int32 indexA ) const: no node ID information available" );
    return node ? std::optional( node->id ) : std::nullopt;
}

bool vtk_DCR::getNode( int32 idA, float* xA, float* yA, float* zA ) const
{
    const egp_SpatialGraph* const graph = landmarksOf( carrierE );
    const int32 index = graph ? graph->nodeIndex( idA ) : -1;
    return index >= 0 && answer( graph->node( index ).position, xA, yA, zA );
}

static const evc_Cue* cueOf( const epi_CommonDCR& carrierA, const char* signatureA )
{
    const auto* const holder = carrierA.find<evc_IdCue>( epi_MAIN_VISUAL_CUE );
    const auto* const cue = holder ? holder->heldCue() : carrierA.find<evc_Cue>( epi_MAIN_VISUAL_CUE );
    if( !cue )
        vtk_report( "%s:\nNo template available.", signatureA );
    return cue;
}

std::optional<uint32> vtk_DCR::templateSize() const
{
    const evc_Cue* const cue = cueOf( carrierE, "uint32 vtk_DCR::templateSize() const" );
    return cue ? std::optional( 4 * uint32( cue->exportSize() ) ) : std::nullopt;
}

std::optional<uint32> vtk_DCR::getTemplate( void* bufferPtrA, uint32 bufferSizeA ) const
{
    const char* const signature = "uint32 vtk_DCR::getTemplate( void* bufferPtrA, uint32 bufferSizeA ) const";
    const evc_Cue* const cue = cueOf( carrierE, signature );
    if( !cue )
        return std::nullopt;
    const uint32 size = 4 * uint32( cue->exportSize() );
    if( bufferSizeA < size )
    {
        vtk_report( "%s:\nBuffer size is too small - %i bytes required.", signature, int32( size ) );
        return std::nullopt;
    }
    return uint32( cue->exportArr( static_cast<uint32*>( bufferPtrA ), int32( bufferSizeA / 4 ) ) );
}
