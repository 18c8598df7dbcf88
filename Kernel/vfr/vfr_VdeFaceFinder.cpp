#include "vfr_VdeFaceFinder.h"

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_Detector.h"
#include "vde_ModuleParts.h"
#include "vde_Pose.h"
#include "vfr_Image.h"

#include <cmath>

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
    if( !detectorE )
        ert_raiseError( "%s:\ndetector is missing", signature );
    auto* const detector = ebs_as<vde_Detector>( detectorE.pointer() );
    if( !detector )
        ert_raiseError( "%s:\nincorrect detector attached (%s); must be vde_Detector", signature,
                        detectorE.get()->classId().name() );
    return *detector;
}

std::vector<epi_FinderModule::Command> vfr_VdeFaceFinder::commands()
{
    std::vector<Command> commands = vfr_FinderModule::commands();
    const auto setRange = [this]( const void* argPtrA )
    {
        const auto* const range = static_cast<const float*>( argPtrA );
        detector().setRange( range[0], std::max( range[0], range[1] ) );
    };
    const auto setSensitivity = [this]( const void* argPtrA )
    { detector().setSensitivity( *static_cast<const float*>( argPtrA ) ); };
    const auto setMaxObjects = [this]( const void* argPtrA )
    { detector().setMaxObjects( float( *static_cast<const int32*>( argPtrA ) ) ); };
    const bool countsObjects = detectorE && ebs_strEqual( detectorE.get()->classId().name(), "vcf_PrecisionDetector" );
    commands.push_back( { "set range", true, setRange } );
    commands.push_back( { "set sensitivity", true, setSensitivity } );
    commands.push_back( { "set max objects", countsObjects, setMaxObjects } );
    return commands;
}

vde_DetInfoArr vfr_VdeFaceFinder::searchTurned( const vde_Detector& detectorA, const eim_ByteImage& imageA ) const
{
    if( allowColorE )
        ert_raiseError( "%s:\nDetectors with external roll handling do not support color. Set allowColorE = false",
                        signature );
    if( !scanRegionE.isEmpty() )
        ert_raiseError( "%s:\nDetectors with external roll handling do not support scan-sub-regions. Set region to "
                        "(0,0,0,0)",
                        signature );
    const int32 width = detectorA.patchWidth(), height = detectorA.patchHeight();
    vde_DetInfoArr all, found;
    eim_ByteImage turnedImage;
    for( int32 step = 0; step < slantStepsE; ++step )
    {
        const float degrees = slantAngle( step ), radians = float( degrees * M_PI / 180 );
        const bool isTurned = std::abs( radians ) >= 0.0001f;
        ets_Float2DAlt toImage;
        toImage.setIdentity();
        if( isTurned )
            toImage = vfr_rotateImage( imageA, turnedImage, radians ).invert();
        detectorA.process( isTurned ? turnedImage : imageA, scanRegionE, found );
        for( vde_DetInfo& info : found )
        {
            const ets_Float3DVec center = vde_DetInfo::ulsToRect( info.uls, width, height );
            const ets_Float2DVec inImage = toImage.apply( ets_xy( center ) );
            info.uls = vde_DetInfo::rectToUls( { inImage.x, inImage.y, center.z }, width, height );
            info.roll = -degrees;
            all.append( info );
        }
    }
    all.suppressOverlaps( 0.25f, width, height );
    return all;
}

void vfr_VdeFaceFinder::inProcess() const
{
    vde_Detector& detector = this->detector();
    holdRecords();
    const bool findsRolls = slantStepsE > 0 ? detector.setRollRange( slantAngle( 0 ), slantWidth() )
                                            : ( detector.setRollRange( 0, 0 ), true );
    if( !findsRolls )
    {
        setFound( searchTurned( detector, held().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) ) );
        return;
    }
    vde_DetInfoArr infos;
    detector.process( *epi_carrierImage( held(), allowColorE ), scanRegionE, infos );
    setFound( infos );
}

egp_SpatialGraph vfr_VdeFaceFinder::graphOf( const vde_Detector& detectorA, const vde_DetInfo& infoA,
                                             bool setsPoseA ) const
{
    egp_SpatialGraph graph;
    if( detectorA.createGraph( infoA, graph ) )
        return graph;
    graph = placed( detectorA.refGraph( infoA.gdx ), infoA, detectorA.patchWidth(), detectorA.patchHeight() );
    if( setsPoseA )
        graph.principalMat = vde_poseMat( { infoA.tilt, infoA.pan, infoA.roll }, 0 );
    return graph;
}

void vfr_VdeFaceFinder::outProcess() const
{
    Found& found = this->found();
    if( found.next >= found.order.size() )
    {
        dcr().setApproved( false );
        return;
    }
    const vde_Detector& detector = this->detector();
    const vde_DetInfo& info = found.infos[found.order[found.next++]];
    ebs_FloatArr pose = vde_poseOf( info );
    pose.append( 1 );

    beginResult();
    dcr().confidence( float( 0.5 * info.act + 0.5 ) );
    setResult( info.act, vde_boxOf( info, detector.patchWidth(), detector.patchHeight() ), pose,
               graphOf( detector, info, true ) );
    if( !placeGraphListIntoDcrE )
        return;
    auto& graphs = dcr().set<ebs_ObjectList>( epi_GRAPH_LIST );
    graphs.free();
    for( const int32 index : found.order )
        if( found.infos[index].act > 0 )
            graphs.append( graphOf( detector, found.infos[index], false ) );
}
