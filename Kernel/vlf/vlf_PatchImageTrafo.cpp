/*
 * Fits a reference graph to the landmarks of a face and warps the image so that the two meet in a
 * patch. Both process() methods work through cut() on a copy of the graph: it exchanges the sides
 * if asked, fetches the scaled reference, estimates turn and scale, and then warps with one plane
 * map or hands over to warpFully(), which bends. follow() takes the graph through the maps the
 * image went through, so it must run after a map has been made from the old positions.
 */
#include "vlf_PatchImageTrafo.h"

#include "ebs_Fields.h"
#include "ebs_IntArr.h"
#include "ebs_IntAssoc.h"
#include "egp_GraphFit.h"
#include "eim_HistEqualization.h"
#include "eim_Warp.h"
#include "vde_Pose.h"
#include "vlf_Mirror.h"

void vlf_PatchImageTrafo::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 104 );
    f( "ref graph =            ", refGraphE );
    f.optional( "pose vec =             ", poseVecE, version > 103 );
    f.optional( "node id map =          ", nodeIdMapE, version > 102 );
    f.optional( "enforce positive pan = ", enforcePositivePanE, version > 102 );
    f.optional( "depth fit =            ", depthFitE, version > 101 );
    f( "full warp =            ", fullWarpE );
    f.optional( "width =                ", widthE );
    f.optional( "height =               ", heightE );
    if( version > 100 )
        f( "ref distance =         ", refDistanceE );
    else
    {
        // Data up to version 100 hold only the distance, which is that of nodes 0 and 1.
        refDistanceE.set( 0, 1, 0 );
        f( "ref distance =", refDistanceE.value );
    }
    f( "offset =               ", offsetE );
    f.optional( "hist equalization =    ", histEqualizationE );
    if( !f.reading() )
        return;
    f.check( widthE <= 4096 && heightE <= 4096, "a patch cannot have this size" );
    // Names are turned into pairs once, here, because flipGraph() takes nothing but an ebs_IntArr.
    if( const auto* const names = nodeIdMapE.as<ebs_IntAssoc>() )
        nodeIdMapE = vlf_leftRightIdMap( *names );
    const auto* const pairs = nodeIdMapE.as<ebs_IntArr>();
    f.check( !pairs || pairs->size() % 2 == 0, "each node has a partner" );
}

bool vlf_PatchImageTrafo::handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const
{
    return inClassA.isKindOf( eim_ByteImage::record() ) && outClassA.isKindOf( eim_ByteImage::record() );
}

void vlf_PatchImageTrafo::flipGraph( egp_SpatialGraph& graphA ) const
{
    const char* const signature = "void vlf_PatchImageTrafo::flipGraph( egp_SpatialGraph& graphA ) const";
    if( !nodeIdMapE )
        ert_raiseError( "%s:\nnodeIdMapE not set", signature );
    const auto* const pairs = nodeIdMapE.as<ebs_IntArr>();
    if( !pairs )
        ert_raiseError( "%s:\ninvalid node id map", signature );
    vde_mirrorNodeIds( graphA, *pairs );
}

static constexpr const char* PROCESS =
    "void vlf_PatchImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& "
    "outImageA, egp_SpatialGraph* outGraphPtrA ) const";

void vlf_PatchImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA,
                                   eim_Image& outImageA ) const
{
    egp_SpatialGraph graph = inGraphA;
    cut( inImageA, graph, outImageA );
}
void vlf_PatchImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA,
                                   egp_SpatialGraph& outGraphA ) const
{
    // The copy comes first, and cut() works on it alone, so both graphs may be one object.
    outGraphA = inGraphA;
    cut( inImageA, outGraphA, outImageA );
}

// As large as in the patch, around the origin.
egp_SpatialGraph vlf_PatchImageTrafo::reference() const
{
    egp_SpatialGraph graph = refGraphE.object<egp_SpatialGraph>();
    // The centroid goes to the origin first, so that scaling and turning leave it there and cut()
    // can place it by one shift.
    const ets_Float3DVec center = graph.centroid();
    graph.translate( { -center.x, -center.y, -center.z } );
    const float distance = refDistanceE.distance( graph );
    // Put as a negation, this stops a NaN as well as the 0 that the next step would divide by.
    if( !( distance > 0 ) )
        ert_raiseError( "%s:\nthe reference graph lacks the nodes %i and %i of the reference distance", PROCESS,
                        refDistanceE.id1, refDistanceE.id2 );
    graph.scale( refDistanceE.value / distance, {}, graph );
    if( poseVecE.sqrNorm() > 0 )
        graph.rotate( vde_poseMat( poseVecE, 1 ), {}, graph );
    return graph;
}

// The graph and its depths, as far as a flat map can tell.
static void follow( egp_SpatialGraph& graphA, const ets_VectorMap2D& mapA, const ets_Float2DMat& linearA )
{
    // For a similarity map the root of the determinant is the scale. The matrix ( -2, 0, 0, 2 )
    // gives det -4, scale 2 and turn ( -1, 0, 0, 1 ); side then makes the first row ( 1, 0 ), a
    // true rotation again. A det of 0 would lead to a division by zero, hence the 1.
    const float det = linearA.det();
    const float scale = det != 0 ? std::sqrt( std::fabs( det ) ) : 1;
    ets_Float2DMat turn = linearA;
    turn *= 1 / scale;
    const float side = det < 0 ? -1 : 1; // the pose has been mirrored before
    graphA.principalMat = ets_float3DMatProduct( { side * turn.xx, side * turn.xy, 0, turn.yx, turn.yy, 0, 0, 0, 1 },
                                                 graphA.principalMat );
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        ets_Float3DVec& position = graphA.node( i ).position;
        const ets_Float2DVec place = mapA.apply( ets_xy( position ) );
        position = { place.x, place.y, position.z * scale };
    }
}

