#include "vcf_ChannelArr.h"

#include "vcf_lib.h"
#include "vcf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vcf_testing::halves;
using vcf_testing::Picture;
using vcf_testing::specs;

using vcf_ChannelArrTest = ebs_testing::Library<vcf_initLib>;

static vcf_ChannelArr channels( const std::string& featureA )
{
    vcf_ChannelArr arr;
    read( arr, "vcf_ChannelArr 1.00 feature list = ebs_ObjectList ebs_ObjectRef to " + featureA + " end_of_list" );
    return arr;
}

TEST_F( vcf_ChannelArrTest, CoversTheRollsOfASearch )
{
    const std::string frontal = halves( "0", specs( "pan = 0 roll = 0", "20" ) );
    const std::string aside = halves( "0", specs( "pan = 30 roll = 0", "20" ) );
    const struct
    {
        const std::string& feature;
        float start, range;
        std::vector<std::pair<float, float>> poses; // pan and roll
    } rows[] = { { frontal, -45, 90, { { 0, 0 } } },
                 { frontal, 15, 0, { { 0, 0 } } },
                 { frontal, 25, 0, {} },
                 { frontal, -180, 360, { { 0, 0 }, { 0, 90 }, { 0, 180 }, { 0, -90 } } },
                 { aside, 80, 20, { { 30, 90 }, { -30, 90 } } } };
    for( const auto& row : rows )
    {
        const vcf_ChannelArr arr = channels( row.feature );
        arr.init( row.start, row.range, 20, 20 );
        std::vector<std::pair<float, float>> poses;
        for( int32 i = 0; i < arr.size(); ++i )
            poses.emplace_back( arr[i].specs().pan, arr[i].specs().roll );
        EXPECT_EQ( poses, row.poses ) << row.start;
    }
    EXPECT_NE( raised( [&] { channels( frontal ).init( 0, 0, 20, 19 ); } )
                   .find( "void vcf_ChannelArr::init( float rollStartA, float rollRangeA, int32 patchWidthA, int32 "
                          "patchHeightA ) const:\npatch size mismatch" ),
               std::string::npos );
    EXPECT_NE( raised( [] { channels( "NULL" ); } ).find( "missing feature" ), std::string::npos );
    EXPECT_NE( raised( [] { channels( "ebs_IntObj 5" ); } ).find( "(ebs_IntObj); must inherit vcf_Feature" ),
               std::string::npos );
}

TEST_F( vcf_ChannelArrTest, KeepsAStageAndWhatIsStored )
{
    const vcf_ChannelArr arr = channels( halves( "0", specs( "pan = 0 roll = 0", "10" ), 3 ) );
    const std::string before = written( arr );
    for( const auto& row : { std::pair( 0, 3 ), { 1, 2 }, { 3, 1 }, { 100, 1 } } )
    {
        arr.init( 0, 0, 20, 20 );
        arr.reduceStages( row.first );
        EXPECT_EQ( arr[0].activeStages(), row.second );
    }
    EXPECT_EQ( written( arr ), before );
}

TEST_F( vcf_ChannelArrTest, LooksCloselyWhereAPoseIsCovered )
{
    // The second channel is lighter on the left, the first one on the right.
    const Picture picture( 20, 20,
                           []( int32 xA, int32 ) {
                               return std::array<int32, 3>{ xA < 10 ? 40 : 100, xA < 10 ? 100 : 40, 100 };
                           } );
    const vcf_ChannelArr pre = channels( halves( "1", specs( "pan = 0 roll = 175", "15" ) ) );
    const vcf_ChannelArr main = channels( halves( "0", specs( "pan = 0 roll = -175", "1" ) ) );
    pre.init( -180, 360, 20, 20 );
    main.init( -180, 360, 20, 20 );
    EXPECT_EQ( pre.preEvaluate( picture.patch, 900.5f ), 0 ) << "a deviation of 30";
    EXPECT_EQ( pre.preEvaluate( picture.patch, 100 ), 3 ) << "one sees the opposite";

    std::vector<float> rolls;
    const auto hit = [&]( const vcf_Opinion& opinionA, const vcf_Specs& specsA, int32 numberA )
    {
        rolls.push_back( specsA.roll );
        EXPECT_EQ( opinionA.stages, 1u );
        EXPECT_EQ( opinionA.status, numberA == 0 ? -1 : 0 );
    };
    main.selectCovered( pre );
    main.evaluateSelected( picture.patch, hit );
    EXPECT_EQ( rolls, std::vector<float>( { -175, -85, 95 } ) );
    rolls.clear();
    main.evaluateAll( picture.patch, hit );
    EXPECT_EQ( rolls.size(), 4u );
}
