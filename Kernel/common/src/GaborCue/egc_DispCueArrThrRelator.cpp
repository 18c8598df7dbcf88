/*
 * Compares two arrays of jets node by node and reduces the similarities to one number by
 * egc_thresholdMean(). Both relators use compare(), which checks classes, Gabor parameters and
 * counts before it touches a jet; the one without weights passes an empty array.
 */
#include "egc_DispCueArrThrRelator.h"

#include "ebs_Fields.h"
#include "egc_HomCueArr.h"
#include "egc_phaseDisp.h"

void egc_DispCueArrThrRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "threshold = ", thresholdE );
}

void egc_DispCueArrThrWgtRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "threshold = ", thresholdE );
    f( "node weight arr = ", nodeWeightArrE );
}

static bool isJets( const evc_Cue& cueA )
{
    return ebs_as<egc_APhHomCueArr>( &cueA );
}
bool egc_DispCueArrThrRelator::acceptsCue1( const evc_Cue& cueA ) const
{
    return isJets( cueA );
}
bool egc_DispCueArrThrWgtRelator::acceptsCue1( const evc_Cue& cueA ) const
{
    return isJets( cueA );
}

static float compare( const evc_Relator& relatorA, const evc_Cue& cue1A, const evc_Cue& cue2A, float thresholdA,
                      const ebs_FloatArr& weightArrA )
{
    const char* const name = relatorA.classId().name();
    const auto *const arr1 = ebs_as<egc_APhHomCueArr>( &cue1A ), *const arr2 = ebs_as<egc_APhHomCueArr>( &cue2A );
    if( !arr1 || !arr2 )
        ert_raiseError( "%s: cannot compare %s to %s", name, cue1A.classId().name(), cue2A.classId().name() );
    const egc_GaborParam& gaborParam = arr1->gaborParam();
    if( gaborParam != arr2->gaborParam() )
        ert_raiseError( "float %s::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const:cue1A and cue2A have "
                        "different gabor parameters",
                        name );
    // Both arrays must have as many jets, since one index is used for both below.
    arr2->checkCount( arr1->count() );
    const auto sim = [&]( int32 indexA )
    {
        // Receives the shift that egc_phaseDisp() estimates; only the similarity is used here.
        ets_Float2DVec vec;
        const float sim = egc_phaseDisp( arr1->jet( indexA ), arr2->jet( indexA ), gaborParam, vec );
        // The weight is applied before the threshold is. Nodes beyond the end of the weights count
        // as they are: with weights 0.5 and 2, similarities of 0.8, 0.6 and 0.9 become 0.4, 1.2
        // and 0.9.
        return indexA < weightArrA.size() ? sim * weightArrA[indexA] : sim;
    };
    return egc_thresholdMean( arr1->count(), thresholdA, sim );
}

float egc_DispCueArrThrRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return compare( *this, cue1A, cue2A, thresholdE, ebs_FloatArr() );
}

float egc_DispCueArrThrWgtRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return compare( *this, cue1A, cue2A, thresholdE, nodeWeightArrE );
}
