#include "vpf_Sequence.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

void vpf_Sequence::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature arr =  ", featureArr );
    f( "acc thr arr =  ", accThrArr );
    f( "rej thr arr =  ", rejThrArr );
    patchFields( f );
    f( "normalized output = ", normalizedOutput );
}

float vpf_Sequence::activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const
{
    // How far a sum went beyond a threshold, from 0 to below 1.
    const auto excess = []( float distanceA ) { return float( 1 - std::exp( double( -distanceA ) ) ); };
    if( featureArr.size() == 0 )
        return 0;
    float sum = 0;
    for( int32 i = 0; i < featureArr.size(); ++i )
    {
        const auto& feature = featureArr[i].object<vpf_Feature>();
        feature.checkFits( patchWidthE, patchHeightE );
        sum += feature.activity( patchA, imageWidthA, avgA, invDevA );
        if( i < rejThrArr.size() && sum < rejThrArr[i] )
            return normalizedOutput ? -0.5f - excess( rejThrArr[i] - sum ) : sum;
        if( i < accThrArr.size() && sum >= accThrArr[i] )
            return normalizedOutput ? excess( sum - accThrArr[i] ) + 0.5f : sum;
    }
    return normalizedOutput ? float( ebs_tanhHalf( sum ) * 0.5 ) : sum;
}
