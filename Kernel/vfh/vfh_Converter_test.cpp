#include "vfh_Converter.h"

#include "ets_CompactVec.h"
#include "ets_FloatMat.h"
#include "vfh_BitCue.h"
#include "vfh_BitVecArrCue.h"
#include "vfh_lib.h"
#include "vfh_testing.h"
#include "vfr_SdkRelator.h"
#include "vfr_simTesting.h"
#include "vfr_SivCue.h"
#include "vfr_SowGrowClusterer.h"

using namespace ebs_testing;
using namespace vfh_testing;
using namespace vfr_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using Fields = std::vector<std::pair<std::string, std::string>>;

static const View straight{ { 120, 90 }, 25, 0, 1 };

// Looks at the five landmarks.
static vfh_Converter converterWith( Fields fieldsA )
{
    fieldsA.insert( fieldsA.begin(), { { "ref graph", written( photo( anna, straight ).landmarks ) },
                                       { "eye distance", "40" },
                                       { "patch width", "32" },
                                       { "patch bit", "-1" },
                                       { "cue bits", "32" } } );
    return moduleWith<vfh_Converter>( fieldsA );
}

using vfh_ConverterTest = Library<vfh_initLib>;

TEST_F( vfh_ConverterTest, OutsideCodeGroupsPeopleByTheirTemplates )
{
    const Face* const people[] = { &anna, &bert, &clara, &bert, &anna, &clara, &anna, &bert, &clara };
    const View views[] = { straight, { { 110, 100 }, 32, 0.08f, 1.3f }, { { 125, 95 }, 22, -0.1f, 0.8f } };
    for( const char* const warpImage : { "false", "true" } )
    {
        vfh_Converter converter = converterWith( { { "warp image", warpImage },
                                                   { "f min", "ebs_FloatObj 0.3" },
                                                   { "f max", "ebs_FloatObj 1.5" },
                                                   { "zero avg", "true" },
                                                   { "cue bits", "1" },
                                                   { "fermi center", "0.9" },
                                                   { "fermi factor", "40" },
                                                   { "create bit vec arr cue", "true" } } );
        std::vector<evc_testing::Words> templates;
        for( int32 i = 0; i < int32( std::size( people ) ); ++i )
            templates.push_back(
                evc_testing::exported( cueOf<vfh_BitVecArrCue>( photo( *people[i], views[i / 3] ), converter ) ) );

        vfr_SdkRelator relator;
        relator.relatorRef = vfh_BitVecArrCueRelator();
        relator.clustererRef = vfr_SowGrowClusterer();
        const ebs_IntArr ids = clustersOf( templates, relator );
        EXPECT_EQ( ids.max(), 2 );
        for( int32 i = 0; i < ids.size(); ++i )
            for( int32 j = 0; j < i; ++j )
                EXPECT_EQ( ids[i] == ids[j], people[i] == people[j] ) << i << ", " << j;
    }
}

TEST_F( vfh_ConverterTest, RegionsCountByTheirErrors )
{
    const Photo shot = photo( anna, straight );
    const auto convert = [&]( const Fields& fieldsA )
    {
        vfh_Converter converter = converterWith( fieldsA );
        return cueOf<vfr_SivCue>( shot, converter );
    };
    const vfr_SivCue all = convert( {} );
    ASSERT_EQ( all.vecArr.size(), 5 );
    EXPECT_THAT( all.wgtArr, testing::Each( 0.2f ) );
    EXPECT_EQ( all.vecArr[0].object<ets_FloatVec>().size(), 32 * 16 );
    EXPECT_NEAR( all.vecArr[0].object<ets_FloatVec>().sqrNorm(), 1, 1e-5 );

    const std::string five = "ebs_FloatArr size = 5 ";
    const vfr_SivCue best = convert( { { "eer", five + "( 0.5, 0.1, 0.4, 0.2, 0.3 )" },
                                       { "thr", five + "( 0, 1, 2, 3, 4 )" },
                                       { "cue vectors", "2" },
                                       { "cue format id", "7" } } );
    EXPECT_EQ( best.id, 7 );
    EXPECT_THAT( best.thrArr, ElementsAre( 1, 3 ) );
    EXPECT_TRUE( best.vecArr[1].object<ets_FloatVec>().isEqual( all.vecArr[3].object<ets_FloatVec>() ) );
    const float weight1 = 0.16f / 0.09f, weight3 = 0.09f / 0.16f;
    EXPECT_THAT( best.wgtArr, ElementsAre( testing::FloatEq( weight1 / ( weight1 + weight3 ) ),
                                           testing::FloatEq( weight3 / ( weight1 + weight3 ) ) ) );
    EXPECT_THAT( convert( { { "eer", "ebs_FloatObj 0.5" } } ).wgtArr, testing::Each( 0.2f ) ) << "none is worth more";
    EXPECT_TRUE( std::isfinite( convert( { { "eer", "ebs_FloatObj 1" } } ).wgtArr[0] ) );
}

