#pragma once

#include "ert_Types.h"

class esm_InStream;
class esm_OutStream;
struct ebs_AbsPhase;
struct ebs_Complex;

// Complex values in both forms. Images hold many of them, so new ones are not initialised, as numbers aren't.

// An angle of 65536 units a turn; it wraps around.
struct ebs_Phase
{
    ebs_Phase() = default;
    explicit ebs_Phase( int32 angleA ) : angle( uint16( angleA ) ) {}
    explicit ebs_Phase( const ebs_Complex& valueA );
    static ebs_Phase atan2( float xA, float yA ); // of the vector; 0 when it is 0 or not finite

    float sin() const;
    float cos() const;
    ebs_Phase operator+( ebs_Phase otherA ) const { return ebs_Phase( angle + otherA.angle ); }
    ebs_Phase operator-( ebs_Phase otherA ) const { return ebs_Phase( angle - otherA.angle ); }

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

    uint16 angle;
};

struct ebs_Complex
{
    ebs_Complex() = default;
    ebs_Complex( float reA, float imA ) : re( reA ), im( imA ) {}
    explicit ebs_Complex( const ebs_AbsPhase& valueA );
    float abs() const;

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

    float re;
    float im;
};

struct ebs_AbsPhase
{
    ebs_AbsPhase() = default;
    ebs_AbsPhase( float magnitudeA, ebs_Phase phaseA ) : magnitude( magnitudeA ), phase( phaseA ) {}

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );

    float magnitude;
    ebs_Phase phase;
};

// The part of a complex value that a conversion takes.
enum ebs_CmplConvType : int32
{
    ebs_REAL = 1,
    ebs_IMAGINARY,
    ebs_MAGNITUDE
};

void ebs_initPhaseTables(); // before phases are used; ebs_initLibrary() does it
