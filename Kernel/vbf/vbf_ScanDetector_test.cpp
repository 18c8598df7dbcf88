#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"
#include "vbf_Cascade.h"
#include "vbf_lib.h"
#include "vbf_testing.h"

using namespace ebs_testing;
using namespace vbf_testing;
using testing::HasSubstr;
using vbf_ScanDetectorTest = Library<vbf_initLib>;

TEST_F( vbf_ScanDetectorTest, BitsTellWhatIsBrighterThanItsSurroundings )
{
    const eim_ByteImage image = eim_testing::picture( 70, 50 );
    vbf_Scanner scanner;
    scanner.patchWidth = 10;
    scanner.borderWidth = 3;
    scanner.borderHeight = 8;
    scanner.assign( image, 1.3f );
    const eim_ByteImage& work = scanner.workImage();
    for( const vbf_BitParam& param : { vbf_BitParam( 1, 0 ), { 4, 1 } } )
    {
        scanner.setBitParam( param );
        const auto sum = [&]( int32 xA, int32 yA, int32 radiusA )
        {
            int32 total = 0;
            for( int32 y = yA - radiusA; y <= yA + radiusA; ++y )
                for( int32 x = xA - radiusA; x <= xA + radiusA; ++x )
                    if( x >= 0 && y >= 0 && x < work.width() && y < work.height() )
                        total += work.row( y )[x]; // the border is 0
            return total;
        };
        int32 wrong = 0, set = 0;
        for( int32 y = 0; y < work.height() - scanner.patchHeight; ++y )
        {
            ASSERT_TRUE( scanner.goTo( 0, y ) );
            const uint32* const row = scanner.patch();
            for( int32 x = 0; x < work.width(); ++x )
                for( int32 bit = 0; bit < 32; ++bit )
                {
                    const int32 outer = 2 * param.outerRadius + 1, inner = 2 * param.innerRadius + 1;
                    const bool isInside = x >= 3 && x < work.width() - 3 && y + bit >= 8 && y + bit < work.height() - 8;
                    const bool expected = isInside && outer * outer * sum( x, y + bit, param.innerRadius ) >
                                                          inner * inner * sum( x, y + bit, param.outerRadius );
                    wrong += ( row[x] >> bit & 1 ) != expected;
                    set += expected;
                }
        }
        EXPECT_EQ( wrong, 0 );
        EXPECT_GT( set, 1000 );
        scanner.goTo( 0, 5 );
        const std::vector<uint32> row( scanner.patch() + 7, scanner.patch() + 17 );
        scanner.setRegion( { 7, 5, 30, 40 } );
        EXPECT_TRUE( std::equal( row.begin(), row.end(), scanner.patch() ) );
        scanner.setRegion( work.rect() );
    }
    EXPECT_THAT( raised( [&] { scanner.setBitParam( vbf_BitParam( 2, 2 ) ); } ),
                 HasSubstr( "void vbf_Scanner::createBitImage() const:\n outer radius <= inner radius" ) );
    EXPECT_THAT( raised( [&] { scanner.setBitParam( vbf_BitParam( 20, 2 ) ); } ),
                 HasSubstr( "scaled image is too small" ) );
}

