#pragma once

#include "ebs_Object.h"
#include "vcv_SizeShift.h"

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

// Shifts similarities by the size of the model.
class vmm_LogSizeSimMap : public vmm_ModelSimMap
{
    K_OBJECT( vmm_LogSizeSimMap, vmm_ModelSimMap )
    void fields( ebs_Fields& f ) override;
    double map( double simA, double sizeA ) const override;
    double inverseMap( double simA, double sizeA ) const override;
    void checkConsistency() const; // fails unless the map may be stored

private:
    float lowerFactor( double shiftA ) const; // of the similarities below the middle
    float upperOffset( double shiftA ) const; // of those above, whose distance from 1 shrinks by as much

    vcv_SizeShift shiftE;
};
