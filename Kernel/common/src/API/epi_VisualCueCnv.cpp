#include "epi_VisualCueCnv.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "evc_IdCue.h"

void epi_VisualCueCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 102, ebs_NAMED );
    f( "trafo ref = ", trafoRefE );
    if( version == 101 )
    {
        ebs_String className;
        f( "out cue name =", className );
        outCueRefE.create( ebs_classId( className.text() ) );
    }
    else if( version > 101 )
        f( "out cue ref = ", outCueRefE );
}

evc_CueImage& epi_VisualCueCnv::cueImage( const evc_Trafo& trafoA ) const
{
    evc_CueImagePtr& image = *cueImageE;
    if( !image || image->classId().id() != trafoA.cueImageClassId().id() )
        image.create( trafoA.cueImageClassId() );
    return *image;
}

void epi_VisualCueCnv::inProcess() const
{
    const auto& trafo = trafoRefE.object<evc_Trafo>();
    const auto check = [this]( epi_DCRID idA, const char* nameA )
    {
        if( !dcr().contains( idA ) )
            ert_raiseError( "void epi_VisualCueCnv::init() const:main %s missing in data carrier", nameA );
    };
    check( epi_MAIN_BYTE_IMAGE, "byte image" );
    check( epi_MAIN_SPATIAL_GRAPH, "spatial graph" );
    const int32 id = dcr().imageID();

    const evc_CueImage& image =
        trafo.transform( dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ), cueImage( trafo ) );
    ebs_ObjectRef cues( image.collectionClassId() );
    image.extractCues( dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).cluster2D(),
                       cues.object<evc_CueCollection>() );
    if( outCueRefE )
    {
        ebs_ObjectRef converted = outCueRefE;
        converted.object<evc_Cue>() = cues.object<evc_Cue>();
        cues = std::move( converted );
    }
    auto& out = dcr().create<evc_IdCue>( epi_MAIN_VISUAL_CUE );
    out.id( id );
    out.cue( cues.object<evc_Cue>() );
}
