#include "vfh_AdvancedConverter.h"

#include "ebs_Fields.h"
#include "evc_FloatCue.h"
#include "vfr_Image.h"
#include "vfr_ModuleParts.h"
#include "vfs_ImageProjector.h"

void vfh_AdvancedConverter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "lm ref =       ", lmRefE );
    f( "ref graph =    ", frameE.refGraph );
    f( "eye distance = ", frameE.eyeDistance );
    f( "patch width =  ", frameE.patchWidth );
    f( "patch bit =    ", frameE.patchBit );
    f( "warp image =   ", frameE.isWarped );
    f( "local vec map =  ", localVecMapE );
    f( "global vec map = ", globalVecMapE );
}

void vfh_AdvancedConverter::inProcess() const
{
    const char* const signature = "void vfh_AdvancedConverter::inProcess() const";
    vfr_findLandmarks( dcr(), lmRefE, signature );
    eim_ByteImage face, patch;
    evc_FloatCue cue;
    cue.fermi = { 0, 4 };
    for( const ets_Float2DVec& landmark : frameE.align( dcr(), face, signature ) )
    {
        patch.copy( face, vfr_patchRect( face, landmark, frameE.patchWidth ) );
        ets_FloatVec vec = vfs_normalizedImageVec( patch );
        if( localVecMapE )
            localVecMapE.object<ets_VectorMap>().map( vec, vec );
        vfr_subtractMean( vec );
        vec.normalize();
        cue.floatVec.append( vec );
    }
    if( globalVecMapE )
        globalVecMapE.object<ets_VectorMap>().map( cue.floatVec, cue.floatVec );
    cue.floatVec.normalize();
    vfr_storeCue( dcr(), cue );
}
