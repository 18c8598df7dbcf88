#include "vtr_ScanRevisor.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "ets_IntRect.h"
#include "vde_Detector.h"
#include "vde_Pose.h"

void vtr_ScanRevisor::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "region =       ", regionE );
    if( version > 100 )
        f( "ref distance = ", refDistanceE );
    f( "size ratio =   ", sizeRatioE );
    f( "roll range =   ", rollRangeE );
    f( "pan range =    ", panRangeE );
    f( "sensitivity =  ", sensitivityE );
}

bool vtr_ScanRevisor::setSensitivity( float sensitivityA )
{
    sensitivityE = sensitivityA;
    return true;
}

float vtr_ScanRevisor::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                egp_SpatialGraph& outGraphA ) const
{
    vde_Detector* const detector = *detectorE;
    if( !detector )
        ert_raiseError( "%s:\nno detector specified",
                        "float vtr_ScanRevisor::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA, "
                        "egp_SpatialGraph& outGraphA ) const" );
    const ets_IntRect region( regionE.box( inGraphA ) );
    const float distance = refDistanceE.distance( inGraphA );
    if( region.width() <= 0 || region.height() <= 0 ||
        !( distance > 0 && sizeRatioE > 0 ) ) // detectors would search everywhere
        return -1;
    const float ratio = std::sqrt( sizeRatioE );
    detector->setScaleRange( distance / ratio, distance * ratio );
    const ets_Float3DVec pose = vde_poseVec( inGraphA.principalMat, 1 );
    detector->setRollRange( pose.z - rollRangeE / 2, rollRangeE );
    detector->setPanRange( pose.y - panRangeE / 2, panRangeE );
    return vde_bestGraph( *detector, imageA, region, outGraphA );
}
