/*
 * Checks the cascade against activities worked out by hand, then against itself: windows in a row
 * against each one alone, and turned features on turned patches. The compact form is compared with
 * the feature it is made from. The helpers build a table of sums for a whole image and scale by
 * its deviation, so each image is judged as one patch.
 */
#include "ebs_ObjectRef.h"
#include "eim_Scaling.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_lib.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vpf_testing;
using testing::ElementsAre;
using vpf_RectFeatureTest = Library<vpf_initLib>;

// The root of the mean square minus the squared mean. An image of one colour gives 0, by which
// activity() would divide, so the patches here need some contrast.
static float deviation( const eim_ByteImage& imageA )
{
    double sum = 0, squares = 0;
    for( const uint8 pixel : imageA )
    {
        sum += pixel;
        squares += double( pixel ) * pixel;
    }
    return float( std::sqrt( squares / imageA.size() - sum * sum / imageA.size() / imageA.size() ) );
}

// The activity of a patch that is the whole image.
static float activity( const vpf_Feature& featureA, const eim_ByteImage& imageA )
{
    eim_IntImage sums;
    eim_integrate( imageA, sums );
    return featureA.activity( reinterpret_cast<const uint32*>( sums.data() ), sums.width(), 1 / deviation( imageA ) );
}

TEST_F( vpf_RectFeatureTest, RectanglesPickTheirActivities )
{
    // Half of the pixels are 0, the other half 20: the deviation is 10, the weighted sum 6 * 20 / 10 = 12.
    const eim_ByteImage patch = eim_testing::imageOf<eim_ByteImage>( 4, { 0, 0, 20, 20, 0, 0, 20, 20, 0, 0, 20, 20 } );
    const std::vector<float> acts = { 1, 2, 4, 8 };
    vpf_RectFeature feature( 4, 3, 4 );
    // There is nothing to add up yet, and no stage to reject the patch.
    EXPECT_EQ( activity( feature, patch ), 0 );
    // The second rectangle covers zeros, so its weight of -5 changes nothing. 12 - 9.6 = 2.4 is
    // rounded to 2, which picks 4.
    feature.add( { { 2, 0, 2, 3, 1 }, { 0, 0, 2, 3, -5 } }, 9.6f, acts ); // 2.4 is bin 2
    // 12 - 13 = -1 is raised to bin 0, which picks 1.
    feature.add( { { 2, 0, 2, 3, 1 } }, 13.0f, acts );                    // below the first bin
    // 12 - 1 = 11 is lowered to bin 3, which picks 8.
    feature.add( { { 2, 0, 2, 3, 1 } }, 1.0f, acts );                     // beyond the last
    EXPECT_EQ( activity( feature, patch ), 4 + 1 + 8 );
    EXPECT_EQ( feature.vpf_Feature::activity( patch.data(), 4 ), 4 + 1 + 8 );

    // A weight of 0 gives the value 0 and hence bin 0, so this adds 1 to the 13 so far. The margin
    // is 14 - 12.5 = 1.5. The three before now belong to this first stage.
    feature.add( { { 0, 0, 4, 3, 0 } }, 0, acts, 12.5f ); // 14 in all
    EXPECT_EQ( activity( feature, patch ), 1.5f );
    feature.add( { { 0, 0, 4, 3, 0 } }, 0, acts, 12 ); // 15
    // Two stages were passed with margins of 1.5 and 15 - 12 = 3.
    EXPECT_EQ( activity( feature, patch ), ( 1.5f + 3 ) / 2 );
    // On pixels it is the last margin of 3, divided by five weak features.
    EXPECT_EQ( feature.vpf_Feature::activity( patch.data(), 4 ), 3 / 5.0f );
    // The sum of 16 is too low for the third stage, which ends at the sixth weak feature; hence -1
    // / 3 from the table and -1 / 6 on pixels.
    feature.add( { { 0, 0, 4, 3, 0 } }, 0, acts, 16.5f );
    EXPECT_EQ( activity( feature, patch ), -1 / 3.0f );
    EXPECT_EQ( feature.vpf_Feature::activity( patch.data(), 4 ), -1 / 6.0f );
}

