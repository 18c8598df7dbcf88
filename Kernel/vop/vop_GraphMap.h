#pragma once

#include "ebs_ObjectSSet.h"
#include "egp_EigenShapeMap.h"

// What models do with landmark graphs.

class vop_EigenShapeMap : public egp_EigenShapeMap
{
    K_OBJECT( vop_EigenShapeMap, egp_SpatialMap )
    void fields( ebs_Fields& f ) override { shapeFields( f ); }
};

// Adds landmarks that lie between others, or moves those that are there: each is a weighted sum of the others' places.
class vop_InsertNodesGraphOp : public egp_GraphOperator
{
    K_OBJECT( vop_InsertNodesGraphOp, egp_GraphOperator )
    void fields( ebs_Fields& f ) override;
    using egp_GraphOperator::operate;
    void operate( egp_SpatialGraph& graphA ) const override;

private:
    ebs_ObjectISet nodeParamE; // for the id of each landmark an ebs_ObjectISet: the weights under the others' ids
};
