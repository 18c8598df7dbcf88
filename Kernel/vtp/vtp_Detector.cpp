/*
 * Makes process() raise an error with the name of the object's class, for detectors that do not
 * override it.
 */
#include "vtp_Detector.h"

float vtp_Detector::process( const eim_Image&, const egp_SpatialGraph&, vtp_Detection& ) const
{
    ert_raiseError( "%s:\nFunction is not available in %s",
                    "float vtp_Detector::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
                    "vtp_Detection& detectionA ) const",
                    classId().name() );
}
