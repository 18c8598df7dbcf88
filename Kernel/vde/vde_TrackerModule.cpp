/*
 * Runs a tracker on the image at hand and hands out its tracks one by one. Input processing fills
 * a list that the const methods share through foundE, moves the tracks that were found to the
 * front and sets the position to 0. Each output call then takes the next track, until the list is
 * used up. Settings reach the tracker by commands, each with a flag that allows it.
 */
#include "vde_TrackerModule.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "vde_ModuleParts.h"
#include "vde_Pose.h"

#include <algorithm>

void vde_TrackerModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 102 );
    f( "tracker =                  ", trackerE );
    // Text may leave this field out, whatever its version; other data have it from version 102 on.
    if( f.text() || version > 101 )
        f.optional( "shared data =              ", sharedDataE );
    f( "pass color image =         ", passColorImageE );
    f( "allow region change =      ", allowRegionChangeE );
    f( "allow roll change =        ", allowRollChangeE );
    f( "allow pan change =         ", allowPanChangeE );
    f( "allow tilt change =        ", allowTiltChangeE );
    f( "allow sensitivity change = ", allowSensitivityChangeE );
    f( "allow smoothness change =  ", allowSmoothnessChangeE );
    f( "allow quality change =     ", allowQualityChangeE );
    f( "box param =                ", boxParamE );
}

// Does nothing without a tracker, where tracker() would raise an error.
void vde_TrackerModule::reset()
{
    if( trackerE )
        trackerE.get()->reset();
}

vde_Tracker& vde_TrackerModule::tracker() const
{
    const char* const signature = "void vde_TrackerModule::inProcess() const";
    if( !trackerE )
        ert_raiseError( "%s:\ndetector is missing", signature );
    return vde_attached<vde_Tracker>( trackerE, "tracker", signature );
}

std::vector<epi_FinderModule::Command> vde_TrackerModule::commands()
{
    std::vector<Command> commands =
        vde_rangeCommands<vde_Tracker>( [this]() -> vde_Tracker& { return tracker(); }, allowRollChangeE,
                                        allowPanChangeE, allowTiltChangeE, allowSensitivityChangeE );
    // Looks the tracker up when the command runs, not when the list is made, so the list can be
    // built before a tracker is attached.
    const auto setRegion = [this]( const void* argPtrA ) { tracker().setRegion( regionOf( argPtrA ) ); };
    const auto setSmoothness = [this]( const void* argPtrA )
    { tracker().setSmoothness( *static_cast<const float*>( argPtrA ) ); };
    const auto setQuality = [this]( const void* argPtrA )
    { tracker().setQuality( *static_cast<const float*>( argPtrA ) ); };
    commands.push_back( { "set region", allowRegionChangeE, setRegion } );
    commands.push_back( { "set smoothness", allowSmoothnessChangeE, setSmoothness } );
    commands.push_back( { "set quality", allowQualityChangeE, setQuality } );
    return commands;
}

void vde_TrackerModule::inProcess() const
{
    vde_Tracker& tracker = this->tracker();
    // Has to come before process(), which may need the data for this very image.
    if( sharedDataE )
        tracker.setSharedData( sharedDataE.pointer() );
    holdRecords();
    // Below 0 the tracker takes the time as unknown.
    const double time = dcr().contains( epi_ACQUISITION_TIME ) ? dcr().acquisitionTime() : -1;
    // A reference, so the tracker writes straight into what outProcess() reads.
    vde_TrackInfoArr& infos = foundE->infos;
    tracker.process( *epi_carrierImage( held(), passColorImageE ), time, infos );
    // Callers ask no further than the first that is not approved.
    std::stable_partition( infos.begin(), infos.end(), []( const vde_TrackInfo& infoA ) { return infoA.conf > 0; } );
    foundE->next = 0;
}

void vde_TrackerModule::outProcess() const
{
    beginResult();
    // Also true at once if nothing was tracked. The result is then marked as not approved, which
    // ends the caller's loop.
    if( foundE->next >= foundE->infos.size() )
    {
        dcr().setApproved( false );
        dcr().confidence( 0 );
        return;
    }
    const vde_TrackInfo& info = foundE->infos[foundE->next++];
    // Maps -1 to 1 onto 0 to 1: a confidence of 0.5 becomes 0.75, and a track that was found stays
    // above 0.5. setResult() below gets the unmapped value.
    dcr().confidence( float( 0.5 * info.conf + 0.5 ) );
    // The id lets a caller recognize the object in later images, as its place in the list may
    // change.
    dcr().set<ebs_IntObj>( epi_TRACK_ID ) = ebs_IntObj( info.id );
    ebs_FloatArr pose;
    pose = vde_toFloatVec( vde_poseVec( info.graph.principalMat, 1 ) );
    setResult( info.conf, boxParamE.box( info.graph ), pose, info.graph );
}
