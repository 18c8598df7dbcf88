/*
 * Wraps a 32-bit word so that flags can be switched by mask or bit number and streamed, with
 * hexadecimal output.
 */
#pragma once

#include "esm_InStream.h"
#include "esm_OutStream.h"

// A word of 32 flags.
class ebs_Flags
{
public:
    ebs_Flags( uint32 flagsA = 0 ) : flagsE( flagsA ) {}
    operator uint32() const { return flagsE; }

    void mask( uint32 maskA, bool onA ) { flagsE = onA ? flagsE | maskA : flagsE & ~maskA; }
    // A bit from 32 on gives the mask 0 and changes nothing; shifting by it would be undefined.
    void flag( uint8 bitA, bool onA ) { mask( bitA < 32 ? 1u << bitA : 0, onA ); }

    esm_OutStream& write( esm_OutStream& outA ) const
    {
        outA.writeHex( flagsE );
        return outA;
    }
    esm_InStream& read( esm_InStream& inA )
    {
        inA.read( flagsE );
        return inA;
    }

private:
    uint32 flagsE;
};
