#include "vqc_Converter.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "eim_Image.h"
#include "vcv_FeatureVectorCreator.h"
#include "vcv_ModuleParts.h"
#include "vde_ModuleParts.h"
#include "vqc_calibratedMasterGraph.h"
#include "vqc_ModuleParts.h"
#include "vqc_Quantizer.h"
#include "vqc_Relator.h"

static const char* const inProcessSignature = "void vqc_Converter::inProcess() const";

void vqc_Converter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 102 );
    f( "lm ref =                     ", lmRefE );
    f( "feature vector creator ref = ", featureVectorCreatorRefE );
    f( "qtz ref =                    ", qtzRefE );
    f( "cue format id =              ", cueFormatIdE );
    f( "norm relator ref =           ", normRelatorRefE );
    if( version > 101 )
        f( "set confidence =             ", setConfidenceE );
    if( version > 100 )
    {
        f( "pre cue mode =               ", preCueModeE );
        f( "pre cue creator =            ", preCueCreatorE );
    }
    f.check( vcv_OFF <= preCueModeE && preCueModeE <= vcv_RESTORE, "the pre-cue mode must be 0 to 3" );
}

bool vqc_Converter::isCommand( const ebs_String& commandA ) const
{
    return commandA == "get template id" || commandA == "set pretemplate mode";
}

static ebs_ObjectRef defaultPreCueCreator()
{
    ebs_String graph;
    vqc_calibratedMasterGraph().toString( graph );
    ebs_ObjectRef creator( ebs_classId( "vpt_SclPreCueCreator" ) );
    creator.get()->fromString( ebs_String( "vpt_SclPreCueCreator 1.00 ref graph = " ) + graph.text() +
                               "ref distance = 60 ref center = ( 0, -24, 12 ) ref width = 200 ref height = 240 "
                               "scl thr = 1.2" );
    return creator;
}

const void* vqc_Converter::execute( const ebs_String& commandA, const void* argPtrA )
{
    if( commandA == "get template id" )
        return &cueFormatIdE;
    if( commandA != "set pretemplate mode" || !argPtrA )
        return epi_Module::execute( commandA, argPtrA );
    ebs_String name;
    const int32 mode = vcv_preCueMode( argPtrA, name );
    if( mode < 0 )
        ert_raiseError( "%s:\ncommand = %s\nInvalid argument (%s), \"in\"|\"out\"|\"off\" expected.",
                        "const void* vqc_Converter::execute( const ebs_String& commandA, const void* argPtrA )",
                        commandA.text(), name.text() );
    if( mode == vcv_OUT && !preCueCreatorE )
        preCueCreatorE = defaultPreCueCreator();
    preCueModeE = mode;
    return nullptr;
}

void vqc_Converter::inProcess() const
{
    const auto preCue = vcv_sourcePreCue( dcr(), preCueModeE, inProcessSignature );
    epi_CommonDCR face = preCue ? vcv_faceOf( *preCue ) : dcr();
    if( lmRefE && ( !preCue || preCue->id() != cueFormatIdE ) )
        face >> vde_attached<epi_Module>( lmRefE, "landmark module", inProcessSignature ) >> face;
    if( !preCue )
        dcr() = face; // with what was found out about it

    if( preCueModeE == vcv_RESTORE )
        vcv_restore( face, dcr() );
    else if( preCueModeE == vcv_OUT )
        vcv_storePreCue( face, preCueCreatorE, cueFormatIdE, dcr(), inProcessSignature );
    else
        createCue( face );
}

void vqc_Converter::createCue( const epi_CommonDCR& faceA ) const
{
    const auto* const creator = featureVectorCreatorRefE.as<vcv_FeatureVectorCreator>();
    const auto* const quantizer = qtzRefE.as<vqc_Quantizer>();
    if( !creator )
        ert_raiseError( "%s:\nwrong or missing feature vector creator", inProcessSignature );
    if( !quantizer )
        ert_raiseError( "%s:\nwrong or missing vector quantizer", inProcessSignature );
    vqc_Cue cue;
    const float quality = vqc_createCue( *creator, *quantizer, *epi_carrierImage( faceA, false ),
                                         faceA.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), cueFormatIdE, cue );
    vqc_setInvNorm<vqc_Relator>( cue, normRelatorRefE, "normRelatorRefE", inProcessSignature );
    dcr().remove( epi_PRE_CUE );
    dcr().set( epi_MAIN_VISUAL_CUE, cue );
    if( setConfidenceE )
        dcr().set( epi_CONFIDENCE, ebs_FloatObj( quality ) );
}
