#pragma once

// What the modules around classifiers have in common.

#include "ebs_ObjectSSet.h"
#include "egp_SpatialGraph.h"
#include "eim_Image.h"
#include "epi_CommonDCR.h"

struct vcl_Face
{
    ert_TmplPtr<const eim_Image> image;
    ert_TmplPtr<const egp_SpatialGraph> graph;
};
vcl_Face vcl_getImageGraph( const epi_CommonDCR& dcrA, bool allowColorA ); // what a landmarker left there, or a pre-cue

void vcl_setFloatAttribute( ebs_ObjectSSet& setA, const ebs_String& keyA, float valueA );
void vcl_setResult( epi_CommonDCR& dcrA, float valueA, const char* tagA ); // as confidence, and under a tag, if any
