#include "vpf_FourierFeature.h"
#include "vpf_lib.h"
#include "vpf_PixelFeatures.h"
#include "vpf_Sample.h"
#include "vpf_Sequence.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vpf_testing;
using vpf_PixelFeaturesTest = Library<vpf_initLib>;

// Three pixels of 40, 60 and 110 in the middle of an image: -1, 0 and 2.5 deviations of 20 from a mean of 60.
static const eim_ByteImage image = eim_testing::imageOf<eim_ByteImage>( 5, { 9, 9, 9, 9, 9, 9, 40, 60, 110, 9 } );
static float activity( const vpf_Feature& featureA )
{
    return featureA.activity( image.row( 1 ) + 1, 5, 60, 0.05f );
}

TEST_F( vpf_PixelFeaturesTest, PixelsVoteByTheirValues )
{
    vpf_PixelFeature votes;
    votes.patchSize( 3, 1 );
    votes.thrArr = arrOf<ebs_FloatArr>( { 0, 0, 2 } );
    votes.wgtArr = arrOf<ebs_FloatArr>( { 1, 2, 4 } );
    EXPECT_EQ( activity( votes ), -1 - 2 + 4 );

    vpf_NdpFeature tables;
    tables.patchSize( 3, 1 );
    tables.hSize = 3;
    tables.thr = -1;
    tables.fac = 1;
    tables.wgtArr = arrOf<ebs_FloatArr>( { 1, 2, 3, 10, 20, 30, 100, 200, 300 } );
    EXPECT_EQ( activity( tables ), 1 + 20 + 300 );
}

TEST_F( vpf_PixelFeaturesTest, PatchesMatchTheirTemplates )
{
    vpf_LogisticFeature match;
    match.patchSize( 3, 1 );
    match.data = arrOf<ebs_ByteArr>( { 1, 0, 3 } );
    match.ffc = 0.1f;
    match.sum = 0.4f;
    match.thr = 0.05f;
    match.postFac = 2; // ( 0.1 * ( 40 + 330 ) - 60 * 0.4 ) / 20 = 0.65
    EXPECT_NEAR( activity( match ), 2 * std::tanh( 0.3 ), 1e-5 );

    vpf_GlpFeature parts;
    parts.patchSize( 3, 1 );
    parts.width = 2;
    parts.height = 1;
    parts.tblSize = 3;
    parts.ptcArr = arrOf<ebs_ByteArr>( { 10, 20, 9, 3, 5, 5 } ); // correlations of 1, -1 and none
    parts.idxArr = arrOf<ebs_ShortArr>( { 0, 1, 1 } );
    parts.facArr = arrOf<ebs_FloatArr>( { 1, 1, 1 } );
    parts.thrArr = arrOf<ebs_FloatArr>( { -1, -1, -1 } );
    parts.actArr = arrOf<ebs_FloatArr>( { 1, 2, 4, 10, 20, 40, 100, 200, 400 } );
    EXPECT_EQ( activity( parts ), 4 + 10 + 200 );

    const auto withItself = []( const eim_ByteImage& patchA ) // the correlation in thousandths
    {
        vpf_GlpFeature whole;
        whole.width = patchA.width();
        whole.height = patchA.height();
        whole.patchSize( whole.width, whole.height );
        whole.tblSize = 1100;
        for( const uint8 pixel : patchA )
            whole.ptcArr.append( pixel );
        whole.idxArr.append( 0 );
        whole.facArr.append( 1000 );
        whole.thrArr.append( 0 );
        for( int32 i = 0; i < whole.tblSize; ++i )
            whole.actArr.append( float( i ) );
        return whole.activity( patchA.data(), whole.width, 0, 0 );
    };
    EXPECT_EQ( withItself( eim_testing::picture( 24, 24 ) ), 1000 ) << "sums of products beyond 32 bits";
    eim_ByteImage flat( 8, 8 );
    flat.fill( 200 );
    flat[0] = 201;
    EXPECT_EQ( withItself( flat ), 1016 ) << "products near to 2^27 are rounded to 16: 64 / 63";
}

TEST_F( vpf_PixelFeaturesTest, SpectraTellHowFineAPatternIs )
{
    vpf_FourierFeature feature; // adds up the horizontal frequencies that it finds
    feature.patchSize( 16, 16 );
    feature.tblSize = 2;
    for( int32 i = 0; i < 16 * 8; ++i )
    {
        const int32 frequency = 8 - i % 16;
        feature.facArr.append( 10 );
        feature.thrArr.append( 3 );
        feature.actArr.append( 0 );
        feature.actArr.append( i / 16 == 7 ? float( frequency ) : 0 );
    }
    eim_ByteImage waves( 16, 16 );
    const auto activityOf = [&]( int32 frequencyA )
    {
        for( int32 y = 0; y < 16; ++y ) // one wave from top to bottom
            for( int32 x = 0; x < 16; ++x )
                waves.row( y )[x] = uint8( 128 + 100 * std::cos( M_PI / 8 * ( frequencyA * x + y ) ) );
        return feature.activity( waves.data(), 16, 0, 0 );
    };
    EXPECT_EQ( activityOf( 2 ), 2 );
    EXPECT_EQ( activityOf( 4 ), 4 );
    waves.fill( 77 );
    EXPECT_EQ( feature.activity( waves.data(), 16, 0, 0 ), 0 );
}

TEST_F( vpf_PixelFeaturesTest, SequencesEndAtTheirThresholds )
{
    vpf_PixelFeature stage; // gives 1
    stage.patchSize( 3, 1 );
    stage.thrArr = arrOf<ebs_FloatArr>( { 0, 0, 2 } );
    stage.wgtArr = arrOf<ebs_FloatArr>( { 1, 2, 4 } );
    vpf_Sequence sequence;
    sequence.patchSize( 3, 1 );
    sequence.normalizedOutput = true;
    EXPECT_EQ( activity( sequence ), 0 );
    sequence.featureArr.size( 2 );
    sequence.featureArr[0] = sequence.featureArr[1] = stage;

    const struct
    {
        std::initializer_list<float> acc, rej;
        double plain, normalized;
    } cases[] = { { {}, {}, 2, 0.5 * std::tanh( 1 ) },
                  { { 5 }, { 1 }, 2, 0.5 * std::tanh( 1 ) },
                  { { 1 }, { 1 }, 1, 0.5 },
                  { { 0.5f }, {}, 1, 1.5 - std::exp( -0.5 ) },
                  { {}, { 0, 4 }, 2, -1.5 + std::exp( -2 ) } };
    for( const auto& thresholds : cases )
    {
        sequence.accThrArr = arrOf<ebs_FloatArr>( thresholds.acc );
        sequence.rejThrArr = arrOf<ebs_FloatArr>( thresholds.rej );
        sequence.normalizedOutput = false;
        EXPECT_EQ( activity( sequence ), thresholds.plain );
        sequence.normalizedOutput = true;
        EXPECT_NEAR( activity( sequence ), thresholds.normalized, 1e-6 );
    }

    vpf_Sample sample;
    sample.data = arrOf<ebs_ByteArr>( { 40, 60, 110 } );
    sample.avg = 60;
    sample.invDev = 0.05f;
    EXPECT_EQ( sequence.vpf_Feature::activity( sample ), activity( sequence ) );
    EXPECT_THAT( raised( [&] { sequence.rotateRight90(); } ), testing::HasSubstr( "vpf_Sequence" ) );
}
