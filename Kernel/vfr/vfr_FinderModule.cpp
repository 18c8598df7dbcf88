/*
 * Lets detectors that know only upright heads find tilted ones, by searching turned copies of the
 * image and carrying the finds back. The slant start, step and count come from the fields or from
 * commands, and the count 0 means upright heads only. Finds of all turns are gathered first and
 * then thinned out where they overlap. The output side takes one stored find per call and turns it
 * into a box, a pose and a graph.
 */
#include "vfr_FinderModule.h"

#include "ebs_Number.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "ert_Parts.h"
#include "vde_Detector.h"
#include "vde_Pose.h"
#include "vfr_Image.h"

#include <cmath>

// Half a degree apart.
static constexpr int32 mostSlantSteps = 721;

void vfr_FinderModule::slantFields( ebs_Fields& f )
{
    f( "slant start angle deg = ", slantStartAngleDegE );
    f( "slant step angle deg =  ", slantStepAngleDegE );
    f( "slant steps =           ", slantStepsE );
    f.check( slantStepsE <= mostSlantSteps, "too many slant steps" );
}

void vfr_FinderModule::refuse( const char* textA ) const
{
    ert_raiseError( "const void* %s::execute( const ebs_String& commandA, const void* argPtrA ):\n%s", classId().name(),
                    textA );
}

// Spreads the steps evenly on both sides of upright. A roll of 45 with a step of 22.5 gives 2
// steps each way, so 5 in all, starting at -45.
void vfr_FinderModule::setRoll( float rollA )
{
    // Written as a negation so that NaN is refused too.
    if( !( rollA >= 0 ) )
        refuse( "roll angle must be positive or zero" );
    if( rollA > 0 && slantStepAngleDegE == 0 )
        refuse( "module is not configured for roll adjustment (slantStepAngleDegE == 0)" );
    // A roll of less than half a step rounds to 0 steps and leaves only the upright search: 10 /
    // 22.5 is 0.44.
    const int32 steps = rollA > 0 ? ebs_round( std::min( rollA, 180.0f ) / slantStepAngleDegE ) : 0;
    // Half of 721 is 360 steps each way, just enough for a roll of 180 at half a degree. The
    // doubled count thus stays within the limit for the fields.
    if( steps > mostSlantSteps / 2 )
        refuse( "roll step is too small" );
    slantStepsE = steps ? 2 * steps + 1 : 0;
    slantStartAngleDegE = steps ? -slantStepAngleDegE * float( steps ) : 0;
}

std::vector<epi_FinderModule::Command> vfr_FinderModule::commands()
{
    const auto setRollAndStep = [this]( const void* argPtrA )
    {
        const auto* const angles = static_cast<const float*>( argPtrA );
        if( !( angles[0] > 0 ) )
            refuse( "roll step must be positive" );
        // The argument holds the step first and the roll second. The step must be stored before
        // setRoll, which divides by it.
        slantStepAngleDegE = angles[0];
        setRoll( angles[1] );
    };
    return { { "set roll", true, [this]( const void* argPtrA ) { setRoll( *static_cast<const float*>( argPtrA ) ); } },
             { "set roll step range", true, setRollAndStep } };
}

epi_FinderModule::Command vfr_FinderModule::regionCommand()
{
    return { "set region", true, [this]( const void* argPtrA ) { scanRegionE = regionOf( argPtrA ); } };
}

// Takes a function, not a detector, so the detector is looked up when the command runs and not
// when it is made.
epi_FinderModule::Command vfr_FinderModule::rangeCommand( const std::function<vde_Detector&()>& detectorA )
{
    const auto setRange = [detectorA]( const void* argPtrA )
    {
        const auto* const range = static_cast<const float*>( argPtrA );
        // The upper bound is raised to the lower one if need be: 40 and 20 become 40 and 40.
        detectorA().setRange( range[0], std::max( range[0], range[1] ) );
    };
    return { "set range", true, setRange };
}

