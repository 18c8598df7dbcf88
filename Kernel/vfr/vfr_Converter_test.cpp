/*
 * Compares the cue that the converter stores with one built here from the values that a feature
 * vector creator takes from the same face with the same wavelets. Each test starts from one
 * settings text, swaps single fields in it and compares cues, mostly in their written form. The
 * expected values are joined or cut first and brought to length 1 last, in the order in which the
 * converter must work. Wrong settings are checked by the text of the error they raise.
 */
#include "ebs_ObjectList.h"
#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "egc_HomCueArr.h"
#include "evc_testing.h"
#include "vfr_converterTesting.h"

using namespace ebs_testing;
using namespace evc_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

class vfr_ConverterTest : public Converters
{
protected:
    vfr_ConverterTest() { show( drawnFace(), face ); }

    // The jets as another class gives them.
    Values jets( const std::string& typeA ) const
    {
        // Width, wavelets, graph and equalization agree with those in module. Neither
        // normalization nor a map is applied, so the values come out raw and can be compared one
        // by one.
        return features(
            "vfr_GaborFeatureVectorCreator 1.01 gabor param = " + wavelets + " ref graph = " + written( face ) +
                " eye distance = 20 work width = 96 hist equalization = false cmpl vec data type = " + typeA +
                " normalize vector = false vector map = NULL",
            drawnFace(), face );
    }
    static evc_FloatCue cueOf( const Values& valuesA ) // of length 1
    {
        evc_FloatCue cue;
        cue.floatVec = ets_floatVecNormalized( vfs_testing::vecOf( valuesA ) );
        return cue;
    }

    // The order of these members counts: module is put together from face and wavelets, and
    // magnitudes from module, and members are initialized as they are declared.
    const egp_SpatialGraph face = faceAt( 48, 48, 20 );
    const std::string wavelets = "egc_GaborParam 1.00 levels = 2 directions = 4 maximum = 1.5 factor = 0.7 sigma = 4 "
                                 "precision = 2";
    const std::string module =
        "vfr_Converter epi_Module version = 2.01 module id = 0 process approved only = true 1.09 "
        "lm ref = NULL ref graph = " +
        written( face ) + " scale factor = 1 work width = 96 hist equalization = false gabor param = " + wavelets +
        "\ncreate abs float cue = false\ncreate cpl float cue = false\nsub space dim = -1\n"
        "cue bits = 32\ncue format id overlay = 3\ncue mapper ref = NULL\ncenter graph = false\n"
        "image projector ref = NULL\nipj sub dim = -1\n";
    const std::string magnitudes = with( module, "create abs float cue", "true" );
};

} // namespace

// With both create fields false the cue holds the jets themselves. With the complex one true it
// holds their real and imaginary parts as plain floats.
TEST_F( vfr_ConverterTest, KeepsJetsOrTheirValues )
{
    const Values expected = jets( "vfr_ABS_PHS_INTERL" );
    const epi_CommonDCR result = sentThrough( module );
    const auto& cue = dynamic_cast<const egc_APhHomCueArr&>( *vfr_cueOf( result ) );
    ASSERT_EQ( cue.count(), 3 );
    // The creator gives magnitude and phase in turn, two floats for each element. The loop below
    // indexes by this, so a mismatch must end the test here.
    ASSERT_EQ( 2 * cue.elements().size(), int32( expected.size() ) );
    Values parts;
    for( size_t i = 0; i < expected.size(); i += 2 )
    {
        EXPECT_EQ( cue.elements()[int32( i ) / 2].magnitude, expected[i] );
        // Element k has its magnitude at 2k and its phase at 2k + 1. A magnitude of 2 with phase 0
        // becomes the parts 2 and 0.
        parts.push_back( expected[i] * std::cos( expected[i + 1] ) );
        parts.push_back( expected[i] * std::sin( expected[i + 1] ) );
    }
    EXPECT_EQ( converted( with( module, "create cpl float cue", "true" ) ), written( cueOf( parts ) ) );
}

