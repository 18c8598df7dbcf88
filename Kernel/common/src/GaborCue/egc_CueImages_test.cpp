/*
 * Compares the cue images with each other: the same picture and bank must give nearly the same
 * jets whether they are computed for all pixels, from a pyramid or for single points. Further
 * tests cover positions between pixels, the filling of cue arrays, the choice of transforms by cue
 * class and precision, and what is refused. Most pictures come from egc_testing::waves() and most
 * jets have the 5 x 8 = 40 elements of bank().
 */
#include "egc_APhCompactCueArr.h"
#include "egc_APhSpcCueImg.h"
#include "egc_createTrafo.h"
#include "egc_HomCueImg.h"
#include "egc_lib.h"
#include "egc_Math.h"
#include "egc_PyrCueImg.h"
#include "egc_testing.h"
#include "ege_Cluster2D.h"

using namespace ebs_testing;
using egc_CueImagesTest = Library<egc_initLib>;

static egc_GaborParam bank()
{
    return egc_testing::bank( 5, 8, egc_testing::wholeWavelets );
}

// CueImage must be the class that the chosen transform fills, otherwise transform() raises an
// error. The precision therefore has to suit the template argument.
template<class CueImage>
static CueImage transformed( const ebs_ClassId& cueIdA, int32 precisionA, const eim_Image& imageA )
{
    const ebs_ObjectPtr trafo = egc_createTrafo( cueIdA, bank(), precisionA );
    CueImage cueImage;
    ebs_as<evc_Trafo>( static_cast<const ebs_Object*>( trafo ) )->transform( imageA, cueImage );
    return cueImage;
}

TEST_F( egc_CueImagesTest, AllCueImagesKnowTheSameJets )
{
    const eim_ByteImage picture = egc_testing::waves( 128 );
    // Serves as the reference, since it computes each jet at the very point instead of looking it
    // up.
    egc_APhSpcCueImg single;
    single.create( picture, bank() );
    const auto all = transformed<egc_APhHomCueImg>( egc_APhCue::record(), 1, picture );
    const auto small = transformed<egc_APhPyrCueImg>( egc_APhCue::record(), 0, picture );
    const auto magnitudes = transformed<egc_AbsHomCueImg>( egc_AbsCue::record(), 1, picture );
    const auto smallMagnitudes = transformed<egc_AbsPyrCueImg>( egc_AbsCue::record(), 2, picture );
    // The points include a corner and one left of the picture, where all images still have to
    // agree.
    for( const ets_Float2DVec& point : { ets_Float2DVec( 30, 21 ), { 0, 0 }, { 63, 62 }, { 17, 40 }, { -5, 70 } } )
    {
        ets_Float2DVec vec;
        const egc_APhCue& expected = single.cue( point );
        // disp() returns the similarity and puts the estimated shift between the jets into vec.
        // Both count: jets may be alike and still belong to places some pixels apart.
        EXPECT_GT( expected.disp( all.cue( point.x, point.y ), vec ), 0.98 ) << point.x;
        EXPECT_LT( vec.norm(), 0.2 ) << point.x;
        EXPECT_GT( expected.disp( small.cue( point.x, point.y ), vec ), 0.98 ) << point.x;
        EXPECT_LT( vec.norm(), 0.2 ) << point.x;
        EXPECT_NEAR( all.cue( point.x, point.y ).disp( small.cue( point.x, point.y ), vec ), 1, 0.01 );
        // An egc_AbsCue compares magnitudes only, so the limit can be much closer to 1 than for
        // jets with phases.
        EXPECT_NEAR( magnitudes.cue( point ).sim( all.cue( point.x, point.y ) ), 1, 1e-4 );
        EXPECT_NEAR( smallMagnitudes.cue( point ).sim( small.cue( point.x, point.y ) ), 1, 1e-4 );
    }
}

