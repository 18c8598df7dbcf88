/*
 * Steps a window of fixed size over a picture that shrinks from scale to scale, and has features
 * judge it by means of two tables of sums. assign() comes first: it takes the region, starts the
 * scales and builds tables and walk. nextScale() and goToScale() later replace image, tables and
 * walk together, so that a window and its sums belong to the same scale. The methods are const,
 * yet they change the shared workE: threads cannot use one scanner at the same time.
 */
#include "vpf_SatScanner.h"

#include "ebs_Fields.h"
#include "eim_Scaling.h"
#include "ert_Clones.h"
#include "vpf_Feature.h"
#include "vpf_RollEstimator.h"

#include <limits>

void vpf_SatScanner::fields( ebs_Fields& f )
{
    // workE is not stored, so a scanner that was read needs assign() before it can scan.
    f.version( record(), 100 );
    f( "patch width =   ", patchWidth );
    f( "patch height =  ", patchHeight );
    f( "min scale =     ", minScale );
    f( "max scale =     ", maxScale );
    f( "scale step =    ", scaleStep );
    f( "border width =  ", borderWidth );
    f( "border height = ", borderHeight );
}

vde_ScaledImage::Settings vpf_SatScanner::scalesFrom( float scaleA ) const
{
    // The last two values ask for one pixel more than the window: with a window of 24 and an image
    // 96 high, the scales end below 96 / 25 = 3.84.
    return { scaleA, maxScale, scaleStep, borderWidth, borderHeight, 128, patchWidth + 1, patchHeight + 1 };
}

std::vector<float> vpf_SatScanner::scales( int32 widthA, int32 heightA ) const
{
    return vde_ScaledImage::scales( scalesFrom( minScale ), widthA, heightA, record() );
}

void vpf_SatScanner::assign( const eim_ByteImage& imageA, const ets_IntRect& regionA, float scaleA ) const
{
    vde_ScaledImage& scaled = workE->scaled;
    // An empty region means the whole image. A copied one has its own origin, so callers must add
    // its corner to the positions they get.
    if( regionA.isEmpty() )
        scaled.source = imageA;
    else
        scaled.source.copy( imageA, regionA );
    scaled.start( scalesFrom( scaleA ), record() );
    createTables();
}

void vpf_SatScanner::createTables() const
{
    eim_integrate( workImage(), workE->sums, workE->squares );
    workE->walk.start( workImage().rect(), patchWidth, patchHeight );
}

bool vpf_SatScanner::nextScale() const
{
    const bool isThere = workE->scaled.next();
    if( isThere )
        createTables();
    return isThere;
}

bool vpf_SatScanner::goToScale( float scaleA ) const
{
    // The old scale has to be compared before goTo() changes it. At the same scale the tables and
    // a scan region stay as they are.
    const bool isNew = scaleA != workE->scaled.scale(), isThere = workE->scaled.goTo( scaleA );
    if( isNew && isThere )
        createTables();
    return isThere;
}

bool vpf_SatScanner::goToPos( const ets_Float3DVec& posA ) const
{
    int32 x, y;
    // The scale goes first, for toWorkPosition() converts with the current one.
    if( !goToScale( posA.z ) )
        return false;
    toWorkPosition( ets_xy( posA ), x, y );
    return goTo( x, y );
}

void vpf_SatScanner::toWorkPosition( const ets_Float2DVec& posA, int32& xA, int32& yA ) const
{
    const ets_Int2DVec position = workE->scaled.position( posA );
    xA = position.x;
    yA = position.y;
}

ets_Float3DVec vpf_SatScanner::currentUls() const
{
    return workE->scaled.sourceUls( place().x, place().y );
}

int32 vpf_SatScanner::scanArea() const
{
    return workE->walk.columns() * workE->walk.rows();
}

vpf_Window vpf_SatScanner::window( int32 xA, int32 yA ) const
{
    return { workE->sums, workE->squares, xA, yA, patchWidth, patchHeight };
}

float vpf_SatScanner::activityAt( const vpf_Feature& featureA, float minVarA ) const
{
    featureA.checkFits( patchWidth, patchHeight );
    const vpf_Window shown = window( place().x, place().y );
    // Strictly above: a window of equal pixels has variance 0 and gets -1 even if minVarA is 0, so
    // that no division by zero follows.
    return shown.variance > minVarA ? featureA.activity( shown.corner, workE->sums.width(), shown.invDev() ) : -1;
}

// 1 / the standard deviation of windows side by side, or 0 for those with too little contrast.
ERT_CLONES static void rowInvDevs( const uint32* sumsA, const uint32* squaresA, int64 belowA, int32 widthA,
                                   float pixelsA, float minVarA, int32 countA, float* __restrict invDevsA )
{
    // No branch and one step a loop: so they become vectors. Divided by infinity, all is 0.
    constexpr float infinity = std::numeric_limits<float>::infinity();
    for( int32 i = 0; i < countA; ++i )
    {
        const float variance = vpf_scaledVariance( vpf_windowSum( sumsA + i, belowA, widthA ),
                                                   vpf_windowSum( squaresA + i, belowA, widthA ), pixelsA );
        invDevsA[i] = variance > minVarA ? variance : infinity;
    }
    for( int32 i = 0; i < countA; ++i )
        invDevsA[i] = vpf_invDev( invDevsA[i], pixelsA );
}

const float* vpf_SatScanner::rowActivities( const Features& featuresA, float minVarA ) const
{
    Work& work = *workE;
    const int32 count = work.walk.columns();
    // A whole row of windows is read from place() on, so the walk must stand in the first column.
    const uint32* const sums = vpf_tableAt( work.sums, place().x, place().y );
    const float pixels = float( patchWidth ) * float( patchHeight );
    work.invDevs.size( count );
    work.activities.size( count * int32( featuresA.size() ) );
    // The third argument leads from the top edge of a window to its bottom edge in the table: 24
    // rows of 200 entries are 4800.
    rowInvDevs( sums, vpf_tableAt( work.squares, place().x, place().y ), int64( patchHeight ) * work.sums.width(),
                patchWidth, pixels, minVarA, count, work.invDevs.data() );
    float* activities = work.activities.data();
    for( const vpf_Feature* const feature : featuresA )
    {
        feature->checkFits( patchWidth, patchHeight );
        feature->activities( sums, work.sums.width(), work.invDevs.data(), count, activities );
        // Feature k begins at k * count, which scan() relies on: with 40 columns, position 3 of
        // the second feature is entry 43. The next call reuses the buffer.
        activities += count;
    }
    return work.activities.data();
}

float vpf_SatScanner::angDeg( const vpf_RollEstimator& estimatorA, int32 xA, int32 yA, float rollMidDegA,
                              float rollRangeDegA, float* activityA ) const
{
    const Work& work = *workE;
    // The place is given by the caller and not by the walk, so it is checked here.
    if( xA < 0 || yA < 0 || xA > workImage().width() - patchWidth || yA > workImage().height() - patchHeight )
        ert_raiseError( "%s:\nxA (%i) or yA (%i) out of range",
                        "float vpf_SatScanner::angDeg( const vpf_RollEstimator& estimatorA, int32 xA, int32 yA, float "
                        "rollMidDegA, float rollRangeDegA )",
                        xA, yA );
    const vpf_Window shown = window( xA, yA );
    return estimatorA.estimateRoll( shown.corner, work.sums.width(), patchWidth, patchHeight, shown.invDev(),
                                    rollMidDegA, rollRangeDegA, activityA );
}
