/*
 * Runs the creators of vfv_ImageTrafoFvc.h from their text form on a synthetic picture and
 * compares the vectors. Many checks describe one place in two ways, directly and through a cut, a
 * mirror or a reference graph, and expect the same features. The helpers at the top put the text
 * together, and featuresOf() reads and runs it. Further tests cover the order of the vector maps,
 * the older binary form and the error messages.
 */
#include "vfv_ImageTrafoFvc.h"

#include "vfv_testing.h"

using namespace vfv_testing;
using testing::HasSubstr;
using vfr_testing::features;

using vfv_ImageTrafoFvcTest = Library<exb_initLib>;

namespace
{

// A creator with these fields.
std::string creator( const std::string& kindA, const std::string& fieldsA )
{
    return "vfv_ImageTrafo" + kindA + "Fvc 1.00 { " + fieldsA + " }";
}

// A cue model of one point.
std::string at( const std::string& positionA, const std::string& mapsA = "" )
{
    // Two levels of four directions give a jet of 8 values, and a radius of 3.5 gives a patch of 7
    // by 7 = 49.
    return "cue model = " + cueModel( "vfv_CueInfo 1.03 pos=(" + positionA +
                                      ",0) surface=(0.3,0,-1) k=0.6 factor=0.7 sigma=2.5 radius=3.5 ang=20 levels=2 "
                                      "spin=4 " +
                                      mapsA );
}
// What at() describes as seen in a mirror: the x of the surface, the angle and the spin change
// sign. The position has to be mirrored by the caller.
std::string mirroredAt( const std::string& positionA )
{
    return "cue model = " + cueModel( "vfv_CueInfo 1.03 pos=(" + positionA +
                                      ",0) surface=(-0.3,0,-1) k=0.6 factor=0.7 sigma=2.5 radius=3.5 ang=-20 levels=2 "
                                      "spin=-4" );
}

Values featuresOf( const std::string& creatorA, float* confidenceA = nullptr )
{
    return features( creatorA, eim_testing::picture( 80, 60 ), landmarks( 1 ), confidenceA );
}

auto isAlmost( const Values& valuesA )
{
    // Pointwise also fails if the lengths differ.
    return testing::Pointwise( testing::FloatNear( 0.01f ), valuesA );
}

} // namespace

TEST_F( vfv_ImageTrafoFvcTest, LooksAtFixedPlaces )
{
    const Values jet = featuresOf( creator( "FixedGabor", at( "30,20" ) ) );
    EXPECT_EQ( jet.size(), 8 );
    EXPECT_NEAR( norm( jet ), 1, 1e-3 );
    const Values patch = featuresOf( creator( "FixedPatch", at( "30,20" ) ) );
    EXPECT_EQ( patch.size(), 49 );
    EXPECT_NEAR( norm( patch ), 1, 1e-3 );

    // The same place in a part that is cut out. The mirror stands in the middle of that part.
    const std::string cut =
        " image trafo = vde_DownscaleImageTrafo 1.00 { region = ets_IntRect vecMin = ( 10, 5 ) vecMax = ( 60, 55 ) "
        "factor = 1 } ";
    for( const char* kind : { "FixedGabor", "FixedPatch" } )
    {
        // The cut starts at (10, 5), so (20, 15) in it is (30, 20) in the picture. The cut is 50
        // wide, which puts the mirror image at x = 30, or 40 in the whole picture.
        const Values both = featuresOf( creator( kind, cut + at( "20,15" ) + " symmetrize model = true" ) );
        EXPECT_THAT( part( both, 0, 2 ), isAlmost( featuresOf( creator( kind, at( "30,20" ) ) ) ) );
        EXPECT_THAT( part( both, 1, 2 ), isAlmost( featuresOf( creator( kind, mirroredAt( "40,20" ) ) ) ) );
    }
}

TEST_F( vfv_ImageTrafoFvcTest, LooksAtPlacesBetweenLandmarks )
{
    const egp_SpatialGraph refGraph = egp_testing::graphAt( { { 5, 5, 9 }, { 25, 5, 9 }, { 15, 20, 9 } } );
    const egp_SpatialGraph larger = egp_testing::graphAt( { { 18, 12, 0 }, { 58, 12, 0 }, { 38, 42, 0 } } );
    // The first two nodes are 20 apart and the value is 10, so the graph is halved and node 0
    // moved to the origin, with node 1 at (10, 0) and node 2 at (5, 7.5). The landmarks are four
    // times as large and start at (18, 12). Point (3, 2) therefore lands on (12 + 18, 8 + 12) =
    // (30, 20).
    const std::string frame = "ref graph = " + written( refGraph ) +
                              " ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 10 origin id = 0 ";
    const eim_ByteImage image = eim_testing::picture( 80, 60 );
    for( const std::string kind : { "Gabor", "Patch" } )
        EXPECT_THAT( features( creator( "Mapped" + kind, frame + at( "3,2" ) ), image, larger ),
                     isAlmost( features( creator( "Fixed" + kind, at( "30,20" ) ), image, larger ) ) );
}

