#include "ebs_Fields.h"
#include "ebs_IntAssoc.h"
#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "ebs_testing.h"
#include "ebs_testLibrary.h"
#include "egp_SpatialGraph.h"
#include "eim_SegmLCByteImage.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "evc_PreCue.h"
#include "vcl_BinClassifier.h"
#include "vcl_BinSwitch.h"
#include "vcl_lib.h"
#include "vcl_MultiClassifier.h"
#include "vcl_MultiClassifierModule.h"
#include "vcl_ScorerModule.h"

#include <gmock/gmock.h>
#include <numeric>

using namespace ebs_testing;
using testing::HasSubstr;

// Classifiers that find what the test says.
namespace
{

class exa_Attribute : public vcl_BinClassifier
{
    K_OBJECT( exa_Attribute, vcl_BinClassifier )
    void fields( ebs_Fields& f ) override { f( "tag = ", tagE ); }
    const char* classTag() const override { return tagE.text(); }
    float process( const eim_Image& imageA, const egp_SpatialGraph& ) const override
    {
        sawColor = ebs_as<eim_SegmLCByteImage>( &imageA );
        sawWidth = imageA.width();
        return value;
    }
    inline static float value = 0;
    inline static bool sawColor = false;
    inline static int32 sawWidth = 0;

private:
    ebs_String tagE;
};

class exa_Classes : public vcl_MultiClassifier
{
    K_OBJECT( exa_Classes, vcl_MultiClassifier )
    void fields( ebs_Fields& ) override {}
    int32 classCount() const override { return 3; }
    const char* classTag( int32 indexA ) const override { return &"a\0b\0c"[2 * indexA]; }
    float process( const eim_Image&, const egp_SpatialGraph&, ets_FloatVec& valuesA, int32* bestIndexA,
                   float* bestValueA ) const override
    {
        valuesA = arrOf<ets_FloatVec>( { 1, 2, 3 } );
        if( hasBest )
        {
            *bestIndexA = 2;
            *bestValueA = 3;
        }
        return 0.5f;
    }
    inline static bool hasBest = true;
};

class exa_State : public vcl_Switch
{
    K_OBJECT( exa_State, vcl_Switch )
    void fields( ebs_Fields& ) override {}
    using vcl_Switch::process;
    int32 process( const egp_SpatialGraph& ) const override { return 3; }
};

class exa_Sum : public ets_ScalarMap
{
    K_OBJECT( exa_Sum, ets_ScalarMap )
    void fields( ebs_Fields& ) override {}
    float map( const ets_FloatVec& inVecA ) const override
    {
        return std::accumulate( inVecA.begin(), inVecA.end(), 0.0f );
    }
};

class exa_PreCue : public evc_PreCue
{
    K_OBJECT( exa_PreCue, evc_PreCue )
    void fields( ebs_Fields& ) override {}
    int32 width() const override { return 5; }
    int32 height() const override { return 5; }
    int32 binarySize() const override { return 0; }
    int32 id() const override { return 0; }
    bool hasByteImage() const override { return true; }
    void getByteImage( eim_ByteImage& imageA ) const override { imageA.size( 5, 5 ); }
    void getGraph( egp_SpatialGraph& ) const override {}
};

#define EXA_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exa_Attribute, vcl_BinClassifier )                                                                     \
    K_CLASS( 2, exa_Classes, vcl_MultiClassifier )                                                                     \
    K_CLASS( 3, exa_State, vcl_Switch )                                                                                \
    K_CLASS( 4, exa_Sum, ets_ScalarMap )                                                                               \
    K_CLASS( 5, exa_PreCue, evc_PreCue )
K_TEST_LIBRARY( exa, 5, EXA_CLASSES )

void initLibs()
{
    vcl_initLib();
    exa_registerLib();
}

class vcl_ModulesTest : public Library<initLibs>
{
protected:
    vcl_ModulesTest()
    {
        carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).size( 8, 8 );
        carrier.set<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).size( 4, 4 );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
        carrier.setApproved( true );
    }
    // A module from the text behind its base.
    static ebs_ObjectRef moduleOf( const std::string& classA, const std::string& textA )
    {
        return objectOf( classA + " epi_Module version = 2.01 module id = 0 process approved only = 1 1.00 " + textA );
    }
    std::string refusal( epi_Module& moduleA )
    {
        return raised( [&] { carrier >> moduleA; } );
    }

    egp_SpatialGraph graph;
    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vcl_ModulesTest, PutsTheValueOfAnAttributeOnTheCarrier )
{
    ebs_ObjectRef beard = moduleOf( "vcl_BinClassifierModule", "classifier = exa_Attribute tag = \"beard\"" );
    ebs_ObjectRef smile =
        moduleOf( "vcl_BinClassifierModule", "classifier = exa_Attribute tag = \"smile\" pass color image = true" );
    ebs_ObjectRef other = moduleOf( "vcl_BinClassifierModule", "classifier = exa_Attribute tag = \"\"" );
    exa_Attribute::value = 0.25f;
    carrier >> beard.object<epi_Module>() >> carrier;
    EXPECT_FALSE( exa_Attribute::sawColor );
    exa_Attribute::value = 0.75f;
    carrier >> smile.object<epi_Module>() >> carrier;
    EXPECT_TRUE( exa_Attribute::sawColor );
    exa_Attribute::value = 1;
    carrier >> other.object<epi_Module>() >> carrier;

    const auto& attributes = carrier.record<ebs_ObjectSSet>( epi_ATTRIBUTES );
    EXPECT_EQ( attributes.toFloat( "beard" ), 0.25f );
    EXPECT_EQ( attributes.toFloat( "smile" ), 0.75f );
    EXPECT_EQ( attributes.size(), 2 );
    EXPECT_EQ( carrier.confidence(), 1 );

    auto& module = beard.object<epi_Module>();
    const int32 zero = 0, one = 1;
    for( const int32* const argument : { &zero, static_cast<const int32*>( nullptr ) } )
        EXPECT_STREQ( static_cast<const char*>( module.execute( "get class tag", argument ) ), "beard" );
    EXPECT_THAT( raised( [&] { module.execute( "get class tag", &one ); } ), HasSubstr( "index out of range" ) );
    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( refusal( module ), HasSubstr( "does not contain the required input data" ) );
    carrier.set( epi_PRE_CUE, exa_PreCue() );
    carrier >> smile.object<epi_Module>();
    EXPECT_EQ( exa_Attribute::sawWidth, 5 );
    for( const auto& [text, message] : { std::pair( "NULL", "classifier is missing" ),
                                         std::pair( "exa_State", "(exa_State); must be vcl_BinClassifier" ) } )
        EXPECT_THAT( refusal( moduleOf( "vcl_BinClassifierModule", ebs_String( "classifier = %s", text ).text() )
                                  .object<epi_Module>() ),
                     HasSubstr( message ) );
}

