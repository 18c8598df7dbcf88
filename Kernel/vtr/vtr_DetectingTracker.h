#pragma once

#include "ebs_ObjectRef.h"
#include "ets_IntRect.h"
#include "vde_Tracker.h"
#include "vtr_Range.h"

#include <cfloat>

class vde_Detector;

// The base of the trackers that find faces with a detector: where and when they search.
class vtr_DetectingTracker : public vde_Tracker
{
public:
    using vde_Tracker::operator=;
    void reset() override { forget(); }
    bool setRegion( const ets_IntRect& regionA ) override;
    bool setScaleRange( float minA, float maxA ) override;
    bool setRollRange( float startA, float widthA ) override;
    bool setPanRange( float startA, float widthA ) override;
    bool setTiltRange( float startA, float widthA ) override;
    bool setSensitivity( float sensitivityA ) override;
    bool setSmoothness( float smoothnessA ) override;
    bool setQuality( float qualityA ) override;

protected:
    vde_Detector* detector() const; // none when none is attached
    double now() const { return clockE->now; }
    double advance( double timeStampA ) const; // to the next image. Returns the stamp, or -1 if it is no number
    virtual void forget() const;               // all tracks and the time
    bool isDetectionDue() const;
    void beginDetection( vde_Detector& detectorA ) const; // tells it the ranges

    ebs_ObjectRef detectorE;
    vtr_Range detectionIntervalE; // in seconds, by quality
    ets_IntRect regionE;          // without area, the whole image
    vtr_Range scaleRangeE;        // as the detector measures sizes
    vtr_Range rollRangeE;         // in degrees
    vtr_Range panRangeE;
    vtr_Range tiltRangeE;
    float detectorSensitivityE = 0;
    float detectorSensitivityOffsetE = 0;
    float qualityE = 1;
    float smoothnessE = 0;
    float frameRateE = 30; // of images without a time stamp

private:
    struct Clock
    {
        double now = 0;
        double detection = -FLT_MAX; // the last one
    };
    void checkControl( float valueA, const char* setterA, const char* nameA ) const;

    ebs_Cache<Clock> clockE;
};
