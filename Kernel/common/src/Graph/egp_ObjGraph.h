#pragma once

#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"

// A landmark with an object, such as the feature found there.
class egp_ObjNode : public egp_SpatialNode
{
    K_OBJECT( egp_ObjNode, egp_SpatialNode )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { object.release(); }

    ebs_ObjectRef object;

protected:
    bool convert( const ebs_Object& objectA ); // keeps the object
};

class egp_ObjGraph : public egp_SpatialGraph
{
    K_COPIED( egp_ObjGraph, egp_SpatialGraph )
    egp_ObjGraph() : egp_SpatialGraph( egp_ObjNode::record() ) {}
    egp_ObjGraph( const egp_ObjGraph& graphA ) : egp_ObjGraph() { *this = graphA; }
    bool operator==( const ebs_Object& objectA ) const override; // all but the last two references
    ebs_Object& copy( const ebs_Object& objectA ) override;
    void collectivate() override;
    void fields( ebs_Fields& f ) override;
    void free() override;

    egp_ObjNode& node( int32 indexA ) { return static_cast<egp_ObjNode&>( nodesE[indexA] ); }
    const egp_ObjNode& node( int32 indexA ) const { return static_cast<egp_ObjNode&>( nodesE[indexA] ); }
    egp_RawNode& insertNode( int32 indexA ) override; // with a copy of the generic object

    ebs_String objTag; // as rawTag
    ebs_ObjectRef genericObjectRef;
    ebs_ObjectRef globalObjectRef;

protected:
    bool convert( const ebs_Object& objectA ); // keeps the objects when nodes and edges are the same
};
