/*
 * Lets a binary classifier judge the carrier image together with the main spatial graph, and
 * writes its value back into the same record as class information. A missing classifier or graph
 * ends in an error before anything is written.
 */
#include "vgc_VclClassifier.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_Image.h"
#include "vcl_BinClassifier.h"
#include "vde_ModuleParts.h"
#include "vgc_ModuleParts.h"

void vgc_VclClassifier::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "bin classifier =   ", binClassifierE );
    f( "class type =       ", classTypeE );
    f( "pass color image = ", passColorImageE );
}

void vgc_VclClassifier::reset()
{
    if( binClassifierE )
        binClassifierE.get()->reset();
}

void vgc_VclClassifier::inProcess() const
{
    const char* const signature = "void vgc_VclClassifier::inProcess() const";
    if( !binClassifierE )
        ert_raiseError( "%s:\ndetector is missing", signature );
    const auto& classifier = vde_attached<const vcl_BinClassifier>( binClassifierE, "classifier", signature );
    if( !dcr().contains( epi_MAIN_SPATIAL_GRAPH ) )
        ert_raiseError( "%s:\nepi_MAIN_SPATIAL_GRAPH missing in dcr", signature );
    const float value = classifier.process( *epi_carrierImage( dcr(), passColorImageE ),
                                            dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) );
    // What is stored is the value of the first class: with class type 2, 0.9 becomes 1 - 0.9 =
    // 0.1.
    vgc_setClassInfo( dcr(), classTypeE == 2 ? 1 - value : value );
}
