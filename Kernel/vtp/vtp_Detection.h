#pragma once

#include "ebs_IntArr.h"
#include "ets_FloatMat.h"

class ebs_ObjectISet;
class egp_SpatialGraph;
class ets_Float2DAlt;

// Where detectors saw the landmarks of a face: any number of measurements for each, with the certainty of each as an
// information matrix (a, b; b, c), the inverse covariance. An index is the place of a node among the ids.
class vtp_Detection : public ebs_Object
{
    K_OBJECT( vtp_Detection )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtp_Detection>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    // Begins anew with these nodes: without measurements, or with those of them that a graph has. That returns how many
    // nodes the graph has.
    void init( const ebs_IntArr& idsA );
    int32 setFromGraph( const ebs_IntArr& idsA, const egp_SpatialGraph& graphA, float stdDevA );
    void clear();
    void resetCounts(); // counts only what is added from now on

    const ebs_IntArr& ids() const { return idsE; }
    int32 measurementCount() const { return measurementCountE; }
    int32 nodeCount() const { return nodeCountE; } // of those with measurements

    void add( int32 indexA, float xA, float yA, float aA, float bA, float cA );
    void addCovariance( int32 indexA, float xA, float yA, float aA, float bA, float cA ); // a singular one is left out
    void remove( int32 idA );                  // the measurements of that node
    void merge( const vtp_Detection& otherA ); // adds the other's measurements of these nodes
    void mapIds( const ebs_ObjectISet& mapA ); // the measurements get the ids of other nodes
    void transform( const ets_Float2DAlt& altA );
    void mirror( int32 widthA ); // as in the mirrored image

    // What the measurements add to the linear systems of a fit, with three rows a node; the isotropic forms have one,
    // and the mean of a and c as certainty.
    void addInformation( ets_FloatMat& matA ) const;
    void addInformationVec( ets_FloatVec& vecA ) const;
    void addIsotropicInformation( ets_FloatMat& matA ) const;
    void isotropicInformationVecs( ets_FloatVec& vecXA, ets_FloatVec& vecYA ) const;

    struct Measurement
    {
        float weight() const { return ( a + c ) * 0.5f; } // in the isotropic forms
        float x, y, a, b, c;
    };
    template<class Function>
    void forEach( const Function& functionA ) const // of the index of its node and the measurement
    {
        for( int32 i = 0; i < measurementsE.size(); ++i )
            for( const float* m = measurementsE[i].begin(); m != measurementsE[i].end(); m += 5 )
                functionA( i, Measurement{ m[0], m[1], m[2], m[3], m[4] } );
    }

private:
    ebs_IntArr idsE;
    ets_FloatVecArr measurementsE; // of each node, five numbers each
    int32 measurementCountE = 0;
    int32 nodeCountE = 0;
};
