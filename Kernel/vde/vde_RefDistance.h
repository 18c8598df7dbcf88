#pragma once

#include "ebs_Object.h"

class egp_SpatialGraph;

// The distance between two landmarks in the plane; -1 when the graph lacks one of them.
float vde_nodeDistance( const egp_SpatialGraph& graphA, int32 id1A, int32 id2A );

// The distance between two landmarks by which a model tells its size.
class vde_RefDistance : public ebs_Object
{
    K_OBJECT( vde_RefDistance )
    vde_RefDistance() = default;
    vde_RefDistance( int32 id1A, int32 id2A, float valueA ) : id1( id1A ), id2( id2A ), value( valueA ) {}
    explicit vde_RefDistance( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_RefDistance>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void set( int32 id1A, int32 id2A, float valueA ) { *this = { id1A, id2A, valueA }; }
    float distance( const egp_SpatialGraph& graphA ) const; // of the two in that graph, in space; -1 as above

    int32 id1 = 0;
    int32 id2 = 1;
    float value = 0;
};

// The scales at which the distance between two landmarks of a model is that many pixels in an image. The smaller one is
// leastA at least. Without a graph or a distance it fails and names the detector's class and its function.
struct vde_ScaleRange
{
    float min, max;
};
vde_ScaleRange vde_scaleRange( const egp_SpatialGraph* graphA, int32 id1A, int32 id2A, float minDistA, float maxDistA,
                               const ebs_ClassId& detectorA, float leastA = 1,
                               const char* functionA = "setRange( float minDistA, float maxDistA )" );
