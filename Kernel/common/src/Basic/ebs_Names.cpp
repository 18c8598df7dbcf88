#include "ebs_Names.h"

#include "esm_InStream.h"
#include "esm_OutStream.h"

const char* ebs_Names::name( int32 valueA ) const
{
    for( const Row& row : rowsE )
        if( row.value == valueA )
            return row.name;
    ert_raiseError( noNameE, valueA );
}

int32 ebs_Names::value( const char* nameA ) const
{
    for( const Row& row : rowsE )
        if( ebs_strEqual( row.name, nameA ) )
            return row.value;
    ert_raiseError( noValueE, nameA );
}

void ebs_Names::write( esm_OutStream& outA, int32 valueA ) const
{
    if( outA.isText() )
        outA.write( name( valueA ) );
    else
        outA.write( valueA );
}

int32 ebs_Names::read( esm_InStream& inA ) const
{
    if( inA.isText() )
    {
        ebs_String token;
        token.readToken( inA );
        return value( token.text() );
    }
    int32 value;
    inA.read( value );
    name( value ); // refuses values that don't exist
    return value;
}
