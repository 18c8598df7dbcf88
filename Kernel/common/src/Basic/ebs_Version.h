#pragma once

#include "ebs_String.h"

// The version of a class or of its data: major * 100 + minor.
class ebs_Version
{
public:
    ebs_Version() = default;
    ebs_Version( int32 numberA ) : numberE( numberA ) {}
    int32 number() const { return numberE; }
    ebs_String text() const { return ebs_String( "%i.%02i", numberE / 100, numberE % 100 ); }

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );
    void checkNewer( const ebs_Version& versionA, const ebs_ClassId& classIdA ) const; // fails when versionA is newer

private:
    int32 numberE = 0;
};

// The version header of a class: its name, " version = " and the version, or the version alone (bareA).
void ebs_writeVersion( esm_OutStream& outA, const ebs_ClassId& classA, int32 versionA, bool bareA );
int32 ebs_version( esm_InStream& inA, const ebs_ClassId& classA, int32 versionA, bool bareA ); // refuses newer data
