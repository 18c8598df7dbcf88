#pragma once

#include "ebs_ObjectSSet.h"
#include "ets_FloatVec.h"
#include "vcv_Model.h"

// A cue that counts so much.
class vmm_WgtCue : public ebs_Object
{
    K_OBJECT( vmm_WgtCue )
    vmm_WgtCue() = default;
    vmm_WgtCue( const evc_Cue& cueA, double weightA ) : cueRefE( cueA ), weightE( weightA ) {}
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vmm_WgtCue>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    const evc_Cue& cue() const { return cueRefE.object<evc_Cue>(); } // which must be there
    void cue( const evc_Cue& cueA ) { cueRefE = cueA; }
    double weight() const { return weightE; }
    void weight( double weightA ) { weightE = weightA; }

private:
    ebs_ObjectRef cueRefE;
    double weightE = 1;
};

// A person as cues with weights, which a vmm_WgtModelManager sets.
class vmm_WgtModel : public vcv_Model
{
    K_OBJECT( vmm_WgtModel, vcv_Model )
    void fields( ebs_Fields& f ) override;
    void free() override { wgtCueSetE.free(); }

    int32 keyCount() const override { return wgtCueSetE.size(); }
    const ebs_String& key( int32 indexA ) const override { return wgtCueSetE.key( indexA ); }
    const evc_Cue& cue( int32 indexA ) const override { return wgtCueSetE[indexA].object<vmm_WgtCue>().cue(); }
    bool containsKey( const ebs_String& keyA ) const override { return wgtCueSetE.contains( keyA ); }
    int32 keyIndex( const ebs_String& keyA ) const override { return wgtCueSetE.index( keyA ); }
    const evc_Cue& cueOfKey( const ebs_String& keyA ) const override
    {
        return wgtCueSetE.objectRef( keyA ).object<vmm_WgtCue>().cue();
    }
    void removeKey( const ebs_String& keyA ) override { wgtCueSetE.remove( keyA ); }
    void remove( int32 indexA ) override;
    void setCue( const ebs_String& keyA, const evc_Cue& cueA ) override; // keeps the weight

    void set( const ebs_String& keyA, const vmm_WgtCue& cueA ) { wgtCueSetE.set( keyA, cueA ); }
    ets_DoubleVec wgtVec() const; // the weights of all cues
    void wgtVec( const ets_DoubleVec& vecA );

private:
    ebs_ObjectSSet wgtCueSetE; // of vmm_WgtCue
};
