/*
 * Runs the three kinds of creators on made-up faces and compares the vectors they return. Each
 * creator is written as text with only a few settings open, and features() takes it from there.
 * The tests cover symmetry, changes of size and roll, the weighting of the two sides, error
 * messages, the sharing of maps and damaged input. Most checks compare the first half of a vector
 * with the second, which stand for a point and its mirror image when the model has one point.
 */
#include "vfv_CueModelFvc.h"

#include "eim_FloatImage.h"
#include "vfv_testing.h"

#include <cstring>
#include <numeric>

using namespace vfv_testing;
using testing::HasSubstr;
using vfr_testing::features;

using vfv_CueModelFvcTest = Library<exb_initLib>;

namespace
{

std::string advanced( const std::string& cueModelA, const std::string& weightExpA = "1",
                      const egp_SpatialGraph& headA = head() )
{
    return "vfv_AdvancedFvc 1.00 ref graph = " + written( headA ) +
           " eye distance = 50 border = 20 cue model = " + cueModelA +
           " hist equalization = false max gabor depth angle = 200 weight exp = " + weightExpA + " vector map = NULL";
}

std::string patches( const std::string& cueModelA, const std::string& borderA = "20" )
{
    return "vfv_PatchFvc 1.00 ref graph = " + written( head() ) + " eye distance = 50 border = " + borderA +
           " cue model = " + cueModelA +
           " hist equalization = true max depth angle = 200 weight exp = 1 vector map = NULL";
}

// The second argument goes on past the angle: "90 weight influence = 1" fills two fields at once.
std::string compact( const std::string& cueModelA, const std::string& depthAndInfluenceA,
                     const std::string& symmetricA = "false" )
{
    return "vfv_CompactFvc 1.01 ref graph = " + written( head() ) +
           " eye distance = 50 scale margin = 0 cue model = " + cueModelA + " symmetric = " + symmetricA +
           " hist equalization = false max depth angle = " + depthAndInfluenceA + " vector map = NULL";
}

// The cosine of the angle between two vectors: 1 for the same direction, whatever their lengths.
// That is why lengths are compared apart from it where they matter.
double similarity( const Values& vec1A, const Values& vec2A )
{
    return std::inner_product( vec1A.begin(), vec1A.end(), vec2A.begin(), 0.0 ) / ( norm( vec1A ) * norm( vec2A ) );
}

} // namespace

TEST_F( vfv_CueModelFvcTest, BothSidesOfAFaceLookAlike )
{
    const std::string slanted =
        cueModel( cueInfo( "k=0.6 factor=0.7 sigma=2.5 radius=5 ang=20 levels=2 spin=4", "(0.3,0.1,-0.9)" ) );
    for( const std::string& creator :
         { advanced( slanted ), patches( slanted ), compact( slanted, "90 weight influence = 1", "true" ) } )
    {
        const Values vec = features( creator, face( 1.5f ), landmarks( 1.5f ) );
        // The fifth letter tells vfv_PatchFvc from the others. A radius of 5 gives patches of 10 *
        // 10 pixels, so two sides make 200; the jets have 2 levels * 4 wavelets * 2 sides = 16.
        ASSERT_EQ( vec.size(), creator[4] == 'P' ? 200 : 16 );
        // Holds for patches too, because vectorSize() counts the wavelets of the cue point and not
        // the pixels.
        EXPECT_EQ( objectOf( creator ).object<vfv_HeadFvc>().vectorSize( 0 ), 16 );
        EXPECT_GT( similarity( part( vec, 0, 2 ), part( vec, 1, 2 ) ), 0.95 ) << creator;
        EXPECT_NEAR( norm( part( vec, 0, 2 ) ), norm( part( vec, 1, 2 ) ), 0.01 ) << creator;
    }
}

TEST_F( vfv_CueModelFvcTest, SizeAndRollOfTheFaceDontMatter )
{
    const std::string model = cueModel();
    eim_ByteImage turned( 200, 200 );
    // A turn of pi / 6 about the centre of the picture, which the landmarks below match with 30
    // degrees.
    turned.warp( face( 1.5f ), ets_Float2DAlt().setRotation( M_PI / 6, { 100, 100 } ), 200, 200 );
    for( const std::string& creator : { advanced( model ), patches( model ) } )
    {
        const Values vec = features( creator, face( 1 ), landmarks( 1 ) );
        EXPECT_GT( similarity( vec, features( creator, face( 2 ), landmarks( 2 ) ) ), 0.98 ) << creator;
        EXPECT_GT( similarity( vec, features( creator, turned, landmarks( 1.5f, 0, 30 ) ) ), 0.98 ) << creator;
    }
    // Tried for size only, not for roll.
    const std::string creator = compact( model, "90 weight influence = 1" );
    EXPECT_GT( similarity( features( creator, face( 1 ), landmarks( 1 ) ),
                           features( creator, face( 2.2f ), landmarks( 2.2f ) ) ),
               0.98 );
}

