#include "ebs_IntAssoc.h"

#include "ebs_testing.h"

using namespace ebs_testing;

using ebs_IntAssocTest = Library<ebs_initLibrary>;

TEST_F( ebs_IntAssocTest, FindsBothWays )
{
    ebs_IntAssoc assoc;
    assoc.add( "b", 5 );
    assoc.add( "a", 2 );
    assoc.add( "ab", -7 );
    assoc.add( "\xe4", 5 ); // bytes above 127 come last; the later one answers for 5
    int32 key = 0;
    ebs_String text;
    EXPECT_TRUE( assoc.key( "a", key ) );
    EXPECT_EQ( key, 2 );
    EXPECT_FALSE( assoc.key( "c", key ) );
    EXPECT_TRUE( assoc.string( 5, text ) );
    EXPECT_STREQ( text.text(), "\xe4" );
    EXPECT_FALSE( assoc.string( 6, text ) );
    EXPECT_EQ( written( assoc ), "ebs_IntAssoc \n2 = \"a\"\n-7 = \"ab\"\n5 = \"b\"\n5 = \"\xe4\"\nend_of_list\n" );
}

TEST_F( ebs_IntAssocTest, AnswersTheSameAfterItWasStored )
{
    ebs_IntAssoc twiceNamed, twiceNumbered;
    for( const int32 key : { 3, 1, 2 } )
        twiceNamed.add( "a", key );
    for( const char* name : { "b", "c", "a" } )
        twiceNumbered.add( name, 7 );
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
        for( const ebs_IntAssoc& assoc : { twiceNamed, twiceNumbered } )
        {
            ebs_IntAssoc reread;
            read( reread, written( assoc, ioType ) );
            EXPECT_EQ( written( reread, ioType ), written( assoc, ioType ) );
            int32 key = 0, keyBefore = 0;
            ebs_String name, nameBefore;
            EXPECT_EQ( reread.key( "a", key ), assoc.key( "a", keyBefore ) );
            EXPECT_EQ( key, keyBefore );
            EXPECT_EQ( reread.string( 7, name ), assoc.string( 7, nameBefore ) );
            EXPECT_STREQ( name.text(), nameBefore.text() );
        }
}

TEST_F( ebs_IntAssocTest, ReadsNamesWithoutQuotes )
{
    for( const char* text : { "numberOfAssocs = 2\n5 = b c\n2 = \"a\"\n", "5 = b c\n2 = \"a\"\nend_of_list" } )
    {
        ebs_IntAssoc assoc;
        assoc.fromString( ebs_String( "ebs_IntAssoc " ) + text );
        ebs_String name;
        EXPECT_EQ( assoc.size(), 2 );
        EXPECT_TRUE( assoc.string( 5, name ) );
        EXPECT_STREQ( name.text(), "b c" );
        EXPECT_TRUE( assoc.string( 2, name ) );
        EXPECT_STREQ( name.text(), "\"a\"" );
    }
}
