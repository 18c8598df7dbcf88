/*
 * Makes a cue in one pass: landmarks are found, the creator fills a float vector from image and
 * graph, and the optional mapper, the cut to size and the normalizing change that vector in place.
 * The result is stored in the carrier either as a packed float cue or as an object cue.
 */
#include "vfr_AdvancedConverter.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "ets_CompactVec.h"
#include "evc_ObjectCue.h"
#include "vfr_FeatureVectorCreator.h"
#include "vfr_ModuleParts.h"

void vfr_AdvancedConverter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    // A text of version 102 has "set confidence" and "create conf cue" but not the two fields read
    // between them, which then stay as they are.
    const int32 version = f.version( record(), 103 );
    f( "lm ref =                 ", lmRefE );
    f( "feature vector creator = ", creatorE );
    f( "cue mapper ref =         ", cueMapperE );
    f( "out dim =                ", outDimE );
    f( "cue bits =               ", cueBitsE );
    f( "cue format id =          ", cueFormatIdE );
    f( "fermi center =           ", fermiCenterE );
    f( "fermi factor =           ", fermiFactorE );
    if( version > 100 )
        f( "set confidence =         ", setConfidenceE );
    if( version > 102 )
    {
        f( "normalize vec =          ", normalizeVecE );
        f( "create object cue =      ", createObjectCueE );
    }
    if( version > 101 )
        f( "create conf cue =        ", createConfCueE );
}

ebs_ObjectRef vfr_AdvancedConverter::objectCue( const ets_FloatVec& vecA, float lengthA ) const
{
    ebs_ObjectSet parts;
    if( cueBitsE == 32 )
        parts.set( 0, vecA );
    else
        parts.set( 0, ets_CompactVec( vecA, cueBitsE ) );
    parts.set( 1, ebs_FloatObj( lengthA ) );
    evc_ObjectCue cue;
    cue.objectRef = parts;
    return ebs_ObjectRef( cue );
}

void vfr_AdvancedConverter::inProcess() const
{
    // Must come before the records are read, as a landmark module may change them.
    findLandmarks();
    const auto* const creator = creatorE.as<vfr_FeatureVectorCreator>();
    if( !creator )
        ert_raiseError( "%s:\nwrong or missing feature vector creator", signature().text() );
    evc_FloatCue cue;
    cue.formatId( cueFormatIdE );
    // Holds only if neither the mapper nor the fields below set other values; the fields come last
    // and win.
    cue.fermi = { 0, 4 };
    const float confidence = creator->process( dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ),
                                               dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), cue.floatVec );
    if( cueMapperE )
        mapCue( cue );
    if( fermiCenterE != -1 )
        cue.fermi.center = fermiCenterE;
    if( fermiFactorE != -1 )
        cue.fermi.factor = fermiFactorE;
    shorten( cue.floatVec, outDimE );
    // Taken after the cut but before normalizing, which would lose it: ( -3, -1, 1, 3 ) cut to two
    // elements gives sqrt( 10 ).
    const float length = std::sqrt( cue.floatVec.sqrNorm() );
    if( normalizeVecE )
        cue.floatVec.normalize();

    // An object cue gets neither the format id nor the fermi values.
    const ebs_ObjectRef stored = createObjectCueE ? objectCue( cue.floatVec, length ) : packed( cue, cueBitsE );
    vfr_storeCue( dcr(), stored.object<evc_Cue>() );
    if( createConfCueE )
        ert_raiseError( "%s:\ncreateConfCueE no longer suppported", signature().text() );
    if( setConfidenceE )
        dcr().confidence( confidence );
}
