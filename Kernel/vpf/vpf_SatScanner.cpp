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
    const char* const signature =
        "void vpf_SatScanner::assign( const eim_ByteImage& imageA, const ets_IntRect& regionA ) const";
    if( !( minScale >= 1 ) )
        ert_raiseError( "%s:\nminScaleE == %f < 1.0 is not allowed", signature, double( minScale ) );
    if( patchWidth < 0 || patchHeight < 0 || borderWidth < 0 || borderHeight < 0 )
        ert_raiseError( "%s:\nthe patch or the border is smaller than nothing", signature );
    // Such settings only come from damaged data, and a search with them would not end.
    if( scaleStep > 1 && scaleStep < 1.01f )
        ert_raiseError( "%s:\nscaleStepE == %g is too small", signature, double( scaleStep ) );
    if( borderWidth > 1000 )
        ert_raiseError( "%s:\nborderWidthE == %i is too large", signature, borderWidth );

    Work& work = *workE;
    if( regionA.isEmpty() )
        work.source = imageA;
    else
        work.source.copy( imageA, regionA );
    const int32 width = work.source.width(), height = work.source.height();
    work.scale = minScale;
    work.scaleLimit =
        std::min( float( height ) / ( float( patchHeight ) + 1 ), float( width ) / ( float( patchWidth ) + 1 ) );
    if( maxScale >= 0 )
        work.scaleLimit = std::min( work.scaleLimit, maxScale );
    work.octave = 0;
    createWorkImage();
}

// Shrinks the region to the scale: by halves, and by what is left between 1 and 2.
void vpf_SatScanner::createWorkImage() const
{
    if( borderHeight > 31 )
        ert_raiseError( "%s:\n borderHeightE >= 32", "void vpf_SatScanner::createWorkImage() const" );
    Work& work = *workE;
    while( work.scale > std::ldexp( 1.0f, work.octave + 1 ) && work.source.size() > 0 )
    {
        eim_halve( work.source );
        ++work.octave;
    }
    eim_resample( work.source, std::ldexp( work.scale, -work.octave ), work.image, work.rowBuf, borderWidth,
                  borderHeight, 128 );
    eim_integrate( work.image, work.sums, work.squares );
    resetPosition();
}

bool vpf_SatScanner::nextScale() const
{
    const float next = scaleStep * workE->scale;
    return next > workE->scale && next < workE->scaleLimit && goToScale( next );
}

bool vpf_SatScanner::goToScale( float scaleA ) const
{
    if( scaleA == workE->scale )
        return true;
    if( scaleA < workE->scale )
        ert_raiseError( "%s:\nscaleA < scaleE: This function can only handle increasing scales",
                        "void goToScale( float scaleA ) const" );
    if( !( scaleA <= workE->scaleLimit ) )
        return false;
    workE->scale = scaleA;
    createWorkImage();
    return true;
}

void vpf_SatScanner::resetPosition() const
{
    workE->x = workE->y = 0;
}

bool vpf_SatScanner::nextRow() const
{
    if( workE->y + 1 >= workE->image.height() - patchHeight )
        return false;
    workE->x = 0;
    ++workE->y;
    return true;
}

bool vpf_SatScanner::nextPosition( int32 stepA ) const
{
    Work& work = *workE;
    if( work.x + stepA < work.image.width() - patchWidth )
    {
        work.x += stepA;
        return true;
    }
    if( work.y + stepA >= work.image.height() - patchHeight )
        return false;
    work.x = 0;
    work.y += stepA;
    return true;
}

bool vpf_SatScanner::goTo( int32 xA, int32 yA ) const
{
    if( xA < 0 || yA < 0 || xA > workE->image.width() - patchWidth || yA >= workE->image.height() - patchHeight )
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
    xA = borderWidth + int16( ebs_round( posA.x / workE->scale ) );
    yA = borderHeight + int16( ebs_round( posA.y / workE->scale ) );
}

ets_Float3DVec vpf_SatScanner::currentUls() const
{
    return { float( workE->x - borderWidth ) * workE->scale, float( workE->y - borderHeight ) * workE->scale,
             workE->scale };
}

int32 vpf_SatScanner::scanArea() const
{
    return std::max( workE->image.width() - patchWidth, 0 ) * std::max( workE->image.height() - patchHeight, 0 );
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
    const int32 count = work.image.width() - patchWidth;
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
    if( xA < 0 || yA < 0 || xA > work.image.width() - patchWidth || yA > work.image.height() - patchHeight )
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
