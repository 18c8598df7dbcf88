#include "vpf_SatScanner.h"

#include "ebs_Fields.h"
#include "eim_Clones.h"
#include "eim_Scaling.h"
#include "vpf_Feature.h"
#include "vpf_RollEstimator.h"

void vpf_SatScanner::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =   ", patchWidth );
    f( "patch height =  ", patchHeight );
    f( "min scale =     ", minScale );
    f( "max scale =     ", maxScale );
    f( "scale step =    ", scaleStep );
    f( "border width =  ", borderWidth );
    f( "border height = ", borderHeight );
}

void vpf_SatScanner::assign( const eim_ByteImage& imageA, const ets_IntRect& regionA ) const
{
    vde_ScaledImage& scaled = workE->scaled;
    if( regionA.isEmpty() )
        scaled.source = imageA;
    else
        scaled.source.copy( imageA, regionA );
    scaled.start( { minScale, maxScale, scaleStep, borderWidth, borderHeight, 128, patchWidth + 1, patchHeight + 1 },
                  record() );
    createTables();
}

void vpf_SatScanner::createTables() const
{
    eim_integrate( workImage(), workE->sums, workE->squares );
    resetPosition();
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
    const bool isNew = scaleA != workE->scaled.scale(), isThere = workE->scaled.goTo( scaleA );
    if( isNew && isThere )
        createTables();
    return isThere;
}

void vpf_SatScanner::resetPosition() const
{
    workE->x = workE->y = 0;
}

bool vpf_SatScanner::nextRow() const
{
    if( workE->y + 1 >= workImage().height() - patchHeight )
        return false;
    workE->x = 0;
    ++workE->y;
    return true;
}

bool vpf_SatScanner::nextPosition( int32 stepA ) const
{
    Work& work = *workE;
    if( work.x + stepA < workImage().width() - patchWidth )
    {
        work.x += stepA;
        return true;
    }
    if( work.y + stepA >= workImage().height() - patchHeight )
        return false;
    work.x = 0;
    work.y += stepA;
    return true;
}

bool vpf_SatScanner::goTo( int32 xA, int32 yA ) const
{
    if( xA < 0 || yA < 0 || xA > workImage().width() - patchWidth || yA >= workImage().height() - patchHeight )
        return false;
    workE->x = xA;
    workE->y = yA;
    return true;
}

bool vpf_SatScanner::goToPos( const ets_Float3DVec& posA ) const
{
    int32 x, y;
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
    return workE->scaled.sourceUls( workE->x, workE->y );
}

int32 vpf_SatScanner::scanArea() const
{
    return std::max( workImage().width() - patchWidth, 0 ) * std::max( workImage().height() - patchHeight, 0 );
}

// Tables are of int32, but hold sums that wrap around as unsigned numbers do.
static const uint32* at( const eim_IntImage& tableA, int32 xA, int32 yA )
{
    return reinterpret_cast<const uint32*>( tableA.row( yA ) ) + xA;
}

// The sum over the window at the table's position, whose lower corners are that far below.
static inline uint32 windowSum( const uint32* tableA, int64 belowA, int32 widthA )
{
    return tableA[0] - tableA[widthA] - tableA[belowA] + tableA[belowA + widthA];
}

// The variance of a window, times the square of the number of its pixels.
static inline float scaledVariance( uint32 sumA, uint32 squaresA, float pixelsA )
{
    return float( squaresA ) * pixelsA - float( sumA ) * float( sumA );
}

static inline float invDev( float varianceA, float pixelsA )
{
    return float( pixelsA / std::sqrt( double( varianceA ) ) );
}

const uint32* vpf_SatScanner::window( int32 xA, int32 yA, float& varianceA ) const
{
    const int64 below = int64( patchHeight ) * workE->sums.width();
    const uint32* const corner = at( workE->sums, xA, yA );
    varianceA = scaledVariance( windowSum( corner, below, patchWidth ),
                                windowSum( at( workE->squares, xA, yA ), below, patchWidth ), pixelCount() );
    return corner;
}

float vpf_SatScanner::activityAt( const vpf_Feature& featureA, float minVarA ) const
{
    featureA.checkFits( patchWidth, patchHeight );
    float variance;
    const uint32* const corner = window( workE->x, workE->y, variance );
    return variance > minVarA ? featureA.activity( corner, workE->sums.width(), invDev( variance, pixelCount() ) ) : -1;
}

// 1 / the standard deviation of windows side by side, or 0 for those with too little contrast.
EIM_CLONES static void rowInvDevs( const uint32* sumsA, const uint32* squaresA, int64 belowA, int32 widthA,
                                   float pixelsA, float minVarA, int32 countA, float* __restrict invDevsA )
{
    for( int32 i = 0; i < countA; ++i )
    {
        const float variance = scaledVariance( windowSum( sumsA + i, belowA, widthA ),
                                               windowSum( squaresA + i, belowA, widthA ), pixelsA );
        invDevsA[i] = variance > minVarA ? invDev( variance, pixelsA ) : 0;
    }
}

const ebs_FloatArr& vpf_SatScanner::rowActivities( const vpf_Feature& featureA, float minVarA ) const
{
    featureA.checkFits( patchWidth, patchHeight );
    Work& work = *workE;
    const int32 count = workImage().width() - patchWidth;
    const uint32* const sums = at( work.sums, 0, work.y );
    work.invDevs.size( count );
    work.activities.size( count );
    rowInvDevs( sums, at( work.squares, 0, work.y ), int64( patchHeight ) * work.sums.width(), patchWidth, pixelCount(),
                minVarA, count, work.invDevs.data() );
    featureA.activities( sums, work.sums.width(), work.invDevs.data(), count, work.activities.data() );
    return work.activities;
}

float vpf_SatScanner::angDeg( const vpf_RollEstimator& estimatorA, int32 xA, int32 yA, float rollMidDegA,
                              float rollRangeDegA, float* activityA ) const
{
    const Work& work = *workE;
    if( xA < 0 || yA < 0 || xA > workImage().width() - patchWidth || yA > workImage().height() - patchHeight )
        ert_raiseError( "%s:\nxA (%i) or yA (%i) out of range",
                        "float vpf_SatScanner::angDeg( const vpf_RollEstimator& estimatorA, int32 xA, int32 yA, float "
                        "rollMidDegA, float rollRangeDegA )",
                        xA, yA );
    float variance;
    const uint32* const corner = window( xA, yA, variance );
    return estimatorA.estimateRoll( corner, work.sums.width(), patchWidth, patchHeight,
                                    variance > 0 ? invDev( variance, pixelCount() ) : 0, rollMidDegA, rollRangeDegA,
                                    activityA );
}
