#include "vpf_SatDetector.h"

#include "egp_SpatialGraph.h"

const egp_SpatialGraph& vpf_SatDetector::refGraph() const
{
    return settingsE.refGraph.object<egp_SpatialGraph>();
}

void vpf_SatDetector::setupChannels() const
{
    shareFeatures();
    compactChannels( "init" );
}
