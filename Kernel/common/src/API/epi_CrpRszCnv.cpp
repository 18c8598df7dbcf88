/*
 * Cuts a section out of an image, brings it to widthE by heightE and moves the landmarks, points
 * and image information along with it. The work runs in steps: region picks the area of interest,
 * shaped adds the surroundings and fits the proportions, the image is rescaled, toneDownOutside
 * treats what lies beyond the image, and mapRecords converts the coordinates. From the rescaling
 * on, the steps use the rectangle that it reports, not the one asked for, so that coordinates and
 * pixels agree.
 */
#include "epi_CrpRszCnv.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_ImageInfo.h"
#include "eim_relativeRect.h"
#include "eim_ToneDownBckSpp.h"

void epi_CrpRszCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    // The fields are stored in the order of these calls, not by version, so moving a line breaks
    // existing data. Fields that older data lacks keep their present value, except
    // lockAspectRatioE, which becomes true.
    const int32 version = f.version( record(), 203, ebs_NAMED );
    f( "action type =           ", actionTypeE );
    f( "image section type =    ", imageSectionTypeE );
    f( "group id mask =         ", groupIdMaskE );
    f.line( "sub bounding box:" );
    f( "", subBoundingBoxE );
    f( "width =              ", widthE );
    f( "height =             ", heightE );
    f( "object size ratio =  ", objectSizeRatioE );
    f( "in image id =        ", inImageIdE );
    f( "in image info id =   ", inImageInfoIdE );
    f( "in graph id =        ", inGraphIdE );
    if( version > 201 )
        f( "in poi cluster id =  ", inPoiClusterIdE );
    f( "out image id =       ", outImageIdE );
    f( "out image info id =  ", outImageInfoIdE );
    f( "out graph id =       ", outGraphIdE );
    if( version > 201 )
        f( "out poi cluster id = ", outPoiClusterIdE );
    if( version > 200 )
        f( "lock aspect ratio =  ", lockAspectRatioE );
    else
        lockAspectRatioE = true;
    if( version > 202 )
    {
        f( "src width =  ", srcWidthE );
        f( "src height = ", srcHeightE );
    }
    if( version > 201 )
        f( "crop only =          ", cropOnlyE );
    endFields( f, record() );
    checkImageSize( f, widthE, heightE );
    // region divides by this ratio.
    f.check( objectSizeRatioE > 0, "the object size ratio must be positive" );
}

// Returns only under epi_FALLBACK and raises the error otherwise, so a caller that goes on to
// return false has permission to try the next source.
void epi_CrpRszCnv::fallBack( const char* formatA, const char* nameA ) const
{
    if( actionTypeE != epi_FALLBACK )
        ert_raiseError( "%s", ebs_String( formatA, nameA ).text() );
}

ets_FloatRect epi_CrpRszCnv::around( const ets_FloatRect& boxA, const ets_Float2DVec& centerA,
                                     const eim_Image& imageA ) const
{
    // The size is a share of the image, not of the box: 0.25 and 0.25 of 320 by 240 give 80 by 60
    // pixels about the centre.
    const ets_FloatRect sized( centerA, imageA.width() * srcWidthE, imageA.height() * srcHeightE );
    return eim_relativeFloatRect( hasSize() ? sized : boxA, subBoundingBoxE );
}

bool epi_CrpRszCnv::graphRegion( const eim_Image& imageA, ets_FloatRect& regionA ) const
{
    if( !dcr().contains( inGraphIdE ) )
    {
        fallBack( "input graph '%s' not found in data carrier", ebs_names( inGraphIdE ).name( inGraphIdE ) );
        return false;
    }
    const auto& graph = dcr().record<egp_SpatialGraph>( inGraphIdE );
    const ets_Float3DVec center = graph.centroid();
    regionA = around( graph.boundingBox( groupIdMaskE ), { center.x, center.y }, imageA );
    // A single landmark ends up here, as its box has no extent, unless a source size is set and
    // around builds the region from the centroid.
    if( regionA.isEmpty() )
        fallBack( "bounding box of selected graph is zero" );
    return !regionA.isEmpty();
}

