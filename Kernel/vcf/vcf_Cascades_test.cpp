#include "vcf_Cascades.h"

#include "vcf_lib.h"
#include "vcf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vcf_testing::halves;
using vcf_testing::Picture;

using vcf_CascadesTest = ebs_testing::Library<vcf_initLib>;

// The left half is darker in the first channel and lighter in the second.
static std::array<int32, 3> halfAt( int32 xA, int32 )
{
    return { xA < 10 ? 40 : 100, xA < 10 ? 100 : 40, 100 };
}

TEST_F( vcf_CascadesTest, JudgesTheHalvesOfAChannel )
{
    const Picture picture( 20, 20, halfAt );
    const struct
    {
        const char* color;
        float activity;
    } rows[] = { { "0", -8 }, { "1", 7 }, { "2", 0 }, { "3", 0 } };
    for( const auto& row : rows )
    {
        // 12000 between the halves, times the weight of 18 and 16384 / 30, is 7 steps of 2^24 from the middle.
        vcf_RectFeature feature;
        read( feature, halves( row.color ) );
        EXPECT_EQ( feature.activity( picture.patch ), row.activity ) << row.color;
        EXPECT_EQ( feature.evaluate( picture.patch ), row.activity < -4 ? -1 : 0 );
        EXPECT_EQ( feature.evaluate( picture.patch, 1 / 30.0f ), row.activity < -4 ? -1 : 0 );

        const std::string before = written( feature );
        feature.roll( 90 );
        EXPECT_NE( written( feature ).find( std::string( "shape = 3 color = " ) + row.color ), std::string::npos );
        feature.roll( -90 );
        EXPECT_EQ( written( feature ), before );
    }
    const Picture flat( 20, 20, []( int32 xA, int32 ) { return std::array<int32, 3>{ 50, xA, 0 }; } );
    vcf_RectFeature feature;
    read( feature, halves( "1" ) );
    EXPECT_EQ( feature.evaluate( flat.patch ), -1 ) << "the first channel tells the contrast";
    EXPECT_NE( raised( [&] { feature.roll( 45 ); } ).find( "void vcf_RectFeature::roll( float angleA )" ),
               std::string::npos );
}

static std::string cascade( const std::string& headA, const std::string& recordA )
{
    return headA + vcf_testing::specs() + "active stages = 1 x = 0 y = 0 w = 4 h = 4 " + recordA;
}
static std::string quad( const std::string& colorA )
{
    return cascade( "vcf_QuadFeature 1.00 patch width = 16 patch height = 16 min variance = 1 stage size arr = "
                    "ebs_ShortArr size = 1 ( 1 ) rej thr arr = ebs_FloatArr size = 1 ( 0 ) fpr arr = ebs_FloatArr size "
                    "= 0 ( ) ",
                    "sig = 52428 color = " + colorA +
                        " arg weight = 8 arg offset = 1 thr arr = ( 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 "
                        ") act arr = ( 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ) act shift = 16" );
}
static std::string wave( const std::string& colorA, const std::string& envelopeA = "gauss start = 0 gauss step = 0" )
{
    return cascade( "vcf_WaveFeature 1.00 patch width = 16 patch height = 16 min variance = 1 cols = 4 stage size arr "
                    "= ebs_ShortArr size = 1 ( 1 ) acc thr arr = ebs_FloatArr size = 0 ( ) rej thr arr = ebs_FloatArr "
                    "size = 1 ( 0 ) fpr arr = ebs_FloatArr size = 0 ( ) ",
                    "kx = 64 ky = 0 " + envelopeA +
                        " arg weight = 15 arg offset = 0 thr arr = ( 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, "
                        "11, 12, 13, 14, 15 ) act arr = ( 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ) act "
                        "shift = 16 color = " +
                        colorA );
}

// A picture whose channels are exchanged looks the same to a feature for the other channel.
TEST_F( vcf_CascadesTest, OtherRecordsLookAtTheirChannel )
{
    const auto colorAt = []( int32 xA, int32 yA ) {
        return std::array<int32, 3>{ ( 37 * xA + 11 * yA ) % 101, 2 * yA + ( xA < 8 ? 30 : 90 ), 7 };
    };
    const Picture picture( 16, 16, colorAt ), exchanged( 16, 16,
                                                         [&]( int32 xA, int32 yA )
                                                         {
                                                             const auto color = colorAt( xA, yA );
                                                             return std::array<int32, 3>{ color[1], 7, color[0] };
                                                         } );
    const auto activity = []( const std::string& featureA, const Picture& pictureA )
    { return ebs_testing::objectOf( featureA ).object<vcf_Feature>().activity( pictureA.patch ); };
    for( const auto& feature : { +[]( const std::string& colorA ) { return quad( colorA ); },
                                 +[]( const std::string& colorA ) { return wave( colorA ); } } )
    {
        EXPECT_GT( activity( feature( "1" ), picture ), activity( feature( "0" ), picture ) );
        EXPECT_EQ( activity( feature( "1" ), picture ), activity( feature( "0" ), exchanged ) );
        EXPECT_EQ( activity( feature( "0" ), picture ), activity( feature( "2" ), exchanged ) );
        EXPECT_NE( raised( [&] { activity( feature( "4" ), picture ); } ).find( "no such color" ), std::string::npos );
    }
    activity( wave( "1", "gauss start = 64 gauss step = 64" ), picture ); // up to the last entry of the envelope
    EXPECT_NE( raised( [&] { activity( wave( "1", "gauss start = 65 gauss step = 64" ), picture ); } )
                   .find( "Integrity test failed" ),
               std::string::npos );
    EXPECT_NE( raised( [] { ebs_testing::objectOf( halves( "4" ) ); } ).find( "no such shape or color" ),
               std::string::npos );
}

TEST_F( vcf_CascadesTest, ReadsWhatPeopleWrite )
{
    vcf_Specs specs;
    read( specs, vcf_testing::specs().substr( 8 ) );
    EXPECT_EQ( specs.colorFormat, vcf_YUV0 );
    EXPECT_NE( written( specs ).find( "color format = 1\n" ), std::string::npos );
    vcf_PatchSize size;
    read( size, "(24,20)" );
    EXPECT_EQ( size.height, 20 );

    vcf_Sequence sequence;
    const Picture picture( 20, 20, halfAt );
    read( sequence, "vcf_Sequence 1.00 arr = ebs_ObjectArr size = 2 ebs_ObjectRef to " + halves( "1" ) +
                        " ebs_ObjectRef to " + halves( "0" ) + " active size = 1" );
    EXPECT_EQ( sequence.evaluate( picture.patch ), 0 );
    sequence.resetActiveStages();
    EXPECT_EQ( sequence.evaluate( picture.patch ), 0 ) << "the activity of the first one is added";
    EXPECT_EQ( sequence.activity( picture.patch ), -1 );
}