// Appends what is found in the image when it is turned by some of the steps.
void vfr_FinderModule::searchSteps( const eim_ByteImage& imageA, int32 firstA, int32 countA, const Search& searchA,
                                    vde_DetInfoArr& infoArrA ) const
{
    // Counts from the first step of this batch. With a start of -90, a step of 22.5 and firstA 8,
    // step 0 stands for 90 degrees.
    const auto degreesOf = [=]( int32 stepA )
    { return slantStartAngleDegE + float( firstA + stepA ) * slantStepAngleDegE; };
    // Each turn writes only to the places of its own step, so the parts of the shared work do not
    // touch each other's results.
    std::vector<eim_ByteImage> turned( countA );
    std::vector<ets_Float2DAlt> toImage( countA );
    const auto turn = [&]( int32 stepA )
    {
        const float radians = float( degreesOf( stepA ) * M_PI / 180 );
        // An angle this close to zero, perhaps only by rounding, is not worth resampling: the
        // image is copied and the map is the identity. Otherwise the map is inverted, as it must
        // lead from the turned image back.
        if( std::abs( radians ) >= 0.0001f )
            toImage[stepA] = vfr_rotateImage( imageA, turned[stepA], radians ).invert();
        else
        {
            toImage[stepA].setIdentity();
            turned[stepA] = imageA;
        }
    };
    ert_shareParts( countA, turn );

    const ets_Int2DVec patch = patchSize();
    // The search must return one array for each image and in the same order, since the loop pairs
    // them by index.
    std::vector<vde_DetInfoArr> found = searchA( turned );
    for( int32 step = 0; step < countA; ++step )
        for( vde_DetInfo& info : found[step] )
        {
            // Only the centre of the box goes through the map. Its size in z stays, because
            // turning does not change it.
            const ets_Float3DVec center = vde_DetInfo::ulsToRect( info.uls, patch.x, patch.y );
            const ets_Float2DVec inImage = toImage[step].apply( ets_xy( center ) );
            info.uls = vde_DetInfo::rectToUls( { inImage.x, inImage.y, center.z }, patch.x, patch.y );
            // A head that looks upright after a turn by 30 degrees has a roll of -30 in the image
            // itself.
            info.roll = -degreesOf( step );
            infoArrA.append( info );
        }
}

vde_DetInfoArr vfr_FinderModule::searchTurned( const eim_ByteImage& imageA, const Search& searchA ) const
{
    constexpr int32 together = 8; // turned images that are in memory at once
    vde_DetInfoArr infos;
    // Nine steps make a batch of 8 and one of 1. With no steps the loop does not run and the
    // result is empty, so upright searches need another way.
    for( int32 step = 0; step < slantStepsE; step += together )
        searchSteps( imageA, step, std::min( together, slantStepsE - step ), searchA, infos );
    // Waits for all batches, because one head can be found at neighbouring steps that fall into
    // different ones.
    infos.suppressOverlaps( 0.25f, patchSize().x, patchSize().y );
    return infos;
}

egp_SpatialGraph vfr_FinderModule::placed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA ) const
{
    return vde_placedView( refGraphA, infoA, patchSize().x, patchSize().y );
}

egp_SpatialGraph vfr_FinderModule::posed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA ) const
{
    egp_SpatialGraph graph = placed( refGraphA, infoA );
    graph.principalMat = vde_poseMat( { infoA.tilt, infoA.pan, infoA.roll }, 0 );
    return graph;
}

void vfr_FinderModule::outProcess() const
{
    // Each call uses up one find. When none is left, the carrier is marked as not approved and
    // gets no result.
    const vde_DetInfo* const info = found().takeNext();
    if( !info )
    {
        dcr().setApproved( false );
        return;
    }
    ebs_FloatArr pose = vde_poseOf( *info );
    pose.append( 1 );
    beginResult();
    // Brings the range from -1 to 1 to that from 0 to 1: an act of 0.6 gives 0.8.
    dcr().confidence( float( 0.5 * info->act + 0.5 ) );
    setResult( info->act, vde_boxOf( *info, patchSize().x, patchSize().y ), pose, graphOf( *info ) );
}
