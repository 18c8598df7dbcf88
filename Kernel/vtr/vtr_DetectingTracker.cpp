#include "vtr_DetectingTracker.h"

#include "vde_Detector.h"

#include <cmath>

bool vtr_DetectingTracker::setRegion( const ets_IntRect& regionA )
{
    regionE = regionA;
    return true;
}
bool vtr_DetectingTracker::setScaleRange( float minA, float maxA )
{
    scaleRangeE = { minA, maxA };
    return true;
}
bool vtr_DetectingTracker::setRollRange( float startA, float widthA )
{
    rollRangeE = { startA, startA + widthA };
    return true;
}
bool vtr_DetectingTracker::setPanRange( float startA, float widthA )
{
    panRangeE = { startA, startA + widthA };
    return true;
}
bool vtr_DetectingTracker::setTiltRange( float startA, float widthA )
{
    tiltRangeE = { startA, startA + widthA };
    return true;
}
bool vtr_DetectingTracker::setSensitivity( float sensitivityA )
{
    detectorSensitivityE = sensitivityA;
    return true;
}

void vtr_DetectingTracker::checkControl( float valueA, const char* setterA, const char* nameA ) const
{
    if( !( valueA >= 0 && valueA <= 1 ) )
        ert_raiseError( "bool %s::%s( float %sA ):\n%s out of range (allowed range is 0.0 ... 1.0)", classId().name(),
                        setterA, nameA, nameA );
}
bool vtr_DetectingTracker::setSmoothness( float smoothnessA )
{
    checkControl( smoothnessA, "setSmoothness", "smoothness" );
    smoothnessE = smoothnessA;
    return true;
}
bool vtr_DetectingTracker::setQuality( float qualityA )
{
    checkControl( qualityA, "setQuality", "quality" );
    qualityE = qualityA;
    return true;
}

vde_Detector* vtr_DetectingTracker::detector() const
{
    auto* const detector = ebs_as<vde_Detector>( detectorE.pointer() );
    if( detectorE && !detector )
        ert_raiseError( "int32 %s::process( const eim_Image& imageA, double timeStampA, vde_TrackInfoArr& infoArrA ) "
                        "const:\nwrong detector (%s) attached",
                        classId().name(), detectorE.get()->classId().name() );
    return detector;
}

double vtr_DetectingTracker::advance( double timeStampA ) const
{
    const double time = std::isfinite( timeStampA ) ? timeStampA : -1;
    if( time < 0 )
    {
        clockE->now += 1.0 / ( frameRateE > 0 ? frameRateE : 30 );
        return time;
    }
    if( time < clockE->now )
        forget();
    clockE->now = time;
    return time;
}

void vtr_DetectingTracker::forget() const
{
    *clockE = {};
}

bool vtr_DetectingTracker::isDetectionDue() const
{
    return clockE->now - clockE->detection > detectionIntervalE.at( qualityE );
}

void vtr_DetectingTracker::beginDetection( vde_Detector& detectorA ) const
{
    clockE->detection = clockE->now;
    detectorA.setScaleRange( scaleRangeE.min, scaleRangeE.max );
    detectorA.setRollRange( rollRangeE.min, rollRangeE.width() );
    detectorA.setPanRange( panRangeE.min, panRangeE.width() );
    detectorA.setTiltRange( tiltRangeE.min, tiltRangeE.width() );
    detectorA.setSensitivity( detectorSensitivityE + detectorSensitivityOffsetE );
}
