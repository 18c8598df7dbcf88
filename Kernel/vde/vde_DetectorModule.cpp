/*
 * Connects a detector with the carriers that pass through. inProcess() runs it on the held image
 * and stores the detections in foundE, from which each outProcess() takes one and turns it into a
 * graph, a box, a pose and a confidence. Commands change the scan region kept here or go straight
 * to the detector, and so count from the next run on.
 */
#include "vde_DetectorModule.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"

void vde_DetectorModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 102 );
    f( "detector =                 ", detectorE );
    // Binary data up to version 101 has no such entry. In text it is optional and can be looked
    // for whatever the version.
    if( f.text() || version > 101 )
        f.optional( "shared data =              ", sharedDataE );
    f.optional( "scan region =              ", scanRegionE );
    f( "pass color image =         ", passColorImageE );
    f( "allow roll change =        ", allowRollChangeE );
    f( "allow pan change =         ", allowPanChangeE );
    f( "allow tilt change =        ", allowTiltChangeE );
    f( "allow sensitivity change = ", allowSensitivityChangeE );
    if( version > 100 )
        f( "allow max objects change = ", allowMaxObjectsChangeE );
}

void vde_DetectorModule::reset()
{
    // Asks detectorE itself, because detector() would raise an error when none is attached.
    if( detectorE )
        detectorE.get()->reset();
}

vde_Detector& vde_DetectorModule::detector() const
{
    return vde_attached<vde_Detector>( detectorE, "detector", "void vde_DetectorModule::inProcess() const" );
}

std::vector<epi_FinderModule::Command> vde_DetectorModule::commands()
{
    std::vector<Command> commands =
        vde_rangeCommands<vde_Detector>( [this]() -> vde_Detector& { return detector(); }, allowRollChangeE,
                                         allowPanChangeE, allowTiltChangeE, allowSensitivityChangeE );
    commands.push_back( { "set region", true, [this]( const void* argPtrA ) { scanRegionE = regionOf( argPtrA ); } } );
    commands.push_back( { "set max objects", allowMaxObjectsChangeE, [this]( const void* argPtrA ) {
                             detector().setMaxObjects( *static_cast<const float*>( argPtrA ) );
                         } } );
    return commands;
}

void vde_DetectorModule::inProcess() const
{
    vde_Detector& detector = this->detector();
    // Has to come before process(), which may work with the object.
    if( sharedDataE )
        detector.setSharedData( sharedDataE.pointer() );
    holdRecords();
    vde_DetInfoArr infos;
    detector.process( *epi_carrierImage( held(), passColorImageE ), scanRegionE, infos );
    foundE->set( infos );
}

void vde_DetectorModule::outProcess() const
{
    const vde_DetInfo* const info = foundE->takeNext();
    // Nothing is left to give out: the result is merely marked as not approved.
    if( !info )
    {
        dcr().setApproved( false );
        return;
    }
    const vde_Detector& detector = this->detector();
    // The detector names the class of graph that its createGraph() fills.
    ebs_ObjectRef graph( detector.graphClassId() );
    float confidence = 0;
    if( !detector.createGraph( *info, *epi_carrierImage( held(), passColorImageE ), graph.object<egp_SpatialGraph>(),
                               &confidence ) )
        ert_raiseError( "%s:\ndetector could not create graph", "void vde_DetectorModule::outProcess() const" );

    beginResult();
    // Maps -1 to 1 onto 0 to 1: 0.8 becomes 0.9, and -0.2 becomes 0.4.
    dcr().confidence( float( 0.5 * confidence + 0.5 ) );
    setResult( info->act, vde_boxOf( *info, detector.patchWidth(), detector.patchHeight() ), vde_poseOf( *info ),
               graph.object<egp_SpatialGraph>() );
}
