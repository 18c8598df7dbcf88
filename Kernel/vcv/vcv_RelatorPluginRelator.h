#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Relator.h"

// How outside code compares templates. It gets their bodies, whose sizes are in bytes.
struct vcv_RelatorHost
{
    void* context = nullptr; // handed back with each call
    float ( *sim )( void* contextA, uint32 templateIdA, const void* body1A, int32 size1A, const void* body2A,
                    int32 size2A ) = nullptr;
    int32 ( *query )( void* contextA, const void* arg1A, const void* arg2A ) = nullptr;
};

// Leaves it to a host to compare the cues of vcv_ConverterPluginModule. Such a relator gets its host from another one,
// its parent.
class vcv_RelatorPluginRelator : public evc_Relator
{
    K_OBJECT( vcv_RelatorPluginRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    void setHost( const vcv_RelatorHost& hostA ) { hostE = hostA; }

    bool acceptsCue1( const evc_Cue& cueA ) const override;
    bool acceptsCue2( const evc_Cue& cueA ) const override { return acceptsCue1( cueA ); }
    const evc_Clusterer* clusterer() const override;
    const evc_ClusterRelator* clusterRelator() const override;
    int32 query( const void* arg1A, const void* arg2A ) const override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;
    bool needsParent() const override { return !hostE.context; }
    void setParent( const ebs_Object* objectPtrA ) override;

private:
    ebs_ObjectRef clustererRefE;
    ebs_ObjectRef clusterRelatorRefE;
    ebs_ObjectRef simMapRefE; // an ets_ScalarOperator for what the host finds
    bool compactHeaderE = false;
    uint32 idMaskE = 0xFFFFFFFF; // where the ids of templates must agree
    vcv_RelatorHost hostE;
};
