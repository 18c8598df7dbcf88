/*
 * Compares, searches and streams a list of strings. As text, write() puts each quoted string on a
 * line and closes with "end_of_list"; in binary data, a zero and the count come first. readBlock()
 * takes both back, while readLines() takes unquoted lines. The object class hands its work to the
 * list it holds.
 */
#include "ebs_StringList.h"

#include "ebs_Fields.h"

void ebs_StringList::append( const ebs_StringList& listA )
{
    // With "a", "b" appended to itself the count stays 2 and four strings result; asking for the
    // size in the loop would never end.
    const int32 count = listA.size(); // first: the other may be this list
    for( int32 i = 0; i < count; ++i )
        append( listA[i] );
}

int32 ebs_StringList::index( const ebs_String& textA ) const
{
    int32 i = 0;
    while( i < size() && ( *this )[i] != textA )
        ++i;
    return i;
}

bool ebs_StringList::operator==( const ebs_StringList& otherA ) const
{
    if( size() != otherA.size() )
        return false;
    for( int32 i = 0; i < size(); ++i )
        if( ( *this )[i] != otherA[i] )
            return false;
    return true;
}

esm_OutStream& ebs_StringList::write( esm_OutStream& outA ) const
{
    const bool isText = outA.isText();
    if( isText )
        outA.write( "\n" );
    else
    {
        // The head that readBlock() checks before it reads the count.
        outA.write( int32( 0 ) );
        outA.write( size() );
    }
    for( int32 i = 0; i < size(); ++i )
    {
        ( *this )[i].write( outA );
        outA.write( isText ? "\n" : "" );
    }
    outA.write( isText ? "end_of_list\n" : "" );
    return outA;
}

esm_InStream& ebs_StringList::readBlock( esm_InStream& inA )
{
    clear();
    const bool isText = inA.isText();
    if( isText && !inA.accept( "size =" ) )
    {
        const char* const end = inA.accept( "{" ) ? "}" : "end_of_list";
        // The end of the stream closes the list too.
        while( !inA.accept( end ) && !inA.eof() )
            append().read( inA );
        return inA;
    }

    // Stays 0 for text behind "size =", which has no head, so the check below lets it pass.
    int32 head = 0;
    if( !isText )
        inA.read( head );
    if( head != 0 )
        ert_raiseError( "esm_InStream& ebs_StringList::readBlock( esm_InStream& inA ): binary detection failed" );
    for( int32 left = inA.count( 1 ); left > 0; --left )
        append().read( inA );
    return inA;
}

esm_InStream& ebs_StringList::readLines( esm_InStream& inA )
{
    clear();
    while( inA.peek() ) // a text in memory ends with a NUL
        append().readLine( inA );
    // One empty last line goes: "a\n\n" is read as "a" and "", and "a" remains. Index -1 is the
    // last entry.
    if( size() && ( *this )[-1].length() == 0 )
        removeLast();
    return inA;
}

bool ebs_StringListObj::operator==( const ebs_Object& objectA ) const
{
    // The base comparison comes first, as the result of the cast is used without a test for null.
    return ebs_Object::operator==( objectA ) && ebs_as<ebs_StringListObj>( &objectA )->valueE == valueE;
}

void ebs_StringListObj::fields( ebs_Fields& f )
{
    f.value( valueE );
}
