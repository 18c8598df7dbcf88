/*
 * Checks the scanner against places and scales worked out by hand, then with extreme settings, and
 * last the roll that it gets from an estimator. The pictures are small, so that the expected
 * values follow from the sizes of window, border and scale. Errors are matched by a part of their
 * message.
 */
#include "vpf_lib.h"
#include "vpf_RollEstimator.h"
#include "vpf_SatScanner.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vpf_testing;
using testing::HasSubstr;
using vpf_SatScannerTest = Library<vpf_initLib>;

TEST_F( vpf_SatScannerTest, ScannersFindASquareAtItsScale )
{
    // The square of 48 pixels fills the window of 24 at scale 2, where the best activity has to
    // lie.
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    const vpf_RectFeature feature = squareFeature();
    vpf_SatScanner scanner;
    scanner.borderWidth = 6;
    scanner.borderHeight = 8;
    const float minVar = 576.0f * 576.0f;
    float best = -1;
    ets_Float3DVec place;
    int32 scales = 0;
    scanner.assign( image, {} );
    do
    {
        ++scales;
        int32 count = 0;
        scanner.scan( { &feature }, minVar,
                      [&]( size_t, float activityA )
                      {
                          ++count;
                          // Windows with too little contrast give -1, which equals the first best,
                          // and so they set no place.
                          if( activityA <= best )
                              return;
                          // During scan() the scanner stands at the window it reports. The
                          // activity from a whole row has to equal that of the single window
                          // exactly.
                          EXPECT_EQ( activityA, scanner.activityAt( feature, minVar ) );
                          best = activityA;
                          place = scanner.currentUls();
                      } );
        EXPECT_EQ( count, scanner.scanArea() );
    } while( scanner.nextScale() );
    // 1.1^14 = 3.80 still lies below 96 / 25 = 3.84 and 1.1^15 = 4.18 does not; with 1.1^0 that
    // makes 15.
    EXPECT_EQ( scales, 15 ) << "1.1^14 is the last one below 96 / 25";
    EXPECT_GT( best, 30 );
    EXPECT_NEAR( place.x, 40, 3 );
    EXPECT_NEAR( place.y, 30, 3 );
    // The nearest scales are 1.1^7 = 1.95 and 1.1^8 = 2.14; both are within the tolerance.
    EXPECT_NEAR( place.z, 2, 0.15 );
}

TEST_F( vpf_SatScannerTest, ScannersStayWithinTheImage )
{
    vpf_SatScanner scanner;
    const eim_ByteImage image = eim_testing::picture( 61, 41 );
    scanner.borderWidth = 2;
    scanner.maxScale = -1;
    scanner.assign( image, {} ); // the work image has 60 + 4 columns and 40 rows
    // 64 - 24 = 40 columns and 40 - 24 = 16 rows, counted from 0.
    EXPECT_EQ( scanner.scanArea(), 40 * 16 );
    // assign() already stands at the first position. Steps of 3 give 0 to 39 across, 14 places,
    // and 0 to 15 down, 6 places.
    int32 positions = 1;
    while( scanner.nextPosition( 3 ) )
        ++positions;
    EXPECT_EQ( positions, 14 * 6 );

    const struct
    {
        int32 x, y;
        bool fits;
    } corners[] = { { 40, 0, true },  { 41, 0, false }, { 0, 15, true },
                    { 0, 16, false }, { -1, 0, false }, { 0, -1, false } };
    for( const auto& place : corners )
        EXPECT_EQ( scanner.goTo( place.x, place.y ), place.fits ) << place.x << " " << place.y;

    // 30 - 24 = 6 each way. In the region x is 2 less than in the work image, because of the
    // border.
    scanner.setScanRect( { 10, 5, 40, 35 } );
    EXPECT_EQ( scanner.scanArea(), 6 * 6 );
    std::vector<ets_Float3DVec> places;
    const vpf_RectFeature feature = squareFeature();
    scanner.scan( { &feature }, 0, [&]( size_t, float ) { places.push_back( scanner.currentUls() ); } );
    ASSERT_EQ( places.size(), 6 * 6 );
    EXPECT_EQ( places[0].x, 10 - 2 );
    EXPECT_EQ( places[35].x, 15 - 2 );
    EXPECT_EQ( places[35].y, 10 );
    EXPECT_THAT( raised( [&] { scanner.goTo( 12, 7 ); } ), HasSubstr( "when a (sub-) scan region was specified" ) );

    // A new scale ends the scan region, so goTo() works again: 12 / 1.5 + 2 = 10 and 3 / 1.5 = 2.
    EXPECT_TRUE( scanner.goToPos( { 12, 3, 1.5f } ) );
    EXPECT_EQ( scanner.currentUls().x, 12 );
    EXPECT_EQ( *scanner.pixels(), scanner.workImage().row( 2 )[10] );
    EXPECT_FALSE( scanner.goToPos( { 12, 3, 2 } ) ) << "beyond 41 / 25";
    EXPECT_THAT( raised( [&] { scanner.goToScale( 1 ); } ), HasSubstr( "only handle increasing scales" ) );

    scanner.patchWidth = 90; // wider than the image
    scanner.assign( image, {} );
    EXPECT_EQ( scanner.scanArea(), 0 );
    EXPECT_FALSE( scanner.goTo( 0, 0 ) );
    EXPECT_FALSE( scanner.nextScale() );
}

