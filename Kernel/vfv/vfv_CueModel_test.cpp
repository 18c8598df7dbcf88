/*
 * Checks how cue points are read, mirrored and measured, without any image. Points come from short
 * texts or from bytes pieced together by hand, and the expected numbers can be worked out from the
 * fields.
 */
#include "vfv_CueModel.h"

#include "vfv_testing.h"

using namespace vfv_testing;
using testing::HasSubstr;

using vfv_CueModelTest = Library<vfv_initLib>;

TEST_F( vfv_CueModelTest, ReadsCueInfosOfAllVersions )
{
    vfv_CueInfo info;
    read( info, "vfv_CueInfo 1.03 pos=(1,2,3) k=0.5 spin=-8" );
    EXPECT_EQ( info.position.z, 3 );
    EXPECT_EQ( info.spin, -8 );
    EXPECT_EQ( info.sigma, 0 );
    read( info, "vfv_CueInfo 1.00\nposition = ( 4, 5, 6 )\nk abs = 0.25\nlevels = 3\n" );
    EXPECT_EQ( info.position.z, 6 );
    EXPECT_EQ( info.kAbs, 0.25f );
    // The old text names no spin, and the -8 of the first read stays: 3 * 8 = 24.
    EXPECT_EQ( info.jetSize(), 24 );

    // Old binary data lack the radius and two angles behind the first nine numbers, and the maps at the end.
    const std::string bytes = written( info, esm_IO_BINARY );
    // The version, 103, is stored as four bytes with the lowest first. The numbers follow it
    // directly.
    const size_t version = bytes.find( std::string( "\x67\0\0\0", 4 ) ), numbers = version + 4;
    info = vfv_CueInfo();
    // Version 101 is put in its place. Twelve numbers are skipped, the nine already copied and
    // three that it lacks; the last four are levels, spin, precision and score.
    read( info, bytes.substr( 0, version ) + std::string( "\x65\0\0\0", 4 ) + bytes.substr( numbers, 9 * 4 ) +
                    bytes.substr( numbers + 12 * 4, 4 * 4 ) );
    EXPECT_EQ( info.kAbs, 0.25f );
    EXPECT_EQ( info.spin, -8 );
}

TEST_F( vfv_CueModelTest, MirrorsEachPoint )
{
    const ebs_ObjectRef ref =
        objectOf( "vfv_SymCueModel 1.00 base model = " +
                  cueModel( cueInfo() + cueInfo( "ang=30 levels=3 spin=5", "(0.6,0,-0.8)" ) ) + " x center = 2" );
    const auto& model = ref.object<vfv_CueModel>();
    EXPECT_EQ( model.size(), 4 );
    EXPECT_EQ( model.vectorSize(), 2 * ( 8 + 15 ) );
    // Even indices give the base point itself, so x is 14 here and 2 * 2 - 14 = -10 at index 3.
    EXPECT_EQ( model.cueInfo( 2 ).position.x, 14 );
    const vfv_CueInfo& mirrored = model.cueInfo( 3 );
    EXPECT_EQ( mirrored.position, ets_Float3DVec( -10, 8, -5 ) );
    EXPECT_EQ( mirrored.surface, ets_Float3DVec( -0.6f, 0, -0.8f ) );
    EXPECT_EQ( mirrored.angle, -30 );
    EXPECT_EQ( mirrored.spin, -5 );
    // The graph walks through all points and refills the object that mirrored refers to. It ends
    // with index 3, so the reference again shows that point.
    EXPECT_EQ( vfv_cueGraph( model ).node( 3 ).position, mirrored.position );
}

TEST_F( vfv_CueModelTest, WaveletsEndWhereTheyFade )
{
    vfv_CueInfo info;
    read( info, cueInfo() );
    // About 18.06: the second of two levels has k = 0.6 * 0.7 = 0.42.
    EXPECT_NEAR( info.effRadius(), 2.5 * std::sqrt( 2 * std::log( 100 ) ) / ( 0.6 * 0.7 ), 1e-3 );
    info.precision = 0.5f;
    EXPECT_THAT( raised( [&] { info.effRadius(); } ), HasSubstr( "vfv_CueInfo::effRadius() const:\nprecision < 1" ) );
    // The product is 2^40, which would be lost in 32 bits.
    info.levels = info.spin = 1 << 20;
    EXPECT_THAT( raised( [&] { info.jetSize(); } ), HasSubstr( "too many" ) );
}
