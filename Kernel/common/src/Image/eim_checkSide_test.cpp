#include "eim_checkSide.h"

#include "ebs_testing.h"

#include <gmock/gmock.h>

using ebs_testing::raised;
using testing::HasSubstr;

TEST( eim_checkSide, AcceptsWhatIsAPicture )
{
    eim_checkSide( "f()", "width", 1 );
    eim_checkSide( "f()", "width", 32768 );
    EXPECT_THAT( raised( [] { eim_checkSide( "f()", "width", 0 ); } ), HasSubstr( "f():\nwidth (0) < 1" ) );
    EXPECT_THAT( raised( [] { eim_checkSide( "f()", "width", int64( 1 ) << 32 ); } ),
                 HasSubstr( "f():\nwidth (4294967296) > 32768" ) );
}
