/*
 * Turns a wave vector into two tables of 16-bit taps, a real and an imaginary one, for multiplying
 * with grey pixels. init() settles how often the picture is halved, then the side of the tables,
 * and only then computes the taps and scales them to integers. As one pixel of a halved copy
 * covers several of the picture, correction() tells by how much the phase differs at each of them.
 */
#include "egc_SpcKernel.h"

#include "egc_Math.h"
#include "egc_notStored.h"
#include "eim_ComplexImage.h"

static constexpr double longestK = M_PI / 2 * ( M_PI / 2 ) * 1.0001; // squared; a picture is halved up to there
static constexpr int32 tapSum = 1 << 23; // so that the sum of all products with bytes fits 32 bits

static int32 sideOf( double varianceA, float precisionA, int32 imageWidthA )
{
    // The side is odd, so that there is a middle tap, and no greater than the picture's width:
    // width 8 allows 6 + 1 = 7, width 9 gives 7 + 1 = 8, made 9.
    const int32 reach = ebs_toInt32( precisionA * 0.77 * std::sqrt( 2 * varianceA ) );
    const int32 side = std::max( std::min( reach, imageWidthA - 2 ) + 1, 1 ) | 1;
    return int64( side ) * side <= tapSum ? side : 1; // a single tap has no waves
}

// Waves within an envelope. Their mean is taken off, so that they do not answer to plain brightness.
static eim_ComplexImage wavelet( const ets_Float2DVec& kA, double varianceA, int32 sideA )
{
    eim_ComplexImage taps;
    taps.size( sideA, sideA );
    const int32 centre = sideA / 2;
    ebs_Complex sum( 0, 0 );
    ebs_Complex* tap = taps.data();
    // x runs backwards, so a tap right of the centre has a phase of minus its distance times kA.x.
    // The signs in correction() belong to this order.
    for( int32 y = -centre; y <= centre; ++y )
        for( int32 x = centre; x >= -centre; --x, ++tap )
        {
            const double envelope = std::exp( -( double( x ) * x + double( y ) * y ) / ( 2 * varianceA ) ) / varianceA;
            const float phase = float( y ) * kA.y + float( x ) * kA.x;
            *tap = ebs_Complex( float( envelope * std::cos( phase ) ), float( envelope * std::sin( phase ) ) );
            sum.re += tap->re;
            sum.im += tap->im;
        }
    taps += ebs_Complex( -sum.re / float( taps.size() ), -sum.im / float( taps.size() ) );
    return taps;
}

void egc_SpcKernel::init( const ets_Float2DVec& kA, float sigmaA, float precisionA, int32 imageWidthA,
                          int32 maxShrinkA )
{
    if( kE == kA && sigmaE == sigmaA && precisionE == precisionA && imageWidthE == imageWidthA &&
        maxShrinkE == maxShrinkA )
        return;
    kE = kA;
    sigmaE = sigmaA;
    precisionE = precisionA;
    imageWidthE = imageWidthA;
    maxShrinkE = maxShrinkA;

    ets_Float2DVec k = kA;
    // Doubling the vector stands for halving the picture. A length of 0.2 becomes 0.4, then 0.8;
    // one more step would need 4 * 0.64 = 2.56, which is above 2.47, so two halvings remain.
    for( shrinkCountE = 0; shrinkCountE < maxShrinkA && 4 * k.sqrNorm() <= longestK; ++shrinkCountE )
        k *= 2;

    const double variance = double( sigmaA ) * sigmaA / k.sqrNorm();
    const int32 side = sideOf( variance, precisionA, imageWidthA >> shrinkCountE );
    eim_ComplexImage taps = wavelet( k, variance, side );
    computedTapsE = taps.size();
    // With 19 * 19 = 361 taps the middle one becomes 23237, and 361 * 23237 * 255 = 2139082035 is
    // still below 2^31. Up to 15 * 15 taps the 16-bit range is the tighter limit.
    const float greatest = float( std::min( tapSum / taps.size(), 32767 ) );
    scaleE = taps[taps.size() / 2].re / greatest;
    // A single tap equals its own mean and so becomes 0. The condition is negated to catch NaN
    // too, which a sigma of 0 leads to.
    if( !( scaleE > 0 && std::isfinite( scaleE ) ) ) // no waves, or no room for them
    {
        scaleE = 0;
        realE.size( 8, 1 );
        realE.fill( 0 );
        imaginaryE = realE;
        return;
    }
    // A wavelet that ends early is a little higher beside its centre. It must not wrap there.
    const float most = 32767 * scaleE;
    for( ebs_Complex& tap : taps )
        tap = ebs_Complex( std::clamp( tap.re, -most, most ), std::clamp( tap.im, -most, most ) );
    eim_ComplexImage rows;
    rows.size( ( side + 7 ) / 8 * 8, side );
    rows.fill( ebs_Complex( 0, 0 ) );
    rows.copy( 0, 0, taps );
    realE.import( rows, ebs_REAL, -most, most );
    imaginaryE.import( rows, ebs_IMAGINARY, -most, most );
}

ebs_Phase egc_SpcKernel::correction( int32 xA, int32 yA, const ets_Float2DVec& restA ) const
{
    // In a picture halved twice, pixel 5 has place 5 & 3 = 1 of four, whose middle is 1.5, so it
    // lies at -0.5. kE still counts in pixels of the picture, unlike the doubled vector behind the
    // taps.
    const int32 size = 1 << shrinkCountE;
    const float centre = float( size - 1 ) / 2;
    const float x = float( xA & ( size - 1 ) ) - centre + restA.x, y = float( yA & ( size - 1 ) ) - centre + restA.y;
    return egc_phase( x * kE.x - y * kE.y );
}

bool egc_SpcKernel::operator==( const ebs_Object& objectA ) const
{
    const auto* const kernel = ebs_as<egc_SpcKernel>( &objectA );
    return kernel && kE == kernel->kE && sigmaE == kernel->sigmaE && precisionE == kernel->precisionE &&
           imageWidthE == kernel->imageWidthE && shrinkCountE == kernel->shrinkCountE &&
           maxShrinkE == kernel->maxShrinkE && scaleE == kernel->scaleE;
}

void egc_SpcKernel::free()
{
    realE.free();
    imaginaryE.free();
    *this = egc_SpcKernel();
}

void egc_SpcKernel::fields( ebs_Fields& f )
{
    egc_notStored( f, record() );
}
