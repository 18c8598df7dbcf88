#pragma once

#include "ebs_ShortArr.h"
#include "evc_FloatCue.h"
#include "evc_Relator.h"

class ebs_Names;

// What the product of two cues becomes.
enum evc_SimMapType : int32
{
    evc_SM_RAW_SIM,       // 0 to 1 for -1 to 1
    evc_SM_STD_FERMI_SIM, // by their evc_Fermi
    evc_SM_SOFT_FERMI_SIM // mostly, with some of the first
};
const ebs_Names& ebs_names( evc_SimMapType );
const char* evc_name( evc_SimMapType typeA );
evc_SimMapType evc_simMapType( const char* nameA );

// A feature vector as codes of 2 to 16 bits, the form in which most cues are stored. Two are compared without
// expanding them, as objects or as templates.
class evc_CompactCue : public evc_Cue
{
    K_OBJECT( evc_CompactCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    void free() override;

    void create( const evc_FloatCue& cueA, int32 bitsA );

    int32 formatId() const override { return formatIdE; }
    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override;

    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;
    float sim( const evc_Cue& cueA, evc_SimMapType typeA ) const;
    static float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA,
                      evc_SimMapType typeA );

    // The product of the vectors, and that of their codes at the top of 16 bits in units of 4096.
    float rawSim( const evc_Cue& cueA ) const;
    static int32 rawCorrl( const void* data1A, uint32 size1A, uint32 bits1A, const void* data2A, uint32 size2A,
                           uint32 bits2A );

private:
    int32 formatIdE = 0;
    evc_Fermi fermiE;
    int32 sizeE = 0;
    int32 bitsE = 16;
    float invNormE = 1; // a value is its code, at the top of 16 bits, times this
    ebs_ShortArr dataArrE;
};

class evc_CompactCueRelator : public evc_Relator
{
    K_OBJECT( evc_CompactCueRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;

private:
    evc_SimMapType simMapE = evc_SM_STD_FERMI_SIM;
};