TEST_F( vfv_CueModelFvcTest, TheSideThatFacesTheCameraCountsMore )
{
    // Half turned, the one cheek is seen from the front and the other one from its edge.
    const egp_SpatialGraph half = landmarks( 1.5f, 45 );
    // This normal is 45 degrees off the camera. After the half turn one side faces it squarely,
    // while the mirrored one is at 90 degrees.
    const std::string model = cueModel( cueInfo( "k=0.6 factor=0.7 sigma=2.5 levels=2 spin=4", "(0.7071,0,-0.7071)" ) );
    const auto weights = [&]( const std::string& creatorA )
    {
        const Values vec = features( creatorA, eim_testing::picture( 200, 200 ), half );
        Values both = { float( norm( part( vec, 0, 2 ) ) ), float( norm( part( vec, 1, 2 ) ) ) };
        // Sorted, so the smaller weight comes first and it doesn't matter which cheek is turned
        // away.
        std::sort( both.begin(), both.end() );
        return both;
    };
    const auto areNear = []( const Values& valuesA )
    { return testing::Pointwise( testing::FloatNear( 0.02f ), valuesA ); };
    // The two values match 1 / (1 + e) and e / (1 + e), the shares of e^0 and e^1. An exponent of
    // 0 makes the shares equal, and a huge one leaves everything to the side in front.
    EXPECT_THAT( weights( advanced( model ) ), areNear( { 0.269f, 0.731f } ) );
    EXPECT_THAT( weights( advanced( model, "0" ) ), areNear( { 0.5f, 0.5f } ) );
    EXPECT_THAT( weights( advanced( model, "10000" ) ), areNear( { 0, 1 } ) );
    // Here the sides are weighted one by one and need not add up to 1: without influence both keep
    // their full length, and with a largest angle of 0 neither counts.
    EXPECT_THAT( weights( compact( model, "90 weight influence = 1", "true" ) ), areNear( { 0, 1 } ) );
    EXPECT_THAT( weights( compact( model, "90 weight influence = 0", "true" ) ), areNear( { 1, 1 } ) );
    EXPECT_THAT( weights( compact( model, "0 weight influence = 1", "true" ) ), areNear( { 0, 0 } ) );
}

TEST_F( vfv_CueModelFvcTest, RefusesWhatItCannotUse )
{
    // Node 1 is absent, so there is no second eye.
    const egp_SpatialGraph blind = egp_testing::graphOf( { { 0, { 1, 2, 3 } }, { 2, { 4, 5, 6 } } } );
    // Nodes 0 and 1 coincide. Their distance of 0 is refused like a missing eye, since the head
    // could not be scaled by it.
    const egp_SpatialGraph oneEye = egp_testing::graphAt( { { 1, 2, 3 }, { 1, 2, 3 }, { 4, 5, 6 } } );
    const struct
    {
        std::string creator;
        const char* error;
    } rows[] = {
        { advanced( "NULL" ),
          "float vfv_AdvancedFvc::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
          "ets_FloatVec& vecA ) const:\ncue model missing" },
        { patches( "ebs_IntObj 5" ), "vecA ) const:\ninvalid cue model" },
        { advanced( cueModel( cueInfo( "k=1 levels=1 spin=1" ) ) ), "vfv_AdvancedFvc::getJet(....):\nsigma == 0" },
        { advanced( cueModel( cueInfo( "k=1 sigma=2 prec=0.5 levels=1 spin=1" ) ) ), "getJet(....):\nprecision < 1" },
        { advanced( cueModel(), "1", blind ), "reference graph has no eye nodes" },
        { advanced( cueModel(), "1", oneEye ), "reference graph has no eye nodes" },
        { patches( cueModel( cueInfo( "radius=0.75" ) ) ), "void vfv_PatchFvc::getData(....):\nradius < 1" },
        { patches( cueModel( cueInfo( "radius=4" ) + cueInfo( "radius=5" ) ) ), "vecA ) const:\nradius mismatch" },
        { patches( cueModel(), "20000" ), "> 32768" },
        { compact( cueModel( "" ), "0 weight influence = 1" ), "< 1" },
    };
    // A part of the message is enough to match, so most rows give only the end that tells the
    // errors apart.
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { features( row.creator, face( 1 ), landmarks( 1 ) ); } ), HasSubstr( row.error ) );
    EXPECT_THAT( raised( [&] { features( advanced( cueModel() ), eim_FloatImage(), landmarks( 1 ) ); } ),
                 HasSubstr( "imageA must be eim_ByteImage" ) );
    // A model without points is no error for patches; the vector is just empty.
    EXPECT_THAT( features( patches( cueModel( "" ) ), face( 1 ), landmarks( 1 ) ), testing::IsEmpty() );
    // Wavelets without waves see nothing, but need no room either.
    const std::string wavesAndNone = cueModel( cueInfo() + cueInfo( "sigma=2 levels=2 spin=4" ) );
    // The second point has no k, so its k is 0. It still takes up 8 values like the first, which
    // is why the vector splits into halves.
    const Values vec = features( compact( wavesAndNone, "90 weight influence = 1" ), face( 1 ), landmarks( 1 ) );
    EXPECT_NEAR( norm( part( vec, 0, 2 ) ), 1, 1e-3 );
    EXPECT_EQ( norm( part( vec, 1, 2 ) ), 0 );
}