TEST_F( vcl_ModulesTest, TellsTheClassOfAFaceAndTheValuesOfAll )
{
    ebs_IntAssoc types;
    types.add( "a", 1 );
    types.add( "b", 2 );
    ebs_ObjectRef ref =
        moduleOf( "vcl_MultiClassifierModule", "classifier = exa_Classes class type assoc = " + written( types ) +
                                                   " pass color image = false class value dcr id = \"epi_AGE\"" );
    auto& module = ref.object<vcl_MultiClassifierModule>();
    carrier >> module >> carrier;
    EXPECT_EQ( carrier.record<ebs_IntObj>( epi_CLASS_TYPE ).value(), 32770 );
    EXPECT_EQ( carrier.record<ebs_FloatObj>( epi_CLASS_VALUE ).value(), 3 );
    EXPECT_EQ( carrier.record<ebs_FloatObj>( epi_AGE ).value(), 3 );
    const auto& info = carrier.record<ebs_ObjectSet>( epi_CLASS_INFO );
    for( const auto& [type, value] : { std::pair( 1, 1 ), std::pair( 2, 2 ), std::pair( 32770, 3 ) } )
        EXPECT_EQ( info.objectRef( type ).object<ebs_FloatObj>().value(), value );

    exa_Classes::hasBest = false;
    carrier.set( 526, ebs_IntObj( 1 ) );
    carrier >> module >> carrier;
    exa_Classes::hasBest = true;
    for( const int32 id : { int32( epi_CLASS_VALUE ), int32( epi_CLASS_TYPE ), 526 } )
        EXPECT_FALSE( carrier.contains( uint32( id ) ) ) << id;

    const int32 second = 1, sixth = 5;
    EXPECT_EQ( *static_cast<const int32*>( module.execute( "get number of classes", nullptr ) ), 3 );
    EXPECT_EQ( *static_cast<const int32*>( module.execute( "get class type", &second ) ), 2 );
    EXPECT_STREQ( static_cast<const char*>( module.execute( "get class tag", &second ) ), "b" );
    for( const char* const command : { "get class type", "get class tag" } )
    {
        EXPECT_THAT( raised( [&] { module.execute( command, &sixth ); } ),
                     HasSubstr( "index (5) out of range [0,2]" ) );
        EXPECT_THAT( raised( [&] { module.execute( command, nullptr ); } ), HasSubstr( "no function matches" ) );
        EXPECT_EQ( *static_cast<const int32*>( vcl_MultiClassifierModule().execute( command, &sixth ) ), 0 );
    }
}

