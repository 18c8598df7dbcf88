#include "vlf_AdvancedDetector.h"

#include "vde_LocalDetector.h"

void vlf_AdvancedDetector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    const vde_WideTags wide = { f, 30 };
    wide( "patch size =", settingsE.patchSize );
    rangeE.fields( wide, version > 101 );
    settingsE.fields( wide, 103 );
    const auto channels = [&]( const char* tagA, vlf_ChannelArr& channelsA )
    {
        if( f.text() )
            wide( tagA, channelsA );
        else
            channelsA.fields( f );
    };
    channels( "pre channels =", preChannelsE );
    channels( "main channels =", mainChannelsE );
    wide( "pan map =", settingsE.panMap );
    wide( "tilt map =", settingsE.tiltMap );
    if( version > 100 )
        wide( "local detector =", localDetectorE );
}

bool vlf_AdvancedDetector::setRange( float minDistA, float maxDistA )
{
    if( rangeE.setDistances( minDistA, maxDistA ) )
        changed();
    return true;
}
bool vlf_AdvancedDetector::setRollRange( float startA, float widthA )
{
    if( rangeE.setRolls( startA, widthA ) )
        changed();
    return true;
}
bool vlf_AdvancedDetector::setSensitivity( float sensitivityA )
{
    if( rangeE.setSensitivity( sensitivityA ) )
        changed();
    return true;
}

bool vlf_AdvancedDetector::addRegion( const ets_IntRect& regionA )
{
    skipRegionsE->append( regionA );
    return true;
}
bool vlf_AdvancedDetector::clearRegions()
{
    skipRegionsE.clear();
    return true;
}

bool vlf_AdvancedDetector::createGraph( const vde_DetInfo& infoA, const eim_Image& imageA, egp_SpatialGraph& graphA,
                                        float* confA ) const
{
    createGraph( infoA, graphA );
    const float conf =
        localDetectorE ? localDetectorE.object<vde_LocalDetector>().process( imageA, graphA, graphA ) : infoA.act;
    if( confA )
        *confA = conf;
    return true;
}

vlf_ChannelSearch::Plan vlf_AdvancedDetector::makePlan() const
{
    for( const vlf_ChannelArr* const channels : { &preChannelsE, &mainChannelsE } )
        if( !channels->fits( patchWidth(), patchHeight() ) )
            ert_raiseError( "void vlf_AdvancedDetector::init() const:\npatch size mismatch" );
    const vde_ScaleRange range = scales( rangeE.minDistance, rangeE.maxDistance, "init() const" );
    preChannelsE.init( rangeE.minRoll, rangeE.rollWidth(), patchWidth(), patchHeight() );
    mainChannelsE.init( rangeE.minRoll, rangeE.rollWidth(), patchWidth(), patchHeight() );
    mainChannelsE.reduceStages( rangeE.clippedStages() );
    Plan plan;
    plan.minScale = range.min;
    plan.maxScale = std::max( range.max, vde_ScaledImage::leastScale );
    plan.hitLimit = rangeE.hitLimit();
    for( int32 i = 0; i < mainChannelsE.size(); ++i )
        plan.channels.push_back( &mainChannelsE[i] );
    for( int32 i = 0; i < preChannelsE.size(); ++i )
        plan.preChannels.push_back( &preChannelsE[i] );
    return plan;
}

const std::vector<int32>& vlf_AdvancedDetector::chooseChannels( const vlf_Patch& patchA ) const
{
    preChannelsE.preEvaluate( patchA, settingsE.minVariance );
    mainChannelsE.selectCovered( preChannelsE );
    return mainChannelsE.selection();
}
