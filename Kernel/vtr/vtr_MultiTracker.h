#pragma once

#include "vde_DetInfo.h"
#include "vtr_DetectingTracker.h"
#include "vtr_Track.h"

#include <vector>

// How similar two graphs of as many nodes are, by the places of the nodes in the plane: from 1 for equal ones towards
// 0.
float vtr_plainSim( const egp_SpatialGraph& g1A, const egp_SpatialGraph& g2A );

// Follows any number of faces, each by a track of its own. The detector looks for new ones now and then, and when one
// is lost. While no face is there, what comes out are its candidates, with the id -1.
class vtr_MultiTracker : public vtr_DetectingTracker
{
    K_OBJECT( vtr_MultiTracker, vde_Tracker )
    void fields( ebs_Fields& f ) override;
    int32 process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) const override;
    bool setSmoothness( float smoothnessA ) override;
    bool setQuality( float qualityA ) override;
    void setSharedData( ebs_Object* objectA ) override;
    void releaseSharedData( ebs_Object* objectA ) override;

protected:
    void forget() const override;

private:
    using TrackPtr = ert_TmplPtr<vtr_Track>;
    struct State
    {
        std::vector<TrackPtr> tracks; // the oldest first
        int32 nextId = 0;
    };
    struct Face
    {
        egp_SpatialGraph graph;
        float confidence = 0;
        bool isKnown = false;
    };
    vde_DetInfoArr detect( vde_Detector& detectorA, const eim_Image& imageA, double timeA ) const;
    bool hideTracks( vde_Detector& detectorA ) const;
    std::vector<bool> refreshTracks( const eim_Image& imageA, double timeA, std::vector<Face>& facesA ) const;
    void startTrack( vde_Detector& detectorA, const eim_Image& imageA, double timeA, const Face& faceA ) const;
    void mergeTracks() const;

    ebs_ObjectRef trackE;           // each begins as a copy of it
    float matchGraphSimThrE = 0;    // that makes a detection belong to a track
    float identityGraphSimThrE = 0; // above it, two tracks follow the same face
    ebs_ObjectRef blindRegionE;     // a vde_BoxParam: where the detector need not search, around each face
    ebs_Cache<State> stateE;
    ebs_Cache<ebs_Object*> sharedDataE;
};