TEST_F( vfv_CueModelFvcTest, MapsAreNotCopiedForEachFace )
{
    const ebs_ObjectRef ref = objectOf( patches( cueModel( cueInfo( "radius=4 map= exb_Longer" ) ) ) );
    const auto& creator = ref.object<vfv_CueModelFvc>();
    // Set to zero only now, because building the creator may clone as well.
    exb_Longer::clones = 0;
    ets_FloatVec vec;
    creator.process( face( 1 ), landmarks( 1 ), vec );
    // A radius of 4 gives 8 * 8 = 64 pixels, the map adds one value, and the mirror image doubles
    // that.
    EXPECT_EQ( vec.size(), 2 * ( 64 + 1 ) );
    EXPECT_EQ( exb_Longer::clones, 0 );
}

TEST_F( vfv_CueModelFvcTest, DamagedModelsDoNoHarm )
{
    // Numbers of stored creators become others. What can still be read looks at a face, or refuses to.
    uint32 random = 1;
    // A fixed seed makes each run damage the same bytes. The product wraps at 32 bits, and the
    // shift drops the lowest bits, which repeat soonest in such a generator.
    const auto next = [&random]( size_t countA )
    { return ( ( random = random * 1664525 + 1013904223 ) >> 8 ) % uint32( countA ); };
    const float extremes[] = { 0, -1, 1e30f, 1e-30f, std::numeric_limits<float>::quiet_NaN(), 1e6f };
    int32 processed = 0;
    ert_messageFunction = []( const char* ) {}; // there are many warnings
    for( const std::string& creator :
         { advanced( cueModel() ), patches( cueModel() ), compact( cueModel(), "90 weight influence = 1", "true" ) } )
        for( int32 i = 0; i < 200; ++i )
        {
            const ebs_ObjectRef ref = objectOf( creator );
            std::string bytes = written( *ref.get(), esm_IO_BINARY ), text;
            // Leaving 4 off the size keeps the write inside the string. Offsets are not aligned,
            // so a write may straddle two numbers and make values that are not in the list.
            std::memcpy( &bytes[next( bytes.size() - 4 )], &extremes[next( std::size( extremes ) )], 4 );
            processed += ert_attempt(
                [&]
                {
                    // An empty object of the same class, so that all it holds comes from the
                    // damaged bytes.
                    ebs_ObjectRef damaged( ref.get()->classId() );
                    esm_InMemStream in( bytes.data(), int64( bytes.size() ), esm_IO_AUTO );
                    damaged.get()->read( in );
                    ets_FloatVec vec;
                    damaged.object<vfv_CueModelFvc>().process( face( 1 ), landmarks( 1 ), vec );
                },
                text );
        }
    // The function is global, so it must be reset for the tests that follow.
    ert_messageFunction = nullptr;
    // Of 600 attempts some must succeed and some must fail; otherwise the damage would hit too
    // much or nothing that counts.
    EXPECT_GT( processed, 100 );
    EXPECT_LT( processed, 500 );
}
