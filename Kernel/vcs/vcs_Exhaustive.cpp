#include "vcs_Exhaustive.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "evc_Relator.h"

#include <limits>

void vcs_Exhaustive::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void vcs_Exhaustive::assign( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA )
{
    *galleryE = { ebs_ObjectRef( relatorA ), evc_cues( cueArrA ) };
}

int32 vcs_Exhaustive::search( const evc_Cue& probeA, int32 sizeA, ebs_IntArr& idxArrA, ebs_FloatArr& simArrA ) const
{
    if( !galleryE->relator )
        ert_raiseError( "%s:\nRelator missing. Call function 'assign' first.", "int32 vcs_Exhaustive::search( .... )" );
    const auto& relator = galleryE->relator.object<evc_Relator>();
    const int32 galleryCount = int32( galleryE->cues.size() ), count = std::clamp( sizeA, 0, galleryCount );
    idxArrA.size( count );
    idxArrA.fill( 0 );
    simArrA.size( count );
    simArrA.fill( std::numeric_limits<float>::lowest() );
    for( int32 i = 0; i < galleryCount && count > 0; ++i )
    {
        const float sim = relator.sim( probeA, *galleryE->cues[size_t( i )] );
        if( !( sim > simArrA[count - 1] ) )
            continue;
        int32 place = count - 1;
        for( ; place > 0 && simArrA[place - 1] < sim; --place )
        {
            simArrA[place] = simArrA[place - 1];
            idxArrA[place] = idxArrA[place - 1];
        }
        simArrA[place] = sim;
        idxArrA[place] = i;
    }
    return count;
}
