#include "evc_FloatCue.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"

void evc_Fermi::fields( ebs_Fields& f )
{
    f( "fermi center = ", center );
    f( "fermi factor = ", factor );
}

void evc_FloatCue::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "vec = ", floatVec );
    if( version > 100 )
        f( "format id = ", formatIdE );
    if( version > 101 )
        f.value( fermi );
}

const evc_FloatCue& evc_FloatCue::comparable( const evc_Cue& cueA, const char* functionA ) const
{
    const auto* const cue = ebs_as<evc_FloatCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\ncannot compare with %s", functionA, cueA.classId().name() );
    if( cue->formatIdE != formatIdE )
        ert_raiseError( "%s:\nCues have incompatible formats", functionA );
    return *cue;
}

float evc_FloatCue::sim( const evc_Cue& cueA ) const
{
    const evc_FloatCue& cue = comparable( cueA, "float evc_FloatCue::sim( const evc_Cue& cueA ) const" );
    const evc_Fermi meanFermi = fermi.mean( cue.fermi );
    const bool isLonger = floatVec.size() > cue.floatVec.size();
    const ets_FloatVec& longer = isLonger ? floatVec : cue.floatVec;
    const ets_FloatVec& shorter = isLonger ? cue.floatVec : floatVec;
    const float product = ebs_dotProduct( longer.data(), shorter.data(), shorter.size() );
    if( longer.size() == shorter.size() )
        return meanFermi.sim( product );
    const float sqrNorm = ebs_dotProduct( longer.data(), longer.data(), shorter.size() );
    return sqrNorm > 0 ? meanFermi.sim( product / std::sqrt( double( sqrNorm ) ) ) : 0;
}

void evc_FloatCue::vec( const evc_Cue& cueA, ets_FloatVec& vecA ) const
{
    const evc_FloatCue& cue =
        comparable( cueA, "void evc_FloatCue::vec( const evc_Cue& cueA, ets_FloatVec& vecA ) const" );
    ets_FloatVec products;
    products.size( std::min( floatVec.size(), cue.floatVec.size() ) );
    for( int32 i = 0; i < products.size(); ++i )
        products[i] = cue.floatVec[i] * floatVec[i];
    vecA = products;
}