TEST_F( vpf_SatScannerTest, ScannersEndWithAnySettings )
{
    const eim_ByteImage image = eim_testing::picture( 100, 100 );
    const auto scales = [&]( const vpf_SatScanner& scannerA )
    {
        int32 count = 1;
        // The cap makes endless scales fail the test instead of hanging it.
        for( scannerA.assign( image, {} ); scannerA.nextScale() && count < 1000; )
            ++count;
        return count;
    };
    vpf_SatScanner scanner;
    const float infinity = std::numeric_limits<float>::infinity();
    for( const float step : { 1.0f, 0.5f, -1.0f, 0.0f, infinity, std::numeric_limits<float>::quiet_NaN() } )
    {
        scanner.scaleStep = step;
        EXPECT_EQ( scales( scanner ), 1 ) << step;
    }
    // scaleStep is still NaN from the loop above; here the start itself exceeds the image, and no
    // position is left.
    for( const float scale : { 1e30f, infinity } )
    {
        scanner.minScale = scale;
        EXPECT_EQ( scales( scanner ), 1 ) << scale;
        EXPECT_EQ( scanner.scanArea(), 0 );
    }
    scanner.minScale = 0.5f;
    EXPECT_THAT( raised( [&] { scales( scanner ); } ), HasSubstr( "minScaleE == 0.500000 < 1.0 is not allowed" ) );
    // Each setting that raised an error is put right before the next is tried, for otherwise it
    // could hide the following one.
    scanner.minScale = 1;
    scanner.borderHeight = 32;
    EXPECT_THAT( raised( [&] { scales( scanner ); } ), HasSubstr( "borderHeightE >= 32" ) );
    scanner.borderHeight = 0;
    scanner.scaleStep = 1.001f;
    EXPECT_THAT( raised( [&] { scales( scanner ); } ), HasSubstr( "scaleStepE == 1.001 is too small" ) );
    scanner.scaleStep = 1.1f;
    scanner.borderWidth = 1001;
    EXPECT_THAT( raised( [&] { scales( scanner ); } ), HasSubstr( "borderWidthE == 1001 is too large" ) );
    scanner.borderWidth = 0;
    scanner.patchWidth = -5;
    EXPECT_THAT( raised( [&] { scales( scanner ); } ), HasSubstr( "smaller than nothing" ) );
}

// Knows a bright left half.
static vpf_RectFeature halfFeature()
{
    std::vector<float> acts;
    for( int32 i = 0; i < 40; ++i )
        acts.push_back( float( i ) );
    vpf_RectFeature feature( 24, 24, 40 );
    // The left half counts for and the right half against, with activities that rise from 0 to 39.
    feature.add( { { 0, 0, 12, 24, 1 / 16.0f }, { 12, 0, 12, 24, -1 / 16.0f } }, -20, acts );
    return feature;
}

TEST_F( vpf_SatScannerTest, TheStrongestFeatureTellsTheRoll )
{
    vpf_RollEstimator estimator;
    vpf_SatScanner scanner;
    eim_ByteImage image( 40, 40 );
    float activity;
    const auto roll = [&]( float midA, float rangeA )
    {
        scanner.assign( image, {} );
        return scanner.angDeg( estimator, 8, 8, midA, rangeA, &activity );
    };
    // The edge at row 20 runs through the middle of the window, which covers rows 8 to 31.
    for( int32 y = 0; y < 40; ++y )
        for( int32 x = 0; x < 40; ++x )
            image.row( y )[x] = y < 20 ? 200 : 40;
    EXPECT_EQ( roll( 0, 360 ), 0 );
    EXPECT_EQ( activity, -std::numeric_limits<float>::max() ) << "there is no feature";

    estimator.featureArr.size( 1 );
    estimator.featureArr[0] = halfFeature();
    EXPECT_EQ( roll( 0, 200 ), 90 ) << "the left side has come to the top";
    EXPECT_GT( activity, 30 );
    // The range runs from -260 to -80, and 90 is the same as -270.
    EXPECT_EQ( roll( -170, 180 ), -180 ) << "90 is too far away";
    image.mirrorY();
    EXPECT_EQ( roll( -170, 181 ), -90 );
    EXPECT_THAT( raised( [&] { scanner.angDeg( estimator, 16, 0, 0, 90, nullptr ); } ), HasSubstr( "out of range" ) );
}
