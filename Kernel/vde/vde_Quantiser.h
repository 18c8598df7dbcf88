#pragma once

#include "ebs_Fields.h"
#include "ebs_Number.h"

// What the weak features of cascades have in common.

// The bytes of a record: "act arr = (1,2,3)".
template<class Byte, int32 count>
void vde_byteList( ebs_Fields& f, const char* tagA, Byte ( &bytesA )[count] )
{
    f.word( tagA );
    f.value( bytesA[0] );
    for( int32 i = 1; i < count; ++i )
    {
        f.word( "," );
        f.value( bytesA[i] );
    }
    f.word( ")" );
    f.line( "" );
}

// A table value shifted to the left, which stays a 32-bit number.
inline int32 vde_shifted( int8 valueA, uint8 shiftA )
{
    return shiftA < 32 ? int32( uint32( int32( valueA ) ) << shiftA ) : 0;
}

// Turns a response into an activity: one of 16, by 15 limits.
struct vde_Quantiser
{
    float value( float responseA ) const
    {
        const int32 response = ebs_round( ( responseA + argOffset ) * argWeight );
        int32 bin = 15;
        for( const int32 half : { 8, 4, 2, 1 } )
            if( response < thrArr[bin - half] )
                bin -= half;
        return float( vde_shifted( actArr[bin], actShift ) ) / 65536;
    }
    void argFields( ebs_Fields& f, const char* firstTagA )
    {
        f.word( firstTagA );
        f.value( argWeight );
        f.word( " arg offset = " );
        f.value( argOffset );
        f.line( "" );
    }
    void tables( ebs_Fields& f )
    {
        vde_byteList( f, "thr arr = (", thrArr );
        vde_byteList( f, "act arr = (", actArr );
        f( "act shift = ", actShift );
    }

    float argWeight = 0;
    float argOffset = 0;
    uint8 actShift = 0;
    uint8 thrArr[15] = {};
    int8 actArr[16] = {};
};
