/*
 * Compares, searches and streams an array of strings. Text input may hold the strings in braces;
 * other data goes through the list form of ebs_Fields.
 */
#include "ebs_StringArr.h"

#include "ebs_Fields.h"

bool ebs_StringArr::operator==( const ebs_Object& objectA ) const
{
    const auto* other = ebs_as<ebs_StringArr>( &objectA );
    return other && std::equal( begin(), end(), other->begin(), other->end() );
}

void ebs_StringArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    // The order matters: the input is only asked for a brace when text is being read.
    if( f.text() && f.reading() && f.in().accept( "{" ) )
    {
        size( 0 );
        while( !f.in().accept( "}" ) )
            append().read( f.in() );
    }
    else
        f.list( *this );
}

int32 ebs_StringArr::index( const ebs_String& textA ) const
{
    return int32( std::find( begin(), end(), textA ) - begin() );
}
