#include "vcv_ConverterPluginModule.h"

#include "ebs_ByteArr.h"
#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_UVByteImage.h"
#include "vde_ImageTrafo.h"

void vcv_ConverterPluginModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "image trafo ref = ", imageTrafoRefE );
            f( "compact header = ", compactHeaderE );
        } );
}

vcv_SdkCue vcv_ConverterPluginModule::createCue( int32 idA, const ebs_ByteArr& dataA ) const
{
    if( compactHeaderE && dataA.size() % 4 != 0 )
        ert_raiseError(
            "%s:\nFor a compact header, the template body size (currently %i bytes) must be a multiple of 4 "
            "bytes.",
            "vcv_SdkCue vcv_ConverterPluginModule::createCue( int32 idA, const ebs_ByteArr& dataA ) const",
            dataA.size() );
    ert_TmplArr<uint32> words;
    words.append( 0 );
    if( !compactHeaderE )
        words.append( vcv_SdkCue::record().id() );
    words.append( uint32( idA ) );
    if( !compactHeaderE )
        words.append( uint32( dataA.size() ) );
    const int32 sumPlace = words.size(), headerSize = sumPlace + 1;
    words.size( headerSize + ( dataA.size() + 3 ) / 4, true );
    std::fill( words.begin() + sumPlace, words.end(), 0 );
    std::copy( dataA.begin(), dataA.end(), reinterpret_cast<uint8*>( words.begin() + headerSize ) );
    words[0] = uint32( words.size() ) * 4;
    words[sumPlace] = evc_sumWord( words.data(), words.size() );

    vcv_SdkCue cue;
    cue.importArr( words.data(), words.size() );
    return cue;
}

static void transform( const ebs_ObjectRef& trafoA, epi_CommonDCR& carrierA, const char* functionA )
{
    const auto* const trafo = trafoA.as<vde_ImageTrafo>();
    if( !trafo )
        ert_raiseError( "%s:\nwrong image trafo object attached (%s)", functionA, trafoA.get()->classId().name() );
    if( !carrierA.contains( epi_MAIN_SPATIAL_GRAPH ) )
        ert_raiseError( "%s:\ndata carrier has no graph", functionA );
    if( !carrierA.contains( epi_MAIN_BYTE_IMAGE ) )
        ert_raiseError( "%s:\ndata carrier has no image", functionA );

    const auto graph = carrierA.hold<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    const auto image = carrierA.hold<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    const ert_TmplPtr<const eim_UVByteImage> colors = carrierA.find<eim_UVByteImage>( epi_MAIN_UV_IMAGE );
    auto& newGraph = carrierA.create<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    trafo->process( *image, *graph, carrierA.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ), newGraph );
    carrierA.set( epi_TOOLKIT_GRAPH, newGraph );
    if( colors && trafo->handles( eim_UVByteImage::record(), eim_UVByteImage::record() ) )
        trafo->process( *colors, *graph, carrierA.create<eim_UVByteImage>( epi_MAIN_UV_IMAGE ) );
}

void vcv_ConverterPluginModule::inProcess() const
{
    const char* const signature = "void vcv_ConverterPluginModule::inProcess() const";
    if( !hostE.context || !hostE.process )
        ert_raiseError( "%s:\nThis plugin has no connection to a parent implementation.", signature );
    epi_CommonDCR face = epi_Module::dcr();
    face.separate();
    if( imageTrafoRefE )
        transform( imageTrafoRefE, face, signature );
    hostE.process( hostE.context, face );
    *lastE = epi_Module::dcr();
    ++*pendingE;
}

void vcv_ConverterPluginModule::outProcess() const
{
    if( !hostE.cue )
        ert_raiseError( "%s:\ncue callback not set", "void vcv_ConverterPluginModule::outProcess() const" );
    if( *pendingE == 0 )
    {
        dcr().free();
        return;
    }
    const bool isLast = --*pendingE == 0;
    dcr() = isLast ? lastE->branch() : epi_CommonDCR();
    int32 id = 0;
    ebs_ByteArr body;
    const float confidence = hostE.cue( hostE.context, id, body );
    dcr().remove( epi_PRE_CUE );
    dcr().set( epi_MAIN_VISUAL_CUE, createCue( id, body ) );
    dcr().set( epi_CONFIDENCE, ebs_FloatObj( confidence ) );
    dcr().setApproved( true );
}
