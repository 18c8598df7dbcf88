/*
 * Checks frames, wavelet jets and patches taken from pictures of waves and ramps, for which the
 * right answer follows by hand. Each case reads its cue info from text that tells just the fields
 * it needs. Jets are compared by the place of their largest magnitude, patches value by value.
 */
#include "vfv_Sampling.h"

#include "vfv_Gabor.h"
#include "vfv_testing.h"

using namespace vfv_testing;

using vfv_SamplingTest = Library<vfv_initLib>;

namespace
{

// Waves with that wave vector.
eim_ByteImage waves( float xA, float yA )
{
    // The values stay between 28 and 228, so they fit a byte without being cut.
    const auto grey = [=]( int32 columnA, int32 rowA )
    { return 128 + 100 * std::cos( xA * float( columnA ) + yA * float( rowA ) ); };
    return eim_testing::picture( 80, 80, grey );
}

// The fields given here replace the whole default list of cueInfo(); its place and surface stay.
vfv_CueInfo infoOf( const std::string& fieldsA )
{
    vfv_CueInfo info;
    read( info, cueInfo( fieldsA ) );
    return info;
}

} // namespace

TEST_F( vfv_SamplingTest, FramesFollowTheSurface )
{
    // A surface vector of length 1, turned about the y axis; 0 degrees give (0,0,-1), which faces
    // the camera.
    const auto turned = []( double degreesA )
    {
        return ets_Float3DVec( float( std::sin( degreesA * M_PI / 180 ) ), 0,
                               -float( std::cos( degreesA * M_PI / 180 ) ) );
    };
    const auto expectFrame = []( const ets_Float2DMat& frameA, const ets_Float2DMat& expectedA )
    {
        EXPECT_NEAR( frameA.xx, expectedA.xx, 1e-3 );
        EXPECT_NEAR( frameA.xy, expectedA.xy, 1e-3 );
        EXPECT_NEAR( frameA.yx, expectedA.yx, 1e-3 );
        EXPECT_NEAR( frameA.yy, expectedA.yy, 1e-3 );
    };
    const ets_Float3DMat front = ets_Float3DMat::diagonal( 2, 2, 2 );
    // The length of the surface vector doesn't count, and a zero vector passes for a view from the
    // front.
    expectFrame( vfv_frame( { 0, 0, -3 }, front ), { 2, 0, 0, 2 } );
    expectFrame( vfv_frame( {}, front ), { 2, 0, 0, 2 } );
    expectFrame( vfv_frame( turned( 60 ), front ), { 1, 0, 0, 2 } );
    // 75 degrees exceed the limit of 60 and are turned back to it: 2 * cos 60 = 1. Under a limit
    // of 80 they stay: 2 * cos 75 = 0.518.
    expectFrame( vfv_frame( turned( 75 ), front, 60 ), { 1, 0, 0, 2 } );
    expectFrame( vfv_frame( turned( 75 ), front, 80 ), { 2 * 0.258819f, 0, 0, 2 } );
}

TEST_F( vfv_SamplingTest, WaveletsTurnWithTheSpinAndFollowTheSurface )
{
    const ets_Float2DMat front( 1, 0, 0, 1 ), fromTheSide( 0.5f, 0, 0, 1 );
    const auto jet = [&]( const std::string& spinA, const eim_ByteImage& imageA, const ets_Float2DMat& frameA )
    {
        ets_FloatVec jet;
        // Two levels of four wavelets make 8 magnitudes, where 4 + 2 is wavelet 2 of the second
        // level, with 0.6 * 0.5 = 0.3.
        vfv_jetAt( { 40, 40 }, frameA, infoOf( "k=0.6 factor=0.5 sigma=4 levels=2 spin=" + spinA ), imageA, vfv_Gabor(),
                   jet, "" );
        EXPECT_EQ( jet.size(), 8 );
        return jet;
    };
    // The slanted wave vector has the length 0.42 * sqrt( 2 ) = 0.594, so the level of 0.6 answers
    // to it too.
    const eim_ByteImage across = waves( 0.6f, 0 ), slanted = waves( 0.42f, 0.42f );
    EXPECT_EQ( jet( "4", across, front ).maxIndex(), 2 );
    EXPECT_EQ( jet( "4", slanted, front ).maxIndex(), 1 );
    // A negative spin reverses the order of the orientations: 1 becomes 3, while 2 would stay.
    EXPECT_EQ( jet( "-4", slanted, front ).maxIndex(), 3 );
    EXPECT_EQ( jet( "4", waves( 0.3f, 0 ), front ).maxIndex(), 4 + 2 );
    EXPECT_EQ( jet( "4", across, fromTheSide ).maxIndex(), 4 + 2 ); // from the front the waves are twice as long
}

TEST_F( vfv_SamplingTest, PatchesTurnWithTheFrame )
{
    eim_ByteImage ramp( 40, 40 );
    for( int32 i = 0; i < ramp.size(); ++i )
        ramp.begin()[i] = uint8( 5 * ( i % 40 ) );
    const auto patch = [&]( const std::string& spinA, const ets_Float2DMat& frameA )
    {
        vfv_Patch patch;
        ets_FloatVec vec;
        const vfv_CueInfo info = infoOf( "radius=1.5 spin=" + spinA );
        patch.take( { 20, 20 }, frameA, info, ramp, "" );
        patch.toVec( {}, info, vec, "" );
        return vec;
    };
    // The ramp gives three rows of -d, 0, d. At length 1 their squares add up to 6 * d * d = 1, so
    // d is 0.408.
    const float step = std::sqrt( 1 / 6.0f );
    const auto isNear = []( const Values& valuesA )
    { return testing::Pointwise( testing::FloatNear( 0.02f ), valuesA ); };
    EXPECT_THAT( patch( "4", { 1, 0, 0, 1 } ), isNear( { -step, 0, step, -step, 0, step, -step, 0, step } ) );
    EXPECT_THAT( patch( "-4", { 1, 0, 0, 1 } ), isNear( { step, 0, -step, step, 0, -step, step, 0, -step } ) );
    EXPECT_THAT( patch( "4", ets_Float2DMat().setRotation( M_PI / 2 ) ),
                 isNear( { step, step, step, 0, 0, 0, -step, -step, -step } ) );
    // The side is twice the radius, 2 * 14336 = 28672, and the error must begin with the signature
    // passed in.
    const auto takeLarge = [&] { vfv_Patch().take( {}, { 1, 0, 0, 1 }, infoOf( "radius=14336" ), ramp, "f()" ); };
    EXPECT_THAT( raised( takeLarge ), testing::HasSubstr( "f():\n28672 x 28672 pixels are too many" ) );
}
