/*
 * Splits each sample line twice, first with token() and then with nextToken(). The second pass
 * finds all tokens again only if looking ahead has left the position alone.
 */
#include "ebs_Command.h"

#include "ebs_testing.h"

TEST( ebs_Command, SplitsALine )
{
    // A '#' inside quotes begins no comment, but one right behind a sign does.
    const struct
    {
        const char* text;
        std::vector<const char*> tokens;
    } rows[] = { { "  copy a\tto b # note", { "copy", "a", "to", "b" } },
                 { "x<=3;y", { "x", "<=", "3", ";", "y" } },
                 { "f(3.14, 2x)", { "f", "(", "3.14", ",", "2x", ")" } },
                 { "say \"a # b\"now \"open", { "say", "\"a # b\"", "now", "\"open" } },
                 { "a_1.b+#c", { "a_1", ".", "b", "+" } },
                 { "", {} } };
    for( const auto& row : rows )
    {
        ebs_Command command( row.text );
        int32 number = 0;
        for( const char* token : row.tokens )
            EXPECT_STREQ( command.token( ++number ).text(), token ) << row.text;
        for( const char* token : row.tokens )
            EXPECT_STREQ( command.nextToken().text(), token ) << row.text;
        EXPECT_STREQ( command.nextToken().text(), "" );
        // Looking beyond the last token must be as harmless as taking one there.
        EXPECT_STREQ( command.token( 3 ).text(), "" );
    }
}
