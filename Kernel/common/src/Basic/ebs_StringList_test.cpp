/*
 * Checks how string lists and arrays read their text forms, keep quotes, split lines, refuse
 * damaged data, append and search. Several checks pack two results into one number, the first
 * times ten plus the second.
 */
#include "ebs_StringList.h"

#include "ebs_StringArr.h"
#include "ebs_testing.h"

using namespace ebs_testing;

using ebs_Strings = Library<ebs_initLibrary>;

static ebs_StringList listOf( std::initializer_list<const char*> textsA )
{
    ebs_StringList list;
    for( const char* text : textsA )
        list.append( text );
    return list;
}

TEST_F( ebs_Strings, ReadAllTheirTextForms )
{
    const ebs_StringList expected = listOf( { "a", "b c" } );
    // The same two strings, closed by a word, by a brace or by a count given beforehand.
    for( const char* text : { "\"a\" \"b c\" end_of_list", "{ \"a\"\n\"b c\" }", "size = 2 \"a\" \"b c\"" } )
    {
        ebs_StringListObj list;
        list.fromString( ebs_String( "ebs_StringListObj " ) + text );
        EXPECT_TRUE( list.value() == expected ) << text;
    }
    ebs_StringArr arr;
    arr.fromString( "ebs_StringArr 1.00 { \"a\" \"b c\" }" );
    // 21 stands for size 2 and index 1.
    EXPECT_EQ( arr.size() * 10 + arr.index( "b c" ), 21 );
    // Not found, so the index is the size.
    EXPECT_EQ( arr.index( "c" ), 2 );
    // Without a closing brace the array goes on to another string and misses its opening quote.
    EXPECT_NE( raised( [&] { arr.fromString( "ebs_StringArr 1.00 { \"a\"" ); } ).find( "expected '\"'" ),
               std::string::npos );
}

TEST_F( ebs_Strings, KeepWhatStandsBehindAQuote )
{
    ebs_StringArr arr;
    arr.append( "a 5\" print" );
    arr.append( "b" );
    ebs_StringArr fromText, fromBinary;
    read( fromText, written( arr ) );
    read( fromBinary, written( arr, esm_IO_BINARY ) );
    // 1 stands for index 0 and index 1. Had the inner quote ended the first string, "b" would not
    // be second. Text turns that quote into a single one; binary data keeps it.
    EXPECT_EQ( fromText.index( "a 5' print" ) * 10 + fromText.index( "b" ), 1 );
    EXPECT_EQ( fromBinary.index( "a 5\" print" ) * 10 + fromBinary.index( "b" ), 1 );
}

TEST_F( ebs_Strings, ReadLinesOfAStream )
{
    const struct
    {
        const char* text;
        // The expected lines: a '\r' vanishes, an empty line in the middle stays and an empty last
        // one goes.
        ebs_StringList lines;
    } rows[] = { { "a\nb\n", listOf( { "a", "b" } ) },
                 { "a\r\n\nb", listOf( { "a", "", "b" } ) },
                 { "a\n\n", listOf( { "a" } ) },
                 { "", {} } };
    for( const auto& row : rows )
    {
        esm_InMemStream in( row.text, int64( strlen( row.text ) ), esm_IO_ASCII );
        ebs_StringList lines;
        lines.readLines( in );
        EXPECT_TRUE( lines == row.lines ) << row.text;
    }
}

TEST_F( ebs_Strings, RefuseDamagedLists )
{
    // Each holds a head, a count and one more word. The first has a head other than 0; the second
    // has a right head but claims 1000000 strings with 4 bytes left.
    const int32 wrongHead[] = { 1, 1, 0 }, tooMany[] = { 0, 1000000, 0 };
    ebs_StringList list;
    const auto readBinary = [&]( const auto& wordsA )
    {
        esm_InMemStream in( wordsA, sizeof wordsA, esm_IO_BINARY );
        list.readBlock( in );
    };
    EXPECT_NE( raised( [&] { readBinary( wrongHead ); } ).find( "binary detection failed" ), std::string::npos );
    EXPECT_NE( raised( [&] { readBinary( tooMany ); } ).find( "only 4 bytes follow" ), std::string::npos );
}

TEST_F( ebs_Strings, AppendAndFind )
{
    ebs_StringList list = listOf( { "a", "b" } );
    // The list is appended to itself.
    list.append( list );
    EXPECT_TRUE( list == listOf( { "a", "b", "a", "b" } ) );
    list.remove( 0 );
    // Past the end, so nothing is removed: "b", "a", "b" remain, where "a" is at 1 and a missing
    // text gives 3.
    list.remove( 7 );
    EXPECT_EQ( list.index( "a" ), 1 );
    EXPECT_EQ( list.index( "x" ), 3 );
}