TEST_F( egc_CueImagesTest, OnlySomeCueImagesLookBetweenPixels )
{
    const eim_ByteImage picture = egc_testing::waves( 64 );
    const auto all = transformed<egc_APhHomCueImg>( egc_APhCue::record(), 1, picture );
    // Held by value, so that a later call of cue() cannot change the earlier jets.
    const egc_APhCue cue = all.cue( 3, 4 ), right = all.cue( 3.25f, 4 ), above = all.cue( 3, 3.75f );
    // The magnitude is that of the nearest pixel; only the phase follows the position.
    EXPECT_EQ( right.jet[7].magnitude, cue.jet[7].magnitude );
    const ets_Float2DVec k = bank().kArr()[7];
    // A quarter of a pixel to the right turns the phase by a quarter of k.x.
    EXPECT_EQ( right.jet[7].phase.angle, ( cue.jet[7].phase + egc_phase( 0.25f * k.x ) ).angle );
    // Going from row 4 to 3.75 adds a quarter of k.y although y falls, because k counts y upwards
    // and the picture counts its rows downwards.
    EXPECT_EQ( above.jet[7].phase.angle, ( cue.jet[7].phase + egc_phase( 0.25f * k.y ) ).angle );

    const auto exact = transformed<egc_AbsPyrCueImg>( egc_AbsCue::record(), 2, picture );
    const auto rough = transformed<egc_AbsPyrCueImg>( egc_AbsCue::record(), 0, picture );
    EXPECT_TRUE( exact.subPixelPrecision() );
    EXPECT_FALSE( rough.subPixelPrecision() );
    const auto text = []( const egc_AbsPyrCueImg& imageA, float xA ) { return written( imageA.cue( xA, 5 ) ); };
    EXPECT_NE( text( exact, 10.5f ), text( exact, 10 ) );
    EXPECT_EQ( text( rough, 10.5f ), text( rough, 10 ) );
    // At whole pixels the two precisions agree; they differ only in between, where the rough image
    // gives the jet of the pixel.
    EXPECT_EQ( text( rough, 10 ), text( exact, 10 ) );
}

TEST_F( egc_CueImagesTest, CueImagesFillArraysOfTheirJets )
{
    const eim_ByteImage picture = egc_testing::waves( 64 );
    // One point lies on a pixel and one between two, so that both cases pass through
    // extractCues().
    const auto points = arrOf<ege_Cluster2D>( { { 3, 4 }, { 60.5f, 20 } } );
    egc_APhSpcCueImg single;
    single.create( picture, bank() );
    egc_APhHomCueArr jets;
    egc_AbsHomCueArr magnitudes;
    single.extractCues( points, jets );
    single.extractCues( points, magnitudes );
    ASSERT_EQ( jets.count(), 2 );
    EXPECT_EQ( written( jets.cue( 1 ) ), written( single.cue( points[1] ) ) );
    EXPECT_EQ( magnitudes.cue( 1 ).jet[9], jets.cue( 1 ).jet[9].magnitude );
    egc_APhCompactCueArr compact, expected;
    // Filling the compact array directly must give the same as converting the full jets
    // afterwards.
    single.extractCues( points, compact );
    expected.import( jets );
    EXPECT_EQ( written( compact ), written( expected ) );

    const auto all = transformed<egc_AbsHomCueImg>( egc_AbsCue::record(), 1, picture );
    const auto small = transformed<egc_AbsPyrCueImg>( egc_AbsCue::record(), 0, picture );
    // The casts give both pointers the common base type, which the list needs.
    for( const evc_CueImage* image :
         { static_cast<const evc_CueImage*>( &all ), static_cast<const evc_CueImage*>( &small ) } )
    {
        // extractCues() returns the collection it was given, so magnitudes is filled anew in each
        // round and can be read at once.
        EXPECT_EQ( written( static_cast<egc_AbsHomCueArr&>( image->extractCues( points, magnitudes ) ).cue( 1 ) ),
                   written( image->cue( points[1].x, points[1].y ) ) );
        // These images know no phases and therefore cannot fill an array of whole jets.
        EXPECT_EQ( raised( [&] { image->extractCues( points, jets ); } ),
                   "ert_Error evc_CueCollection& extractCues( const ege_Cluster2D& clusterA, evc_CueCollection& "
                   "outCueCollectionA ) const: cannot store cues in 'egc_APhHomCueArr'" );
    }
    EXPECT_THAT( raised( [&] { egc_APhHomCueImg().extractCues( points, jets ); } ),
                 testing::HasSubstr( "not implemented" ) );
}

