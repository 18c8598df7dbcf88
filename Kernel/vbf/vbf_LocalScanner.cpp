/*
 * Halves an image, turns it into bits, walks a patch over a region of them and gathers the places
 * where features answer best. assign() must come first: it runs startPhase(), createBitImage() and
 * setRegion(), and nextPhase() repeats these for another offset of the pixel pairs. The const
 * methods share their state in workE. A search feeds add() and then set() with activities, and
 * finish() turns place numbers into an image position.
 */
#include "vbf_LocalScanner.h"

#include "ebs_Fields.h"
#include "eim_Scaling.h"

#include <algorithm>
#include <cmath>
#include <limits>

void vbf_LocalScanner::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =  ", patchWidth );
    f( "patch height = ", patchHeight );
    f( "scale exp =    ", scaleExp );
    f.check( patchWidth >= 0 && patchHeight >= 0 && scaleExp >= 0 && scaleExp < 16, "a size is out of range" );
}

void vbf_LocalScanner::assign( const eim_ByteImage& imageA, const vbf_BitParam& bitParamA ) const
{
    workE->image = imageA;
    workE->bitParam = bitParamA;
    workE->phase = {};
    workE->asked = { 0, 0, imageA.width(), imageA.height() };
    startPhase();
}

// Counts phase.x up first, then phase.y, both below 1 << scaleExp: exponent 2 gives 16 phases.
bool vbf_LocalScanner::nextPhase() const
{
    ets_Int2DVec& phase = workE->phase;
    const int32 end = 1 << scaleExp;
    if( ++phase.x == end )
    {
        phase.x = 0;
        if( ++phase.y == end )
            return false;
    }
    startPhase();
    return true;
}

void vbf_LocalScanner::startPhase() const
{
    Work& work = *workE;
    work.halved = work.image;
    if( scaleExp > 0 )
        eim_halve( work.halved, work.phase.x, work.phase.y );
    // The phase goes into the first halving alone; it counts pixels of the unhalved image, as
    // position() adds it unscaled.
    for( int32 i = 1; i < scaleExp; ++i )
        eim_halve( work.halved );
    createBitImage();
}

void vbf_LocalScanner::createBitImage() const
{
    const char* const signature = "void vbf_LocalScanner::createBitImage() const";
    Work& work = *workE;
    if( work.bitParam.outerRadius > work.bitParam.innerRadius &&
        !vbf_BitImage::holdsBox( work.halved.width(), work.halved.height(), work.bitParam ) )
        ert_raiseError( "%s:\n image is too small", signature );
    work.bits.create( work.halved, 0, 0, work.bitParam, signature );
    // Passes a copy, since setRegion() writes work.asked; the region asked for thus outlives a new
    // phase or parameter.
    setRegion( ets_IntRect( work.asked ) );
}

void vbf_LocalScanner::setBitParam( const vbf_BitParam& bitParamA ) const
{
    if( workE->bitParam == bitParamA )
        return workE->walk.goToStart();
    workE->bitParam = bitParamA;
    createBitImage();
}

void vbf_LocalScanner::setRegion( const ets_IntRect& regionA ) const
{
    Work& work = *workE;
    work.asked = regionA;
    work.walk.start( work.halved.rect(), patchWidth, patchHeight );
    // Both edges round down to halved pixels: with exponent 1, x from 5 to 21 becomes 2 to 10.
    work.walk.setRegion( { regionA.vecMin.x >> scaleExp, regionA.vecMin.y >> scaleExp, regionA.vecMax.x >> scaleExp,
                           regionA.vecMax.y >> scaleExp } );
}

// The last place counts only if it is the first one, too.
static int32 places( int32 sizeA, int32 patchSizeA )
{
    // For a patch of 24, sizes 23, 24, 25 and 30 give 0, 1, 1 and 6.
    return sizeA < patchSizeA ? 0 : std::max( sizeA - patchSizeA, 1 );
}
int32 vbf_LocalScanner::columns() const
{
    return ::places( workE->walk.region().width(), patchWidth );
}
int32 vbf_LocalScanner::rows() const
{
    return ::places( workE->walk.region().height(), patchHeight );
}