TEST_F( vfh_ConverterTest, PacksTheVectorsOfRegions )
{
    const Photo shot = photo( anna, straight );
    const auto convert = [&]( const Fields& fieldsA )
    {
        vfh_Converter converter = converterWith( fieldsA );
        return cueOf<vfr_SivCue>( shot, converter ).vecArr;
    };
    float length = 0;
    for( const ebs_ObjectRef& vec : convert( { { "normalize", "false" } } ) )
        length += std::sqrt( vec.object<ets_FloatVec>().sqrNorm() );
    EXPECT_NEAR( length, 5, 1e-4 );

    // Above the middle, one place is 3 away from it and four are a little farther.
    const Fields ring = { { "f min", "ebs_FloatObj 0.58" }, { "f max", "ebs_FloatObj 0.63" }, { "zero avg", "true" } };
    const auto with = [&ring]( const Fields& fieldsA )
    {
        Fields fields = ring;
        fields.insert( fields.end(), fieldsA.begin(), fieldsA.end() );
        return fields;
    };
    const ets_FloatVec floats = convert( ring )[0].object<ets_FloatVec>();
    EXPECT_EQ( floats.size(), 5 );
    EXPECT_NEAR( floats.sum(), 0, 1e-5 );
    EXPECT_EQ( convert( with( { { "sub dim", "2" } } ) )[0].object<ets_FloatVec>().size(), 2 );
    EXPECT_EQ( convert( with( { { "cue bits", "8" } } ) )[0].object<ets_CompactVec>().bits(), 8 );
    EXPECT_EQ( convert( with( { { "cue bits", "1" } } ) )[0].object<vfh_BitCue>().sim( vfh_BitCue( floats ) ), 1 );

    ets_FloatMat mat( 5, 1 );
    mat[0].fill( 1 );
    const std::string sum = written( mat );
    EXPECT_EQ( convert( with( { { "uni map", sum } } ) )[0].object<ets_FloatVec>().size(), 1 );
    EXPECT_THAT( raised(
                     [&] {
                         convert( with( { { "vector map arr", "ebs_ObjectArr size = 1 " + sum } } ) );
                     } ),
                 HasSubstr( "no map for region 1" ) );
}

TEST_F( vfh_ConverterTest, RefusesModelsThatDontFit )
{
    const Photo shot = photo( anna, straight );
    const auto refusal = [&]( const Fields& fieldsA )
    {
        vfh_Converter converter = converterWith( fieldsA );
        return raised( [&] { cueOf<vfr_SivCue>( shot, converter ); } );
    };
    const std::string eyeless = written( egp_testing::graphOf( { { 2, { 10, 10, 0 } }, { 3, { 20, 30, 0 } } } ) );
    EXPECT_THAT( refusal( { { "f max", "ebs_IntObj 1" } } ),
                 HasSubstr( "float vfh_Converter::fMax( int32 indexA ) const: fMaxE is invalid" ) );
    EXPECT_THAT( refusal( { { "eer", "ebs_FloatArr size = 1 ( 0 )" } } ), HasSubstr( "eerE is invalid" ) );
    EXPECT_THAT( refusal( { { "region analyzer", "ebs_IntObj 1" } } ), HasSubstr( "region analyzer is no" ) );
    EXPECT_THAT( refusal( { { "eye distance", "1e9" } } ), HasSubstr( "> 32768" ) );
    EXPECT_THAT( refusal( { { "create bit vec arr cue", "true" } } ), HasSubstr( "vfh_BitCue expected" ) );

    vfh_Converter converter = moduleWith<vfh_Converter>( { { "ref graph", eyeless } } );
    EXPECT_THAT( raised( [&] { cueOf<vfr_SivCue>( shot, converter ); } ),
                 HasSubstr( "inProcess() const:\nreference graph has no eye nodes" ) );
}

TEST_F( vfh_ConverterTest, SmallFacesLoseTheirCue )
{
    vfh_Converter converter = converterWith( { { "min eye distance", "51" } } );
    epi_CommonDCR carrier = carrierOf( photo( anna, straight ) );
    carrier.set( epi_MAIN_VISUAL_CUE, vfh_BitCue() );
    carrier >> converter >> carrier;
    EXPECT_FALSE( carrier.contains( epi_MAIN_VISUAL_CUE ) );
}

TEST_F( vfh_ConverterTest, OlderModelsToldLess )
{
    const std::string text = written( vfh_Converter() );
    std::vector<std::string> missing;
    for( const auto& [version, fields] : std::vector<std::pair<std::string, std::vector<std::string>>>{
             { "1.07", { "min confidence", "create bit vec arr cue" } },
             { "1.06", { "cue vectors" } },
             { "1.05", { "min eye distance" } },
             { "1.04", { "region analyzer" } },
             { "1.03", { "sub dim", "fermi center", "fermi factor" } },
             { "1.02", { "zero avg", "normalize" } },
             { "1.01", { "uni map" } },
             { "1.00", { "warp image" } } } )
    {
        missing.insert( missing.end(), fields.begin(), fields.end() );
        EXPECT_EQ( written( *objectOf( olderText( text, "1.08", version, missing ) ).get() ), text ) << version;
    }
}
