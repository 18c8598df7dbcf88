/*
 * Seeks each node's cue on a grid around its position and reports the best similarity with the way
 * there. With a given graph and image, or for a single node, scan compares the whole grid. With
 * the held pair and the cache in use, rescan keeps a Window per node in windowsE and computes only
 * what the last one did not cover. That holds only as long as graph and image stay the same, so
 * both assign methods empty windowsE. The sim methods are not overridden and do not scan.
 */
#include "evc_ScanDispGraphImageRelator.h"

#include "ebs_Fields.h"
#include "ege_Cluster2D.h"
#include "ets_Float2DVecArr.h"

void evc_ScanDispGraphImageRelator::fields( ebs_Fields& f )
{
    Base::fields( f );
    const int32 version = f.version( record(), 101, ebs_NAMED );
    f( "scan width = ", scanWidthE );
    f( "scan step =  ", scanStepE );
    // Version 100 has no such field, and useCacheE stays as it was.
    if( version > 100 )
        f( "use cache = ", useCacheE );
    // Without a width nothing is scanned, so the step does not matter then.
    if( !f.reading() || !( scanWidthE > 0 ) )
        return;
    f.check( scanStepE > 0, "the step of a scan must be above 0" );
    // Bounds the work to 256 * 256 comparisons a node, besides the one at the position.
    f.check( scanWidthE / scanStepE <= 256, "a scan takes at most 256 steps a side" );
}

namespace
{

// The position that fits best so far.
struct Best
{
    void offer( float simA, float xA, float yA )
    {
        // Written so that an equal similarity, or one that is not a number, does not replace the
        // best.
        if( !( simA > sim ) )
            return;
        sim = simA;
        position = { xA, yA };
    }
    float sim;
    ets_Float2DVec position;
};

} // namespace

// Goes from the one to the other, unless the step is too small for numbers of that size.
template<class Body>
static void eachStep( float firstA, float endA, float stepA, const Body& bodyA )
{
    // The end is left out: from 3.5 to 6.5 by 1 the values are 3.5, 4.5 and 5.5. Starting last at
    // endA lets the first value pass; later, value equals last when adding the step no longer
    // changes it, which would otherwise loop forever.
    for( float value = firstA, last = endA; value < endA && value != last; value += stepA )
    {
        bodyA( value );
        last = value;
    }
}

static ets_Float2DVec moved( const ets_Float2DVec& posA, double distanceA )
{
    return { float( posA.x + distanceA ), float( posA.y + distanceA ) };
}

float evc_ScanDispGraphImageRelator::scan( const evc_Cue& cueA, const evc_CueImage& imageA, const ets_Float2DVec& posA,
                                           ets_Float2DVec& vecA ) const
{
    // The position is compared on its own because it need not be on the grid: around 5 a width of
    // 3 gives 3.5, 4.5 and 5.5.
    Best best{ imageA.sim( cueA, posA.x, posA.y ), posA };
    const ets_Float2DVec first = moved( posA, -scanWidthE / 2.0 ), end = moved( posA, scanWidthE / 2.0 );
    const auto scanRow = [&]( float yA )
    { eachStep( first.x, end.x, scanStepE, [&]( float xA ) { best.offer( imageA.sim( cueA, xA, yA ), xA, yA ); } ); };
    eachStep( first.y, end.y, scanStepE, scanRow );
    vecA = ets_float2DVecDiff( best.position, posA );
    return best.sim;
}

// Scans the window of that position. What the last one covered is taken from there.
void evc_ScanDispGraphImageRelator::rescan( const evc_Cue& cueA, const ets_Float2DVec& posA, Window& windowA ) const
{
    const ets_Float2DVec first = moved( posA, -scanWidthE / 2.0 );
    ets_Int2DVec origin;
    origin.import( first, ebs_NEAREST );
    const int32 dx = origin.x - windowA.origin.x, dy = origin.y - windowA.origin.y;
    // A best similarity of 0 counts as no window, so such a node is scanned in full again.
    const bool isScanned = windowA.sim != 0;
    if( isScanned && dx == 0 && dy == 0 )
        return;

    // As many pixels as eachStep would visit with step 1: a width of 2.5 gives 3.
    const int32 width = ebs_toInt32( std::ceil( scanWidthE ) );
    const auto isInside = [width]( int32 indexA ) { return indexA >= 0 && indexA < width; };
    const auto index = [width]( int32 rowA, int32 columnA )
    { return size_t( rowA ) * size_t( width ) + size_t( columnA ); };
    std::vector<float> sims( index( width, 0 ) );
    Best best{ image().sim( cueA, posA.x, posA.y ), posA };
    // Rows outside and columns inside, as in scan, so that equal similarities are decided alike.
    for( int32 row = 0; row < width; ++row )
        for( int32 column = 0; column < width; ++column )
        {
            const float x = first.x + float( column ), y = first.y + float( row );
            // A pixel of the new window was at row + dy and column + dx in the old one. With width
            // 3 and dx = 1, columns 0 and 1 come from the old 1 and 2, and column 2 is computed.
            const bool isKnown = isScanned && isInside( row + dy ) && isInside( column + dx );
            const float sim = isKnown ? windowA.sims[index( row + dy, column + dx )] : image().sim( cueA, x, y );
            sims[index( row, column )] = sim;
            best.offer( sim, x, y );
        }
    // Replaced only now, since the loop still reads the old similarities.
    windowA = { origin, ets_float2DVecDiff( best.position, posA ), best.sim, std::move( sims ) };
}

float evc_ScanDispGraphImageRelator::disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA,
                                           const evc_CueImage& imageA, ets_Float2DVecArr& vecArrA,
                                           ebs_FloatArr& simArrA ) const
{
    const evc_CueCollection& cues = graphA.cueCollection();
    // The cue needs no check of its own here, as eachNode checks the count before the first call.
    const auto scanNode = [&]( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA )
    { return scan( cues.cue( nodeA ), imageA, posA, vecA ); };
    return eachNode( graphA, clusterA, scanNode, vecArrA, simArrA );
}

void evc_ScanDispGraphImageRelator::assign( const evc_CueGraphPtr& cueGraphPtrA ) const
{
    Base::assign( cueGraphPtrA );
    windowsE->clear();
}

void evc_ScanDispGraphImageRelator::assign( const evc_CueImagePtr& cueImagePtrA ) const
{
    Base::assign( cueImagePtrA );
    windowsE->clear();
}

float evc_ScanDispGraphImageRelator::disp( const ege_Cluster2D& clusterA, ets_Float2DVecArr& vecArrA,
                                           ebs_FloatArr& simArrA ) const
{
    // Windows can share pixels only if they lie whole pixels apart and the image knows nothing
    // finer. Otherwise the base class calls the disp above with the held pair, which scans in
    // full.
    if( !useCacheE || scanStepE != 1 || !( scanWidthE > 0 ) || image().subPixelPrecision() )
        return Base::disp( clusterA, vecArrA, simArrA );
    const evc_CueCollection& cues = graph().cueCollection();
    // Keeps the windows there are and adds empty ones. It must come before the loop, which takes
    // references into the vector.
    windowsE->resize( size_t( cues.count() ) );
    const auto rescanNode = [&]( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA )
    {
        Window& window = ( *windowsE )[size_t( nodeA )];
        rescan( cues.cue( nodeA ), posA, window );
        vecA = window.disp;
        return window.sim;
    };
    return eachNode( graph(), clusterA, rescanNode, vecArrA, simArrA );
}

float evc_ScanDispGraphImageRelator::disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const
{
    return scan( nodeCue( nodeA ), image(), posA, vecA );
}
