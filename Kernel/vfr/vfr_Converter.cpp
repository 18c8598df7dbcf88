/*
 * Fills a cached face from the carrier and makes one of three cues of it: the jets as they are,
 * their complex values, or their magnitudes with optional projections. Only the magnitudes go
 * through the cue mapper, which leads on to cutting, format id and packing. The helpers read the
 * cached face, so they may run only after inProcess has extracted it.
 */
#include "vfr_Converter.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "egc_Math.h"
#include "vfr_ModuleParts.h"
#include "vfs_ImageProjector.h"

// What else the cue mapper may hold.
static constexpr int32 formatId = 4, packedCues = 8, packedCueType = 9;

void vfr_Converter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    // The fields follow the order of the text, not that of the versions: "lm ref" came with 108
    // but is read first. A new field needs a new version and a condition.
    const int32 version = f.version( record(), 109 );
    if( version > 107 )
        f( "lm ref =            ", lmRefE );
    f.value( settingsE );
    if( version > 100 )
    {
        f( "create abs float cue = ", createAbsFloatCueE );
        f( "create cpl float cue = ", createCplFloatCueE );
    }
    if( version > 101 )
        f( "sub space dim = ", subSpaceDimE );
    if( version > 103 )
        f( "cue bits = ", cueBitsE );
    if( version > 104 )
        f( "cue format id overlay = ", cueFormatIdOverlayE );
    if( version > 102 )
        f( "cue mapper ref = ", cueMapperE );
    if( version > 105 )
        f( "center graph = ", settingsE.centerGraph );
    if( version > 106 )
        f( "image projector ref = ", imageProjectorE );
    if( version > 108 )
        f( "ipj sub dim = ", projectionDimE );
}

void vfr_Converter::collectivate()
{
    settingsE.refGraph.collectivate();
    cueMapperE.collectivate();
}

static int32 formatIdOf( const ebs_ObjectSet& mapperA )
{
    return mapperA.contains( formatId ) ? mapperA.objectRef( formatId ).object<ebs_IntObj>().value() : 0;
}

int32 vfr_Converter::templateId() const
{
    const auto* const mapper = cueMapperE.as<ebs_ObjectSet>();
    // Joined bit by bit, so the overlay can add bits to the mapper's id but not clear them: 4 over
    // 1 gives 5.
    return cueFormatIdOverlayE | ( mapper ? formatIdOf( *mapper ) : 0 );
}

ebs_ObjectRef vfr_Converter::complexCue() const
{
    evc_FloatCue cue;
    // Each value gives two elements, real and imaginary part: magnitude 2 at 90 degrees becomes (
    // 0, 2 ).
    for( const ebs_AbsPhase& value : faceE->jets.elements() )
    {
        const double angle = egc_radians( value.phase );
        cue.floatVec.append( float( value.magnitude * std::cos( angle ) ) );
        cue.floatVec.append( float( value.magnitude * std::sin( angle ) ) );
    }
    cue.floatVec.normalize();
    return ebs_ObjectRef( cue );
}

void vfr_Converter::appendProjections( ets_FloatVec& vecA ) const
{
    ets_FloatVec all, part;
    const auto project = [&]( const vfs_ImageProjector& projectorA )
    {
        projectorA.project( faceE->image, faceE->refGraph, part );
        // Each projection gets unit length before it is added, so none outweighs another by its
        // scale.
        part.normalize();
        all.append( part );
    };
    // The reference may hold one projector or a collection; with neither, nothing is added.
    if( const auto* const projector = imageProjectorE.as<vfs_ImageProjector>() )
        project( *projector );
    else if( const auto* const projectors = imageProjectorE.as<ebs_ObjectCollection>() )
        for( int32 i = 0; i < projectors->size(); ++i )
            project( elementAt<vfs_ImageProjector>( *projectors, i ) );
    // Cuts the joined projections, not each one, so those of the last projectors go first.
    shorten( all, projectionDimE );
    vecA.append( all );
}

ebs_ObjectRef vfr_Converter::magnitudeCue() const
{
    evc_FloatCue cue;
    cue.floatVec.import( faceE->jets.elements() );
    appendProjections( cue.floatVec );
    cue.floatVec.normalize();
    // Without a mapper the cue stays in floats, and the settings for dimension, bits and format id
    // have no effect.
    return cueMapperE ? mappedCue( cue ) : ebs_ObjectRef( cue );
}

ebs_ObjectRef vfr_Converter::mappedCue( evc_FloatCue& cueA ) const
{
    const ebs_ObjectSet& mapper = cueMapper();
    // Refused before anything is mapped. The type only chooses which function the message names.
    if( mapper.contains( packedCues ) )
    {
        const auto* const type =
            mapper.contains( packedCueType ) ? mapper.objectRef( packedCueType ).as<ebs_IntObj>() : nullptr;
        ert_raiseError( "ebs_ObjectRef vfr_Converter::%s( const ebs_ObjectCollection& mapArrA, const ets_FloatVec& "
                        "vecA ) const:\nfunction is no longer supported",
                        type && type->value() == 2 ? "createCscCue" : "createCpsCue" );
    }
    mapCue( cueA );
    shorten( cueA.floatVec, subSpaceDimE );
    // Mapping and cutting change the length, so the vector is normalized again, after both.
    cueA.floatVec.normalize();
    cueA.formatId( templateId() );
    return packed( cueA, cueBitsE );
}

void vfr_Converter::inProcess() const
{
    // Landmarks must be there before the jets are taken at them.
    findLandmarks();
    settingsE.extract( dcr(), *faceE );
    // If both flags are set, the magnitudes win.
    if( createAbsFloatCueE )
        vfr_storeCue( dcr(), magnitudeCue().object<evc_Cue>() );
    else if( createCplFloatCueE )
        vfr_storeCue( dcr(), complexCue().object<evc_Cue>() );
    else
        vfr_storeCue( dcr(), faceE->jets );
}
