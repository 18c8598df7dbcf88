#include "vfr_FinderModule.h"

#include "ebs_Number.h"
#include "egp_SpatialGraph.h"
#include "vde_ModuleParts.h"
#include "vde_Pose.h"

#include <cmath>

void vfr_FinderModule::slantFields( ebs_Fields& f )
{
    f( "slant start angle deg = ", slantStartAngleDegE );
    f( "slant step angle deg =  ", slantStepAngleDegE );
    f( "slant steps =           ", slantStepsE );
    f.check( slantStepsE <= 720, "a head has no more than 720 rolls" );
}

void vfr_FinderModule::setRoll( float rollA )
{
    const auto refuse = [this]( const char* textA )
    {
        ert_raiseError( "const void* %s::execute( const ebs_String& commandA, const void* argPtrA ):\n%s",
                        classId().name(), textA );
    };
    if( !( rollA >= 0 ) )
        refuse( "roll angle must be positive or zero" );
    if( rollA > 0 && slantStepAngleDegE == 0 )
        refuse( "module is not configured for roll adjustment (slantStepAngleDegE == 0)" );
    const int32 steps = rollA > 0 ? ebs_round( std::min( rollA, 180.0f ) / slantStepAngleDegE ) : 0;
    slantStepsE = steps ? 2 * steps + 1 : 0;
    slantStartAngleDegE = -slantStepAngleDegE * float( steps );
}

std::vector<epi_FinderModule::Command> vfr_FinderModule::commands()
{
    const auto setRollAndStep = [this]( const void* argPtrA )
    {
        const auto* const angles = static_cast<const float*>( argPtrA );
        if( !( angles[0] > 0 ) )
            ert_raiseError( "const void* %s::execute( const ebs_String& commandA, const void* argPtrA ):\n"
                            "roll step must be positive",
                            classId().name() );
        slantStepAngleDegE = angles[0];
        setRoll( angles[1] );
    };
    return { { "set roll", true, [this]( const void* argPtrA ) { setRoll( *static_cast<const float*>( argPtrA ) ); } },
             { "set roll step range", true, setRollAndStep },
             { "set region", true, [this]( const void* argPtrA ) { scanRegionE = regionOf( argPtrA ); } } };
}

void vfr_FinderModule::setFound( const vde_DetInfoArr& infosA ) const
{
    found().infos = infosA;
    found().order = vde_outputOrder( infosA );
    found().next = 0;
}

egp_SpatialGraph vfr_FinderModule::placed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA, int32 widthA,
                                           int32 heightA )
{
    egp_SpatialGraph graph = refGraphA;
    graph.scale( infoA.uls.z, {}, graph );
    graph.translate( { infoA.uls.x, infoA.uls.y, 0 } );
    if( infoA.roll != 0 )
    {
        const ets_Float3DVec center = vde_DetInfo::ulsToRect( infoA.uls, widthA, heightA );
        graph.rotateZ( infoA.roll * M_PI / 180, { center.x, center.y, 0 }, graph );
    }
    return graph;
}
