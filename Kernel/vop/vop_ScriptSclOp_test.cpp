/*
 * Checks vop_ScriptSclOp through map(): one table of texts with the values they must give, and one
 * of faulty texts with a piece of the error that each must raise. An operator read from its stored
 * form is tried as well.
 */
#include "vop_ScriptSclOp.h"

#include "ebs_testing.h"
#include "vop_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using vop_ScriptSclOpTest = Library<vop_initLib>;

TEST_F( vop_ScriptSclOpTest, WorksOutExpressions )
{
    // The quotients pin down the grouping from the right: 8/4/2 is 8 / ( 4 / 2 ) = 4 and 2/4*2 is
    // 2 / ( 4 * 2 ) = 0.25, while 8-4-2 goes from the left and gives 2.
    const struct
    {
        const char* text;
        float x, value;
    } rows[] = { { "x*x", 3, 9 },
                 { "  sqrt( x ) + 1  ", 16, 5 },
                 { "8/4/2", 0, 4 },
                 { "2/4*2", 0, 0.25f },
                 { "8-4-2", 0, 2 },
                 { "-2*3", 0, -6 },
                 { "2*-3", 0, -6 },
                 { "2--3", 0, 5 },
                 { "min( x, 0.5, 1 )", 0.7f, 0.5f },
                 { "max( 1 )", 0, 1 },
                 { "pow( 2, 10 )", 0, 1024 },
                 { "1.5e+2 + 2E-1 + 1.", 0, 151.2f },
                 { "( 1 + cos( PI ) ) * 3", 0, 0 } };
    for( const auto& row : rows )
        EXPECT_FLOAT_EQ( vop_ScriptSclOp( row.text ).map( row.x ), row.value ) << row.text;
    vop_ScriptSclOp old;
    old.fromString( "vop_ScriptSclOp 1.00 { x + 1 # one more\n }" );
    EXPECT_EQ( old.map( 1 ), 2 );
}

TEST_F( vop_ScriptSclOpTest, TellsWhereAnExpressionIsWrong )
{
    // They must outlive rows, which keeps only their c_str() pointers.
    const std::string deep( 300, '(' ), signs( 300, '-' );
    const struct
    {
        const char *text, *message;
    } rows[] = { { "pow( 2 )", "pow requires two arguments" },
                 { "cosh( x )", "parse error at position 'h( x )'\n'(' expected" },
                 { "pi", "parse error at position 'pi'" },
                 { "2x", "invalid termination at position 'x'" },
                 { "(x+1", "')' expected" },
                 { "x+1)", "Premature completion of expression 'x+1)' at ')'" },
                 { ".5", "parse error at position '.5'" },
                 { "", "parse error at position ''" },
                 { deep.c_str(), "nested too deep" },
                 { signs.c_str(), "nested too deep" } };
    // The constructor only stores the text, so the error comes from map().
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { vop_ScriptSclOp( row.text ).map( 1 ); } ), HasSubstr( row.message ) );
}
