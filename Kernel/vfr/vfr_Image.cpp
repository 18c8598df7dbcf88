#include "vfr_Image.h"

#include "ebs_Number.h"
#include "egc_FFT2D.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_checkSide.h"
#include "eim_FloatImage.h"
#include "ets_FloatPolygon.h"
#include "ets_FloatVec.h"
#include "vde_RefDistance.h"

#include <cmath>
#include <numeric>

static double mean( const eim_FloatImage& imageA )
{
    return std::accumulate( imageA.row( 0 ), imageA.row( 0 ) + imageA.size(), 0.0 ) / imageA.size();
}

void vfr_standardize( eim_FloatImage& imageA )
{
    if( imageA.size() == 0 )
        return;
    float* const begin = imageA.row( 0 );
    float* const end = begin + imageA.size();
    const double average = mean( imageA );
    const double squares =
        std::accumulate( begin, end, 0.0, []( double sumA, double pixelA ) { return sumA + pixelA * pixelA; } );
    const double variance = squares / imageA.size() - average * average;
    const bool isPlain = variance <= 1e-10 * average * average; // what rounding leaves
    const float factor = isPlain ? 0 : float( 1 / std::sqrt( variance ) );
    for( float* pixel = begin; pixel < end; ++pixel )
        *pixel = ( *pixel - float( average ) ) * factor;
}

void vfr_subtractMean( ets_FloatVec& vecA )
{
    const float mean = vecA.mean();
    for( float& element : vecA )
        element -= mean;
}

ets_IntRect vfr_patchRect( const eim_Image& imageA, const ets_Float2DVec& centerA, int32 widthA )
{
    eim_checkSide( "vfr_patchRect", "widthA", widthA );
    const int32 half = widthA / 2; // and farther out than the patch is wide, all patches are the same
    const int32 x = std::clamp( ebs_round( centerA.x ), -widthA, imageA.width() + widthA );
    const int32 y = std::clamp( ebs_round( centerA.y ), -widthA, imageA.height() + widthA );
    return { x - half, y - half, x + half, y + half };
}

void vfr_patchSpectrum( const eim_ByteImage& imageA, const ets_Float2DVec& centerA, int32 widthA, const egc_FFT2D& fftA,
                        eim_FloatImage& spectrumA )
{
    spectrumA.copy( imageA, vfr_patchRect( imageA, centerA, widthA ) );
    egc_softWindow( spectrumA );
    vfr_standardize( spectrumA );
    fftA.forward( spectrumA, spectrumA );
}

int32 vfr_imageStamp( const eim_ByteImage& imageA, int32 sampleCountA )
{
    const int32 width = imageA.width(), height = imageA.height();
    const int32 steps = int32( std::sqrt( double( std::max( sampleCountA, 1 ) ) ) );
    const int32 xStep = std::max( width / steps, 1 ), yStep = std::max( height / steps, 1 );
    uint32 even = uint32( width ), odd = uint32( height );
    for( int32 i = 0, y = 0; y < height; ++i, y += yStep )
    {
        uint32& sum = i % 2 ? odd : even;
        for( int32 x = i % 2 ? xStep / 2 : 0; x < width; x += xStep )
            sum += imageA.row( y )[x];
    }
    const int32 stamp = int32( ( even << 16 ) + ( odd & 0xFFFF ) );
    return stamp ? stamp : 1;
}

int32 vfr_nodeId( const egp_SpatialGraph& graphA, int32 indexA )
{
    return graphA.node( indexA ).id;
}

float vfr_eyeDistance( const egp_SpatialGraph& graphA )
{
    return vde_nodeDistance( graphA, 0, 1 );
}

ets_Float2DAlt vfr_rotateImage( const eim_ByteImage& srcA, eim_ByteImage& dstA, float angleA )
{
    const int32 width = srcA.width(), height = srcA.height();
    ets_Float2DAlt turn;
    turn.setRotation( angleA, ets_Float2DVec( float( width / 2 ), float( height / 2 ) ) );
    ets_FloatPolygon corners;
    for( const float x : { 0.0f, float( width ) } )
        for( const float y : { 0.0f, float( height ) } )
            corners.append( turn.apply( { x, y } ) );
    const ets_FloatRect canvas = corners.boundingRect();
    turn.vec -= canvas.vecMin;
    dstA.warp( srcA, turn, int32( std::lrint( canvas.width() ) ), int32( std::lrint( canvas.height() ) ) );
    return turn;
}
