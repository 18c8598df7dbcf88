#pragma once

// What the modules around detectors, trackers and what looks at faces have in common.

#include "epi_FinderModule.h"
#include "ets_FloatRect.h"
#include "vde_DetInfo.h"

class evc_PreCue;

// What a search found, to be given out one after the other.
struct vde_Found
{
    void set( const vde_DetInfoArr& infosA );
    const vde_DetInfo* takeNext(); // none when all are given out

    vde_DetInfoArr infos;
    ebs_IntArr order; // by activity; of candidates that are all weak only the best
    int32 next = 0;
};

ets_FloatRect vde_boxOf( const vde_DetInfo& infoA, int32 widthA, int32 heightA ); // of the detector's patch
ebs_FloatArr vde_poseOf( const vde_DetInfo& infoA );                              // tilt, pan and roll in degrees

// The face that was put aside: image, colours if there are and they are asked for, and landmarks; approved.
epi_CommonDCR vde_faceOf( const evc_PreCue& preCueA, bool allowColorA = true );

// The detector, tracker or classifier of a module, which its data attach. nameA is the word for it in errors.
template<class Part>
Part& vde_attached( const ebs_ObjectRef& refA, const char* nameA, const char* signatureA )
{
    if( !refA )
        ert_raiseError( "%s:\n%s is missing", signatureA, nameA );
    Part* const part = ebs_as<Part>( refA.pointer() );
    if( !part )
        ert_raiseError( "%s:\nincorrect %s attached (%s); must be %s", signatureA, nameA, refA.get()->classId().name(),
                        Part::record().name() );
    return *part;
}

// The commands that tell a detector or tracker where to look. Ranges come as their two ends, and angles in degrees; a
// roll alone stands for both directions.
template<class Target>
std::vector<epi_FinderModule::Command> vde_rangeCommands( const std::function<Target&()>& targetA, bool allowRollA,
                                                          bool allowPanA, bool allowTiltA, bool allowSensitivityA )
{
    const auto ranged = [targetA]( bool ( Target::*setA )( float, float ) )
    {
        return [targetA, setA]( const void* argPtrA )
        {
            const float start = static_cast<const float*>( argPtrA )[0], end = static_cast<const float*>( argPtrA )[1];
            ( targetA().*setA )( start, std::max( end - start, 0.0f ) );
        };
    };
    const auto setScale = [targetA]( const void* argPtrA )
    {
        const float min = static_cast<const float*>( argPtrA )[0], max = static_cast<const float*>( argPtrA )[1];
        targetA().setScaleRange( min, std::max( min, max ) );
    };
    const auto setRoll = [targetA]( const void* argPtrA )
    {
        const float roll = *static_cast<const float*>( argPtrA );
        targetA().setRollRange( -roll, std::max( 2 * roll, 0.0f ) );
    };
    const auto setSensitivity = [targetA]( const void* argPtrA )
    { targetA().setSensitivity( *static_cast<const float*>( argPtrA ) ); };
    return { { "set range", true, setScale },
             { "set scale range", true, setScale },
             { "set roll", allowRollA, setRoll },
             { "set roll range", allowRollA, ranged( &Target::setRollRange ) },
             { "set pan range", allowPanA, ranged( &Target::setPanRange ) },
             { "set tilt range", allowTiltA, ranged( &Target::setTiltRange ) },
             { "set sensitivity", allowSensitivityA, setSensitivity } };
}
