/*
 * Checks vfv_Gabor::response against a plain sum over all pixels in double precision, and then the
 * cases in which the response has to vanish. The function expected() is the definition that the
 * faster code must meet, so a change of scale, sign or window has to be made in both.
 */
#include "vfv_Gabor.h"

#include "eim_testing.h"
#include "vfv_lib.h"

using vfv_GaborTest = ebs_testing::Library<vfv_initLib>;

// The same in plain numbers: the mean of the pixels that the wavelet covers doesn't count.
static ets_Float2DVec expected( const eim_ByteImage& imageA, const ets_Float2DVec& posA, const ets_Float2DVec& kA,
                                double sigmaA, double logPrecA )
{
    // The weight falls to 1 / precision at the edge of the window. With k = (0.5, 0.3), sigma =
    // 2.5 and a precision of 100, sharpness is 0.34 / 6.25 = 0.0544 and the radius sqrt( 2 * 4.605
    // / 0.0544 ), about 13 pixels.
    const double sharpness = kA.sqrNorm() / ( sigmaA * sigmaA );
    double sum = 0, count = 0, re = 0, im = 0, reValue = 0, imValue = 0;
    for( int32 y = 0; y < imageA.height(); ++y )
        for( int32 x = 0; x < imageA.width(); ++x )
        {
            // Pixel centres lie at halves, so position 30 is the border between pixels 29 and 30.
            const double dx = x + 0.5 - posA.x, dy = y + 0.5 - posA.y, sqrDistance = dx * dx + dy * dy;
            if( sqrDistance >= 2 * logPrecA / sharpness )
                continue;
            const double weight = std::exp( -sharpness * sqrDistance / 2 ), phase = kA.x * dx + kA.y * dy;
            const double pixel = imageA.row( y )[x];
            sum += pixel;
            ++count;
            re += weight * std::cos( phase );
            im += weight * std::sin( phase );
            reValue += weight * std::cos( phase ) * pixel;
            imValue += weight * std::sin( phase ) * pixel;
        }
    // Subtracting the mean times the sum of the wavelet equals subtracting the mean from each
    // pixel first. The imaginary part is negated because the wave is conjugated. At least one
    // pixel must be covered, or the mean is 0 / 0.
    return { float( ( reValue - sum / count * re ) * sharpness ), float( ( sum / count * im - imValue ) * sharpness ) };
}

TEST_F( vfv_GaborTest, RespondsToWaves )
{
    const eim_ByteImage image = eim_testing::picture( 60, 50 );
    eim_ByteImage wide( 12000, 9 ); // its rows add up to more than 32 bits hold
    // The step lies at the tested position. The left half is 50 above the mean of 205 and the
    // right half 50 below, so the cosine parts cancel and the sine part alone remains.
    for( int32 x = 0; x < wide.size(); ++x )
        wide.begin()[x] = uint8( x % 12000 < 6000 ? 255 : 155 );
    const struct
    {
        const eim_ByteImage& image;
        ets_Float2DVec position, k;
        float sigma;
    } rows[] = { { image, { 30, 25 }, { 0.5f, 0.3f }, 2.5f },
                 { image, { 30.3f, 25.8f }, { -0.2f, 0.9f }, 4 },
                 { image, { 2, 49 }, { 0.5f, 0 }, 3 }, // beyond the border
                 { wide, { 6000, 4 }, { 0.00019175f, 0 }, 4 } };
    const vfv_Gabor gabor;
    for( const auto& row : rows )
    {
        const float logPrecision = std::log( 100.0f );
        const auto response = gabor.response( row.image, row.position, row.k, row.sigma, logPrecision );
        const auto wanted = expected( row.image, row.position, row.k, row.sigma, logPrecision );
        // The tolerance is relative, 2 % of the wanted length, since the responses of the rows
        // differ in size.
        EXPECT_LT( ets_float2DVecDiff( response, wanted ).norm(), 0.02 * wanted.norm() )
            << response.x << " " << response.y << " instead of " << wanted.x << " " << wanted.y;
    }
}

TEST_F( vfv_GaborTest, IsSilentWhereThereIsNothingToSee )
{
    eim_ByteImage plain( 60, 50 );
    plain.fill( 200 );
    const eim_ByteImage image = eim_testing::picture( 60, 50 );
    const float nan = std::numeric_limits<float>::quiet_NaN();
    const vfv_Gabor gabor;
    // Only here is a small remainder allowed, as subtracting the mean of equal pixels may leave
    // rounding errors. The cases below have to give exactly 0.
    EXPECT_LT( gabor.response( plain, { 30, 25 }, { 0.5f, 0.3f }, 2, 4 ).norm(), 1e-3 );
    EXPECT_EQ( gabor.response( image, { 30, 25 }, { 0, 0 }, 2, 4 ).norm(), 0 );
    EXPECT_EQ( gabor.response( image, { 30, 25 }, { 0.5f, 0.3f }, 0, 4 ).norm(), 0 );
    // The window has a radius of about 9.7 pixels here and the picture ends at 60, so no pixel is
    // covered.
    EXPECT_EQ( gabor.response( image, { 300, 25 }, { 0.5f, 0.3f }, 2, 4 ).norm(), 0 );
    EXPECT_EQ( gabor.response( image, { nan, 25 }, { 0.5f, 0.3f }, 2, 4 ).norm(), 0 );
}
