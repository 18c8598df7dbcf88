/*
 * Bundles a relator with a clusterer and a cluster relator, so that one object serves for
 * comparing templates and for grouping them. Calls to compare or check templates go through
 * relator() to the referenced object, and their results come back unchanged. The clusterer and its
 * relator are only handed out.
 */
#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Relator.h"

// What a relator model file holds: all that callers need to compare templates and to group them. The relator does the
// comparing.
class vfr_SdkRelator : public evc_Relator
{
    K_OBJECT( vfr_SdkRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;

    ebs_ObjectRef relatorRef; // all three may be empty
    ebs_ObjectRef clustererRef;
    ebs_ObjectRef clusterRelatorRef;

    const evc_Clusterer* clusterer() const override;
    const evc_ClusterRelator* clusterRelator() const override;

    // Needs a relator, as do the other calls that are passed on without a check: relator() raises
    // an error when the reference is empty.
    bool acceptsCue1( const evc_Cue& cueA ) const override { return relator().acceptsCue1( cueA ); }
    bool acceptsCue2( const evc_Cue& cueA ) const override { return relator().acceptsCue2( cueA ); }
    int32 formatId() const override { return relator().formatId(); }
    int32 query( const void* arg1A, const void* arg2A ) const override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override { return relator().sim( cue1A, cue2A ); }
    float disp( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_Float2DVec& vecA ) const override
    {
        return relator().disp( cue1A, cue2A, vecA );
    }
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override
    {
        return relator().sim( arr1A, arr1SizeA, arr2A, arr2SizeA );
    }
    void vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const override
    {
        relator().vec( cue1A, cue2A, vecA );
    }
    uint32 imageStamp( const evc_Cue& cueA ) const override { return relator().imageStamp( cueA ); }
    uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const override
    {
        return relator().imageStamp( arr1A, arr1SizeA );
    }
    bool isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const override
    {
        return relator().isConsistent( templatePtrA, reportPtrA );
    }
    // Checks the reference first, so that an object without a relator can still be asked, and
    // answers false.
    bool needsParent() const override { return relatorRef && relator().needsParent(); }
    void setParent( const ebs_Object* parentA ) override;

private:
    // The reference must hold an evc_Relator.
    const evc_Relator& relator() const { return relatorRef.object<evc_Relator>(); }
};
