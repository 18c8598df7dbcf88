/*
 * Runs both kinds of classifier module on a small carrier and compares the probability of the
 * first class. Modules are built from text, so reading is tested along with processing. The
 * carrier belongs to the fixture, and what a test removes from it stays removed for the rest of
 * that test; the cases that miss a record therefore come last.
 */
#include "ebs_ScalarObj.h"
#include "epi_Module.h"
#include "vgc_testing.h"

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

// The pictures and the graph have no content that matters here: the test classes answer with fixed
// values. Entry 3 of the class info is there to show that modules leave foreign entries alone.
class vgc_ClassifierTest : public Library<exb_initLib>
{
protected:
    vgc_ClassifierTest()
    {
        carrier.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).size( 8, 8 );
        carrier.create<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).size( 8, 8 );
        carrier.create<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
        carrier.set<ebs_ObjectSet>( epi_CLASS_INFO ).set( 3, ebs_IntObj( 7 ) );
    }

    // What a module, told by its text, takes the first class for. The probabilities add up to 1, and others stay.
    float probability( const std::string& moduleA )
    {
        // The texts below say that just approved carriers are processed, so the carrier is
        // approved before it goes through the module.
        ebs_ObjectRef module = objectOf( moduleA );
        carrier.setApproved( true );
        carrier >> module.object<epi_Module>() >> carrier;
        const auto& classInfo = carrier.record<ebs_ObjectSet>( epi_CLASS_INFO );
        const auto value = [&]( int32 idA ) { return classInfo.objectRef( idA ).object<ebs_FloatObj>().value(); };
        EXPECT_FLOAT_EQ( value( 1 ) + value( 2 ), 1 );
        EXPECT_TRUE( classInfo.contains( 3 ) );
        return value( 1 );
    }

    // The argument continues the text after "classifier = ", so it names the classifier first and
    // then the class type and the colour flag.
    static std::string attribute( const std::string& fieldsA )
    {
        return "vgc_VclClassifier epi_Module version = 2.01 module id = 0 process approved only = true 1.00 bin "
               "classifier = " +
               fieldsA;
    }
    // Both arguments begin with the size of their array, which lets a case tell fewer weights than
    // features.
    static std::string gender( const std::string& featuresA, const std::string& weightsA )
    {
        return "vgc_Classifier epi_Module version = 2.01 module id = 0 process approved only = true vgc_Classifier "
               "version = 1.00 gender feature arr = ebs_ObjectArr size = " +
               featuresA + " weight arr = ebs_FloatArr size = " + weightsA;
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vgc_ClassifierTest, TellsTheProbabilitiesOfAnAttribute )
{
    // Class type 2 makes the same answer count for the second class: 1 - 0.8 = 0.2.
    EXPECT_FLOAT_EQ( probability( attribute( "exb_Attribute class type = 1 pass color image = false" ) ), 0.8f );
    EXPECT_FLOAT_EQ( probability( attribute( "exb_Attribute class type = 2 pass color image = false" ) ), 0.2f );
    EXPECT_FLOAT_EQ( probability( attribute( "exb_Attribute class type = 0 pass color image = true" ) ), 0.9f );
    // Without the UV image a module that asks for colour still works, and gives the value of the
    // grey picture.
    carrier.remove( epi_MAIN_UV_IMAGE );
    EXPECT_FLOAT_EQ( probability( attribute( "exb_Attribute class type = 0 pass color image = true" ) ), 0.8f );

    const std::string end = " class type = 0 pass color image = false";
    EXPECT_THAT( raised( [&] { probability( attribute( "NULL" + end ) ); } ),
                 HasSubstr( "void vgc_VclClassifier::inProcess() const:\ndetector is missing" ) );
    EXPECT_THAT( raised( [&] { probability( attribute( "ebs_IntObj 5" + end ) ); } ),
                 HasSubstr( "incorrect classifier attached (ebs_IntObj); must be vcl_BinClassifier" ) );
    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( raised( [&] { probability( attribute( "exb_Attribute" + end ) ); } ),
                 HasSubstr( "epi_MAIN_SPATIAL_GRAPH missing in dcr" ) );
}

TEST_F( vgc_ClassifierTest, WeighsGenderFeatures )
{
    const std::string two = "2 exb_Opinion value = 0.5 exb_Opinion value = -0.5";
    EXPECT_FLOAT_EQ( probability( gender( two, "2 ( 3, 1 )" ) ), 0.375f );
    EXPECT_FLOAT_EQ( probability( gender( two, "1 ( 3 )" ) ), 0.5f ); // incomplete weights are not used
    // The object that is no feature adds nothing to the score, but its weight still counts: 1.5 /
    // 4 = 0.375, and ( 1 - 0.375 ) / 2 = 0.3125.
    EXPECT_FLOAT_EQ( probability( gender( "2 exb_Opinion value = 0.5 ebs_IntObj 5", "2 ( 3, 1 )" ) ), 0.3125f );
    // The score is 3 here, but the weights add up to 0, so the module must not divide and stays
    // undecided.
    EXPECT_FLOAT_EQ( probability( gender( two, "2 ( 3, -3 )" ) ), 0.5f );
    EXPECT_FLOAT_EQ( probability( gender( "0", "0 ( )" ) ), 0.5f );

    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( raised( [&] { probability( gender( two, "2 ( 3, 1 )" ) ); } ),
                 HasSubstr( "void vgc_Classifier::inProcess() const:\nGraph missing!\nThis module should be placed" ) );
}
