/*
 * Reads both classifiers from text with simple cascades, so that the confidences can be worked out
 * by hand. It also covers old data, the way back through written text, and the weight of an
 * opinion.
 */
#include "vlf_BinClassifier.h"

#include "vlf_lib.h"
#include "vlf_patchTesting.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::cascade;
using vlf_testing::face;
using vlf_testing::picture;

using vlf_BinClassifierTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_BinClassifierTest, JudgesFaces )
{
    const std::string size = " patch size = vlf_PatchSize 1.00 width = 8 height = 8 border = 1 ";
    // The layout of version 1.00, with a graph and a distance in place of a trafo.
    const std::string old = size + "ref graph = ebs_ObjectRef to " + written( face() ) + " ref distance = 5 ";
    const egp_SpatialGraph graph = face( 0.3, 1, { 130, 80, 0 } );

    // Each of the two stages adds 3 to the activity, and is passed by so much plus 1.
    vlf_BinClassifier one;
    read( one, "vlf_BinClassifier 1.00 tag = \"beard\"" + old + "feature = ebs_ObjectRef to " + cascade( 2, 3 ) +
                   " stage base = 0.5 conf factor = 1 conf offset = -10" );
    EXPECT_STREQ( one.classTag(), "beard" );
    EXPECT_NEAR( one.process( picture(), graph ), 0.5, 1e-5 ) << "11 - 10 - 1";
    // Old data are written in the new layout. Reading them again must give the same text and the
    // same confidence, so the conversion loses nothing.
    vlf_BinClassifier again;
    read( again, written( one ) );
    EXPECT_EQ( written( again ), written( one ) );
    EXPECT_NEAR( again.process( picture(), graph ), 0.5, 1e-5 );

    vlf_BinSymClassifier two;
    read( two, "vlf_BinSymClassifier 1.01 tag = \"beard\"" + size + "patch trafo = ebs_ObjectRef to " +
                   vlf_testing::trafo( " full warp = false" ) + " pos feature = ebs_ObjectRef to " + cascade( 2, 3 ) +
                   " neg feature = ebs_ObjectRef to " + cascade( 2, 1 ) +
                   " stage base = 0.5 conf operator = ebs_ObjectRef to NULL" );
    // Without an operator the plain difference comes out: 11 from the stages of 3 less 5 from
    // those of 1.
    EXPECT_NEAR( two.process( picture(), graph ), 11 - 5, 1e-5 );

    EXPECT_NE( raised( [&] { vlf_BinClassifier().process( picture(), graph ); } ).find( "patch trafo missing" ),
               std::string::npos );
    vlf_Opinion opinion;
    opinion.stage = 1;
    opinion.confidence = 8;
    EXPECT_EQ( opinion.weight( 3, 0.5f ), 8 );
    // A rejection counts less the earlier it comes: at stage 1 of 3 with base 0.5 it is 8 * 0.5 *
    // 0.5 = 2.
    opinion.status = -1;
    EXPECT_EQ( opinion.weight( 3, 0.5f ), 2 );
    EXPECT_EQ( opinion.weight( -1, 0 ), 8 ) << "a tree has no stages";
}
