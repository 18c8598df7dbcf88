#include "vfr_QualityFilter.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egp_GraphFit.h"
#include "eim_FloatImage.h"
#include "vfr_NormalizedFace.h"

#include <cmath>

void vfr_QualityFilter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "ref graph =\t\t\t\t", refGraphE );
    f( "scale factor =\t\t\t\t", scaleFactorE );
    f( "work width =\t\t\t\t", workWidthE );
    f( "low frequency band =\t\t", lowFrequencyBandE );
    f( "middle frequency band =\t", middleFrequencyBandE );
    f( "high frequency band =\t\t", highFrequencyBandE );
    f( "saturation range =\t\t\t", saturationRangeE );
    f( "feature node on/off =\t\t", featureNodesE );
    f( "saturation intensity threshold = ", saturationIntensityThresholdE );
    f( "saturation area threshold = ", saturationAreaThresholdE );
    f( "output further info = ", outputsFurtherInfoE );
    checkImageSize( f, workWidthE, workWidthE );
}

template<class Visit>
static void eachPixelInside( const ets_FloatPolygon& polygonA, const eim_ByteImage& imageA, const Visit& visitA )
{
    for( int32 y = 0; y < imageA.height(); ++y )
        for( const auto& [first, end] : polygonA.columnsInside( y, 0, imageA.width() ) )
            for( int32 x = first; x < end; ++x )
                visitA( x, y );
}

// The 3 x 3 pixels around a landmark; those of the border stand for what is outside.
template<class Visit>
static void eachPixelAround( const egp_SpatialNode& nodeA, const eim_ByteImage& imageA, const Visit& visitA )
{
    const auto clamped = []( float centerA, int32 offsetA, int32 sizeA )
    { return int32( std::clamp<int64>( int64( ebs_toInt32( centerA ) ) + offsetA, 0, sizeA - 1 ) ); };
    for( int32 dx = -1; dx <= 1; ++dx )
        for( int32 dy = -1; dy <= 1; ++dy )
            visitA( imageA.row(
                clamped( nodeA.position.y, dy, imageA.height() ) )[clamped( nodeA.position.x, dx, imageA.width() )] );
}

// For each frequency 0 for the lower band, 1 for the middle one, and 2 for all others.
const eim_ByteImage& vfr_QualityFilter::bandMask() const
{
    eim_ByteImage& mask = *bandMaskE;
    if( mask.size() )
        return mask;
    mask.size( workWidthE, workWidthE );
    const int32 center = workWidthE / 2;
    for( int32 y = 0; y < workWidthE; ++y )
        for( int32 x = 0; x < workWidthE; ++x )
        {
            const auto radius = float( std::hypot( x - center, y - center ) );
            const auto isWithin = [radius]( int32 minA, int32 maxA )
            { return radius > float( minA ) && radius < float( maxA ); };
            mask.row( y )[x] = isWithin( lowFrequencyBandE, middleFrequencyBandE )    ? 0
                               : isWithin( middleFrequencyBandE, highFrequencyBandE ) ? 1
                                                                                      : 2;
        }
    return mask;
}

void vfr_QualityFilter::measureRange( const eim_ByteImage& imageA, const ets_FloatPolygon& faceA ) const
{
    constexpr int32 noise = 10;
    Result& result = *resultE;
    result.histogram.size( 256 );
    result.histogram.fill( 0 );
    eachPixelInside( faceA, imageA, [&]( int32 xA, int32 yA ) { ++result.histogram[imageA.row( yA )[xA]]; } );
    result.minimum = 255;
    result.maximum = 0;
    int32 levels = 0;
    for( int32 level = 0; level < 256; ++level )
    {
        if( result.histogram[level] == 0 )
            continue;
        result.minimum = std::min( result.minimum, level );
        result.maximum = level;
        levels += level < 255 && result.histogram[level] > noise;
    }
    result.greyLevelBits = ebs_bitLength( levels );
    result.rangeBits = ebs_bitLength( result.maximum - result.minimum );
}

void vfr_QualityFilter::measureContrast( const egp_SpatialGraph& refGraphA ) const
{
    Result& result = *resultE;
    double sum = 0, squareSum = 0;
    int32 count = 0;
    for( int32 i = 0; i < std::min( refGraphA.nodeCount(), featureNodesE.size() ); ++i )
        if( featureNodesE[i] == 1 )
            eachPixelAround( refGraphA.node( i ), result.workImage,
                             [&]( int32 pixelA )
                             {
                                 sum += pixelA;
                                 squareSum += pixelA * pixelA;
                                 ++count;
                             } );
    const double mean = count ? sum / count : 0, variance = count ? squareSum / count - mean * mean : 0;
    result.featureMean = float( mean );
    result.featureVariance = result.rangeBits ? float( variance / ( result.rangeBits * result.rangeBits ) ) : 0;
}

