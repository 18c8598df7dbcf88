/*
 * Runs the converter on a tiny picture and compares the written cue with one built by hand. Each
 * test starts from the same module text and replaces single fields in it, so a row shows just the
 * settings that differ. The tests cover the vector's way through mapper, cut and normalizing, the
 * object cue, the landmark module with the confidence, and the commands and errors.
 */
#include "vfr_AdvancedConverter.h"

#include "ebs_ObjectList.h"
#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "ets_CompactVec.h"
#include "evc_ObjectCue.h"
#include "evc_testing.h"
#include "vfr_converterTesting.h"

using namespace ebs_testing;
using namespace evc_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

class vfr_AdvancedConverterTest : public Converters
{
protected:
    vfr_AdvancedConverterTest()
    {
        // The four pixels have the mean 3, and the expected vector is each pixel less that mean,
        // so the results can be worked out by hand.
        const egp_SpatialGraph face = faceAt( 1, 1, 2 );
        show( eim_testing::imageOf<eim_ByteImage>( 2, { 0, 2, 4, 6 } ), face );
        // The vector is ( -3, -1, 1, 3 ).
        module = with( written( vfr_AdvancedConverter() ), "feature vector creator",
                       "vfr_DirectFeatureVectorCreator 1.00 ref graph = " + written( face ) +
                           " eye distance = 2 image width = 2 normalize landmarks = false normalize vector = false "
                           "vector map = NULL" );
    }
    // Takes the cue by value, since it sets format and fermi values on its own copy. 32 bits mean
    // plain floats, as in the converter; other counts give a compact cue.
    static std::string cueText( evc_FloatCue cueA, int32 formatIdA, const evc_Fermi& fermiA, int32 bitsA )
    {
        cueA.formatId( formatIdA );
        cueA.fermi = fermiA;
        return bitsA == 32 ? written( cueA ) : written( compactCue( cueA, bitsA ) );
    }
    std::string module;
};

} // namespace

TEST_F( vfr_AdvancedConverterTest, MakesCuesOfVectors )
{
    // Key 1 holds the maps, 2 the fermi center and 3 the factor. The maps run in order: elements 1
    // to 3 of the vector are ( -1, 1, 3 ), and adding ( 4, 3, -3 ) makes ( 3, 4, 0 ), which has
    // length 5 and becomes ( 0.6, 0.8, 0 ).
    ebs_ObjectSet mapper;
    ebs_ObjectArr maps;
    maps.append() = objectOf( "vfs_SubVecMap 1.00 offset = 1 size = 3" );
    maps.append() = objectOf( "vfs_TransVecMap 1.00 vec = " + vfs_testing::text( { 4, 3, -3 } ) );
    mapper.set( 1, maps );
    mapper.set( 2, ebs_FloatObj( 0.25f ) );
    mapper.set( 3, ebs_FloatObj( 8 ) );
    const std::string mapped = with( with( module, "cue bits", "32" ), "cue mapper ref", written( mapper ) );
    // One over the length of ( -3, -1, 1, 3 ), as 1 / sqrt( 20 ) = sqrt( 0.05 ).
    const float third = std::sqrt( 0.05f );
    const struct
    {
        std::string module;
        std::string cue;
    } rows[] = {
        { module, cueText( floatCue( { -3 * third, -third, third, 3 * third } ), 0, { 0, 4 }, 8 ) },
        { mapped, cueText( floatCue( { 0.6f, 0.8f, 0 } ), 0, { 0.25f, 8 }, 32 ) },
        { with( with( mapped, "fermi center", "0.5" ), "out dim", "9" ),
          cueText( floatCue( { 0.6f, 0.8f, 0 } ), 0, { 0.5f, 8 }, 32 ) },
        { with( with( with( mapped, "fermi factor", "2" ), "normalize vec", "false" ), "out dim", "2" ),
          cueText( floatCue( { 3, 4 } ), 0, { 0.25f, 2 }, 32 ) },
        { with( with( with( module, "normalize vec", "false" ), "cue format id", "7" ), "cue bits", "16" ),
          cueText( floatCue( { -3, -1, 1, 3 } ), 7, { 0, 4 }, 16 ) },
    };
    // The rows with a mapper show that a fermi field replaces only its own value, that an "out
    // dim" of 9 leaves a vector of 3 as it is, and that 2 cuts it to ( 3, 4 ).
    for( const auto& row : rows )
        EXPECT_EQ( converted( row.module ), row.cue ) << row.module;
}

