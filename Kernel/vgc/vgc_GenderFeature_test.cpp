/*
 * Builds features from text and lets them judge drawn pictures, with faces placed so that the
 * expected value can be worked out. The rectangle is tried on an edge between light and dark, the
 * Gabor features on waves of known length. The last test needs no picture, because bad models must
 * already fail while they are read.
 */
#include "vgc_GenderFeature.h"

#include "vgc_testing.h"

using namespace ebs_testing;
using testing::HasSubstr;
using vfr_testing::faceAt;

using vgc_GenderFeatureTest = Library<exb_initLib>;

namespace
{

float valueOf( const std::string& featureA, const eim_ByteImage& imageA, const egp_SpatialGraph& graphA )
{
    return objectOf( featureA ).object<vgc_GenderFeature>().evaluate( imageA, graphA );
}

// Looks at 24 x 24 pixels around the centre of a face whose eyes are 12 pixels apart.
std::string rect( bool useSubimageA )
{
    return "vgc_RectGenderFeature 1.01 feature arr = ebs_ObjectArr size = 1 exb_Contrast patch width = 24 patch height "
           "= 24 scale step = 1.2 border width = 2 border height = 2 ref graph = " +
           written( faceAt( 12, 12, 12 ) ) + " use subimage = " + ( useSubimageA ? "true" : "false" );
}

// The first argument runs on from the levels into the orientations, so one string sets both. The
// reference face has its eyes 16 apart in 32 pixels, which is 64 apart in the work picture of 128.
std::string gabor( const std::string& levelsAndOrientationsA = "8 orientations = 8", const std::string& sideA = "32" )
{
    return "vgc_GaborGenderFeature 1.01 feature arr = ebs_ObjectArr size = 1 exb_Contrast patch width = " + sideA +
           " patch height = " + sideA + " ref graph = " + written( faceAt( 16, 16, 16 ) ) +
           " levels = " + levelsAndOrientationsA;
}

// The indices begin with their array size. There is one weight and one location, so 1 * 8 * 8 = 64
// is the dimension that fits.
std::string logLoss( const std::string& indicesA, const std::string& dimensionA = "64" )
{
    return "vgc_LogLossGaborFeature 1.00 feature dimension = " + dimensionA +
           " feature indices = ets_Int2DVecArr size = " + indicesA +
           " feature weights = ebs_FloatArr size = 1 ( 0.5 ) gabor locations = ege_Cluster2D 1.00 size = 1 ( 60, 50 "
           ") ref graph = " +
           written( faceAt( 64, 64, 64 ) ) +
           " levels = 8 orientations = 8 maximum = 1.4 factor = 0.8333 sigma = 4.63 precision = 6 work size = 128 "
           "score adjust factor = 2";
}

} // namespace

TEST_F( vgc_GenderFeatureTest, JudgesThePixelsOfTheFace )
{
    // The upper half of the face is brighter than the lower one by 100.
    eim_ByteImage image( 120, 100 );
    for( int32 y = 0; y < 100; ++y )
        std::fill_n( image.row( y ), 120, uint8( y < 50 ? 150 : 50 ) );
    const egp_SpatialGraph face = faceAt( 60, 50, 24 );
    // Eyes 24 apart against 12 in the patch make the scale 2, so the window takes 48 x 48 pixels,
    // half of them bright. The contrast of 100 gives tanh( 0.005 * 100 ).
    EXPECT_NEAR( valueOf( rect( false ), image, face ), std::tanh( 0.5 ), 0.02 );
    EXPECT_NEAR( valueOf( rect( true ), image, face ), std::tanh( 0.005 * 127.5 ), 0.05 ); // half of it gets white
    // The scale would be 11 / 12, and below 1 the feature doesn't judge.
    EXPECT_EQ( valueOf( rect( false ), image, faceAt( 60, 50, 11 ) ), 0 );                 // too small
    // Here the window lies wholly to the right of the image, which also gives 0.
    EXPECT_EQ( valueOf( rect( false ), image, faceAt( 500, 50, 24 ) ), 0 );
    // A part beyond the border shows how the image goes on, however far that is.
    EXPECT_FLOAT_EQ( valueOf( rect( true ), image, faceAt( 1e6f, 50, 96 ) ),
                     valueOf( rect( true ), image, faceAt( 50000, 50, 96 ) ) );
    // The scale is about 171, so the patch alone would need 4096 pixels a side, while an image 120
    // wide allows 240.
    EXPECT_THAT( raised( [&] { valueOf( rect( true ), image, faceAt( 60, 50, 2048 ) ); } ),
                 HasSubstr( "pixels are too many" ) );
}

TEST_F( vgc_GenderFeatureTest, JudgesWaves )
{
    const auto waves = []( double kA )
    { return eim_testing::picture( 128, 128, [=]( int32 xA, int32 ) { return 128 + 100 * std::cos( kA * xA ); } ); };
    // This face lies just where the reference graphs put it in the work picture, so the waves keep
    // their length and direction.
    const egp_SpatialGraph face = faceAt( 64, 64, 64 );
    // The upper tiles belong to short waves.
    EXPECT_GT( valueOf( gabor(), waves( 1.4 ), face ), 0.05 );
    EXPECT_LT( valueOf( gabor(), waves( 0.5 ), face ), -0.05 );

    // Wavelet 0 has waves of 1.4, and 16 the next but one.
    const float first = valueOf( logLoss( "1 ( ( 0, -1 ) )" ), waves( 1.2 ), face );
    const float second = valueOf( logLoss( "1 ( ( 16, -1 ) )" ), waves( 1.2 ), face );
    // Wavelet 0 must tell its own waves clearly from longer ones, or the product below would prove
    // little.
    EXPECT_GT( first, 3 * valueOf( logLoss( "1 ( ( 0, -1 ) )" ), waves( 0.5 ), face ) );
    EXPECT_NEAR( valueOf( logLoss( "1 ( ( 0, 16 ) )" ), waves( 1.2 ), face ), first * second, 1e-5 ); // 2 * 0.5 is 1
}

// Reading the text alone must raise the error.
TEST_F( vgc_GenderFeatureTest, RefusesModelsThatDontFit )
{
    const struct
    {
        std::string feature;
        const char* error;
    } rows[] = {
        { gabor( "0 orientations = 8" ), "the number of wavelets must be 1 to 32768" },
        { gabor( "8 orientations = 4" ), "the tiles of the wavelets don't fit the patch" },
        { gabor( "33 orientations = 33" ), "the tiles of the wavelets don't fit the patch" },
        { gabor( "8 orientations = 8", "16" ), "is larger than the window (16 x 16)" },
        { logLoss( "1 ( ( 0, -1 ) )", "63" ), "vgc_LogLossGaborFeature:: parameters dimension do not match\n" },
        { logLoss( "2 ( ( 0, 1 ), ( 2, 3 ) )" ), "featureIndicesE.size() != featureWeightsE.size() \n" },
        { logLoss( "1 ( ( 0, -2 ) )" ), "vgc_LogLossGaborFeature:: featureIndicesE contains invalid index\n" },
        { logLoss( "1 ( ( 64, 0 ) )" ), "vgc_LogLossGaborFeature:: featureIndicesE contains invalid index\n" },
    };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { objectOf( row.feature ); } ), HasSubstr( row.error ) ) << row.feature;
}
