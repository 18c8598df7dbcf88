#pragma once

#include "ebs_ClassId.h"
#include "ert_String.h"
#include "ert_TmplPtr.h"

// The string of the library: a text that reads and writes itself. Printf's "%g" and "%f" follow the host's locale; see
// ebs_general() and ebs_fixed().
class ebs_String : public ert_String
{
public:
    ebs_String() = default;
    ebs_String( const char* textA ) : ert_String( textA ) {}
    ebs_String( const ert_String& textA ) : ert_String( textA ) {}
    template<int = 0> // comes second for a text alone, which is no format
    ebs_String( const char* formatA, ... ) __attribute__( ( format( printf, 2, 3 ) ) );

    virtual const ebs_ClassId& classId() const;
    void normaliseSlashes() { replace( '\\', '/' ); }
    ebs_String operator+( const char* textA ) const;

    // In double quotes, which the text itself must not hold; in binary data with a NUL at the end.
    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );
    esm_OutStream& writeRaw( esm_OutStream& outA ) const;
    esm_InStream& readLine( esm_InStream& inA );
    esm_InStream& readToken( esm_InStream& inA ); // up to white space
};

template<int>
ebs_String::ebs_String( const char* formatA, ... )
{
    va_list arguments;
    va_start( arguments, formatA );
    vformat( formatA, arguments );
    va_end( arguments );
}

using ebs_StringPtr = ert_TmplPtr<ebs_String>;
using ebs_StringPtrArr = ert_TmplArr<ebs_StringPtr>;

bool ebs_strEqual( const char* text1A, const char* text2A );
void ebs_toLower( ebs_String& textA );
