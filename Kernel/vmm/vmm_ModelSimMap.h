#pragma once

#include "ebs_Object.h"

// Corrects the similarity of a cue and a model of so many cues, or of two models with so many pairs. This one leaves it
// as it is.
class vmm_ModelSimMap : public ebs_Object
{
    K_OBJECT( vmm_ModelSimMap )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vmm_ModelSimMap>( &objectA ); }
    void fields( ebs_Fields& ) override {}
    virtual double map( double simA, double /*sizeA*/ ) const { return simA; }
    virtual double inverseMap( double simA, double /*sizeA*/ ) const { return simA; }
};

// Shifts the similarities in the middle, by less the larger the model is. Those beside them follow, so that 0 and 1
// stay.
class vmm_LogSizeSimMap : public vmm_ModelSimMap
{
    K_OBJECT( vmm_LogSizeSimMap, vmm_ModelSimMap )
    void fields( ebs_Fields& f ) override;
    double map( double simA, double sizeA ) const override;
    double inverseMap( double simA, double sizeA ) const override;
    void checkConsistency() const; // fails unless the shifted middle stays within 0 and 1, as it must to be stored

private:
    double shift( double sizeA ) const;
    float lowerFactor( double shiftA ) const; // of the similarities below the middle
    float upperOffset( double shiftA ) const; // of those above, whose distance from 1 shrinks by as much

    int32 clusterSizeCapE = 1000; // larger models count as this one
    float aE = 1;                 // the shift for one cue
    float bE = 0;                 // by how much it falls when there are ten times as many
    float tMinE = 0;              // the middle
    float tMaxE = 1;
};
