#pragma once

#include "vtr_DetectingTracker.h"

// Follows one face: by its flow, with a revisor that measures it anew now and then, and a filter.
class vtr_StdTracker : public vtr_DetectingTracker
{
    K_OBJECT( vtr_StdTracker, vde_Tracker )
    void fields( ebs_Fields& f ) override;
    int32 process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const override;
    bool setSmoothness( float smoothnessA ) override;

protected:
    void forget() const override;

private:
    struct State
    {
        double revisionTime = -FLT_MAX;
        float confidence = -1; // 0 or less: there is no track
        egp_SpatialGraph graph;
    };
    bool passSmoothness() const; // false without a filter
    float simThr() const;
    bool follow( const eim_Image& imageA ) const;
    void revise( vde_Detector& detectorA, const eim_Image& imageA, egp_SpatialGraph& graphA ) const;
    void detect( vde_Detector& detectorA, const eim_Image& imageA, egp_SpatialGraph& graphA ) const;

    ebs_ObjectRef revisorE;
    ebs_ObjectRef flowE;
    ebs_ObjectRef filterE;
    vtr_Range graphSimThrE;      // by smoothness: landmarks that are more similar count as the same
    vtr_Range revisionIntervalE; // in seconds, by quality
    ebs_Cache<State> stateE;
};
