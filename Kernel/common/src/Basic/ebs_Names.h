#pragma once

#include "ebs_String.h"

#include <initializer_list>
#include <vector>

// The names of an enumeration's values. The enumeration's header declares ebs_names( Enumeration ), which returns a
// static table:
//
//     const ebs_Names& ebs_names( ebs_Colour )
//     {
//         static const ebs_Names names( "const char* ebs_name( ebs_Colour colourA ): unhandled type value '%i'",
//                                       "ebs_Colour ebs_colour( const char* nameA ): could not parse '%s'",
//                                       { { ebs_RED, "ebs_RED" }, { ebs_BLUE, "ebs_BLUE" }, { ebs_BLUE, "Blue" } } );
//         return names;
//     }
//
// A value is written by its first name; any of them is read. Binary data hold the int32.
class ebs_Names
{
public:
    struct Row
    {
        int32 value;
        const char* name;
    };
    ebs_Names( const char* noNameA, const char* noValueA, std::initializer_list<Row> rowsA )
        : noNameE( noNameA ), noValueE( noValueA ), rowsE( *new std::vector<Row>( rowsA ) )
    {
    }
    const char* name( int32 valueA ) const; // fails for a value without one
    int32 value( const char* nameA ) const;
    void write( esm_OutStream& outA, int32 valueA ) const;
    int32 read( esm_InStream& inA ) const;

private:
    const char* noNameE;
    const char* noValueE;
    const std::vector<Row>& rowsE; // never destroyed: workers may still read models when the process ends
};
