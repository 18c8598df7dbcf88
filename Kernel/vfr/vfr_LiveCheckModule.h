#pragma once

#include "epi_Module.h"
#include "vfr_FaceJets.h"

// Tells from a sequence of pictures whether a face is live, or a still picture of one. Two maps look at the jets of its
// landmarks: a live face changes more in what the first one sees. The result is the carrier's confidence. The command
// "reset" begins a new sequence.
class vfr_LiveCheckModule : public epi_Module
{
    K_OBJECT( vfr_LiveCheckModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override;
    void resetState() override { sequenceE.clear(); }
    bool isCommand( const ebs_String& commandA ) const override { return commandA == "reset"; }
    ebs_ObjectPtr execute( const ebs_String& commandA, const ebs_ObjectList& objectListA ) override;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

protected:
    void inProcess() const override;

private:
    using Views = std::vector<ets_FloatVec>; // of the last pictures, in a ring
    struct Sequence
    {
        int64 pictureCount = 0;
        Views views[2]; // by each map
    };
    float liveness( const ebs_ObjectSet& mapsA, const ets_FloatVec& magnitudesA ) const;
    static float variation( const Views& viewsA );

    vfr_JetSettings settingsE;
    ebs_ObjectRef analyzerE; // an ebs_ObjectSet with the two maps as 0 and 1
    int32 bufSizeE = 10;     // pictures that are looked at together
    float fermiFactorE = 500;
    ebs_Cache<vfr_FaceJets> faceE;
    ebs_Cache<Sequence> sequenceE;
};
