#pragma once

#include "ebs_ObjectSSet.h"
#include "epi_Module.h"
#include "ets_FloatVec.h"
#include "vde_Pose.h"

// Makes one score of what the modules before it found out about a face. It becomes the confidence and, under the
// score's tag, an attribute.
class vcl_ScorerModule : public epi_Module
{
    K_OBJECT( vcl_ScorerModule, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef attrSelectionE; // a collection, see vcl_attrVec()
    ebs_ObjectRef scalarMapE;
    ebs_String scoreTagE;
};

// All that a carrier tells about a face as numbers under names: tilt, pan, roll, eye-dist, light-x, light-y, light-z,
// light-a, age, and its attributes.
ebs_ObjectSSet vcl_getAllAttributes( const epi_CommonDCR& dcrA, vde_EulerConvention conventionA );

// The attributes that are selected. Each entry of the selection is an ebs_ObjectSSet: the "type" names the attribute,
// a "map" (an operator, or the text of one) changes its value, and a "default" stands for one that is missing.
ets_FloatVec vcl_attrVec( const ebs_ObjectSSet& attrSetA, const ebs_ObjectCollection& selectionA );
