/*
 * Places the landmarks of a detection and prepares the channels for searching.
 */
#include "vpf_SatDetector.h"

#include "egp_SpatialGraph.h"
#include "vde_Pose.h"

const egp_SpatialGraph& vpf_SatDetector::refGraph() const
{
    return settingsE.refGraph.object<egp_SpatialGraph>();
}

bool vpf_SatDetector::createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const
{
    // The group of a detection is its channel, so it gets the landmarks of the view that found it.
    graphA = vde_placedView( refGraph( infoA.gdx ), infoA, patchWidth(), patchHeight() );
    graphA.principalMat = vde_poseMat( { infoA.tilt, infoA.pan, infoA.roll }, 0 );
    return true;
}

void vpf_SatDetector::setupChannels() const
{
    shareFeatures();
    compactChannels( "init" );
}