bool epi_CrpRszCnv::clusterRegion( const eim_Image& imageA, ets_FloatRect& regionA ) const
{
    if( !dcr().contains( inPoiClusterIdE ) )
    {
        fallBack( "input poi cluster '%s' not found in data carrier",
                  ebs_names( inPoiClusterIdE ).name( inPoiClusterIdE ) );
        return false;
    }
    const auto& cluster = dcr().record<ege_Cluster2D>( inPoiClusterIdE );
    regionA = around( cluster.boundingBox(), cluster.center(), imageA );
    if( regionA.isEmpty() )
        fallBack( "bounding box of selected poi is zero" );
    return !regionA.isEmpty();
}

bool epi_CrpRszCnv::infoRegion( const eim_Image& imageA, const eim_ImageInfo& infoA, ets_FloatRect& regionA ) const
{
    // Tested before the source size comes in, so an empty box falls back even where a size is set.
    if( infoA.boundingBox.isEmpty() )
    {
        fallBack( "bounding box of image info is zero" );
        return false;
    }
    regionA = around( infoA.boundingBox, infoA.boundingBox.center(), imageA );
    return true;
}

ets_FloatRect epi_CrpRszCnv::imageRegion( const eim_Image& imageA ) const
{
    if( hasSize() )
        return around( {}, ets_Float2DVec( float( imageA.width() >> 1 ), float( imageA.height() >> 1 ) ), imageA );
    return ets_FloatRect( eim_relativeRect( imageA.rect(), subBoundingBoxE ) );
}

ets_FloatRect epi_CrpRszCnv::region( const eim_Image& imageA, const eim_ImageInfo& infoA, float& scaleA ) const
{
    ets_FloatRect region;
    // The region is to fill only objectSizeRatioE of the result: at 0.7, a box 100 wide asks for a
    // section about 143 wide.
    scaleA = 1 / objectSizeRatioE;
    // The cases are ordered by fallback: each falls into the next when its region is missing. A
    // section type without a case raises an error even under epi_FALLBACK.
    switch( imageSectionTypeE )
    {
    case epi_GRAPH_BOUNDING_BOX:
        if( graphRegion( imageA, region ) )
            return region;
        [[fallthrough]];
    case epi_POI_BOUNDING_BOX:
        if( clusterRegion( imageA, region ) )
            return region;
        [[fallthrough]];
    case epi_BOUNDING_BOX:
        if( infoRegion( imageA, infoA, region ) )
            return region;
        [[fallthrough]];
    case epi_WHOLE_IMAGE:
        // The whole image has no surroundings to add, so the ratio is dropped.
        scaleA = 1;
        return imageRegion( imageA );
    default:
        ert_raiseError( "void epi_CrpRszCnv::inProcess() const: unhandled image section type '%s'",
                        ebs_names( imageSectionTypeE ).name( imageSectionTypeE ) );
    }
}

// The section to cut out, in the shape of the result.
ets_FloatRect epi_CrpRszCnv::shaped( const ets_FloatRect& regionA, float scaleA ) const
{
    ets_FloatRect section = regionA.scaled( scaleA );
    if( cropOnlyE )
    {
        const ets_Float2DVec center = regionA.center();
        const ets_IntRect pixels( ets_FloatRect( center, widthE, heightE ) );
        // The far corner is counted from the rounded near one, so rounding cannot make the section
        // a pixel larger or smaller than the result. The scale plays no part here.
        section =
            ets_FloatRect( ets_IntRect( pixels.vecMin, { pixels.vecMin.x + widthE, pixels.vecMin.y + heightE } ) );
    }
    for( const auto& [size, name] : { std::pair( section.height(), "height" ), std::pair( section.width(), "width" ) } )
        if( !( size > 0 ) )
        {
            ert_printMessage( "epi_CrpRszCnv::inProcess(): %s of region of interest is zero", name );
            section.setCenter( section.center(), 10, 10 );
            break;
        }
    if( !lockAspectRatioE )
        return section;
    // Compares the proportions by cross multiplication. The side that is too short grows and
    // nothing is cut off: 143 by 143 for a result of 128 by 64 gives 9152 against 18304, so the
    // width becomes 286.
    const float widthShare = section.width() * heightE, heightShare = section.height() * widthE;
    if( heightShare < widthShare )
        section.setCenter( section.center(), section.width(), section.width() * heightE / widthE );
    else if( heightShare > widthShare )
        section.setCenter( section.center(), section.height() * widthE / heightE, section.height() );
    return section;
}