void vbf_LocalScanner::goTo( int32 xA, int32 yA ) const
{
    const char* const signature = "void vbf_Scanner::goTo( int32 xA, int32 yA ) const";
    const ets_Int2DVec corner = workE->walk.region().vecMin;
    if( xA < corner.x || xA - corner.x >= columns() )
        ert_raiseError( "%s:\nxA out of range", signature );
    if( yA < corner.y || yA - corner.y >= rows() )
        ert_raiseError( "%s:\nyA out of range", signature );
    workE->walk.setPlace( { xA, yA } );
}
void vbf_LocalScanner::goToIndex( int32 placeA ) const
{
    workE->walk.setPlace( place( placeA ) );
}

ets_Int2DVec vbf_LocalScanner::place( int32 placeA ) const
{
    const ets_Int2DVec corner = workE->walk.region().vecMin;
    // At least 1, as a region without places would divide by zero. With 6 columns, place 14 is 2
    // right and 2 down from the corner.
    const int32 width = std::max( columns(), 1 );
    return { corner.x + placeA % width, corner.y + placeA / width };
}
ets_Float2DVec vbf_LocalScanner::position( int32 placeA ) const
{
    const ets_Int2DVec corner = place( placeA ), phase = workE->phase;
    return { float( ( corner.x << scaleExp ) + phase.x ), float( ( corner.y << scaleExp ) + phase.y ) };
}

ets_Float2DVec vbf_LocalScanner::halfPatch() const
{
    // The exponent may be -1, which a shift could not take: 24 bits give 12 pixels at scaleExp 0
    // and 48 at 2.
    return { std::ldexp( float( patchWidth ), scaleExp - 1 ), std::ldexp( float( patchHeight ), scaleExp - 1 ) };
}

void vbf_LocalScanInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "idx arr =  ", idxArr );
    f( "act arr =  ", actArr );
    f( "best idx = ", bestIdx );
    f( "best act = ", bestAct );
    f( "best lvl = ", bestLvl );
    f( "levels =   ", levels );
    f( "best pos = ", bestPos );
    f( "weighted best position = ", weightedBestPosition );
    f.check( idxArr.size() == actArr.size(), "each place has an activity" );
}

void vbf_LocalScanInfo::reset()
{
    idxArr.size( 0 );
    actArr.size( 0 );
    bestIdx = bestLvl = 0;
    bestAct = -std::numeric_limits<float>::max();
    levels = 1;
}

void vbf_LocalScanInfo::add( int32 placeA, float activityA )
{
    if( activityA > 0 )
    {
        idxArr.append( placeA );
        actArr.append( activityA );
    }
    // Rejected places stay out of the list but still compete for the best, which score() needs
    // when nothing is accepted.
    if( activityA > bestAct )
    {
        bestAct = activityA;
        bestIdx = placeA;
        bestLvl = 0;
    }
}

void vbf_LocalScanInfo::set( int32 levelA, int32 indexA, float activityA )
{
    // A later level replaces the best of an earlier one even with a lower activity.
    if( bestLvl < levelA || activityA > bestAct )
    {
        bestAct = activityA;
        bestIdx = idxArr[indexA];
        bestLvl = levelA;
    }
    // Marked, not removed, so that the other indices hold until finish(); the mark comes after
    // idxArr[indexA] was read for the best.
    if( !( activityA > 0 ) )
        idxArr[indexA] = -1;
}

void vbf_LocalScanInfo::finish( int32 levelA, const vbf_LocalScanner& scannerA )
{
    int32 left = 0;
    for( int32 i = 0; i < idxArr.size(); ++i )
        if( idxArr[i] >= 0 )
        {
            idxArr[left] = idxArr[i];
            actArr[left++] = actArr[i];
        }
    idxArr.size( left );
    actArr.size( left );
    levels = levelA + 1;

    // Uses the scanner's current phase, so finish() has to come before nextPhase().
    bestPos = scannerA.position( bestIdx );
    if( weightedBestPosition && left )
    {
        float sum = 0, doubt = 1;
        ets_Float2DVec place;
        for( int32 i = 0; i < left; ++i )
        {
            place += scannerA.position( idxArr[i] ) *= actArr[i];
            sum += actArr[i];
            doubt *= 1 - actArr[i];
        }
        bestPos = place *= 1 / sum;
        // Activities 0.5 and 0.5 give 1 - 0.5 * 0.5 = 0.75.
        bestAct = 1 - doubt;
    }
    bestPos += scannerA.halfPatch();
}

float vbf_LocalScanInfo::score() const
{
    // With 4 levels, -0.5 at level 2 scores 2.5 / 4 - 1 = -0.375, and at level 1 it scores -0.625.
    return bestAct > 0 ? bestAct : float( ( bestLvl + double( bestAct ) + 1 ) / levels - 1 );
}
