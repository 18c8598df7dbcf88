/*
 * Finds a roll by trying stored features at angles spread over the circle and keeping the most
 * active one. estimateRoll steps through 4 * n turns; turnedFeature makes the feature for each on
 * first use and keeps it for later calls.
 */
#include "vpf_RollEstimator.h"

#include "ebs_Fields.h"

#include <cfloat>

void vpf_RollEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature arr = ", featureArr );
}

const vpf_Feature& vpf_RollEstimator::turnedFeature( int32 indexA ) const
{
    // The index holds both feature and quarter: with 3 features, 7 is feature 1 turned by 2
    // quarters, 30 + 180 = 210 degrees.
    const int32 count = featureArr.size();
    turnedFeaturesE->resize( 4 * count );
    vpf_FeaturePtr& feature = ( *turnedFeaturesE )[indexA];
    if( !feature )
        feature = vpf_turned( featureArr.objectPtr( indexA % count ), indexA / count );
    return *feature;
}

float vpf_RollEstimator::estimateRoll( const uint32* iPatchA, int32 iWidthA, int32 patchWidthA, int32 patchHeightA,
                                       float invDevA, float rollMidDegA, float rollRangeDegA, float* actA ) const
{
    const int32 count = featureArr.size();
    const float step = float( 90.0 / count );
    float best = -FLT_MAX, roll = 0;
    for( int32 i = 0; i < 4 * count; ++i )
    {
        const float turn = float( i ) * step, angle = turn >= 180 ? turn - 360 : turn;
        // Measured round the circle: -170 and 170 are 340 apart, which counts as 20. The
        // comparison is strict, so a range of 0 tries nothing.
        const float apart = std::abs( angle - rollMidDegA );
        if( !( std::min( apart, std::abs( 360 - apart ) ) < rollRangeDegA * 0.5f ) )
            continue;
        const vpf_Feature& feature = turnedFeature( i );
        feature.checkFits( patchWidthA, patchHeightA );
        const float activity = feature.activity( iPatchA, iWidthA, invDevA );
        // On a tie the angle tried first stays.
        if( activity > best )
        {
            best = activity;
            roll = angle;
        }
    }
    if( actA )
        *actA = best;
    return roll;
}
