#pragma once

#include "egp_SpatialGraph.h"
#include "ets_FloatMat.h"

class vde_RefDistance;

// The landmarks of a mean face in space, and how firmly each pair of them holds together. A pair's precision is the
// inverse covariance of the offset between the two, a symmetric matrix of 3 x 3. The energy of a deformation sums up
// offset * precision * offset over all pairs, so that moving the whole face costs nothing.
class vtp_Topology : public ebs_Object
{
    K_OBJECT( vtp_Topology )
    vtp_Topology() = default;
    explicit vtp_Topology( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtp_Topology>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void transform( const ets_Float3DMat& matA ); // the face; its precisions follow
    void scale( const vde_RefDistance& refDistanceA );
    void scale( const egp_SpatialGraph& graphA ); // to the size of the face in a picture
    egp_SpatialGraph createGraph() const { return createGraph( positions ); }
    egp_SpatialGraph createGraph( const ets_FloatVec& pA ) const; // with these positions

    // The energy as a matrix, its product with the positions, and the energy of other positions. The isotropic forms
    // have one number for the precision of a pair, the mean of its diagonal, and so a row a node and not three.
    void precisionMat( ets_FloatMat& matA ) const;
    void precisionVec( ets_FloatVec& vecA ) const;
    void isotropicPrecisionMat( ets_FloatMat& matA ) const;
    void isotropicPrecisionVecs( ets_FloatVec& vecXA, ets_FloatVec& vecYA, ets_FloatVec& vecZA ) const;
    float error( const ets_FloatVec& pA ) const;

    ebs_IntArr ids;          // of the landmarks
    ets_FloatVec positions;  // x, y and z of each
    ets_FloatVec precisions; // the upper triangle for each pair: (1,0), (2,0), (2,1), (3,0) and so on
};
