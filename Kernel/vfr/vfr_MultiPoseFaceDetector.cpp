#include "vfr_MultiPoseFaceDetector.h"

#include "ebs_Sort.h"
#include "eim_ByteImage.h"
#include "vde_ModuleParts.h"
#include "vpf_PyramidSatDetector.h"

void vfr_MultiPoseFaceDetector::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 103 );
    f( "detector ref = ", detectorE );
    f( "ref distance scale = ", refDistanceScaleE );
    f( "overlap threshold = ", overlapThresholdE );
    f( "frontal adjust factor = ", frontalAdjustFactorE );
    slantFields( f );
    if( version > 101 )
    {
        f( "scan region = ", scanRegionE );
        f( "frontal take over = ", frontalTakeOverE );
    }
    if( version > 102 )
    {
        f( "min ref distance = ", minRefDistanceE );
        f( "max ref distance = ", maxRefDistanceE );
    }
    if( f.reading() )
    {
        refGraphsE.clear();
        init();
    }
}

// Leaves it to inProcess() to complain about the detector.
void vfr_MultiPoseFaceDetector::init() const
{
    const auto* const detector = detectorE.as<vpf_PyramidSatDetector>();
    if( !detector || refGraphsE->size() )
        return;
    if( !detector->settings().feature )
        ert_raiseError( "%s, detector has no feature. \n", "void vfr_MultiPoseFaceDetector::init()" );
    for( int32 channel = 0; channel < detector->channelCount(); ++channel )
        detector->setGraphId( channel, *refGraphsE );
}

void vfr_MultiPoseFaceDetector::reset()
{
    vfr_FinderModule::reset();
    if( auto* const detector = detectorE.as<vpf_PyramidSatDetector>() )
        detector->reset();
}

vpf_PyramidSatDetector& vfr_MultiPoseFaceDetector::detector() const
{
    return vde_attached<vpf_PyramidSatDetector>( detectorE, "detector",
                                                 "void vfr_MultiPoseFaceDetector::inProcess() const" );
}

std::vector<epi_FinderModule::Command> vfr_MultiPoseFaceDetector::commands()
{
    std::vector<Command> commands = vfr_FinderModule::commands();
    const auto setRange = [this]( const void* argPtrA )
    {
        minRefDistanceE = static_cast<const float*>( argPtrA )[0];
        maxRefDistanceE = static_cast<const float*>( argPtrA )[1];
    };
    commands.push_back( regionCommand() );
    commands.push_back( { "set range", true, setRange } );
    return commands;
}

vde_DetInfoArr vfr_MultiPoseFaceDetector::search( const vpf_PyramidSatDetector& detectorA ) const
{
    const auto& image = held().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    const int32 channelCount = detectorA.channelCount();
    vde_DetInfoArr all, found;
    for( int32 channel = 0; channel < channelCount; ++channel )
    {
        const float scale = refDistanceScaleE.size() == channelCount ? refDistanceScaleE[channel] : 1;
        detectorA.setChannelParameter( channel, scale * minRefDistanceE, maxRefDistanceE );
        detectorA.pyramidProcess( channel, image, scanRegionE, found );
        for( const vde_DetInfo& info : found )
            all.append( info );
    }
    for( vde_DetInfo& info : all )
        if( info.tilt == 0 && info.pan == 0 )
            info.act *= frontalAdjustFactorE;
    return all;
}

// From the strongest on, each drops what overlaps it.
vde_DetInfoArr vfr_MultiPoseFaceDetector::merged( const vde_DetInfoArr& infosA ) const
{
    const auto boxOf = [this]( const vde_DetInfo& infoA ) { return vde_boxOf( infoA, patchSize().x, patchSize().y ); };
    vde_DetInfoArr kept;
    for( const int32 index : infosA.sortIndex( ebs_DESCENDING ) )
    {
        const vde_DetInfo& info = infosA[index];
        const ets_FloatRect box = boxOf( info );
        const auto overlaps = [&]( const vde_DetInfo& otherA )
        {
            const ets_FloatRect other = boxOf( otherA );
            return box.intersect( other ).area() > overlapThresholdE * std::min( box.area(), other.area() );
        };
        vde_DetInfo* const over = std::find_if( kept.begin(), kept.end(), overlaps );
        if( over == kept.end() )
            kept.append( info );
        else if( frontalTakeOverE && over->pan != 0 && info.pan == 0 && info.act > 0 )
            *over = info;
    }
    return kept;
}

void vfr_MultiPoseFaceDetector::inProcess() const
{
    vpf_PyramidSatDetector& detector = this->detector();
    init();
    holdRecords();
    if( !setRolls( detector ) )
        ert_raiseError( "%s: external roll handling is not implemented\n",
                        "void vfr_MultiPoseFaceDetector::inProcess() const" );
    found().set( merged( search( detector ) ) );
    found().order.fillIndex(); // one that took over a place is given out there
}

egp_SpatialGraph vfr_MultiPoseFaceDetector::graphOf( const vde_DetInfo& infoA ) const
{
    return posed( ( *refGraphsE )[infoA.gdx].object<egp_SpatialGraph>(), infoA );
}