void vfr_QualityFilter::measureSpectrum( const ets_FloatPolygon& faceA ) const
{
    Result& result = *resultE;
    const eim_ByteImage& work = result.workImage;
    int64 sum = 0;
    int32 count = 0;
    result.saturatedPixels = 0;
    eachPixelInside( faceA, work,
                     [&]( int32 xA, int32 yA )
                     {
                         const int32 pixel = work.row( yA )[xA];
                         sum += pixel;
                         ++count;
                         result.saturatedPixels += pixel >= brightestUsable();
                     } );
    const float mean = count ? float( double( sum ) / count ) : 0;
    eim_FloatImage face;
    face.size( work.width(), work.height() );
    face.fill( 0 );
    eachPixelInside( faceA, work,
                     [&]( int32 xA, int32 yA ) { face.row( yA )[xA] = float( work.row( yA )[xA] ) - mean; } );
    fftE.forward( face, face ); // the magnitudes
    const eim_ByteImage& bands = bandMask();
    double energies[3] = {};
    for( int32 y = 0; y < face.height(); ++y )
        for( int32 x = 0; x < face.width(); ++x )
            energies[bands.row( y )[x]] += face.row( y )[x];
    const double others = energies[0] + energies[2];
    result.frequencyRatio = result.rangeBits && others > 0 ? float( energies[1] / others ) : 0;
}

void vfr_QualityFilter::findSaturation( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA,
                                        int32 nodeCountA ) const
{
    Result& result = *resultE;
    result.saturated =
        result.saturatedPixels > saturationAreaThresholdE && result.maximum > saturationIntensityThresholdE;
    result.nodeFlags.size( nodeCountA );
    result.nodeFlags.fill( !result.saturated );
    for( int32 i = 0; i < std::min( nodeCountA, graphA.nodeCount() ) && result.saturated; ++i )
    {
        int32 brightest = 0;
        eachPixelAround( graphA.node( i ), imageA, [&]( int32 pixelA ) { brightest = std::max( brightest, pixelA ); } );
        result.nodeFlags[i] = brightest <= brightestUsable();
    }
}

void vfr_QualityFilter::fillMask( const eim_ByteImage& imageA, const ets_FloatPolygon& faceA ) const
{
    eim_ByteImage& mask = resultE->mask;
    mask.size( imageA.width(), imageA.height() );
    mask.fill( 1 );
    if( !resultE->saturated )
        return;
    const ets_IntRect box( dcr().boundingBox() );
    eachPixelInside( faceA, imageA,
                     [&]( int32 xA, int32 yA )
                     {
                         const bool isInBox =
                             xA >= box.vecMin.x && xA <= box.vecMax.x && yA >= box.vecMin.y && yA <= box.vecMax.y;
                         if( isInBox && imageA.row( yA )[xA] > brightestUsable() )
                             mask.row( yA )[xA] = 0;
                     } );
}

void vfr_QualityFilter::inProcess() const
{
    const auto& image = dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    const auto& graph = dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    if( image.size() == 0 )
        ert_raiseError( "%s:\nthe image is empty", "void vfr_QualityFilter::inProcess() const" );
    const ets_FloatPolygon face = graph.convexHull();
    measureRange( image, face );

    egp_SpatialGraph refGraph = refGraphE.object<egp_SpatialGraph>();
    vfr_scaleGraph( refGraph, scaleFactorE );
    Result& result = *resultE;
    result.workImage.warp( image, egp_alt2D( graph, refGraph, ets_RIGID_MIRROR ), workWidthE, workWidthE );
    measureContrast( refGraph );
    measureSpectrum( refGraph.convexHull() );
    findSaturation( image, graph, refGraph.nodeCount() );
    result.quality =
        result.featureVariance > 0 ? float( double( result.frequencyRatio ) * 100 / result.featureVariance ) : 0;
    if( !outputsFurtherInfoE )
        return;
    result.outputGraph = refGraph;
    vfr_fitGraph( result.outputGraph, graph );
    fillMask( image, face );
}