TEST_F( vfv_ImageTrafoFvcTest, MapsTheVectors )
{
    const std::string maps = " local vector map = exb_Longer conf map = exb_Length global vector map = exb_Longer";
    float confidence = 0;
    featuresOf( creator( "FixedPatch", at( "30,20" ) ), &confidence );
    EXPECT_EQ( confidence, 1 );
    const std::string symmetric = " symmetrize model = true";
    // The local map adds one value to the 16 of the joined pair and the global map another, which
    // makes 18. The confidence of 17 shows that its map runs between the two.
    EXPECT_EQ( featuresOf( creator( "FixedGabor", at( "30,20" ) + symmetric + maps ), &confidence ).size(), 2 * 8 + 2 );
    EXPECT_EQ( confidence, 2 * 8 + 1 );
    const std::string ownMap = "ivmap= exb_Width map= exb_Longer";
    // The map of the point follows its image map: the width of 7 comes first, then the value that
    // exb_Longer appends.
    EXPECT_THAT( featuresOf( creator( "FixedPatch", at( "30,20", ownMap ) ) ), isAlmost( { 7, 1 } ) );
    EXPECT_THAT( featuresOf( creator( "FixedPatch", at( "30,20" ) + " local img vec map = exb_Width" ) ),
                 isAlmost( { 7 } ) );
}

TEST_F( vfv_ImageTrafoFvcTest, ReadsOldPatchCreators )
{
    // They lack the flag behind the first two of six references, which are all of one length.
    std::string bytes = written( vfv_ImageTrafoFixedPatchFvc(), esm_IO_BINARY );
    // The version 101 is stored as four bytes, lowest first, with the fields right behind it.
    const size_t version = bytes.find( std::string( "\x65\0\0\0", 4 ) ), references = version + 4;
    bytes[version] = 100;
    // Six references of equal length and one flag byte remain. Without the flag, a third of the
    // rest is the length of two references, which is where the flag lies. If a reference took 5
    // bytes, 31 would remain and the flag would be at 30 / 3 = 10.
    bytes.erase( references + ( bytes.size() - references - 1 ) / 3, 1 );
    vfv_ImageTrafoFixedPatchFvc creator;
    read( creator, bytes );
    // The missing flag must leave isSymmetricE at false, or the two texts would differ.
    EXPECT_EQ( written( creator ), written( vfv_ImageTrafoFixedPatchFvc() ) );
}

TEST_F( vfv_ImageTrafoFvcTest, HandsATransformedFaceOn )
{
    const std::string half = "image trafo = vde_DownscaleImageTrafo 1.00 { factor = 2 } ", point = at( "10,5" );
    const ebs_ObjectRef ref = objectOf( creator( "CueModel", half + "fvc = " + creator( "FixedGabor", point ) ) );
    // The point is given in pixels of the halved image in both cases, whether the outer or the
    // inner creator does the scaling.
    EXPECT_THAT( featuresOf( written( *ref.get() ) ), isAlmost( featuresOf( creator( "FixedGabor", half + point ) ) ) );
    EXPECT_EQ( ref.object<vfv_CueModelFvc>().cueModel(),
               ref.object<vfv_ImageTrafoCueModelFvc>().cueModelFvc().cueModel() );
}

TEST_F( vfv_ImageTrafoFvcTest, RefusesWhatItCannotUse )
{
    const std::string refGraph = "ref graph = " + written( egp_testing::graphAt( { { 1, 2, 0 }, { 3, 4, 0 } } ) );
    // Several rows lack a cue model on purpose. The image transformation and the reference graph
    // are checked before the points are fetched, so their errors have to come first.
    const struct
    {
        std::string creator;
        const char* error;
    } rows[] = {
        { creator( "FixedGabor", "" ), "vecA ) const:\ncue model missing" },
        { creator( "FixedGabor", "image trafo = ebs_IntObj 5" ),
          "Invalid image trafo (ebs_IntObj). vde_ImageTrafo expected" },
        { creator( "MappedGabor", refGraph + " ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 7 value = 1" ),
          "reference graph has no eye nodes" },
        { creator( "MappedPatch", refGraph + " origin id = 5" ),
          "float vfv_ImageTrafoMappedPatchFvc::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
          "ets_FloatVec& vecA ) const:\noriginIdE (5) on in ref graph" },
        { creator( "FixedPatch", at( "30,20", "ivmap= exb_Width" ) + " local img vec map = exb_Width" ),
          "localImgVecMapE and ivmap in cue info cannot both be specified at the same time" },
        { creator( "FixedPatch", at( "30,20", "map= exb_Width" ) ),
          "void vfv_ImageTrafoFixedPatchFvc::getData( const vfv_CueInfo& infoA, const eim_ByteImage& imageA, "
          "ets_FloatVec& vecA ) const:\ninvalid vector map exb_Width" },
        { creator( "CueModel", "" ), "vecA ) const\ninvalid or missing fvcE" },
        { creator( "CueModel", "image trafo = ebs_IntObj 5 fvc = " + creator( "FixedGabor", at( "1,1" ) ) ),
          "invalid imageTrafoE (ebs_IntObj)" },
    };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { featuresOf( row.creator ); } ), HasSubstr( row.error ) );
    // Asking for the cue model needs the inner creator even if nothing is processed.
    EXPECT_THAT( raised( [] { vfv_ImageTrafoCueModelFvc().cueModel(); } ), HasSubstr( "missing or incorrect fvcE" ) );
}
