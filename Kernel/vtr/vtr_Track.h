#pragma once

#include "ebs_ObjectRef.h"
#include "vde_Tracker.h"
#include "vtr_Range.h"

#include <cfloat>

class vde_Detector;
class vtr_Filter;

// One of the faces that a vtr_MultiTracker follows. Times are in seconds.
class vtr_Track : public ebs_Object
{
    K_OBJECT( vtr_Track )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_Track>( &objectA ); }

    virtual const egp_SpatialGraph& graph() const;
    virtual float confidence() const; // 0 or less: the face is lost
    virtual int32 trackId() const;
    virtual vde_TrackInfo trackInfo() const;
    virtual void quality( float qualityA );
    virtual void smoothness( float smoothnessA );

    // Starts with a face that was found. The detector must outlive the track.
    virtual void init( vde_Detector* detectorPtrA, const eim_Image& imageA, const egp_SpatialGraph& graphA,
                       float confidenceA, double timeA, int32 idA );
    virtual float process( const eim_Image& imageA, double timeA ); // the next image; returns the confidence
    virtual void inject( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA,
                         double timeA ); // the same face was found again

    virtual void setSharedData( ebs_Object* ) {} // an object that several modules work with
    virtual void releaseSharedData( ebs_Object* ) {}

private:
    [[noreturn]] void refuse( const char* signatureA ) const;
};

// Follows a face by its flow, measures it anew now and then or when the flow loses it, and smooths the result.
class vtr_StdTrack : public vtr_Track
{
    K_OBJECT( vtr_StdTrack, vtr_Track )
    void fields( ebs_Fields& f ) override;

    const egp_SpatialGraph& graph() const override { return stateE->graph; }
    float confidence() const override { return stateE->confidence; }
    int32 trackId() const override { return stateE->id; }
    vde_TrackInfo trackInfo() const override;
    void quality( float qualityA ) override { qualityE = qualityA; }
    void smoothness( float smoothnessA ) override;

    void init( vde_Detector* detectorPtrA, const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA,
               double timeA, int32 idA ) override;
    float process( const eim_Image& imageA, double timeA ) override;
    void inject( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA, double timeA ) override;
    void setSharedData( ebs_Object* objectA ) override;
    void releaseSharedData( ebs_Object* objectA ) override;

private:
    struct State
    {
        vde_Detector* detector = nullptr;
        double revisionTime = -FLT_MAX;
        egp_SpatialGraph graph;
        float baseConfidence = 0; // when the face was last found; the flow's is relative to it
        float confidence = 0;
        int32 id = 0;
    };
    void set( const eim_Image& imageA, const egp_SpatialGraph& graphA, float confidenceA, double timeA );
    void revise( const eim_Image& imageA, double timeA );

    ebs_ObjectRef revisorE;
    ebs_ObjectRef flowE;
    ebs_ObjectRef filterE;
    vtr_Range graphSimThrE;      // by smoothness: landmarks that are more similar count as the same
    vtr_Range revisionIntervalE; // by quality
    float qualityE = 0.5f;
    float smoothnessE = 0.1f;
    ebs_Cache<State> stateE;
};
