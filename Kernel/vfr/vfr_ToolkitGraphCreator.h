#pragma once

#include "ebs_Flags.h"
#include "ebs_IntArr.h"
#include "epi_Module.h"

class egp_SpatialGraph;

// Prepares the landmarks of a face for callers from outside: their bounding box, and either some of them in the order
// asked for, or a graph of the caller's that is fitted to the face.
class vfr_ToolkitGraphCreator : public epi_Module
{
    K_OBJECT( vfr_ToolkitGraphCreator, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_IntArr orderOf( const egp_SpatialGraph& graphA ) const;

    ebs_IntArr idsE;
    ebs_Flags groupMaskE; // a landmark must belong to all of these groups
    int32 maxNodesE = 3;
    ebs_ObjectRef outGraphE;
};
