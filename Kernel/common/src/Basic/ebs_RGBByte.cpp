#include "ebs_RGBByte.h"

#include "esm_InStream.h"
#include "esm_OutStream.h"

static void write( esm_OutStream& outA, const char* tagA, uint8 valueA )
{
    if( outA.isText() )
        outA.write( tagA );
    outA.write( valueA );
}

static void read( esm_InStream& inA, const char* tagA, uint8& valueA )
{
    if( !inA.isText() )
    {
        inA.read( valueA );
        return;
    }
    int16 number;
    inA.expect( tagA );
    inA.read( number );
    valueA = uint8( number );
}

void ebs_RGBByte::toFloats( float ( &rgbA )[3] ) const
{
    rgbA[0] = r;
    rgbA[1] = g;
    rgbA[2] = b;
}

esm_OutStream& ebs_RGBByte::write( esm_OutStream& outA ) const
{
    ::write( outA, "[r = ", r );
    ::write( outA, ", g = ", g );
    ::write( outA, ", b = ", b );
    if( outA.isText() )
        outA.write( "]" );
    return outA;
}

esm_InStream& ebs_RGBByte::read( esm_InStream& inA )
{
    ::read( inA, "[r =", r );
    ::read( inA, ", g =", g );
    ::read( inA, ", b =", b );
    if( inA.isText() )
        inA.expect( "]" );
    return inA;
}

esm_OutStream& ebs_UVByte::write( esm_OutStream& outA ) const
{
    ::write( outA, "[u = ", u );
    ::write( outA, ", v = ", v );
    if( outA.isText() )
        outA.write( "]" );
    return outA;
}

esm_InStream& ebs_UVByte::read( esm_InStream& inA )
{
    ::read( inA, "[u =", u );
    ::read( inA, ", v =", v );
    if( inA.isText() )
        inA.expect( "]" );
    return inA;
}
