#include "vfs_ImageProjector.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "ets_FloatAlt.h"

#include <numeric>

void vfs_ImageProjector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    if( version == 100 )
    {
        ets_FloatAlt alt;
        f( "alt =", alt );
        vectorMapE = alt;
    }
    f( "width =  ", widthE );
    f( "height = ", heightE );
    constexpr int32 largestSide = 4096;
    f.check( 0 <= widthE && widthE <= largestSide && 0 <= heightE && heightE <= largestSide,
             "a side of the patch must be 0 to 4096" );
    f( "graph =  ", graphE );
    if( version > 100 )
        f( "vector map = ", vectorMapE );
    if( version > 101 )
        f( "normalize landmarks = ", normalizeLandmarksE );
}

void vfs_ImageProjector::project( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA,
                                  ets_FloatVec& outVecA ) const
{
    eim_ByteImage patch;
    if( normalizeLandmarksE )
        patch.warp( imageA, egp_rbfMap2D( graphE, graphA, ets_RIGID_MIRROR, ege_RBF_LINEAR ), widthE, heightE );
    else
        patch.warp( imageA, egp_alt2D( graphA, graphE, ets_RIGID_MIRROR ), widthE, heightE );
    vectorMapE.object<ets_VectorMap>().map( vfs_normalizedImageVec( patch ), outVecA );
}

ets_FloatVec vfs_normalizedImageVec( const eim_ByteImage& imageA )
{
    ets_FloatVec vec;
    vec.size( imageA.size() );
    const auto mean = float( std::accumulate( imageA.begin(), imageA.end(), 0.0 ) / imageA.size() );
    std::transform( imageA.begin(), imageA.end(), vec.begin(),
                    [mean]( uint8 pixelA ) { return float( pixelA ) - mean; } );
    vec.normalize();
    return vec;
}
