/*
 * Checks that a channel array takes features from its list and refuses other objects when it is
 * read.
 */
#include "vlf_ChannelArr.h"

#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;

using vlf_ChannelArrTest = ebs_testing::Library<vlf_initLib>;

TEST_F( vlf_ChannelArrTest, ChannelsAreFeatures )
{
    const auto channels = []( const std::string& featureA )
    { return "vlf_ChannelArr 1.00 feature list = ebs_ObjectList ebs_ObjectRef to " + featureA + " end_of_list"; };
    vlf_ChannelArr arr;
    read( arr, channels( vlf_testing::halves( "-4" ) ) );
    // Asks for rolls from -1 on over a width of 2, and the single feature must not be taken as a
    // channel.
    arr.init( -1, 2, 20, 20 );
    EXPECT_EQ( arr.size(), 0 ) << "it tolerates no roll at all";
    // A wrong class is named in the message, and an empty reference is reported as none.
    for( const auto& [feature, message] : { std::pair( "ebs_IntObj 5", "incorrect feature (ebs_IntObj)" ),
                                            std::pair( "NULL", "incorrect feature (none)" ) } )
        EXPECT_NE( raised( [&, text = feature] { read( arr, channels( text ) ); } ).find( message ),
                   std::string::npos );
}
