#include "evc_CueGraph.h"

#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using evc_CueGraphTest = Library<evc_initLib>;

TEST_F( evc_CueGraphTest, ReadsWhatOldOnesStored )
{
    const auto tagOf = []( const char* beginA )
    {
        const ebs_String text( "evc_CueGraph evc_CueGraph version = %s cluster ref = NULL cue collection ref = NULL "
                               "id arr = ebs_IntArr size = 1 ( 7 ) group bit field arr = ebs_IntArr size = 0 () "
                               "connection arr = ebs_IntArr size = 0 () cue image width = 6 cue image height = 5",
                               beginA );
        evc_CueGraph graph;
        read( graph, text.text() );
        EXPECT_EQ( graph.cueImageHeight, 5 );
        return std::string( graph.spatialTag.text() );
    };
    EXPECT_EQ( tagOf( "1.00" ), "" );
    EXPECT_EQ( tagOf( "1.01 spatial tag = \"face\"" ), "face" );
}

TEST_F( evc_CueGraphTest, IsKnownByItsNodes )
{
    evc_CueGraph graph;
    graph.setCluster( arrOf<ege_Cluster3D>( { { 1, 2, 3 } } ) );
    graph.setCueCollection( evc_CueArr() );
    graph.idArr.append( 5 );
    evc_CueGraph other = graph;
    other.spatialTag = "other";
    other.cueImageWidth = 9;
    EXPECT_TRUE( graph == other );
    for( ebs_IntArr* const arr : { &other.idArr, &other.groupBitFieldArr, &other.connectionArr } )
    {
        arr->append( 5 );
        EXPECT_FALSE( graph == other );
        arr->size( arr->size() - 1 );
    }
    other.setCluster( ege_Cluster3D() );
    EXPECT_FALSE( graph == other );

    other.free();
    EXPECT_STREQ( other.spatialTag.text(), "other" );
    EXPECT_EQ( other.idArr.size(), 0 );
    EXPECT_THAT( raised( [&] { other.cluster(); } ), HasSubstr( "no object is referenced" ) );
}
