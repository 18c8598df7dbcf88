#include "vcv_ConverterModule.h"

#include "ebs_Fields.h"
#include "ebs_ObjectSSet.h"
#include "ebs_ScalarObj.h"
#include "egp_SpatialGraph.h"
#include "eim_SegmLCByteImage.h"
#include "evc_Cue.h"
#include "vcv_CueCreator.h"
#include "vcv_ModuleParts.h"
#include "vde_ModuleParts.h"

static const char* const inProcessSignature = "void vcv_ConverterModule::inProcess() const";

void vcv_ConverterModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 101 );
    if( version > 100 )
        f( "preset score =    ", presetScoreE );
    f( "lm ref =          ", lmRefE );
    if( version > 100 )
    {
        f( "scorer ref =      ", scorerRefE );
        f( "score tag = ", scoreTagE );
    }
    f( "cue creator =     ", cueCreatorE );
    f( "pre cue creator = ", preCueCreatorE );
    f( "process mode =    ", processModeE );
    f.check( vcv_OFF <= processModeE && processModeE <= vcv_RESTORE, "the process mode must be 0 to 3" );
}

bool vcv_ConverterModule::isCommand( const ebs_String& commandA ) const
{
    return commandA == "get template id" || commandA == "set pretemplate mode";
}

const void* vcv_ConverterModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    const char* const signature =
        "const void* vcv_ConverterModule::execute( const ebs_String& commandA, const void* argPtrA )";
    if( commandA == "get template id" )
    {
        if( const vcv_CueCreator* const cueCreator = creator( signature ) )
            templateIdE->value = cueCreator->templateId();
        return &templateIdE->value;
    }
    if( commandA != "set pretemplate mode" || !argPtrA )
        return epi_Module::execute( commandA, argPtrA );
    setMode( argPtrA, signature );
    return nullptr;
}

void vcv_ConverterModule::setMode( const void* argPtrA, const char* functionA )
{
    ebs_String name;
    const int32 mode = vcv_preCueMode( argPtrA, name );
    if( mode < 0 )
        ert_raiseError( "%s:\ncommand = %s\nInvalid argument (%s), \"in\"|\"out\"|\"off\"|\"restore\" expected.",
                        functionA, name.text(), name.text() );
    if( mode == vcv_OUT && !preCueCreatorE )
        ert_raiseError( "%s:\ncommand = %s\nThis mode is not supported by this converter module.", functionA,
                        name.text() );
    processModeE = mode;
}

const vcv_CueCreator* vcv_ConverterModule::creator( const char* functionA ) const
{
    if( preCueCreatorE && !preCueCreatorE.as<evc_PreCueCreator>() )
        ert_raiseError( "%s:\nincorrect precue creator '%s'\n", functionA, preCueCreatorE.get()->classId().name() );
    if( cueCreatorE && !cueCreatorE.as<vcv_CueCreator>() )
        ert_raiseError( "%s:\nincorrect cue creator '%s'\n", functionA, cueCreatorE.get()->classId().name() );
    return cueCreatorE.as<vcv_CueCreator>();
}

// Sends a face through a module and returns the confidence that it has then.
static float run( const ebs_ObjectRef& moduleA, const char* nameA, epi_CommonDCR& faceA )
{
    faceA >> vde_attached<epi_Module>( moduleA, nameA, inProcessSignature ) >> faceA;
    return faceA.confidence();
}

float vcv_ConverterModule::prepare( epi_CommonDCR& faceA, const evc_PreCue* preCueA, int32 templateIdA ) const
{
    // The landmarks of a pre-cue serve for cues of its own kind.
    float score = presetScoreE;
    if( lmRefE && ( !preCueA || preCueA->id() != templateIdA || scorerRefE ) )
        score = run( lmRefE, "landmark module", faceA );
    if( scorerRefE )
        return run( scorerRefE, "scorer", faceA );
    if( !scoreTagE.length() )
        return score;
    if( preCueA )
        return presetScoreE;
    const auto* const attributes = faceA.find<ebs_ObjectSSet>( epi_ATTRIBUTES );
    if( !attributes )
        return score;
    return attributes->contains( scoreTagE ) ? attributes->toFloat( scoreTagE ) : presetScoreE;
}

void vcv_ConverterModule::inProcess() const
{
    const vcv_CueCreator* const cueCreator = creator( inProcessSignature );
    const int32 templateId = cueCreator ? cueCreator->templateId() : 0;
    const auto preCue = vcv_sourcePreCue( dcr(), processModeE, inProcessSignature );
    epi_CommonDCR face = preCue ? vde_faceOf( *preCue ) : dcr();
    const float score = prepare( face, preCue, templateId );
    if( !preCue )
        dcr() = face; // with what was found out about it

    if( processModeE == vcv_RESTORE )
        vcv_restore( face, dcr() );
    else if( processModeE == vcv_OUT )
        vcv_storePreCue( face, preCueCreatorE, templateId, dcr(), inProcessSignature );
    else
    {
        if( !cueCreator )
            ert_raiseError( "%s:\ncue creator missing", inProcessSignature );
        const bool inColor = cueCreator->imageClassId().id() == eim_SegmLCByteImage::record().id();
        const auto& graph = face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
        dcr().set( epi_MAIN_VISUAL_CUE ) = cueCreator->create( *epi_carrierImage( face, inColor ), graph, score );
        dcr().set( epi_CONFIDENCE, ebs_FloatObj( score ) );
        dcr().remove( epi_PRE_CUE );
    }
}
