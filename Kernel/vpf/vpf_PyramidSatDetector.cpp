#include "vpf_PyramidSatDetector.h"

#include "egp_SpatialGraph.h"
#include "vde_RefDistance.h"
#include "vpf_PoseFeature.h"
#include "vpf_SatDetector.h"

bool vpf_PyramidSatDetector::convert( const ebs_Object& objectA )
{
    const auto* const detector = ebs_as<vpf_SatDetector>( &objectA );
    if( !detector )
        return false;
    vpf_SatSettings settings = detector->settings();
    settings.patchWidth = detector->patchWidth();
    settings.patchHeight = detector->patchHeight();
    setSettings( settings );
    return true;
}

// They stay when only the sizes or rolls change, since they know the numbers of their landmarks.
void vpf_PyramidSatDetector::setupChannels() const
{
    if( channelsE->size() > 0 )
        return;
    shareFeatures();
    for( int32 i = 0, count = channelsE->size(); i < count; ++i )
    {
        const auto* const feature = ( *channelsE )[i].as<vpf_PoseFeature>();
        if( !feature || !feature->mirrorXFlag )
            continue;
        vpf_PoseFeature mirrored = *feature;
        mirrored.mirrorX();
        channelsE->append() = mirrored;
    }
    compactChannels( "setupFeature" );
}

int32 vpf_PyramidSatDetector::channelCount() const
{
    init();
    return channelsE->size();
}

ebs_ObjectRef& vpf_PyramidSatDetector::channel( int32 indexA, const char* functionA ) const
{
    init();
    if( indexA < 0 || indexA >= channelsE->size() )
        ert_raiseError( "%s:\nchannel %i is out of range", functionA, indexA );
    return ( *channelsE )[indexA];
}

void vpf_PyramidSatDetector::setGraphId( int32 channelA, ebs_ObjectList& graphListA ) const
{
    ebs_ObjectRef& ref = channel(
        channelA, "void vpf_PyramidSatDetector::setGraphId( int32 channelA, ebs_ObjectList& graphListA ) const" );
    if( auto* const feature = ref.as<vpf_PoseFeature>() )
        feature->setGraphId( graphListA );
}

void vpf_PyramidSatDetector::setChannelParameter( int32 channelA, float minDistA, float maxDistA ) const
{
    const char* const signature =
        "void vpf_PyramidSatDetector::setChannelParameter( int32 channelA, float minDistA, float maxDistA )";
    const auto* const feature = channel( channelA, signature ).as<vpf_PoseFeature>();
    if( !feature )
        return;
    const float distance = vde_nodeDistance( feature->refGraph, feature->refId1, feature->refId2 );
    if( !( distance > 0 ) )
        ert_raiseError( "%s:\nCould not determine reference distance in reference graph", signature );
    float minScale = feature->refDistanceScaleFactor * minDistA / distance;
    if( maxDistA > 0 )
        minScale = std::min( minScale, maxDistA / distance );
    scannerE->minScale = std::max( minScale, 1.0f );
    scannerE->maxScale = maxDistA > 0 ? maxDistA / distance : settingsE.maxDefScale;
    *hitLimitE = feature->hitLimit;
}

int32 vpf_PyramidSatDetector::pyramidProcess( int32 channelA, const eim_ByteImage& imageA, const ets_IntRect& regionA,
                                              vde_DetInfoArr& infoArrA ) const
{
    const char* const signature = "int32 vpf_PyramidSatDetector::pyramidProcess( const eim_ByteImage& imageA, "
                                  "vde_DetInfoArr& infoArrA ) const";
    if( !settingsE.feature )
        ert_raiseError( "%s:\nfeature missing", signature );
    const auto* const feature = channel( channelA, signature ).as<vpf_PoseFeature>();
    if( !feature )
        ert_raiseError( "%s only support vpf_PoseFeature\n", signature );
    const auto scan = [&]( const ets_IntRect& searchedA, float minVarA, Sight& sightA )
    {
        const vpf_SatScanner& scanner = *scannerE;
        vde_DetInfoArr hits;
        scanner.assign( imageA, searchedA );
        for( bool isLeft = true; isLeft && scanner.scanArea() > 0; isLeft = scanner.nextScale() )
        {
            feature->scanScale( scanner, rollStartE, rollWidthE, settingsE.overlapThr, minVarA, hits, sightA.best );
            for( const vde_DetInfo& hit : hits )
                sightA.hits.append( hit );
        }
    };
    return search( imageA, regionA, true, scan, infoArrA );
}
