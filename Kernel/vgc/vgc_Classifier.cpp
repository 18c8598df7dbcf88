/*
 * Turns the opinions of several features on one face into two class probabilities. Reading settles
 * the weights, so that there is one for each feature when inProcess() pairs them by index. The
 * result goes back into the carrier that the image and the graph came from.
 */
#include "vgc_Classifier.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "vgc_GenderFeature.h"
#include "vgc_ModuleParts.h"

#include <numeric>

void vgc_Classifier::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100, ebs_NAMED );
    f( "gender feature arr = ", featureArrE );
    f( "weight arr = ", weightArrE );
    if( f.reading() && weightArrE.size() != featureArrE.size() )
    {
        weightArrE.size( featureArrE.size() );
        weightArrE.fill( 1 / float( featureArrE.size() ) );
    }
}

void vgc_Classifier::inProcess() const
{
    if( !dcr().contains( epi_MAIN_SPATIAL_GRAPH ) )
        ert_raiseError( "%s:\nGraph missing!\nThis module should be placed behind a landmarker module.\n",
                        "void vgc_Classifier::inProcess() const" );
    const auto& image = dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    const auto& graph = dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    float score = 0;
    for( int32 i = 0; i < featureArrE.size(); ++i )
        if( const auto* const feature = featureArrE[i].as<vgc_GenderFeature>() )
            score += feature->evaluate( image, graph ) * weightArrE[i];
    // The weights needn't add up to 1. Values 0.5 and -0.5 with weights 3 and 1 give 1 / 4 = 0.25,
    // and so ( 1 - 0.25 ) / 2 = 0.375. Weights that cancel out, or no features, give 0.5.
    const float weight = std::accumulate( weightArrE.begin(), weightArrE.end(), 0.0f );
    vgc_setClassInfo( dcr(), weight != 0 ? ( 1 - score / weight ) / 2 : 0.5f );
}
