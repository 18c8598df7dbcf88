#pragma once

#include "evc_Relator.h"

// A packed template that belongs to outside code, which keeps it as long as this cue is used. Copies begin without one.
class evc_ExtCue : public evc_Cue
{
    K_OBJECT( evc_ExtCue, evc_Cue )
    void fields( ebs_Fields& f ) override;

    const uint32* data() const { return *dataE; }
    void data( const uint32* dataA ) { *dataE = dataA; }
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override;

private:
    ebs_State<const uint32*> dataE;
};

// Compares such cues by a function of outside code or else by another relator, which it does not own either.
class evc_ExtRelator : public evc_Relator
{
    K_OBJECT( evc_ExtRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;

    using SimFunction = float ( * )( void* contextA, const void* template1A, const void* template2A );
    SimFunction simFunction = nullptr;
    void* simContext = nullptr;
    const evc_Relator* simRelator = nullptr;

    int32 query( const void* arg1A, const void* arg2A ) const override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    uint32 imageStamp( const evc_Cue& cueA ) const override;
    uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const override;
    bool isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const override; // fails without a relator
};
