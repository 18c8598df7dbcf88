#include "vqc_CueCreator.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "vcv_FeatureVectorCreator.h"
#include "vqc_ModuleParts.h"
#include "vqc_Quantizer.h"
#include "vqc_Relator.h"

const ebs_ClassId& vqc_CueCreator::imageClassId() const
{
    return eim_ByteImage::record();
}

void vqc_CueCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "fvc =           ", fvcE );
    f( "qtz =           ", qtzE );
    f( "rel =           ", relE );
    f( "cue format id = ", cueFormatIdE );
    if( version < 101 )
        return;
    ebs_ClassId cuePid = *cuePidE;
    f( "cue pid = ", cuePid );
    f.check( cuePid.isKindOf( evc_Cue::record() ), "the cue pid must be that of a cue" );
    if( f.reading() )
        cuePidE = &ebs_classIdRecord( cuePid.id() );
}

float vqc_CueCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA,
                               evc_Cue& cueA ) const
{
    const char* const signature = "float vqc_CueCreator::process( const eim_Image& imageA, const egp_SpatialGraph& "
                                  "graphA, float scoreA, evc_Cue& cueA ) const";
    const auto* const creator = fvcE.as<vcv_FeatureVectorCreator>();
    const auto* const quantizer = qtzE.as<vqc_Quantizer>();
    if( !creator )
        ert_raiseError( "%s:\nmissing or incorrect fvcE", signature );
    if( !quantizer )
        ert_raiseError( "%s:\nmissing or incorrect qtzE", signature );
    if( cueA.classId().id() != cuePidE->id() )
        ert_raiseError( "%s:\ncueA (%s) must be %s", signature, cueA.classId().name(), cuePidE->name() );

    auto* const plain = ebs_as<vqc_Cue>( &cueA );
    auto* const advanced = ebs_as<vqc_AdvancedCue>( &cueA );
    if( !plain && !advanced )
        ert_raiseError( "%s:\nUnhandled cue type '%s'", signature, cueA.classId().name() );
    vqc_Cue cue;
    vqc_createCue( *creator, *quantizer, imageA, graphA, cueFormatIdE, cue );
    if( plain )
    {
        vqc_setInvNorm<vqc_Relator>( cue, relE, "relE", signature );
        *plain = cue;
    }
    else
    {
        vqc_AdvancedCue result( cue );
        result.score( scoreA );
        vqc_setInvNorm<vqc_AdvancedRelator>( result, relE, "relE", signature );
        result.finalize();
        *advanced = result;
    }
    return scoreA;
}