TEST_F( vbf_ScanDetectorTest, ScannersGoOverRegions )
{
    vbf_Scanner scanner;
    scanner.borderWidth = 2;
    scanner.assign( eim_testing::picture( 70, 50 ), 2 ); // the work image has 34 + 4 columns and 24 rows
    EXPECT_FALSE( scanner.hasPlaces() );
    scanner.patchWidth = scanner.patchHeight = 8;
    scanner.assign( eim_testing::picture( 70, 50 ), 2 );
    const auto places = [&]( int32 strideA )
    {
        std::vector<int32> indices = { scanner.positionIndex() };
        while( scanner.next( strideA ) )
            indices.push_back( scanner.positionIndex() );
        return indices;
    };
    EXPECT_EQ( places( 1 ).size(), 30 * 16 );
    scanner.setRegion( { 10, 5, 22, 16 } );
    EXPECT_EQ( places( 3 ), std::vector<int32>( { 0, 3 } ) );
    scanner.goToStart();
    EXPECT_EQ( places( 2 ), std::vector<int32>( { 0, 2, 24, 26 } ) );
    EXPECT_EQ( scanner.uls( 26 ).x, 2 * ( 10 + 2 - 2 ) );
    EXPECT_EQ( scanner.uls( 26 ).y, 2 * ( 5 + 2 ) );
    EXPECT_EQ( scanner.positionIndex( ets_xy( scanner.uls( 26 ) ) ), 26 );
    EXPECT_EQ( scanner.positionIndex( ets_Float2DVec( 0, 14 ) ), -1 );
    EXPECT_THAT( raised( [&] { scanner.goTo( 12, 7 ); } ),
                 HasSubstr( "void vbf_Scanner::goTo( int32 xA, int32 yA ) const:\nThis function may not be used" ) );

    scanner.setSubRegion( 12 + 38 * 6, 3, 3 );
    EXPECT_EQ( places( 1 ).size(), 9 );
    EXPECT_EQ( scanner.place().x, 13 );
    EXPECT_EQ( scanner.place().y, 7 );
    scanner.setRegion( scanner.workImage().rect() );
    EXPECT_TRUE( scanner.goToIndex( 30 + 38 * 15 ) );
    for( const int32 index : { -1, 31, 38 * 16 } )
        EXPECT_FALSE( scanner.goToIndex( index ) ) << index;
    EXPECT_EQ( scanner.place().y, 15 );

    ebs_IntArr hits = arrOf<ebs_IntArr>( { 0, 5, 38 * 4 + 5, 20 } );
    ebs_FloatArr acts = arrOf<ebs_FloatArr>( { 1, 2, 3, 1 } );
    EXPECT_EQ( scanner.suppressOverlaps( 0.25f, hits, acts ), 3 ) << "the second shares half of the third";
    EXPECT_EQ( hits[0], 38 * 4 + 5 );
    EXPECT_EQ( acts[0], 3 );
}

TEST_F( vbf_ScanDetectorTest, ImagesAreSmoothed )
{
    eim_ByteImage image( 7, 5 );
    image.fill( 80 );
    image.row( 2 )[3] = 160;
    vbf_smoothImage( image, image );
    EXPECT_EQ( image.row( 2 )[3], 80 + 80 * 36 / 64 );
    EXPECT_EQ( image.row( 2 )[2], 80 + 80 * 12 / 64 );
    image = eim_testing::picture( 3, 4 );
    const eim_ByteImage small = image;
    vbf_smoothImage( image, image );
    EXPECT_TRUE( image == small );
}

static vbf_ScanSettings faceSettings()
{
    vbf_ScanSettings settings;
    settings.bitParam = vbf_BitParam( 4, 1 );
    settings.feature = faceFeature( vbf_BitParam( 4, 1 ), 40 );
    return settings;
}
static vbf_ScanDetector detectorWith( const vbf_ScanSettings& settingsA )
{
    vbf_ScanDetector detector;
    detector.setSettings( settingsA );
    return detector;
}

