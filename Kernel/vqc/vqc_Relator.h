#pragma once

#include "vqc_Cue.h"
#include "vqc_WeightRelator.h"

// Compares cues of the kind vqc_Cue.
class vqc_Relator : public vqc_WeightRelator
{
    K_OBJECT( vqc_Relator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override { return ebs_as<vqc_Cue>( &cueA ); }
    bool acceptsCue2( const evc_Cue& cueA ) const override { return ebs_as<vqc_Cue>( &cueA ); }

    float rawSim( const vqc_Cue& cue1A, const vqc_Cue& cue2A ) const; // without norms and maps
    using vqc_WeightRelator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    uint32 imageStamp( const evc_Cue& cueA ) const override;
    uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const override;

protected:
    Layout layout() const override { return { vqc_Cue::record().id(), 4, 7, 5, 8 }; }

private:
    float imageStampThrE = 0.98f; // from here on the similarity of cues of one picture stays; templates go without it
};

// Compares cues of the kind vqc_AdvancedCue, and mends their templates.
class vqc_AdvancedRelator : public vqc_WeightRelator
{
    K_OBJECT( vqc_AdvancedRelator, evc_Relator )
    vqc_AdvancedRelator() = default;
    explicit vqc_AdvancedRelator( const ebs_Object& objectA ) { *this = objectA; } // also a vqc_Relator for 4 bits
    void fields( ebs_Fields& f ) override;

    float rawSim( const vqc_AdvancedCue& cue1A, const vqc_AdvancedCue& cue2A ) const;
    using vqc_WeightRelator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    int32 repair( void* templatePtrA, int32 sizeInBytesA ) const override; // a vqc_HammingResult, or 4 to 7
    int32 repair( void* templatePtrA ) const override;
    void import( const vqc_Relator& relatorA );

protected:
    bool convert( const ebs_Object& objectA ) { return ebs_import<vqc_Relator>( *this, objectA ); }
    Layout layout() const override { return { vqc_AdvancedCue::record().id(), 7, 8, 0, 0 }; }
    int32 requiredBits() const override { return 4; }
};
