#include "vfh_TwinConverter.h"

#include "ebs_Fields.h"
#include "vde_ModuleParts.h"
#include "vfh_TwinCue.h"
#include "vfr_ModuleParts.h"

void vfh_TwinConverter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100 );
    f( "cnv 1 ref = ", cnv1RefE );
    f( "cnv 2 ref = ", cnv2RefE );
}

void vfh_TwinConverter::inProcess() const
{
    const bool isApproved = dcr().isApproved();
    const auto convert = [&]( const ebs_ObjectRef& converterA )
    {
        return vfr_convert(
            dcr(), vde_attached<epi_Module>( converterA, "converter", "void vfh_TwinConverter::inProcess() const" ),
            isApproved );
    };
    vfh_TwinCue twin;
    const auto cue1 = convert( cnv1RefE );
    if( !cue1 )
        return;
    twin.cue1Ref = *cue1;
    if( const auto cue2 = convert( cnv2RefE ) )
        twin.cue2Ref = *cue2;
    vfr_storeCue( dcr(), twin );
}