// For magnitudes, precisions 0 and 2 give the same class of transform, which differs in whether it
// looks between pixels. The highest precision of each cue leads to the transform for single
// points.
TEST_F( egc_CueImagesTest, TransformsAreChosenByCueAndPrecision )
{
    const struct
    {
        const ebs_ClassId& cue;
        int32 precision;
        const char* trafo;
    } cases[] = { { egc_AbsCue::record(), 0, "egc_AbsPyrTrf" }, { egc_AbsCue::record(), 1, "egc_AbsHomTrf" },
                  { egc_AbsCue::record(), 2, "egc_AbsPyrTrf" }, { egc_AbsCue::record(), 3, "egc_APhSpcTrf" },
                  { egc_APhCue::record(), 0, "egc_APhPyrTrf" }, { egc_APhCue::record(), 1, "egc_APhHomTrf" },
                  { egc_APhCue::record(), 2, "egc_APhSpcTrf" } };
    for( const auto& c : cases )
        EXPECT_STREQ( egc_createTrafo( c.cue, bank(), c.precision )->classId().name(), c.trafo );
    // The class of an array is no cue class and is refused, while an array object can create the
    // transform for its own cues.
    EXPECT_THAT( raised( [] { egc_createTrafo( egc_APhHomCueArr::record(), bank(), 0 ); } ),
                 testing::HasSubstr( "cannot create trfo object for cue 'egc_APhHomCueArr' " ) );
    EXPECT_STREQ( egc_APhHomCueArr().createTrafo( 1 )->classId().name(), "egc_APhHomTrf" );
}

TEST_F( egc_CueImagesTest, TransformsAreEqualUntilTheirPicturesDiffer )
{
    egc_APhHomTrf trafo1, trafo2;
    egc_APhHomCueImg image;
    trafo1.setGaborParam( bank() );
    // trafo2 has no parameters yet.
    EXPECT_FALSE( trafo1 == trafo2 );
    trafo2.setGaborParam( bank() );
    trafo1.transform( egc_testing::waves( 64 ), image );
    EXPECT_TRUE( trafo1.isEquivalent( trafo2 ) );
    // A transform prepares itself for the size of the picture, and this counts in the comparison:
    // after 128 pixels trafo2 differs from trafo1, and after 64 it is equivalent again.
    trafo2.transform( egc_testing::waves( 128 ), image );
    EXPECT_EQ( image.width(), 128 );
    EXPECT_FALSE( trafo1.isEquivalent( trafo2 ) );
    trafo2.transform( egc_testing::waves( 64 ), image );
    EXPECT_TRUE( trafo1.isEquivalent( trafo2 ) );

    egc_APhPyrCueImg other;
    EXPECT_EQ(
        raised( [&] { trafo1.transform( egc_testing::waves( 64 ), other ); } ),
        "ert_Error evc_CueImage& egc_APhHomTrf::transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) "
        "const: outCueImageA 'egc_APhPyrCueImg' must be 'egc_APhHomCueImg'" );
    EXPECT_THAT( raised( [&] { trafo1.transform( eim_ByteImage( 64, 32 ), image ); } ),
                 testing::HasSubstr( "cannot transform 64 x 32 pixels" ) );
    EXPECT_THAT( raised( [&] { trafo1.transform( eim_ByteImage(), image ); } ), testing::HasSubstr( "width 0" ) );
    egc_APhPyrTrf unsorted;
    egc_GaborParam gaborParam = bank();
    // Replaces the first wavelet so that the bank is out of order, which the pyramid transform
    // does not accept.
    gaborParam.set( 0, { 1, 0 }, 6, 2 );
    unsorted.setGaborParam( gaborParam );
    EXPECT_THAT( raised( [&] { unsorted.transform( egc_testing::waves( 64 ), other ); } ),
                 testing::HasSubstr( "gabor parameters must be sorted" ) );
}

