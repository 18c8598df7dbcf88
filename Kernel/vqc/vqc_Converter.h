#pragma once

#include "epi_Module.h"

// Turns a face into a vqc_Cue. A landmarker may run before. In other modes, which a command sets, it makes a pre-cue
// instead, or takes one.
class vqc_Converter : public epi_Module
{
    K_OBJECT( vqc_Converter, epi_Module )
    void fields( ebs_Fields& f ) override;
    bool isCommand( const ebs_String& commandA ) const override;
    using epi_Module::execute;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

protected:
    void inProcess() const override;

private:
    void createCue( const epi_CommonDCR& faceA ) const;

    ebs_ObjectRef lmRefE;                   // a module
    ebs_ObjectRef featureVectorCreatorRefE; // a vcv_FeatureVectorCreator
    ebs_ObjectRef qtzRefE;                  // a vqc_Quantizer
    int32 cueFormatIdE = 0;                 // also of pre-cues
    ebs_ObjectRef normRelatorRefE;          // a vqc_Relator, if any
    bool setConfidenceE = false;            // to the quality of the feature vector
    int32 preCueModeE = 0;                  // a vcv_PreCueMode
    ebs_ObjectRef preCueCreatorE;
};