TEST_F( vfr_AdvancedConverterTest, KeepsVectorAndLengthInObjectCues )
{
    // The cut comes first, so both the unit vector and the length sqrt( 9 + 1 ) belong to ( -3, -1
    // ) alone.
    module = with( with( module, "create object cue", "true" ), "out dim", "2" );
    ebs_ObjectSet parts;
    parts.set( 0, ets_floatVecNormalized( vfs_testing::vecOf( { -3, -1 } ) ) );
    parts.set( 1, ebs_FloatObj( std::sqrt( 10.0f ) ) );
    evc_ObjectCue cue;
    cue.objectRef = parts;
    EXPECT_EQ( converted( with( module, "cue bits", "32" ) ), written( cue ) );
    // Without "cue bits" the default of 8 applies, and part 0 becomes a compact vector; the length
    // stays a float.
    parts.set( 0 ) = ets_CompactVec( ets_floatVecNormalized( vfs_testing::vecOf( { -3, -1 } ) ), 8 );
    cue.objectRef = parts;
    EXPECT_EQ( converted( module ), written( cue ) );
}

TEST_F( vfr_AdvancedConverterTest, RunsALandmarkModuleAndTellsConfidence )
{
    // The hook blanks the picture before the vector is made, so the cue is all zeros, and
    // normalizing leaves it so. The test's own carrier must still have its last pixel, 6.
    exa_Hook::in = []( epi_CommonDCR& carrierA ) { carrierA.change<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).fill( 0 ); };
    module = with( with( module, "lm ref", "exa_Hook" ), "cue bits", "32" );
    EXPECT_EQ( converted( module ), cueText( floatCue( { 0, 0, 0, 0 } ), 0, { 0, 4 }, 32 ) );
    EXPECT_EQ( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).row( 1 )[1], 6 );
    // The hook is static and would go on blanking pictures in the conversions below.
    exa_Hook::in = nullptr;
    // A value other than the creator's 1 shows whether the converter leaves the confidence alone
    // or replaces it.
    carrier.confidence( 0.25f );
    EXPECT_EQ( sentThrough( module ).confidence(), 0.25f );
    EXPECT_EQ( sentThrough( with( module, "set confidence", "true" ) ).confidence(), 1 );
}

TEST_F( vfr_AdvancedConverterTest, TellsItsFormatAndRefusesWrongParts )
{
    ebs_ObjectRef ref = objectOf( with( module, "cue format id", "7" ) );
    auto& converter = ref.object<epi_Module>();
    EXPECT_TRUE( converter.isCommand( "get template id" ) );
    // The command can be given in two ways, with a raw pointer or with an object list, and both
    // must tell the same id.
    EXPECT_EQ( *static_cast<const int32*>( converter.execute( "get template id", nullptr ) ), 7 );
    EXPECT_EQ( written( *converter.execute( "get template id", ebs_ObjectList() ) ), written( ebs_IntObj( 7 ) ) );
    EXPECT_THAT( raised( [&] { converter.execute( "reset", nullptr ); } ), HasSubstr( "no function matches" ) );

    const std::pair<std::string, const char*> rows[] = {
        { written( vfr_AdvancedConverter() ), "wrong or missing feature vector creator" },
        { with( module, "cue mapper ref", "ebs_IntObj 5" ), "Wrong cue mapper" },
        { with( module, "create conf cue", "true" ), "createConfCueE no longer suppported" } };
    // All three errors come while a carrier is processed, not when the text is read.
    for( const auto& [text, error] : rows )
        EXPECT_THAT( failure( text ),
                     HasSubstr( std::string( "void vfr_AdvancedConverter::inProcess() const:\n" ) + error ) );
}
