#include "vcv_Model.h"

#include "ebs_Random.h"
#include "ert_Error.h"

#include <cstring>

static constexpr char alphabet[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

ebs_String vcv_Model::generateKey() const
{
    int32 random = ebs_random( 1234 );
    for( int32 i = 0; i < keyCount(); ++i )
        for( const char* letter = key( i ).text(); *letter; ++letter )
            random = ebs_random( random * uint8( *letter ) );

    ebs_String newKey;
    const auto append = [&]
    {
        random = ebs_random( random );
        newKey += alphabet[uint32( random ) % ( sizeof alphabet - 1 )];
    };
    append();
    do
        append();
    while( containsKey( newKey ) );
    return newKey;
}

bool vcv_Model::mayBeGenerated( const ebs_String& keyA )
{
    const auto length = size_t( keyA.length() );
    return std::strspn( keyA.text(), alphabet ) == length && std::strspn( keyA.text(), "0123456789" ) < length;
}

void vcv_Model::validateKey( const ebs_String& keyA ) const
{
    const char* const signature = "void vcv_Model::validateKey( const ebs_String& keyA ) const";
    for( const char* letter = keyA.text(); *letter; ++letter )
    {
        const uint8 code = uint8( *letter );
        if( code == ' ' )
            ert_raiseError( "%s:\nkey string contains space ' '\n", signature );
        if( code < '!' || code > '~' )
            ert_raiseError( "%s:\nkey string contains an invalid character (value %i)\n", signature, code );
        if( code == '"' )
            ert_raiseError( "%s:\nkey string contains quotes '\"'\n", signature );
        if( code == '\\' )
            ert_raiseError( "%s:\nkey string contains backslash '\\'\n", signature );
    }
}
