#include "vfv_CompactFvc.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egp_GraphFit.h"
#include "eim_checkSide.h"
#include "eim_Scaling.h"
#include "ets_FloatPolygon.h"

void vfv_CompactFvc::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "ref graph =         ", refGraphE );
    f( "eye distance =      ", eyeDistanceE );
    f( "scale margin =      ", scaleMarginE );
    f( "cue model =         ", cueModelE );
    f( "symmetric =         ", isSymmetricE );
    f( "hist equalization = ", equalizeHistogramE );
    f( "max depth angle =   ", maxDepthAngleE );
    if( version > 100 )
        f( "weight influence =  ", weightInfluenceE );
    f( "vector map =        ", vectorMapE );
}

// The part of the image that the wavelets cover.
static ets_IntRect coveredBox( const vfv_CueModel& pointsA, const ets_Float3DAlt& poseA, float scaleA )
{
    ets_FloatPolygon corners;
    for( int32 i = 0; i < pointsA.size(); ++i )
    {
        const vfv_CueInfo& info = pointsA.cueInfo( i );
        const ets_Float2DVec center = ets_xy( poseA.apply( info.position ) );
        float radius = info.effRadius() * scaleA;
        if( !std::isfinite( radius ) ) // a wavelet without waves
            radius = 0;
        corners.append( { center.x - radius, center.y - radius } );
        corners.append( { center.x + radius, center.y + radius } );
    }
    const ets_FloatRect box = corners.boundingRect();
    return { ebs_toInt32( std::floor( box.vecMin.x ) ), ebs_toInt32( std::floor( box.vecMin.y ) ),
             ebs_toInt32( std::ceil( box.vecMax.x ) ), ebs_toInt32( std::ceil( box.vecMax.y ) ) };
}

void vfv_CompactFvc::normalize( const eim_ByteImage& imageA, const egp_SpatialGraph& headA, const vfv_CueModel& pointsA,
                                egp_SpatialGraph& landmarksA, eim_ByteImage& faceA ) const
{
    const ets_Float3DAlt pose = egp_rigidAlt( headA, landmarksA );
    const float area = pose.toFloat2DAlt().mat.det();
    const float scale = std::sqrt( area >= 0.01f ? area : 0.01f );
    const int32 factor = std::max( ebs_round( scale - scaleMarginE ), 1 );
    ets_IntRect box = coveredBox( pointsA, pose, scale );
    if( factor > 1 )
        box = box.intersect( imageA.rect() );
    eim_checkSize( "vfv_CompactFvc::normalize", ( int64( box.vecMax.x ) - box.vecMin.x ) / factor,
                   ( int64( box.vecMax.y ) - box.vecMin.y ) / factor );

    if( factor > 1 )
        eim_averageBlocks( imageA, box, factor, faceA );
    else
        faceA.copy( imageA, box );
    landmarksA.translate( { float( -box.vecMin.x ), float( -box.vecMin.y ), 0 } );
    landmarksA.scale( 1 / float( factor ), {}, landmarksA );
}

void vfv_CompactFvc::describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                               ets_FloatVec& vecA ) const
{
    const double leastFacing = std::cos( maxDepthAngleE * ( M_PI / 180 ) );
    ets_FloatVec jet;
    for( int32 i = 0; i < pointsA.size(); ++i )
    {
        const vfv_CueInfo& info = pointsA.cueInfo( i );
        info.getAbsGaborJet( faceA, fitA.pose, fitA.map, gaborE, jet );
        jet.normalize();
        const double weight = std::max( -fitA.depth( info.surface ) - leastFacing, 0.0 );
        vecA.append( jet *= float( 1 - weightInfluenceE + weight * weightInfluenceE ) );
    }
}
