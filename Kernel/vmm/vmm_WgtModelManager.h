#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectSSet.h"
#include "ets_FloatVec.h"
#include "vcv_ModelManager.h"
#include "vmm_ModelSimMap.h"

class vmm_WgtModel;

// Manages models whose cues have weights. A model is as similar to a cue as the mean of its own cues by their weights,
// where the nearest ones count most. A new cue weighs more the more it tells about the person.
class vmm_WgtModelManager : public vcv_ModelManager
{
    K_OBJECT( vmm_WgtModelManager, vcv_ModelManager )
    void fields( ebs_Fields& f ) override;
    void free() override; // what it has learned; not the model sim map

    const ebs_ClassId& modelClassId() const override;
    void setRelator( const evc_Relator& relatorA ) override;
    void setMaxModelSize( int32 sizeA ) override { maxSizeE = sizeA; }
    int32 getMaxModelSize() const override { return maxSizeE; }

    float compare( const evc_Cue& cueA, const vcv_Model& modelA ) const override;
    float compare( const vcv_Model& model1A, const vcv_Model& model2A ) const override;
    using vcv_ModelManager::accept;
    bool accept( const ebs_String& keyA, const evc_Cue& cueA, vcv_Model& modelA ) const override;
    using vcv_ModelManager::reject;
    bool reject( const evc_Cue& cueA, vcv_Model& modelA ) const override;
    bool shrink( int32 sizeA, vcv_Model& modelA ) const override;

    virtual float rawSim( const evc_Cue& cueA, const vcv_Model& modelA ) const; // the mean, before it is mapped
    ets_FloatVec infoVec( const evc_Cue& cueA, const vcv_Model& modelA ) const; // what the weight of a cue hangs on

private:
    const evc_Relator& relator( const char* signatureA ) const;
    const vmm_ModelSimMap& simMap() const;
    ets_DoubleVec sims( const evc_Cue& cueA, const vmm_WgtModel& modelA, const char* signatureA ) const;
    ets_DoubleVec powers( const evc_Cue& cueA, const vmm_WgtModel& modelA, const char* signatureA ) const;
    float mapped( double rawSimA, double sizeA ) const;
    float scoreOf( const evc_Cue& cueA ) const;
    double weightOf( const evc_Cue& cueA, const vmm_WgtModel& modelA ) const;
    float rejectTarget( float simA, const char* signatureA ) const;

    ebs_ObjectRef relatorE;
    float normExpE = 32; // the power that makes near cues count most
    int32 maxSizeE = 100;
    ebs_ObjectRef rejectTargetSimE; // what reject() aims at: an ebs_FloatObj, or an ets_ScalarOperator on what it finds
    ebs_FloatArr scorePowArrE;      // the powers that make up the info vector, of the cue's score
    ebs_FloatArr simPowMomentsE;    // and of its similarities to the model; 0 is their geometric mean
    float wgtBaseE = 2;
    ebs_ObjectISet infoTargetMapSetE; // from info vectors to powers of wgtBaseE, each for models from a size on
    ebs_ObjectRef modelSimMapE{ vmm_ModelSimMap::record() };
    float defaultScoreE = 0.85f;      // for cues without a score
    ebs_ObjectRef scoreAcceptFilterE; // an ets_FlagOperator: which scores are good enough; all without it
};
