/*
 * Prepares a scanner and its channels from settings, scans images with them on several threads,
 * and turns what was seen into a list of detections. Changes of settings, scales or rolls only
 * clear isReadyE; init() does the work when it is next needed. searchChannels() cuts the images
 * into parts, one for each scale, scanChannels() fills the Sight of a part, and search() merges
 * the parts of an image and moves the hits to image coordinates.
 */
#include "vpf_SatSearch.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "ert_Parts.h"
#include "vde_RefDistance.h"
#include "vde_Scan.h"
#include "vpf_PoseFeature.h"
#include "vpf_SatFeature.h"
#include "vpf_ViewScan.h"

#include <cfloat>
#include <memory>

void vpf_SatSearch::setSettings( const vpf_SatSettings& settingsA )
{
    settingsE = settingsA;
    // The next init() applies the new settings. The channels go at once, for they share the
    // features of the old ones.
    isReadyE.clear();
    channelsE.clear();
}

void vpf_SatSearch::settingsFields( ebs_Fields& f )
{
    const int32 version = f.version( classId(), 106 );
    settingsE.windowFields( f );
    f( "ref graph = ", settingsE.refGraph );
    f( "ref id 1 =  ", settingsE.refId1 );
    f( "ref id 2 =  ", settingsE.refId2 );

    const auto refuse = [this]( const char* textA )
    { ert_raiseError( "esm_InStream& %s::read( esm_InStream& inA ):\n%s", classId().name(), textA ); };
    // Values that are no longer used are still read, to keep the later ones in step. Version 101,
    // for example, holds pre filter, stride, activity, hit limit, pre feature and feature; version
    // 105 holds pre filter, hit limit, feature and the two values on compact features and
    // contrast.
    if( version <= 105 )
    {
        bool preFilter = false;
        f( "pre filter = ", preFilter );
        if( preFilter )
            refuse( "pre filter: deprecated functionality" );
    }
    if( version <= 101 )
    {
        int32 stride = 0;
        float activity = 0;
        f( "pre scan stride = ", stride );
        f( "pre scan activity = ", activity );
    }
    if( version >= 101 )
        f( "hit limit = ", settingsE.hitLimit );
    ebs_ObjectRef dropped;
    if( version <= 101 )
    {
        f( "pre feature = ", dropped );
        if( dropped )
            refuse( "pre-feature definition was moved to class vpf_SatFeature" );
    }
    f( "feature = ", settingsE.feature );
    if( version == 103 )
        f( "feature r45 = ", dropped );
    if( version >= 105 )
    {
        f( "compact features = ", settingsE.compactFeatures );
        f( "min contrast = ", settingsE.minContrast );
    }
    if( f.reading() )
    {
        minScaleE = maxScaleE = -1;
        init();
    }
}

void vpf_SatSearch::init() const
{
    if( *isReadyE )
        return;
    vpf_SatScanner& scanner = *scannerE;
    settingsE.applyTo( scanner, minScaleE, maxScaleE );
    // -1 in the settings means the size of the first feature, which windowWidth() and
    // windowHeight() look up.
    scanner.patchWidth = windowWidth();
    scanner.patchHeight = windowHeight();
    *hitLimitE = settingsE.hitLimit;
    // isReadyE is set last: if setting up the channels raises an error, the next call starts over.
    setupChannels();
    *isReadyE = true;
}

void vpf_SatSearch::resetSearch() const
{
    *isReadyE = false;
    scannerE->reset();
}

void vpf_SatSearch::shareFeatures() const
{
    // Emptied first, so that without a feature no old channel remains.
    channelsE->size( 0 );
    if( const auto* const collection = settingsE.feature.as<ebs_ObjectCollection>() )
        channelsE->share( *collection );
    else if( settingsE.feature )
    {
        channelsE->size( 1 );
        ( *channelsE )[0].share( settingsE.feature.pointer() );
    }
}

void vpf_SatSearch::compactChannels( const char* functionA ) const
{
    if( !settingsE.compactFeatures )
        return;
    // Written as a negation so that NaN is refused too.
    if( !( settingsE.minContrast >= 1 ) )
        ert_raiseError( "void %s::%s() const:\nUse of compact features but minContrastE < 1.0When using compact "
                        "features keep the contrast limit at or above 1.0 to avoid overflow",
                        classId().name(), functionA );
    for( ebs_ObjectRef& channel : *channelsE )
        if( auto* const satFeature = channel.as<vpf_SatFeature>() )
            satFeature->compactFeatures();
        else if( auto* const poseFeature = channel.as<vpf_PoseFeature>() )
            poseFeature->compactFeatures();
}