TEST_F( egc_CueImagesTest, MoreWaveletsThanMemoryAreRefused )
{
    // These are 65536 x 2 = 131072 wavelets; with 64 x 64 pixels they would already need 2^29
    // responses.
    const egc_GaborParam many = egc_testing::bank( 65536, 2 );
    for( const auto& [precision, width] : { std::pair( 1, 64 ), { 0, 256 }, { 2, 256 } } )
    {
        const ebs_ObjectPtr object = egc_createTrafo( egc_APhCue::record(), many, precision );
        const auto& trafo = *ebs_as<evc_Trafo>( static_cast<const ebs_Object*>( object ) );
        // The transform itself names the class of its cue image, so one loop can serve all three.
        const ebs_ObjectPtr cues = ebs_ObjectPtr().create( trafo.cueImageClassId() );
        // The width is captured under a new name because a lambda cannot capture a structured
        // binding before C++20.
        const auto transform = [&, side = width]
        { trafo.transform( egc_testing::waves( side ), *ebs_as<evc_CueImage>( cues ) ); };
        EXPECT_NE( raised( transform ).find( "a Gabor transform of " ), std::string::npos ) << width;
    }
}

TEST_F( egc_CueImagesTest, ARefusedPictureLeavesNothingToTheNext )
{
    egc_GaborParam gaborParam;
    gaborParam.size( 40 );
    for( int32 i = 0; i < 40; ++i ) // those without an envelope take as much memory, but no time
        gaborParam.set( i, { 1, 0.5f }, i == 0 ? 6.0f : 0.0f, 2 );
    egc_APhHomTrf trafo;
    trafo.setGaborParam( gaborParam );
    egc_APhHomCueImg cues;
    const auto jet = [&]
    {
        trafo.transform( egc_testing::waves( 64 ), cues );
        return written( cues.cue( 30, 21 ) );
    };
    // Taken before the refused picture, to be compared with the jet of the same point after it.
    const std::string expected = jet();
    // 40 wavelets over 1024 x 1024 pixels are about 42 million responses. The error must not leave
    // the transform or the cues half changed.
    EXPECT_NE( raised( [&] { trafo.transform( eim_ByteImage( 1024, 1024 ), cues ); } ), "nothing" );
    EXPECT_EQ( jet(), expected );
}

TEST_F( egc_CueImagesTest, EmptyCueImagesHaveNoCues )
{
    // Comparing with "nothing" asks only that some error is raised, whatever its text.
    EXPECT_NE( raised( [] { egc_APhHomCueImg().cue( 0, 0 ); } ), "nothing" );
    EXPECT_NE( raised( [] { egc_AbsPyrCueImg().cue( 0, 0 ); } ), "nothing" );
    egc_APhSpcCueImg image;
    EXPECT_NE( raised( [&] { image.cue( 0, 0 ); } ), "nothing" );
    image.create( egc_testing::waves( 64 ), bank() );
    EXPECT_EQ( image.height(), 64 );
    // The copy is empty although its source holds a picture of 64 pixels.
    EXPECT_EQ( egc_APhSpcCueImg( image ).width(), 0 );
    // After free() the image can still be asked for its width, which is 0 again.
    image.free();
    EXPECT_EQ( image.width(), 0 );
}
