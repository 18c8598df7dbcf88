#pragma once

#include "ert_RefCounter.h"
#include "ert_TmplArr.h"

template<class T>
class ert_TmplString;

// A text of bytes, whatever they mean.
template<>
class ert_TmplString<char> : private ert_TmplArr<char>, public virtual ert_RefCounter
{
public:
    ert_TmplString() = default;
    ert_TmplString( const char* textA ) { assign( textA ); }
    ert_TmplString( const ert_TmplString& otherA ) : ert_TmplString() { *this = otherA; }
    ert_TmplString( ert_TmplString&& otherA ) noexcept : ert_TmplString() { *this = std::move( otherA ); }
    ert_TmplString& operator=( const ert_TmplString& otherA );
    ert_TmplString& operator=( ert_TmplString&& otherA ) noexcept
    {
        swap( otherA );
        std::swap( lengthE, otherA.lengthE );
        return *this;
    }

    const char* text() const { return data() ? data() : ""; }
    int32 length() const { return lengthE; }
    char operator[]( int32 indexA ) const { return text()[indexA]; }

    void assign( const char* textA );                                                    // none is the empty text
    void format( const char* formatA, ... ) __attribute__( ( format( printf, 2, 3 ) ) ); // at most 1022 characters
    void vformat( const char* formatA, va_list argumentsA );
    void clear();

    void reserve( int32 moreA ); // room for that many characters behind the text
    ert_TmplString& operator+=( char charA );
    ert_TmplString& operator+=( const ert_TmplString& otherA );

    bool operator==( const char* textA ) const;
    bool operator==( const ert_TmplString& otherA ) const { return compare( otherA ) == 0; }
    bool operator!=( const char* textA ) const { return !( *this == textA ); }
    bool operator!=( const ert_TmplString& otherA ) const { return !( *this == otherA ); }
    int32 compare( const ert_TmplString& otherA ) const; // below 0 when this text comes first; bytes are unsigned

    bool find( const char* textA, int32& posA, int32 fromA = 0 ) const;
    ert_TmplString substring( int32 fromA, int32 countA ) const;
    void replace( const ert_TmplString& oldA, const ert_TmplString& newA );
    void replace( char oldA, char newA );
    void remove( int32 startA, int32 countA );
    void toLower();       // the letters of ASCII
    void normalizePath(); // slashes, an absolute path, no "." and ".."; defined beside esm_currentDir()

private:
    void append( const char* bytesA, int32 countA );

    int32 lengthE = 0;
};

using ert_String = ert_TmplString<char>;
