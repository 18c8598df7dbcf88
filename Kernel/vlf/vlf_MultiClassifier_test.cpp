/*
 * Runs a classifier of two features on a face and compares confidence, class and value with
 * figures worked out by hand. classifier() builds the stored text, so one object can be read again
 * with other settings. values is carried from call to call, which the last check relies on.
 */
#include "vlf_MultiClassifier.h"

#include "ebs_ObjectArr.h"
#include "vlf_Cascades.h"
#include "vlf_lib.h"
#include "vlf_patchTesting.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::cascade;
using vlf_testing::face;
using vlf_testing::picture;

using vlf_MultiClassifierTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_MultiClassifierTest, TellsTheClassOfAFace )
{
    ebs_ObjectArr features;
    for( const int32 activity : { 1, 3 } )
    {
        vlf_CompactRectFeature feature;
        read( feature, cascade( 1, activity ) );
        features.append() = feature;
    }
    // With order 2 the first two factors belong to the first class and the last two to the second:
    // "young" counts for nothing, "old" gives x + 2 * x * x, and the offset adds 1.
    const std::string number = "vlf_MclRegSclMap 1.00 pre map = ebs_ObjectRef to NULL order = 2 "
                               "vec = ets_FloatVec size = 4 ( 0, 0, 1, 2 ) map offs = 1 use exp = false fix offs = 0 "
                               "min out = 0 max out = 100";
    const auto classifier =
        [&]( const char* settingsA, const char* mapA = "NULL", const char* tagsA = "\"young\" \"old\"" )
    {
        return " vlf_MultiClassifier 1.00 patch size = vlf_PatchSize 1.00 width = 8 height = 8 border = 0 "
               "patch trafo = ebs_ObjectRef to " +
               vlf_testing::trafo( " full warp = false" ) + " stage base = 0.5 feature arr = ebs_ObjectRef to " +
               written( features ) + " vector map = ebs_ObjectRef to " + mapA + " " + settingsA +
               " tag list = " + tagsA + " end_of_list class val map = ebs_ObjectRef to " + number +
               " conf map = ebs_ObjectRef to NULL";
    };
    const egp_SpatialGraph graph = face( 0.3, 1, { 130, 80, 0 } );
    vlf_MultiClassifier ages;
    read( ages, classifier( "conf factor = 1 conf offset = -2" ) );
    ets_FloatVec values;
    int32 best = -1;
    float value = -1;
    // The raw scores are 2 and 4. The offset of -2 makes them 0 and 2, and half of 2 goes into
    // tanh, which gives about 0.76.
    const float old = float( std::tanh( ( 4 - 2 ) / 2.0 ) );
    EXPECT_FLOAT_EQ( ages.process( picture(), graph, values, &best, &value ), old );
    EXPECT_STREQ( ages.classTag( best ), "old" );
    EXPECT_EQ( values[0], 0 );
    EXPECT_FLOAT_EQ( value, old + 2 * old * old + 1 );

    // A factor of 0 makes both values 0, and the first of equals is the best.
    read( ages, classifier( "conf factor = 0 conf offset = 0" ) );
    EXPECT_EQ( ages.process( picture(), graph, values, &best, nullptr ), 0 );
    EXPECT_EQ( best, 0 );

    read( ages, classifier( "conf factor = 1 conf offset = 0", "vop_SubVecMap 1.00 offs = 0 size = 0", "" ) );
    EXPECT_NE( raised( [&] { ages.process( picture(), graph, values, &best, nullptr ); } ).find( "gives no values" ),
               std::string::npos );
    // No inputs call for no factors, but values still holds two, since process() raised before it
    // wrote to them.
    EXPECT_NE( raised( [&] { vlf_MclRegSclMap().fPrd( {}, values ); } ).find( "incorrect size" ), std::string::npos );
}