TEST_F( vcl_ModulesTest, ScoresWhatOtherModulesFoundOut )
{
    const auto scorer = []( const std::string& selectionA )
    {
        return moduleOf( "vcl_ScorerModule", "{ score tag = \"score\" scalar map = exa_Sum attr selection = "
                                             "ebs_ObjectList { " +
                                                 selectionA + " } }" );
    };
    const auto entry = []( const char* textA ) { return ebs_String( "ebs_ObjectSSet 1.00 interpret { %s }", textA ); };
    const std::string female = entry( "\"type\" = \"female\"" ).text();
    carrier.set<ebs_ObjectSSet>( epi_ATTRIBUTES ).set( "female", ebs_FloatObj( 0.5f ) );
    for( const auto& [id, x] : { std::pair( 0, 10.0f ), std::pair( 1, 14.0f ) } )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = id;
        node.position = { x, 0, 0 };
    }
    carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );

    const struct
    {
        std::string selection;
        float score;
    } rows[] = { { female, 0.5f },
                 { entry( "\"type\" = \"female\" \"map\" = \"x * 2\"" ).text(), 1 },
                 { female + entry( "\"type\" = \"eye-dist\"" ).text(), 4.5f },
                 { entry( "\"type\" = \"age\" \"default\" = 30" ).text(), 30 } };
    for( const auto& row : rows )
    {
        ebs_ObjectRef module = scorer( row.selection );
        carrier >> module.object<epi_Module>() >> carrier;
        EXPECT_EQ( carrier.confidence(), row.score ) << row.selection;
        EXPECT_EQ( carrier.record<ebs_ObjectSSet>( epi_ATTRIBUTES ).toFloat( "score" ), row.score );
    }
    const std::pair<std::string, const char*> refusals[] = {
        { entry( "\"type\" = \"age\"" ).text(), "Required attribute 'age' not found" },
        { entry( "\"type\" = \"female\" \"map\" = 5" ).text(), "contains invalid operator" },
        { "ebs_IntObj 5", "selection '0' must be ebs_ObjectSSet" } };
    for( const auto& [selection, message] : refusals )
        EXPECT_THAT( refusal( scorer( selection ).object<epi_Module>() ), HasSubstr( message ) );
    carrier.change<ebs_ObjectSSet>( epi_ATTRIBUTES ).set( "<joy>", ebs_FloatObj( 1 ) );
    EXPECT_THAT( refusal( scorer( female ).object<epi_Module>() ), HasSubstr( "outdated" ) );
    carrier.set<ets_FloatVec>( epi_LIGHT_INFO ).size( 3 );
    EXPECT_THAT( refusal( scorer( female ).object<epi_Module>() ), HasSubstr( "invalid light vector" ) );
}

TEST_F( vcl_ModulesTest, JoinsClassifiersAndDecides )
{
    ebs_ObjectArr classifiers;
    classifiers.size( 2 );
    classifiers[0] = objectOf( "exa_Attribute tag = \"a\"" );
    classifiers[1] = moduleOf( "vcl_BinClassifierModule", "classifier = exa_Attribute tag = \"b\"" );
    const std::string joined =
        "vcl_MultiBinClassifier 1.00 { class tag = \"c\" scalar map = exa_Sum classifier arr = " +
        written( classifiers );
    exa_Attribute::value = 0.5f;
    const ebs_ObjectRef classifier = objectOf( joined + " }" );
    EXPECT_EQ( classifier.object<vcl_BinClassifier>().process( eim_ByteImage(), graph ), 1 );
    EXPECT_STREQ( classifier.object<vcl_BinClassifier>().classTag(), "c" );
    EXPECT_THAT( raised( [&] { objectOf( joined ); } ), HasSubstr( "'}' expected" ) );

    const auto decides = [&]( const std::string& processorA, const char* decisionA )
    {
        const ebs_ObjectRef ref =
            objectOf( "vcl_BinSwitch 1.00 processor = " + processorA + " decision = " + decisionA );
        return ref.object<vcl_Switch>().process( eim_ByteImage(), graph );
    };
    EXPECT_EQ( decides( "exa_Attribute tag = \"a\"", "0.5" ), 1 );
    EXPECT_EQ( decides( "exa_Attribute tag = \"a\"", "0.6" ), 0 );
    EXPECT_EQ( decides( "exa_State", "2.5" ), 0 );
    EXPECT_EQ( decides( "exa_State", "3.4" ), 1 );
    EXPECT_EQ( decides( "exa_State", "3.5" ), 0 );
    EXPECT_THAT( raised( [&] { decides( "NULL", "0" ); } ), HasSubstr( "processor is missing" ) );
    const ebs_ObjectRef needsImage =
        objectOf( "vcl_BinSwitch 1.00 processor = exa_Attribute tag = \"a\" decision = 0" );
    EXPECT_THAT( raised( [&] { needsImage.object<vcl_Switch>().process( graph ); } ),
                 HasSubstr( "unhandled processor 'exa_Attribute'" ) );
}