TEST_F( vfr_ConverterTest, AddsProjectionsToMagnitudes )
{
    const Values expected = jets( "vfr_ABS_ONLY" );
    const std::string plain = written( cueOf( expected ) );
    EXPECT_EQ( converted( magnitudes ), plain );
    // With both create fields true the magnitudes win, and the complex parts leave no trace.
    EXPECT_EQ( converted( with( magnitudes, "create cpl float cue", "true" ) ), plain );
    // A lone object of another kind in this field is passed over without an error, unlike one
    // inside a collection, which is refused at the end of this test.
    EXPECT_EQ( converted( with( magnitudes, "image projector ref", "ebs_IntObj 5" ) ), plain );

    // Both projections are ( 0.6, 0.8 ).
    const std::string projector =
        "vfs_ImageProjector 1.02 width = 1 height = 1 graph = " + written( face ) +
        " vector map = ets_FloatAlt 1.00 mat = ets_FloatMat ets_FloatVecArr version = 1.00 size = 2 ( " +
        vfs_testing::text( { 0 } ) + ", " + vfs_testing::text( { 0 } ) + " ) vec = " + vfs_testing::text( { 3, 4 } ) +
        " normalize landmarks = true ";
    // The projections join the magnitudes before cueOf normalizes, so one common length is taken
    // out of both.
    const auto extended = [&]( const Values& projectionsA )
    {
        Values values = expected;
        values.insert( values.end(), projectionsA.begin(), projectionsA.end() );
        return written( cueOf( values ) );
    };
    // The matrix is all zeros, so the picture adds nothing and the vector ( 3, 4 ) remains. Its
    // length is 5, which gives 3 / 5 and 4 / 5.
    EXPECT_EQ( converted( with( magnitudes, "image projector ref", projector ) ), extended( { 0.6f, 0.8f } ) );
    const std::string twice =
        with( magnitudes, "image projector ref", "ebs_ObjectArr size = 2 " + projector + projector );
    EXPECT_EQ( converted( twice ), extended( { 0.6f, 0.8f, 0.6f, 0.8f } ) );
    // The limit counts the projections of all projectors together: 3 of the 4 values stay, and the
    // second projector loses its last one.
    EXPECT_EQ( converted( with( twice, "ipj sub dim", "3" ) ), extended( { 0.6f, 0.8f, 0.6f } ) );
    EXPECT_THAT( failure( with( magnitudes, "image projector ref", "ebs_ObjectArr size = 1 ebs_IntObj 5" ) ),
                 HasSubstr( "place 0 of a collection holds no vfs_ImageProjector" ) );
}

TEST_F( vfr_ConverterTest, MapsItsCue )
{
    // The places in the set choose what is mapped: 2 holds the first fermi value and 4 the format
    // id.
    ebs_ObjectSet mapper;
    mapper.set( 2, ebs_FloatObj( 0.25f ) );
    mapper.set( 4, ebs_IntObj( 8 ) );
    const std::string mapped = with( with( magnitudes, "cue mapper ref", written( mapper ) ), "sub space dim", "5" );
    Values values = jets( "vfr_ABS_ONLY" );
    // The cut to 5 values comes before the normalization in cueOf. The other way round, the cue
    // would be shorter than 1.
    values.resize( 5 );
    evc_FloatCue cue = cueOf( values );
    cue.fermi = { 0.25f, 20 };
    // The mapper gives 8 and the settings have an overlay of 3, which together make 11.
    cue.formatId( 11 );
    EXPECT_EQ( converted( mapped ), written( cue ) );
    // Fewer cue bits change only how the finished cue is stored, so compacting the expected one
    // must give the same text.
    EXPECT_EQ( written( compactCue( cue, 6 ) ), converted( with( mapped, "cue bits", "6" ) ) );
    ebs_ObjectRef converter = objectOf( mapped );
    // The module tells the id by command before it has converted anything, and it must be the one
    // that its cues carry.
    EXPECT_EQ( *static_cast<const int32*>( converter.object<epi_Module>().execute( "get template id", nullptr ) ), 11 );

    EXPECT_THAT( failure( with( magnitudes, "cue mapper ref", "ebs_IntObj 5" ) ),
                 HasSubstr( "void vfr_Converter::inProcess() const:\nWrong cue mapper" ) );
    mapper.set( 8, ebs_IntObj( 1 ) );
    EXPECT_THAT( failure( with( magnitudes, "cue mapper ref", written( mapper ) ) ),
                 HasSubstr( "createCpsCue( const ebs_ObjectCollection& mapArrA, const ets_FloatVec& vecA ) const:\n"
                            "function is no longer supported" ) );
    // Place 8 is still set, yet the error is now that of place 9, which therefore takes
    // precedence.
    mapper.set( 9, ebs_IntObj( 2 ) );
    EXPECT_THAT( failure( with( magnitudes, "cue mapper ref", written( mapper ) ) ), HasSubstr( "createCscCue" ) );
}

// The reference graph stands half as large in a corner.
TEST_F( vfr_ConverterTest, PlacesTheReferenceGraph )
{
    // Scaled by 2, the small graph gets the size 20 of face, and centring in the width of 96
    // brings it to 48, 48, where face stands. The cue must then be the same.
    const std::string graph = written( face ), small = written( faceAt( 10, 10, 10 ) );
    std::string centered = magnitudes;
    centered.replace( centered.find( graph ), graph.size(), small );
    // The 16 is the length of the text that is replaced.
    centered.replace( centered.find( "scale factor = 1" ), 16, "scale factor = 2" );
    EXPECT_EQ( converted( with( centered, "center graph", "true" ) ), converted( magnitudes ) );
    // Without centring the scaled graph stays in its corner and the jets see other pixels, which
    // shows that the field has an effect.
    EXPECT_NE( converted( centered ), converted( magnitudes ) );
}