TEST_F( vpf_RectFeatureTest, WindowsSideBySideAreJudgedAsEachAlone )
{
    const eim_ByteImage image = eim_testing::picture( 60, 12 );
    eim_IntImage sums;
    eim_integrate( image, sums );
    const auto* const table = reinterpret_cast<const uint32*>( sums.data() );
    // A patch 16 wide has 60 - 16 + 1 = 45 places in a row: five blocks of eight, and five windows
    // left over.
    const int32 count = 45;
    float invDevs[count], activities[count];
    // Every seventh window has no factor, and neither has the whole third block, which therefore
    // starts with no window in the race.
    for( int32 i = 0; i < count; ++i )
        invDevs[i] = i % 7 == 3 || ( i >= 16 && i < 24 ) ? 0 : 0.005f * float( 1 + i % 5 );
    // A table of 16 can be looked up in registers where the processor has the means; 15 takes the
    // numbers one by one.
    for( const int32 tblSize : { 16, 15 } )
    {
        const vpf_RectFeature feature = randomFeature( 16, 12, tblSize );
        feature.activities( table, sums.width(), invDevs, count, activities );
        int32 passed = 0;
        for( int32 i = 0; i < count; ++i )
        {
            const float alone = feature.activity( table + i, sums.width(), invDevs[i] );
            EXPECT_EQ( activities[i], invDevs[i] > 0 ? alone : -1 ) << tblSize << ", " << i;
            // -1 is what the first stage gives when it rejects, so this counts the windows that
            // got beyond it.
            passed += activities[i] > -1;
        }
        EXPECT_GT( passed, 5 ) << "the later stages have work to do";
    }
}

// The image turned to the right, pixel by pixel.
static eim_ByteImage turnedRight( const eim_ByteImage& imageA )
{
    eim_ByteImage turned( imageA.height(), imageA.width() );
    for( int32 y = 0; y < imageA.height(); ++y )
        for( int32 x = 0; x < imageA.width(); ++x )
            turned.row( x )[imageA.height() - 1 - y] = imageA.row( y )[x];
    // The pixel at x, y has gone to column height - 1 - y of row x: the upper left corner is now
    // the upper right one.
    return turned;
}

// Needs a feature for patches of 16 x 12. Turning a patch changes neither its rectangle sums nor
// its deviation, as both come from whole numbers, so the activities have to be exactly equal.
static void expectTurnsWithThePatch( const vpf_Feature& featureA )
{
    const eim_ByteImage patch = eim_testing::picture( 16, 12 );
    const float expected = activity( featureA, patch );
    ebs_ObjectRef copy( featureA );
    vpf_Feature& feature = copy.object<vpf_Feature>();

    feature.rotateRight90();
    EXPECT_EQ( feature.patchWidth(), 12 );
    EXPECT_EQ( activity( feature, turnedRight( patch ) ), expected );
    feature.rotateLeft90();
    EXPECT_EQ( activity( feature, patch ), expected );
    feature.rotateLeft90();
    // One turn to the left is the same as three to the right.
    EXPECT_EQ( activity( feature, turnedRight( turnedRight( turnedRight( patch ) ) ) ), expected );
    // Back upright, so that the mirrored patch has the right sides again.
    feature.rotateRight90();

    eim_ByteImage mirrored = patch;
    mirrored.mirrorX();
    feature.mirrorX();
    EXPECT_EQ( activity( feature, mirrored ), expected );
    // The second mirroring comes on top of the first, for patch and feature alike.
    mirrored.mirrorY();
    feature.mirrorY();
    EXPECT_EQ( activity( feature, mirrored ), expected );
}

TEST_F( vpf_RectFeatureTest, FeaturesTurnWithThePatch )
{
    expectTurnsWithThePatch( randomFeature( 16, 12 ) );
}

TEST_F( vpf_RectFeatureTest, CompactFeaturesAgreeWithTheirOriginals )
{
    const vpf_RectFeature feature = randomFeature( 16, 12 );
    const vpf_CompactRectFeature compact( feature );
    int32 differences = 0, passed = 0;
    // A fixed start gives the same patches in each run.
    uint32 random = 1;
    for( int32 i = 0; i < 200; ++i )
    {
        eim_ByteImage patch( 16, 12 );
        for( uint8& pixel : patch )
            pixel = uint8( ( ( random = random * 1664525 + 1013904223 ) >> 16 ) % 17 ); // finer than 1 / deviation
        const float expected = activity( feature, patch ), found = activity( compact, patch );
        differences += std::abs( found - expected ) > 0.01f;
        passed += expected > 0;
    }
    // Enough patches must get through the stages, or the comparison would mostly be one of
    // rejections.
    EXPECT_GT( passed, 10 );
    EXPECT_LT( differences, 4 ) << "a value between two bins may fall into either";
    expectTurnsWithThePatch( compact );

    ebs_ObjectRef plain( vpf_RectFeature( 16, 12, 16 ) );
    vpf_compactFeatures( plain );
    EXPECT_TRUE( plain.as<vpf_RectFeature>() ) << "it has no stages";
    // A compact feature with nothing in it rejects a patch, whereas an empty cascade gives 0.
    EXPECT_EQ( activity( vpf_CompactRectFeature(), eim_testing::picture( 16, 12 ) ), -1 );
}
