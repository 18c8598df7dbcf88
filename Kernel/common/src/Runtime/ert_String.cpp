/*
 * Keeps a text in the inherited char array, with its length beside it. lengthE leaves out the
 * closing zero, while size() includes it and any room to spare. Text is added through reserve()
 * and append(), which grow the array and close it again; substring() and replace() build on them.
 * Any method that changes the text must keep lengthE and the zero in step.
 */
#include "ert_String.h"

#include <cstdio>
#include <cstring>

ert_String& ert_String::operator=( const ert_String& otherA )
{
    if( &otherA == this )
        return *this;
    size( otherA.lengthE + 1 );
    std::memcpy( data(), otherA.text(), size() );
    lengthE = otherA.lengthE;
    return *this;
}

void ert_String::assign( const char* textA )
{
    const char* source = textA ? textA : "";
    // Resizing could destroy the source, so the part is copied out first. With "abcdef" and a
    // pointer to its "c", substring( 2, 6 ) is limited to "cdef".
    if( source >= begin() && source < end() ) // a part of this text
    {
        *this = ert_String( substring( int32( source - begin() ), lengthE ) );
        return;
    }
    lengthE = int32( std::strlen( source ) );
    size( lengthE + 1 );
    std::memcpy( data(), source, size() );
}

void ert_String::format( const char* formatA, ... )
{
    va_list arguments;
    va_start( arguments, formatA );
    vformat( formatA, arguments );
    va_end( arguments );
}

void ert_String::vformat( const char* formatA, va_list argumentsA )
{
    char text[1023];
    // Formatted in a local buffer first, so an argument may be this text itself. The result is cut
    // at 1022 characters.
    assign( std::vsnprintf( text, sizeof text, formatA, argumentsA ) >= 0 ? text : "" );
}

void ert_String::clear()
{
    ert_TmplArr<char>::clear();
    lengthE = 0;
}

void ert_String::reserve( int32 moreA )
{
    // Greater, not equal, as the closing zero needs a byte too.
    if( size() > lengthE + moreA )
        return;
    const bool isEmpty = size() == 0;
    // At least doubles, so that many small appends seldom resize. With 30 characters in 32 bytes,
    // 10 more lead to 64. The flag keeps the present text.
    size( std::max( { lengthE + moreA + 1, 32, 2 * size() } ), true );
    if( isEmpty )
        *data() = 0;
}

void ert_String::append( const char* bytesA, int32 countA )
{
    reserve( countA );
    // The bytes must not lie in this text unless room was reserved before, as reserve() may move
    // the array.
    std::memcpy( data() + lengthE, bytesA, countA );
    lengthE += countA;
    data()[lengthE] = 0;
}

ert_String& ert_String::operator+=( char charA )
{
    append( &charA, 1 );
    return *this;
}

ert_String& ert_String::operator+=( const ert_String& otherA )
{
    reserve( otherA.lengthE ); // first: the other may be this text
    append( otherA.text(), otherA.lengthE );
    return *this;
}

bool ert_String::operator==( const char* textA ) const
{
    return std::strcmp( text(), textA ) == 0;
}

int32 ert_String::compare( const ert_String& otherA ) const
{
    const int32 order = std::memcmp( text(), otherA.text(), std::min( lengthE, otherA.lengthE ) );
    // When the common part is equal the shorter text comes first: "ab" before "abc".
    return order ? order : lengthE - otherA.lengthE;
}

bool ert_String::find( const char* textA, int32& posA, int32 fromA ) const
{
    if( fromA < 0 || fromA > lengthE )
        return false;
    const char* found = std::strstr( text() + fromA, textA );
    if( found )
        posA = int32( found - text() );
    // Without a match posA stays as it was.
    return found;
}

ert_String ert_String::substring( int32 fromA, int32 countA ) const
{
    ert_String part;
    // A negative start moves to 0 without shortening the count: -2 and 3 give "abc" from "abcdef".
    const int32 from = std::max( fromA, 0 );
    if( from < lengthE && countA > 0 )
        part.append( text() + from, std::min( countA, lengthE - from ) );
    return part;
}

void ert_String::replace( const ert_String& oldA, const ert_String& newA )
{
    // An empty text would match at the same place forever.
    if( !oldA.lengthE )
        return;
    ert_String result;
    int32 start = 0;
    // The search goes on behind each match in the old text, so inserted text is not replaced
    // again: "aa" by "b" turns "aaa" into "ba".
    for( int32 pos; find( oldA.text(), pos, start ); start = pos + oldA.lengthE )
    {
        result.append( text() + start, pos - start );
        result += newA;
    }
    result.append( text() + start, lengthE - start );
    *this = result;
}

void ert_String::replace( char oldA, char newA )
{
    std::replace( begin(), begin() + lengthE, oldA, newA );
}

void ert_String::remove( int32 startA, int32 countA )
{
    if( startA < 0 || startA >= lengthE || countA <= 0 )
        return;
    const int32 count = std::min( countA, lengthE - startA );
    // The 1 moves the closing zero along. Removing 2 from position 1 of "abcdef" moves "def" and
    // its zero, 4 bytes, and leaves "adef".
    std::memmove( data() + startA, data() + startA + count, lengthE - startA - count + 1 );
    lengthE -= count;
}

void ert_String::toLower()
{
    // Changes the letters A to Z only, whatever the locale.
    for( char* c = begin(); c < begin() + lengthE; ++c )
        if( *c >= 'A' && *c <= 'Z' )
            *c += 'a' - 'A';
}
