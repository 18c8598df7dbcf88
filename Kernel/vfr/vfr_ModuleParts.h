#pragma once

// What the modules that make cues of faces have in common.

#include "epi_Module.h"
#include "evc_Cue.h"

// Lets a module find the landmarks of a face, if there is one.
void vfr_findLandmarks( epi_CommonDCR& carrierA, const ebs_ObjectRef& moduleA, const char* signatureA );

// Whether the face of a carrier deserves a cue: eyes so far apart, in pixels, and such a confidence; -1 asks for
// nothing. Otherwise the carrier loses the cue that it has.
bool vfr_isWorthCue( epi_CommonDCR& carrierA, float minEyeDistanceA, float minConfidenceA );

void vfr_storeCue( epi_CommonDCR& carrierA, const evc_Cue& cueA ); // in an id cue, with the id of the picture

// The cue of a carrier, out of its id cue if it is one; none when there is none.
ert_TmplPtr<const evc_Cue> vfr_cueOf( const epi_CommonDCR& carrierA );

// The cue that a converter within a module makes of the carrier's face; none when it refuses the face. Each converter
// gets the carrier approved as it came to the module, whatever the one before it thought of the face.
ert_TmplPtr<const evc_Cue> vfr_convert( epi_CommonDCR& carrierA, epi_Module& converterA, bool isApprovedA );
