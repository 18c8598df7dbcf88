/*
 * Checks which objects a 64-bit number object takes in by assignment and that a refusal names the
 * class.
 */
#include "ebs_ScalarObj.h"

#include "ebs_testing.h"

using ebs_testing::raised;

using ebs_ScalarObjTest = ebs_testing::Library<ebs_initLibrary>;

TEST_F( ebs_ScalarObjTest, LongNumbersTakeInShorterOnes )
{
    ebs_Int64Obj number;
    number = ebs_FloatObj( -2.7f );
    // The fraction is cut towards zero; rounding down would give -3.
    EXPECT_EQ( number.value(), -2 );
    number = ebs_IntObj( -5 );
    EXPECT_EQ( number.value(), -5 );
    EXPECT_NE( raised( [&] { number = ebs_BoolObj(); } )
                   .find( "ebs_Int64Obj::operator=( const ebs_Object& objectA ): cannot convert class 'ebs_BoolObj&'" ),
               std::string::npos );
}
