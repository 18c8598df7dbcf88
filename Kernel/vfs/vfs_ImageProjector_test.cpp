#include "vfs_ImageProjector.h"

#include "egp_testing.h"
#include "eim_testing.h"
#include "vfs_testing.h"

using namespace ebs_testing;
using namespace vfs_testing;
using testing::HasSubstr;

using vfs_ImageProjectorTest = Library<vfs_initLib>;

static const char* const noMap = " vector map = vfs_IdentityMap 1.00";

static std::string projector( const char* versionA, const std::string& beginA, const std::string& endA )
{
    const egp_SpatialGraph graph = egp_testing::graphAt( { { 2, 2, 0 }, { 6, 2, 0 }, { 4, 6, 0 } } );
    return std::string( "vfs_ImageProjector " ) + versionA + beginA +
           " width = 8 height = 9 graph = " + written( graph ) + endA;
}

static Values projected( const std::string& projectorA, const eim_ByteImage& imageA, const egp_SpatialGraph& graphA )
{
    ets_FloatVec vec;
    objectOf( projectorA ).object<vfs_ImageProjector>().project( imageA, graphA, vec );
    return Values( vec.begin(), vec.end() );
}

static Values normalized( const eim_ByteImage& imageA )
{
    const ets_FloatVec vec = vfs_normalizedImageVec( imageA );
    return Values( vec.begin(), vec.end() );
}

TEST_F( vfs_ImageProjectorTest, NormalizesPixels )
{
    EXPECT_THAT( normalized( eim_testing::imageOf<eim_ByteImage>( 2, { 10, 10, 10, 50 } ) ),
                 isNear( { -0.288675f, -0.288675f, -0.288675f, 0.866025f } ) );
    EXPECT_EQ( normalized( eim_testing::imageOf<eim_ByteImage>( 3, { 7, 7, 7 } ) ), Values( 3 ) );
    EXPECT_EQ( normalized( eim_ByteImage() ), Values() );
}

// The image shows a ramp, twice as large as the model and moved, so each pixel of the patch can be told.
TEST_F( vfs_ImageProjectorTest, BringsLandmarksToTheirPlaces )
{
    const auto ramp = []( int32 xA, int32 yA ) { return 2 * xA + 3 * yA; };
    const eim_ByteImage image = eim_testing::picture( 40, 40, ramp );
    const eim_ByteImage patch =
        eim_testing::picture( 8, 9, [=]( int32 xA, int32 yA ) { return ramp( 2 * xA + 10, 2 * yA + 5 ); } );
    const egp_SpatialGraph face = egp_testing::graphAt( { { 14, 9, 0 }, { 22, 9, 0 }, { 18, 17, 0 } } );
    for( const char* const mode : { " normalize landmarks = true", " normalize landmarks = false" } )
        EXPECT_THAT( projected( projector( "1.02", "", std::string( noMap ) + mode ), image, face ),
                     testing::Pointwise( testing::FloatNear( 0.01f ), normalized( patch ) ) )
            << mode;

    EXPECT_THAT( raised( [&] { projected( projector( "1.01", "", " vector map = NULL" ), image, face ); } ),
                 HasSubstr( "no object is referenced" ) );
    EXPECT_THAT( raised( [] { objectOf( "vfs_ImageProjector 1.02 width = 5000 height = 8" ); } ),
                 HasSubstr( "0 to 4096" ) );
}

TEST_F( vfs_ImageProjectorTest, ReadsOlderVersions )
{
    const eim_ByteImage image = eim_testing::picture( 20, 20 );
    const egp_SpatialGraph face = egp_testing::graphAt( { { 5, 5, 0 }, { 12, 5, 0 }, { 8, 12, 0 } } );
    const Values plain = projected( projector( "1.01", "", noMap ), image, face );
    EXPECT_EQ( projected( projector( "1.02", "", std::string( noMap ) + " normalize landmarks = true" ), image, face ),
               plain );

    Values firstPixel( 72 );
    firstPixel[0] = 1;
    const std::string alt = " alt = ets_FloatAlt 1.00 mat = ets_FloatMat ets_FloatVecArr version = 1.00 size = 1 ( " +
                            text( firstPixel ) + " ) vec = " + text( { 3 } );
    EXPECT_THAT( projected( projector( "1.00", alt, "" ), image, face ), isNear( { 3 + plain[0] } ) );
}
