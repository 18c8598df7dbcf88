/*
 * Chooses a transform class from the kind of cue and the precision, creates the object by its
 * class record and sets it up. The parameters are set before the object is handed out.
 */
#include "egc_createTrafo.h"

#include "egc_APhSpcCueImg.h"
#include "egc_HomCueImg.h"
#include "egc_PyrCueImg.h"

static const ebs_ClassId& trafoClass( bool hasPhasesA, int32 precisionA )
{
    if( precisionA == 1 )
        return hasPhasesA ? egc_APhHomTrf::record() : egc_AbsHomTrf::record();
    if( precisionA == 0 )
        return hasPhasesA ? egc_APhPyrTrf::record() : egc_AbsPyrTrf::record();
    // Precision 2 with phases ends in egc_APhSpcTrf, as does a value like 3 with or without
    // phases.
    return precisionA == 2 && !hasPhasesA ? egc_AbsPyrTrf::record() : egc_APhSpcTrf::record();
}

ebs_ObjectPtr egc_createTrafo( const ebs_ClassId& cueCidA, const egc_GaborParam& gaborParamA, int32 precisionA )
{
    const bool hasPhases = cueCidA.isKindOf( egc_APhCue::record() );
    if( !hasPhases && !cueCidA.isKindOf( egc_AbsCue::record() ) )
        ert_raiseError( "ebs_ObjectPtr egc_createTrafo( const ebs_ClassId& cueCidA, const egc_GaborParam& gaborParamA, "
                        "int32 precisionA ): cannot create trfo object for cue '%s' ",
                        cueCidA.name() );
    ebs_ObjectPtr object;
    ebs_Object* const trafo = object.create( trafoClass( hasPhases, precisionA ) );
    dynamic_cast<egc_GaborTrf&>( *trafo ).setGaborParam( gaborParamA );
    // The cast decides, not the precision: other transforms are skipped, and precision 0 switches
    // the setting off explicitly.
    if( auto* const pyramidal = ebs_as<egc_AbsPyrTrf>( trafo ) )
        pyramidal->setSubPixelPrecision( precisionA == 2 );
    return object;
}
