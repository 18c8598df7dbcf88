#include "vmm_WgtModel.h"

#include "ebs_Fields.h"

void vmm_WgtCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "cue ref = ", cueRefE );
            f( "weight =  ", weightE );
        } );
}

void vmm_WgtModel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "wgt cue set = ", wgtCueSetE ); } );
}

void vmm_WgtModel::remove( int32 indexA )
{
    if( indexA >= 0 && indexA < keyCount() )
        removeKey( ebs_String( key( indexA ) ) ); // the key itself goes with it
}

void vmm_WgtModel::setCue( const ebs_String& keyA, const evc_Cue& cueA )
{
    wgtCueSetE.objectRef( keyA ).object<vmm_WgtCue>().cue( cueA );
}

ets_DoubleVec vmm_WgtModel::wgtVec() const
{
    ets_DoubleVec weights;
    weights.size( keyCount() );
    for( int32 i = 0; i < keyCount(); ++i )
        weights[i] = wgtCueSetE[i].object<vmm_WgtCue>().weight();
    return weights;
}

void vmm_WgtModel::wgtVec( const ets_DoubleVec& vecA )
{
    if( vecA.size() != keyCount() )
        ert_raiseError( "%s:\nsize mismatch", "void vmm_WgtModel::wgtVec( const ets_DoubleVec& vecA )" );
    for( int32 i = 0; i < keyCount(); ++i )
        wgtCueSetE[i].object<vmm_WgtCue>().weight( vecA[i] );
}