void epi_CrpRszCnv::toneDownOutside( const ets_FloatRect& imageA, const ets_FloatRect& sectionA, eim_Image& outA ) const
{
    // Without overlap there is no visible part to keep, and the result stays as rescaled.
    const ets_FloatRect inside = sectionA.intersect( imageA );
    if( !( inside.area() > 0 ) )
        return;
    ets_FloatRect visible;
    // The visible part in pixels of the result: a section from row -71 to 71 has its image rows
    // from 0 on, which start at row 64 of 128.
    visible.rescale( inside, ets_IntRect( sectionA ), widthE, heightE );
    const bool coversAll = visible.vecMin.x <= 0 && visible.vecMin.y <= 0 && visible.vecMax.x >= outA.width() &&
                           visible.vecMax.y >= outA.height();
    if( !coversAll )
        eim_ToneDownBckSpp().suppress( outA, ets_IntPolygon( visible ) );
}

void epi_CrpRszCnv::mapRecords( const ets_FloatRect& sectionA, const eim_ImageInfo& infoA ) const
{
    const ets_IntRect pixels( sectionA );
    if( outImageInfoIdE != epi_UNUSED )
    {
        // Starts as a copy, so everything but the box and the polygon is passed on as it came.
        eim_ImageInfo info = infoA;
        info.boundingBox.rescale( infoA.boundingBox, pixels, widthE, heightE );
        info.boundingPolygon.rescale( infoA.boundingPolygon, sectionA, widthE, heightE );
        dcr().set( outImageInfoIdE, info );
    }
    if( outGraphIdE != epi_UNUSED && inGraphIdE != epi_UNUSED && dcr().contains( inGraphIdE ) )
    {
        const ebs_Object& graph = dcr().object( inGraphIdE );
        // Asks for exactly this class; a type derived from it is refused as well.
        if( graph.classId().id() != egp_SpatialGraph::record().id() )
            ert_raiseError( "input graph '%s' of type '%s' is not a spatial graph",
                            ebs_names( inGraphIdE ).name( inGraphIdE ), graph.classId().name() );
        dcr()
            .create<egp_SpatialGraph>( outGraphIdE )
            .rescale( *ebs_as<egp_SpatialGraph>( &graph ), pixels, widthE, heightE );
    }
    if( outPoiClusterIdE != epi_UNUSED && inPoiClusterIdE != epi_UNUSED && dcr().contains( inPoiClusterIdE ) )
    {
        const auto& cluster = dcr().record<ege_Cluster2D>( inPoiClusterIdE );
        // Created with the class of the input, so that a derived cluster such as ege_BallCluster2D
        // keeps its type and its radii.
        auto* const out = ebs_as<ege_Cluster2D>( &dcr().create( outPoiClusterIdE, cluster.classId() ) );
        out->rescale( cluster, sectionA, float( widthE ), float( heightE ) );
    }
}

void epi_CrpRszCnv::inProcess() const
{
    const auto& in = dcr().record<eim_Image>( inImageIdE );
    // A copy, so mapRecords still has the old boxes when the output goes to the same record.
    const eim_ImageInfo info = dcr().record<eim_ImageInfo>( inImageInfoIdE );
    float scale;
    const ets_FloatRect wanted = region( in, info, scale );
    const ets_FloatRect section = shaped( wanted, scale );
    // Equal to 16384 by 16384. The product is formed in double, the negated test also stops NaN,
    // and both happen before the output image is created.
    constexpr double largest = 1 << 28; // pixels
    if( !( double( section.width() ) * section.height() <= largest ) )
        ert_raiseError( "void epi_CrpRszCnv::inProcess() const: region of interest is too large" );

    auto& out = dcr().create<eim_ByteImage>( outImageIdE );
    ets_IntRect pixels;
    // Whole pixels from here on: 78.57 to 221.43 becomes 79 to 221.
    pixels.importRounded( section, ebs_NEAREST );
    const ets_FloatRect covered( out.rescale( in, pixels, widthE, heightE ) );
    toneDownOutside( ets_FloatRect( in.rect() ), covered, out );
    dcr().create<ets_FloatRectObj>( epi_MAIN_ROI ).rect = covered;
    mapRecords( covered, info );
}
