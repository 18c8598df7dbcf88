/*
 * Counts and lists the points of a cue model through cueInfo(), whichever class supplies them; the
 * symmetric one makes its mirror images on demand in a single cached object.
 */
#include "vfv_CueModel.h"

#include "ebs_Fields.h"

int32 vfv_CueModel::vectorSize() const
{
    int32 sum = 0;
    for( int32 i = 0; i < size(); ++i )
        sum += jetSize( i );
    return sum;
}

void vfv_CueInfoList::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "list = ", listE );
}

void vfv_SymCueModel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "base model = ", baseModelE );
    f( "x center = ", xCenterE );
}

const vfv_CueInfo& vfv_SymCueModel::cueInfo( int32 indexA ) const
{
    const vfv_CueInfo& info = baseModel().cueInfo( indexA >> 1 );
    if( indexA % 2 == 0 )
        return info;
    // share() overwrites what the last call left, so it must precede mirror(). The base model
    // stays untouched. Index 3 is base point 1, mirrored.
    mirroredE->share( info );
    mirroredE->mirror( xCenterE );
    return *mirroredE;
}

egp_SpatialGraph vfv_cueGraph( const vfv_CueModel& modelA )
{
    egp_SpatialGraph graph;
    for( int32 i = 0; i < modelA.size(); ++i )
    {
        egp_SpatialNode& node = graph.addNode();
        node.id = -1;
        node.position = modelA.cueInfo( i ).position;
    }
    return graph;
}
