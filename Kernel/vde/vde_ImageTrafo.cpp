/*
 * Both forms of process in the base class only raise an error, and its handles accepts no pair of
 * classes, so a subclass has to override what it supports. In the downscaling subclass the form
 * without an output graph runs the other one, which does the work. That one checks the factor,
 * settles the region, shrinks the pixels as grey or as RGB bytes, and then moves and scales the
 * graph by the same region and factor.
 */
#include "vde_ImageTrafo.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_RGBByteImage.h"
#include "vde_Scan.h"

bool vde_ImageTrafo::handles( const ebs_ClassId&, const ebs_ClassId& ) const
{
    return false;
}
void vde_ImageTrafo::process( const eim_Image&, const egp_SpatialGraph&, eim_Image& ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s",
                    "void vde_ImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, "
                    "eim_Image& outImageA ) const",
                    classId().name() );
}
void vde_ImageTrafo::process( const eim_Image&, const egp_SpatialGraph&, eim_Image&, egp_SpatialGraph& ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s",
                    "void vde_ImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, "
                    "eim_Image& outImageA, egp_SpatialGraph& outGraphA ) const",
                    classId().name() );
}

void vde_DownscaleImageTrafo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "region = ", region );
            f( "factor = ", factor );
        } );
}

bool vde_DownscaleImageTrafo::handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const
{
    // Both classes have to be of the same kind: grey to grey or RGB to RGB, never a mix.
    const auto areBoth = [&]( const ebs_ClassId& classIdA )
    { return inClassA.isKindOf( classIdA ) && outClassA.isKindOf( classIdA ); };
    return areBoth( eim_ByteImage::record() ) || areBoth( eim_RGBByteImage::record() );
}

void vde_DownscaleImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA,
                                       eim_Image& outImageA ) const
{
    // The other form needs a graph to write to; this one is thrown away.
    egp_SpatialGraph graph;
    process( inImageA, inGraphA, outImageA, graph );
}

// The mean of a block of samples, of which neighbours are samplesA apart.
static uint8 blockMean( const uint8* blockA, int32 factorA, int32 samplesA, int64 rowA )
{
    // With 255 in all samples, a 32 bit sum would overflow from a factor of 2902 on.
    int64 sum = 0;
    for( int32 y = 0; y < factorA; ++y )
        for( int32 x = 0; x < factorA; ++x )
            sum += blockA[y * rowA + x * samplesA];
    // The 2 added is half the divisor, so halves round up: a sum of 10 gives 12 >> 2 = 3 for a
    // mean of 2.5.
    if( factorA == 2 )
        return uint8( ( sum + 2 ) >> 2 );
    return uint8( ebs_round( float( sum ) * float( 1.0 / ( double( factorA ) * factorA ) ) ) );
}

// The pixels have as many bytes as samples.
template<class Image>
static bool shrink( const eim_Image& inImageA, const ets_IntRect& rectA, int32 factorA, eim_Image& outImageA )
{
    // A null here means another image class. Returning false before anything is written lets the
    // caller try the next format.
    const auto* const in = ebs_as<Image>( &inImageA );
    auto* const out = ebs_as<Image>( &outImageA );
    if( !in || !out )
        return false;
    constexpr int32 samples = sizeof( typename Image::value_type );
    // The input may be the same object as the output, so the result grows apart from it and is
    // assigned once all blocks are read.
    Image result;
    // The division drops columns and rows that fill no whole block: a width of 5 at factor 2 gives
    // 2 pixels.
    result.size( rectA.width() / factorA, rectA.height() / factorA );
    for( int32 y = 0; y < result.height(); ++y )
    {
        const auto* const blocks =
            reinterpret_cast<const uint8*>( in->row( rectA.vecMin.y + y * factorA ) + rectA.vecMin.x );
        auto* const means = reinterpret_cast<uint8*>( result.row( y ) );
        // i counts samples, not pixels: with 3 samples and factor 2, i = 4 is sample 1 of pixel 1
        // and its block starts at 1 * 2 * 3 + 1 = 7. Rows are stepped by the width of the whole
        // input, as the blocks lie in it and not in a copy of the region.
        for( int32 i = 0; i < result.width() * samples; ++i )
            means[i] = blockMean( blocks + int64( i / samples ) * factorA * samples + i % samples, factorA, samples,
                                  int64( in->width() ) * samples );
    }
    *out = result;
    return true;
}

void vde_DownscaleImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA,
                                       eim_Image& outImageA, egp_SpatialGraph& outGraphA ) const
{
    const char* const signature =
        "void vde_DownscaleImageTrafo::process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, "
        "eim_Image& outImageA, egp_SpatialGraph& outGraphA ) const";
    // This has to come before shrink, which divides by the factor.
    if( factor < 1 )
        ert_raiseError( "%s:\nfactorE (%i) must be larger 0", signature, factor );
    // Settled before shrink may overwrite the input; the graph below needs the same corner.
    const ets_IntRect rect = vde_searchedRegion( region, inImageA );
    if( !shrink<eim_ByteImage>( inImageA, rect, factor, outImageA ) &&
        !shrink<eim_RGBByteImage>( inImageA, rect, factor, outImageA ) )
        ert_raiseError( "%s:\ncannot handle image formats (%s) --> (%s)", signature, inImageA.classId().name(),
                        outImageA.classId().name() );

    // The corner is taken off before scaling: with a region from x = 3 and factor 2, a node at 7
    // goes to ( 7 - 3 ) / 2 = 2. After an error above, the output graph is still untouched.
    outGraphA = inGraphA;
    outGraphA.translate( { float( -rect.vecMin.x ), float( -rect.vecMin.y ), 0 } );
    outGraphA.scale( float( 1.0 / factor ), {}, outGraphA );
}