int32 vpf_SatSearch::windowWidth() const
{
    if( settingsE.patchWidth != -1 )
        return settingsE.patchWidth;
    const vpf_Feature* const feature = vpf_firstFeature( settingsE.feature );
    return feature ? feature->patchWidth() : 0;
}
int32 vpf_SatSearch::windowHeight() const
{
    if( settingsE.patchHeight != -1 )
        return settingsE.patchHeight;
    const vpf_Feature* const feature = vpf_firstFeature( settingsE.feature );
    return feature ? feature->patchHeight() : 0;
}

const egp_SpatialGraph& vpf_SatSearch::channelGraph( int32 indexA ) const
{
    const auto refuse = [this]( const char* textA )
    { ert_raiseError( "egp_SpatialGraph& %s::refGraph( int32 indexA ) const:\n%s", classId().name(), textA ); };
    init();
    if( indexA < 0 || indexA >= channelsE->size() )
        refuse( "indexA is out of range" );
    const auto* const feature = ( *channelsE )[indexA].as<vpf_Feature>();
    if( feature && feature->hasGraph() )
        return feature->graph();
    // Only channel 0 may fall back on the graph of the settings; for the others refuse() raises an
    // error.
    if( indexA > 0 )
        refuse( "indexed feature has no graph" );
    return settingsE.refGraph.object<egp_SpatialGraph>();
}

bool vpf_SatSearch::setScales( float minDistA, float maxDistA )
{
    const vde_ScaleRange range = vde_scaleRange( settingsE.refGraph.as<egp_SpatialGraph>(), settingsE.refId1,
                                                 settingsE.refId2, minDistA, maxDistA, classId() );
    minScaleE = range.min;
    maxScaleE = range.max;
    isReadyE.clear();
    return true;
}

bool vpf_SatSearch::setRolls( float startA, float widthA )
{
    const vpf_Feature* const feature = vpf_firstFeature( settingsE.feature );
    // The first feature decides for the whole collection. Without its support both values become
    // 0, and the caller is told so.
    const bool isSupported = feature && feature->supportsRoll();
    rollStartE = isSupported ? startA : 0;
    rollWidthE = isSupported ? widthA : 0;
    isReadyE.clear();
    return isSupported;
}

vpf_SatSearch::Sight::Sight()
{
    best.act = -FLT_MAX;
}

float vpf_SatSearch::minVariance() const
{
    // A window of 24 x 24 with a contrast of 1 gives 576 * 576 = 331776, in the measure that the
    // scanner compares with.
    const float minDeviation = float( windowWidth() * windowHeight() ) * settingsE.minContrast;
    return minDeviation * minDeviation;
}

int32 vpf_SatSearch::search( const eim_ByteImage& imageA, const ets_IntRect& regionA, bool samePoseA, const Scan& scanA,
                             vde_DetInfoArr& infoArrA ) const
{
    const ets_IntRect region = vde_searchedRegion( regionA, imageA );
    const int32 width = windowWidth(), height = windowHeight();
    Sight sight;
    // init() must have run before, as hitLimitE is read below. An empty region is not scanned, but
    // still yields one entry.
    if( !region.isEmpty() )
        scanA( region, minVariance(), sight );

    infoArrA = sight.hits;
    if( samePoseA )
        infoArrA.suppressOverlapsSamePose( settingsE.overlapThr, width, height );
    else
        infoArrA.suppressOverlaps( settingsE.overlapThr, width, height );
    // The limit is about how many windows showed a face, so it has to follow the merging.
    infoArrA.pruneByHits( *hitLimitE );
    if( infoArrA.size() == 0 )
    {
        // Hits that were dropped must not come back as faces: a best candidate with activity 50
        // goes on as -1, one with -3 stays as it is.
        if( sight.best.act >= 0 )
            sight.best.act = -1;
        infoArrA.append( sight.best );
    }
    for( vde_DetInfo& info : infoArrA )
    {
        // Squashed only now, so that the steps above work on raw activities.
        info.act = float( ebs_tanhHalf( 0.01f * info.act ) );
        // The scanner counts from the corner of the region: 8 in a region that starts at 100
        // becomes 108.
        info.uls.x += float( region.vecMin.x );
        info.uls.y += float( region.vecMin.y );
    }
    return infoArrA.size();
}

