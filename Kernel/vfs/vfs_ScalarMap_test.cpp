#include "vfs_ScalarMap.h"

#include "evc_testing.h"
#include "vfs_testing.h"

using namespace ebs_testing;
using namespace vfs_testing;
using testing::HasSubstr;

using vfs_ScalarMapTest = Library<vfs_initLib>;

// The product with a vector.
static std::string product( const Values& valuesA )
{
    return "vfs_KernelScalarMap 1.00 kernel = est_IdentityKernel 1.00 vec = " + text( valuesA ) + " ";
}

TEST_F( vfs_ScalarMapTest, ScoresVectors )
{
    const std::string first = product( { 1, 0 } ), second = product( { 0, 1 } );
    const auto cascade = []( int32 countA, const std::string& mapsA, const Values& thresholdsA )
    {
        return "vfs_CascadeMap 1.00 map arr = ebs_ObjectArr size = " + std::to_string( countA ) + " " + mapsA +
               " thr arr = " + written( ebs_FloatArr( vecOf( thresholdsA ) ) );
    };
    // Three columns for x = -1, 0 and 1 around 5, two rows for y = -1 and 1.
    const std::string picture = "vfs_Hist2DScalarMap 1.00 vx = " + text( { 1 } ) + " vy = " + text( { 0, 1 } ) +
                                " tx = 5 ty = 0 conf image = eim_ByteImage eim_ByteImage version = 1.01 compression "
                                "type = eim_UNCOMPRESSED width = 3 height = 2 0 32 64 128 192 255";
    const struct
    {
        std::string map;
        Values in;
        float score;
    } rows[] = { { cascade( 0, "", {} ), { 1, 2 }, 1 },
                 { cascade( 2, first + second, { 0, 0 } ), { 2, 4 }, 1.5f },
                 { cascade( 2, first + second, { 0, 0 } ), { 2, -1 }, -0.5f },
                 { cascade( 2, first + second, { 3, 0 } ), { 2, 4 }, -1 },
                 { picture, { 6, -1 }, 0.25f },
                 { picture, { 4, -1 }, 0 },
                 { picture, { 5, 1 }, 0.75f },
                 { picture, { 99, 99 }, 255 / 256.0f } };
    for( const auto& row : rows )
        EXPECT_EQ( objectOf( row.map ).object<ets_ScalarMap>().map( vecOf( row.in ) ), row.score ) << row.map;

    const auto refusal = []( const std::string& mapA )
    { return raised( [&] { objectOf( mapA ).object<ets_ScalarMap>().map( vecOf( { 1 } ) ); } ); };
    EXPECT_THAT( refusal( first ), HasSubstr( "size (1) differs from that of vec (2)" ) );
    EXPECT_THAT( refusal( picture ), HasSubstr( "size (1) is below those of vx (1) and vy (2)" ) );
    EXPECT_THAT( refusal( cascade( 2, first + second, { 0 } ) ), HasSubstr( "each stage needs a threshold" ) );
}

TEST_F( vfs_ScalarMapTest, ComparesCuesByTheirParts )
{
    const evc_FloatCue cue1 = evc_testing::floatCue( { 1, 2 } ), cue2 = evc_testing::floatCue( { 3, 4 } );
    ets_FloatVec parts;
    cue1.vec( cue2, parts );
    ASSERT_EQ( parts.size(), 2 );
    vfs_ScalarMapRelator relator;
    EXPECT_FLOAT_EQ( relator.sim( cue1, cue2 ), parts[0] + parts[1] );
    relator.fromString( ( "vfs_ScalarMapRelator 1.00 scalar map = " + product( { 0, 1 } ) ).c_str() );
    EXPECT_FLOAT_EQ( relator.sim( cue1, cue2 ), 0.5f + 0.5f * parts[1] );
}