TEST_F( vbf_ScanDetectorTest, FacesAreFoundByTheirBits )
{
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    ets_Float3DVecArr uls;
    ebs_FloatArr acts;

    vbf_ScanSettings one = faceSettings(), several = one, coarse = one;
    ebs_ObjectArr features, params;
    features.size( 2 );
    params.size( 2 );
    features[0] = faceFeature( vbf_BitParam( 4, 1 ), 60 );
    features[1] = faceFeature( vbf_BitParam( 3, 0 ), 60 );
    params[0] = vbf_BitParam( 4, 1 );
    params[1] = vbf_BitParam( 3, 0 );
    several.feature = features;
    several.bitParam = params;

    vbf_Cascade cascade;
    cascade.featureArr.size( 2 );
    cascade.featureArr[0] = faceFeature( vbf_BitParam( 4, 1 ), 100 );
    cascade.featureArr[1] = faceFeature( vbf_BitParam( 4, 1 ), 40 );
    cascade.thrArr = arrOf<ebs_FloatArr>( { 0, 0 } );
    coarse.feature = cascade;
    coarse.preScanStride = 3;
    coarse.preScanLevel = 1;
    for( const vbf_ScanSettings& settings : { one, several, coarse } )
    {
        const vbf_ScanDetector detector = detectorWith( settings );
        detector.process( image, uls, acts );
        ASSERT_GT( acts[0], 0 );
        expectFace( uls[0], 50, 30, 2 );
    }

    // Given places; the first two are elsewhere.
    const vbf_ScanDetector detector = detectorWith( one );
    const ets_Float3DVec best = ( detector.process( image, uls, acts ), uls[0] );
    const auto places = arrOf<ets_Float3DVecArr>( { { 0, 0, 1.2f }, { 900, 30, 1.2f }, best } );
    EXPECT_EQ( detector.process( image, places, uls, acts ), 1 );
    EXPECT_GT( acts[0], 0 );
    expectFace( uls[0], best.x, best.y, best.z );
    const auto falling = arrOf<ets_Float3DVecArr>( { { 0, 0, 1.5f }, { 0, 0, 1.2f } } );
    EXPECT_THAT( raised( [&] { detector.process( image, falling, uls, acts ); } ),
                 HasSubstr( "not sorted in ascending order" ) );
    EXPECT_EQ( detector.process( image, {}, uls, acts ), 0 );

    // They don't change where the next full scan begins.
    const eim_ByteImage small = facePicture( 100, 80, 30, 20, 24 );
    detector.process( small, uls, acts );
    expectFace( uls[0], 30, 20, 1 );
}

TEST_F( vbf_ScanDetectorTest, WhatIsNotFoundHasAScore )
{
    vbf_ScanSettings settings = faceSettings();
    ets_Float3DVecArr uls;
    ebs_FloatArr acts;
    for( const int32 width : { 0, 1, 9, 10, 12, 13, 24, 40 } )
        for( const int32 height : { 1, 9, 24, 40 } )
        {
            ASSERT_EQ( detectorWith( settings ).process( eim_testing::picture( width, height ), uls, acts ), 1 );
            EXPECT_LE( acts[0], 0 ) << width << " " << height;
        }

    egp_SpatialGraph eyes;
    eyes.addNode();
    eyes.addNode().id = 1;
    eyes.node( 1 ).position = { 10, 0, 0 };
    settings.refGraph = eyes;
    vbf_ScanDetector detector = detectorWith( settings );
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    const struct
    {
        float min, max;
        bool isFound;
    } ranges[] = { { 10, 15, false }, { 15, 25, true }, { 30, 40, false } };
    for( const auto& range : ranges )
    {
        EXPECT_TRUE( detector.setScaleRange( range.min, range.max ) );
        detector.process( image, uls, acts );
        EXPECT_EQ( acts[0] > 0, range.isFound ) << range.min;
    }
    vde_DetInfoArr infos;
    EXPECT_THAT( raised( [&] { detector.vde_Detector::process( image, infos ); } ),
                 HasSubstr( "Function is not implemented in vbf_ScanDetector" ) );
    EXPECT_THAT( raised( [&] { vbf_ScanDetector().process( image, uls, acts ); } ), HasSubstr( "feature missing" ) );
    settings.patchWidth = 20;
    EXPECT_THAT( raised( [&] { detectorWith( settings ).process( image, uls, acts ); } ),
                 HasSubstr( "patch width inconsistent" ) );
}
