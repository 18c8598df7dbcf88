/*
 * Computes how strongly two vectors relate, as a dot product, a Gaussian of their distance or a
 * Fermi function of their dot product. The Gaussian is read from a table with linear
 * interpolation, and the Fermi function calls std::exp. Each relation takes its length from the
 * first vector, so the second must be at least as long.
 */
#include "est_Kernel.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ebs_Number.h"

#include <cmath>

void est_IdentityKernel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

float est_IdentityKernel::relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const
{
    return ebs_dotProduct( vec1A.data(), vec2A.data(), vec1A.size() );
}

// Label and order are the text format: a sigma of 2 is read from "est_GaussianKernel 1.00 sigma =
// 2", where 1.00 is the version 100.
void est_GaussianKernel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "sigma = ", sigmaE );
}

// exp( -k / 8 ), with six digits
// clang-format off
static constexpr float table[] = {
    1, 0.882497f, 0.778801f, 0.687289f, 0.606531f, 0.535261f, 0.472367f, 0.416862f,
    0.367879f, 0.324652f, 0.286505f, 0.25284f, 0.22313f, 0.196912f, 0.173774f, 0.153355f,
    0.135335f, 0.119433f, 0.105399f, 0.0930145f, 0.082085f, 0.0724398f, 0.0639279f, 0.0564161f,
    0.0497871f, 0.0439369f, 0.0387742f, 0.0342181f, 0.0301974f, 0.0266491f, 0.0235177f, 0.0207543f,
    0.0183156f, 0.0161635f, 0.0142642f, 0.0125881f, 0.011109f, 0.00980366f, 0.0086517f, 0.00763509f,
    0.00673795f, 0.00594622f, 0.00524752f, 0.00463092f, 0.00408677f, 0.00360656f, 0.00318278f, 0.00280879f,
    0.00247875f, 0.00218749f, 0.00193045f, 0.00170362f, 0.00150344f, 0.00132678f, 0.00117088f, 0.0010333f,
    0.000911882f, 0.000804733f, 0.000710174f, 0.000626727f, 0.000553084f, 0.000488095f, 0.000430743f, 0.000380129f,
    0.000335463f, 0.000296045f, 0.000261259f, 0.00023056f, 0.000203468f, 0.00017956f, 0.000158461f, 0.000139842f,
    0.00012341f, 0.000108909f, 9.61117e-05f, 8.48182e-05f, 7.48518e-05f, 6.60565e-05f, 5.82947e-05f, 5.14449e-05f };
// clang-format on

float est_GaussianKernel::relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const
{
    float sqrDistance = 0;
    for( int32 i = 0; i < vec1A.size(); ++i )
        sqrDistance += ( vec1A[i] - vec2A[i] ) * ( vec1A[i] - vec2A[i] );
    // The table has 8 steps for each unit of the exponent. With sigma 1 and a squared distance of
    // 0.3, x is 2.4, k is 2 and share is 0.4, so the result is 0.6 * table[2] + 0.4 * table[3].
    const float x = 1 / ( sigmaE * sigmaE ) * 8 * sqrDistance;
    // Taking off almost a half makes rounding act as rounding down, and keeps x = 0 at k = 0.
    const int32 k = ebs_round( x - 0.49999f );
    // The table ends at index 79 and k + 1 is read too, so 78 is the last usable k.
    if( x != x || k > 78 ) // the sum may overflow, and a sigma of 0 leaves no number
        return 0;
    const float share = x - float( k );
    return float( share * table[k + 1] + ( 1 - double( share ) ) * table[k] );
}

void est_FermiKernel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "threshold = ", thresholdE );
    f( "factor =    ", factorE );
}

float est_FermiKernel::relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const
{
    const float activity = ebs_dotProduct( vec1A.data(), vec2A.data(), vec1A.size() );
    // The exponential is taken in double, since a float would overflow from an exponent of about
    // 89. At the threshold the result is 1 / ( 1 + 1 ) = 0.5.
    return float( 1 / ( std::exp( double( ( thresholdE - activity ) * factorE ) ) + 1 ) );
}
