#include "vfr_VdeFaceFinder.h"

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_Detector.h"
#include "vde_ModuleParts.h"
#include "vpf_SatDetector.h"

static const char* const signature = "void vfr_VdeFaceFinder::inProcess() const";

void vfr_VdeFaceFinder::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 104, ebs_NAMED );
    f( "detector =  ", detectorE );
    if( version > 100 )
        slantFields( f );
    if( version > 103 )
        f( "allow color =           ", allowColorE );
    if( version > 101 )
        f( "place graph list into dcr = ", placeGraphListIntoDcrE );
    if( version > 102 )
        f( "scan region = ", scanRegionE );
}

vde_Detector& vfr_VdeFaceFinder::detector() const
{
    return vde_attached<vde_Detector>( detectorE, "detector", signature );
}

std::vector<epi_FinderModule::Command> vfr_VdeFaceFinder::commands()
{
    std::vector<Command> commands = vfr_FinderModule::commands();
    const auto setSensitivity = [this]( const void* argPtrA )
    { detector().setSensitivity( *static_cast<const float*>( argPtrA ) ); };
    const auto setMaxObjects = [this]( const void* argPtrA )
    { detector().setMaxObjects( float( *static_cast<const int32*>( argPtrA ) ) ); };
    commands.push_back( regionCommand() );
    commands.push_back( rangeCommand( [this]() -> vde_Detector& { return detector(); } ) );
    commands.push_back( { "set sensitivity", true, setSensitivity } );
    commands.push_back( { "set max objects", true, setMaxObjects } );
    return commands;
}

// Any detector may be told how many objects to find, but only one is known to obey.
bool vfr_VdeFaceFinder::isCommand( const ebs_String& commandA ) const
{
    const bool countsObjects = detectorE && ebs_strEqual( detectorE.get()->classId().name(), "vcf_PrecisionDetector" );
    return vfr_FinderModule::isCommand( commandA ) && ( countsObjects || commandA != "set max objects" );
}

ets_Int2DVec vfr_VdeFaceFinder::patchSize() const
{
    return { detector().patchWidth(), detector().patchHeight() };
}

vde_DetInfoArr vfr_VdeFaceFinder::searchUpright( const vde_Detector& detectorA ) const
{
    if( allowColorE )
        ert_raiseError( "%s:\nDetectors with external roll handling do not support color. Set allowColorE = false",
                        signature );
    if( !scanRegionE.isEmpty() )
        ert_raiseError( "%s:\nDetectors with external roll handling do not support scan-sub-regions. Set region to "
                        "(0,0,0,0)",
                        signature );
    const auto search = [&]( const std::vector<eim_ByteImage>& imagesA )
    {
        if( const auto* const detector = ebs_as<vpf_SatDetector>( &detectorA ) )
            return detector->process( imagesA );
        std::vector<vde_DetInfoArr> infoArrs( imagesA.size() );
        for( size_t i = 0; i < imagesA.size(); ++i )
            detectorA.process( imagesA[i], {}, infoArrs[i] );
        return infoArrs;
    };
    return searchTurned( held().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ), search );
}

void vfr_VdeFaceFinder::inProcess() const
{
    vde_Detector& detector = this->detector();
    holdRecords();
    if( !setRolls( detector ) )
    {
        found().set( searchUpright( detector ) );
        return;
    }
    vde_DetInfoArr infos;
    detector.process( *epi_carrierImage( held(), allowColorE ), scanRegionE, infos );
    found().set( infos );
}

egp_SpatialGraph vfr_VdeFaceFinder::graphOf( const vde_DetInfo& infoA, bool setsPoseA ) const
{
    egp_SpatialGraph graph;
    if( detector().createGraph( infoA, graph ) )
        return graph;
    const egp_SpatialGraph& refGraph = detector().refGraph( infoA.gdx );
    return setsPoseA ? posed( refGraph, infoA ) : placed( refGraph, infoA );
}

void vfr_VdeFaceFinder::outProcess() const
{
    const bool hasFace = found().next < found().order.size();
    vfr_FinderModule::outProcess();
    if( !hasFace || !placeGraphListIntoDcrE )
        return;
    auto& graphs = dcr().create<ebs_ObjectList>( epi_GRAPH_LIST );
    for( const int32 index : found().order )
        if( found().infos[index].act > 0 )
            graphs.append( graphOf( found().infos[index], false ) );
}