void vpf_SatSearch::scanChannels( const vpf_SatScanner& scannerA, const ebs_ObjectArr& channelsA, Sight& sightA ) const
{
    const float minVar = minVariance();
    vde_DetInfoArr hits;
    for( int32 i = 0; i < channelsA.size(); ++i )
    {
        const ebs_ObjectRef& channel = channelsA[i];
        // Emptied for each channel, so that only its own hits get its index.
        hits.size( 0 );
        if( const auto* const feature = channel.as<vpf_SatFeature>() )
            feature->scanScale( scannerA, rollStartE, rollWidthE, settingsE.overlapThr, minVar, hits, sightA.best );
        else
            vpf_scanViews( scannerA, {}, { { &channel.object<vpf_Feature>(), {}, 1 } }, minVar, hits, sightA.best );
        for( vde_DetInfo& hit : hits )
        {
            hit.gdx = i;
            sightA.hits.append( hit );
        }
    }
}

void vpf_SatSearch::searchChannels( const eim_ByteImage* imagesA, int32 countA, const ets_IntRect& regionA,
                                    vde_DetInfoArr* infoArrsA ) const
{
    // Has to come before the threads start, since they work with the caches that it fills.
    init();
    if( !settingsE.feature )
        ert_raiseError( "int32 %s::process( const eim_ByteImage& imageA, vde_DetInfoArr& infoArrA ) const:\nfeature "
                        "missing",
                        classId().name() );
    struct Part
    {
        int32 image;
        ets_IntRect region;
        float scale;
        Sight sight;
    };
    // One part for each image and scale: two images with 15 scales each make 30. The list must not
    // grow once the scan runs, for threads hold references into it.
    std::vector<Part> parts;
    for( int32 i = 0; i < countA; ++i )
        if( const ets_IntRect region = vde_searchedRegion( regionA, imagesA[i] ); !region.isEmpty() )
            for( const float scale : scannerE->scales( region.width(), region.height() ) )
                parts.push_back( { i, region, scale, {} } );

    const auto scanWith = [&]( const vpf_SatScanner* scannerA, const ebs_ObjectArr* channelsA ) -> ert_PartFunction
    {
        // Remembers which image its scanner holds. For the same image the scanner goes on to the
        // scale of the part, which needs parts in rising order, as goToScale() cannot go back.
        // Another image starts directly at the scale of its part. Hits go into the part itself, so
        // that threads need no lock for them.
        return [this, &parts, imagesA, scannerA, channelsA, image = -1]( int32 partA ) mutable
        {
            Part& part = parts[partA];
            if( part.image == image )
                scannerA->goToScale( part.scale );
            else
                scannerA->assign( imagesA[part.image], part.region, part.scale );
            image = part.image;
            scanChannels( *scannerA, *channelsA, part.sight );
        };
    };
    const auto makeHelper = [&]() -> ert_PartFunction
    {
        // A scanner keeps its image, tables and place in itself, so each helper needs its own.
        // scan holds bare pointers to scanner and channels; the shared pointers captured beside it
        // keep them alive.
        const auto scanner = std::make_shared<vpf_SatScanner>( *scannerE );
        const auto channels = std::make_shared<ebs_ObjectArr>( *channelsE );
        return [scanner, channels, scan = scanWith( scanner.get(), channels.get() )]( int32 partA ) { scan( partA ); };
    };
    ert_shareParts( int32( parts.size() ), scanWith( &*scannerE, &*channelsE ), makeHelper );

    for( int32 i = 0; i < countA; ++i )
    {
        // The scan is already done, so region and limit are ignored. Taking the hits in the order
        // of the parts makes the result independent of which thread was first, and on a tie the
        // earlier candidate stays.
        const auto gather = [&]( const ets_IntRect&, float, Sight& sightA )
        {
            for( const Part& part : parts )
            {
                if( part.image != i )
                    continue;
                for( const vde_DetInfo& hit : part.sight.hits )
                    sightA.hits.append( hit );
                if( part.sight.best.act > sightA.best.act )
                    sightA.best = part.sight.best;
            }
        };
        search( imagesA[i], regionA, false, gather, infoArrsA[i] );
    }
}