void vlf_PatchImageTrafo::cut( const eim_Image& inImageA, egp_SpatialGraph& graphA, eim_Image& outImageA ) const
{
    const auto* const byteIn = ebs_as<eim_ByteImage>( &inImageA );
    const auto* const colourIn = ebs_as<eim_UVByteImage>( &inImageA );
    auto* const byteOut = ebs_as<eim_ByteImage>( &outImageA );
    auto* const colourOut = ebs_as<eim_UVByteImage>( &outImageA );
    const bool isColour = colourIn && colourOut;
    if( isColour ? fullWarpE : !( byteIn && byteOut ) )
        ert_raiseError( "%s:\n%scombination in-image (%s) and out-image (%s) is not yet supported", PROCESS,
                        isColour ? "fullWarpE = true on " : "", inImageA.classId().name(), outImageA.classId().name() );

    const ets_Int2DVec size( widthE == -1 ? outImageA.width() : widthE, heightE == -1 ? outImageA.height() : heightE );
    const ets_Float3DVec center( float( size.x ) / 2 + offsetE.x, float( size.y ) / 2 + offsetE.y, 0 );
    // Only names and pose are exchanged for a negative pan, while the positions stay. The
    // mirroring of the picture then comes out of the plane fits, which allow it through
    // ets_RIGID_MIRROR.
    const bool isMirrored = enforcePositivePanE && vde_poseVec( graphA.principalMat, 1 ).y < 0;
    if( isMirrored )
        flipGraph( graphA );

    egp_SpatialGraph ref = reference();
    ets_Float3DMat turn = ets_Float3DMat::identity();
    float scale;
    if( depthFitE )
    {
        egp_SpatialGraph seen = graphA;
        if( isMirrored ) // otherwise the rotation would show the reference from behind
            seen.rotate( ets_Float3DMat::diagonal( -1, 1, 1 ), {}, seen );
        // The fit leads from the reference to the face, so the length of a row tells how many
        // image pixels make one patch pixel.
        const ets_Float3DMat fit = egp_rigidAlt( ref, seen ).mat;
        scale = float( fit.row( 0 ).norm() );
        const ets_Float3DVec pose = vde_poseVec( vde_unitPose( fit ), 1 );
        // The third angle, the tilt within the picture plane, is dropped: the plane fit takes it
        // out, so the patch does not lean with the head.
        turn = vde_poseMat( { pose.x, pose.y, 0 }, 1 );
    }
    else
        scale = std::sqrt( std::max( egp_alt2D( ref, graphA, ets_RIGID_MIRROR ).mat.det(), 0.0f ) );

    if( fullWarpE )
        warpFully( *byteIn, graphA, *byteOut, ref, turn, scale, size, center );
    else
    {
        ref.rotate( turn, {}, ref );
        ref.translate( center );
        // Made from the positions in the image, before follow() moves them. Image and graph go
        // through this same map.
        const ets_Float2DAlt alt = egp_alt2D( graphA, ref, ets_RIGID_MIRROR );
        if( isColour )
            eim_filterWarp( *colourOut, *colourIn, alt, size.x, size.y, workE->filterBuffer, 3, true );
        else
            eim_filterWarp( *byteOut, *byteIn, alt, size.x, size.y, workE->filterBuffer, 3, true );
        follow( graphA, alt, alt.mat );
    }
    if( histEqualizationE )
        eim_HistEqualization().process( outImageA, outImageA );
}

void vlf_PatchImageTrafo::warpFully( const eim_ByteImage& inImageA, egp_SpatialGraph& graphA, eim_ByteImage& outImageA,
                                     const egp_SpatialGraph& refA, const ets_Float3DMat& turnA, float scaleA,
                                     const ets_Int2DVec& sizeA, const ets_Float3DVec& centerA ) const
{
    const eim_ByteImage* source = &inImageA;
    if( scaleA > 2 ) // the smooth map looks at single pixels
    {
        // A filtered shrink to twice the patch size comes first, 120 by 100 for a patch of 60 by
        // 50, with the reference and its centre doubled to match. About a factor of 2 is left for
        // the smooth map: a scale of 5 is split into 2.5 and 2.
        egp_SpatialGraph twice = refA;
        twice.rotate( turnA, {}, twice );
        twice.scale( 2, {}, twice );
        twice.translate( { 2 * centerA.x, 2 * centerA.y, 0 } );
        const ets_Float2DAlt alt = egp_alt2D( graphA, twice, ets_RIGID_MIRROR );
        eim_filterWarp( workE->preWarp, inImageA, alt, 2 * sizeA.x, 2 * sizeA.y, workE->filterBuffer, 3, true );
        // The landmarks must now be those of workE->preWarp, since the next maps are made for that
        // picture.
        follow( graphA, alt, alt.mat );
        source = &workE->preWarp;
    }
    egp_SpatialGraph ref = refA;
    ref.translate( centerA );
    // This map runs backwards, from the patch to the source, where the pixels are looked up; the
    // landmarks need the forward one below.
    outImageA.warp( *source, egp_rbfMap2D( ref, graphA, ets_RIGID_MIRROR, ege_RBF_LINEAR ), sizeA.x, sizeA.y );
    const ege_RBFMap2D map = egp_rbfMap2D( graphA, ref, ets_RIGID_MIRROR, ege_RBF_LINEAR );
    // A bent map has no single matrix, so scale and turn come from its linear part.
    follow( graphA, map, map.alt().mat );
}
