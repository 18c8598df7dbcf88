#pragma once

// What the makers of quantised cues have in common.

#include "ebs_ObjectRef.h"
#include "vqc_Cue.h"

#include <cmath>

class egp_SpatialGraph;
class eim_Image;
class vcv_FeatureVectorCreator;
class vqc_Quantizer;

// The cue of a face, all but its norm. Returns the quality of the feature vector.
float vqc_createCue( const vcv_FeatureVectorCreator& creatorA, const vqc_Quantizer& quantizerA, const eim_Image& imageA,
                     const egp_SpatialGraph& graphA, int32 formatIdA, vqc_Cue& cueA );

// Sets the norm by which a relator finds the cue equal to itself. Without a relator it is 1. nameA is that of the
// reference in errors.
template<class Relator, class Cue>
void vqc_setInvNorm( Cue& cueA, const ebs_ObjectRef& relatorA, const char* nameA, const char* signatureA )
{
    if( relatorA && !relatorA.as<Relator>() )
        ert_raiseError( "%s:\n%s must be NULL or %s", signatureA, nameA, Relator::record().name() );
    const double sim = relatorA ? relatorA.as<Relator>()->rawSim( cueA, cueA ) : 1;
    cueA.invNorm( sim > 1e-20 ? float( 1 / std::sqrt( sim ) ) : 1 );
}
