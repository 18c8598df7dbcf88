/*
 * Searches an image for faces at many scales with the channels that a derived class supplies.
 * process() makes and checks a plan if none is cached, then scans one scaled image after the other
 * and merges the hits. In each of them either all channels judge every place of a grid, or a first
 * look picks the channels that judge its surroundings. The methods share the caches planE and
 * workE, so the scanning ones rely on process() having filled both. Hits are relative to the
 * searched region until they are merged.
 */
#include "vlf_ChannelSearch.h"

#include "egp_SpatialGraph.h"
#include "eim_Warp.h"
#include "vlf_AngleMap.h"

// The order of the tags is that of the data. Tags that came later are asked for only from their
// version on: 101 has the border softening, but neither the roll refinement nor the section
// height, which then keep their defaults.
void vlf_ChannelSettings::fields( const vde_WideTags& f, int32 versionA )
{
    f( "min variance =", minVariance );
    f( "scale step =", scaleStep );
    f( "border width =", borderWidth );
    f( "border height =", borderHeight );
    if( versionA > 100 )
    {
        f( "border softening =", borderSoftening );
        f( "use border in eff max scale =", fillsBorder );
    }
    if( versionA > 102 )
        f( "section height =", sectionHeight );
    merging.thresholds( f );
    if( versionA > 101 )
        f( "roll refinement =", rollRefinement );
    f( "ref graph =", refGraph );
    f( "ref id 1 =", refId1 );
    f( "ref id 2 =", refId2 );
}

const ebs_ClassId& vlf_ChannelSearch::record()
{
    return vde_Detector::record();
}

// What damaged data hold: such a search would fail anywhere or go on without end.
void vlf_ChannelSearch::checkPlan( const Plan& planA ) const
{
    // Names the class of the object itself, so a derived detector appears under its own name.
    const auto refuse = [this]( const char* textA )
    { ert_raiseError( "void %s::init() const:\n%s", classId().name(), textA ); };
    const vlf_PatchSize& size = settingsE.patchSize;
    if( size.width < 1 || size.height < 1 )
        refuse( "patch size mismatch" );
    // Channels may be smaller than the patch but not larger, since the scan keeps only patches of
    // this size within the image.
    for( const auto* const channels : { &planA.channels, &planA.preChannels } )
        for( const vlf_Feature* const channel : *channels )
            if( channel->patchWidth() > size.width || channel->patchHeight() > size.height )
                refuse( "patch size mismatch" );
    // The loops of the scan advance by this step and would stay in place with 0.
    if( planA.first().transStep() < 1 )
        refuse( "the first channel tolerates no translation" );
    // Written as a negation so that a NaN is refused too. A step of 1 would never reach the end of
    // the scales.
    if( !( settingsE.scaleStep >= 1.01f ) )
        refuse( "the scale step is too small" );
    if( !( planA.minScale > 0 ) )
        refuse( "the smallest scale must be positive" );
}

int32 vlf_ChannelSearch::process( const eim_ByteImage& imageA, const ets_IntRect& regionA,
                                  vde_DetInfoArr& infoArrA ) const
{
    if( planE->channels.empty() )
    {
        // Kept apart until it has passed the checks. If one of them raises an error, the cache
        // stays empty and the next call checks again.
        const Plan plan = makePlan();
        if( plan.channels.empty() )
            ert_raiseError( "int32 %s::process( const eim_ByteImage& imageA, const ets_IntRect& regionA, "
                            "vde_DetInfoArr& infoArrA ) const:\nno active channels",
                            classId().name() );
        checkPlan( plan );
        *planE = plan;
    }
    const Plan& plan = *planE;
    Work& work = *workE;
    work.hits.start();
    const vlf_PatchSize& size = settingsE.patchSize;
    const ets_IntRect region = vde_searchedRegion( regionA, imageA );
    if( !region.isEmpty() )
    {
        // From here on places count from the corner of the region, until finish() moves them back.
        work.scaled.source.copy( imageA, region );
        // The smallest image worth scanning. It must exceed the patch, as scanScale() demands: 25
        // for a patch of 24. If faces may fill the border, the border counts towards this: with 4
        // on both sides 24 - 8 + 1 = 17 is enough, but never less than half the patch.
        const auto least = [this]( int32 patchA, int32 borderA ) {
            return settingsE.fillsBorder ? std::max( { patchA - 2 * borderA + 1, patchA / 2, 1 } ) : patchA + 1;
        };
        work.scaled.start( { std::max( plan.minScale, vde_ScaledImage::leastScale ), plan.maxScale, settingsE.scaleStep,
                             settingsE.borderWidth, settingsE.borderHeight, 128,
                             least( size.width, settingsE.borderWidth ), least( size.height, settingsE.borderHeight ),
                             settingsE.borderSoftening, true },
                           classId() );
        do
            scanScale( region );
        while( work.scaled.next() );
    }

    // A copy, because the settings stay as they are while the limit and patch size come from this
    // search.
    vde_HitMerging merging = settingsE.merging;
    merging.patchWidth = size.width;
    merging.patchHeight = size.height;
    merging.hitLimit = plan.hitLimit;
    merging.panMap = settingsE.panMap ? &settingsE.panMap.object<vlf_AngleMap>() : nullptr;
    merging.tiltMap = settingsE.tiltMap ? &settingsE.tiltMap.object<vlf_AngleMap>() : nullptr;
    // The shift has to come first, as refineRoll() reads the whole image and needs the place
    // within it.
    const auto finish = [&]( vde_DetInfo& infoA )
    {
        infoA.uls.x += float( region.vecMin.x );
        infoA.uls.y += float( region.vecMin.y );
        if( settingsE.rollRefinement )
            refineRoll( imageA, infoA );
    };
    return work.hits.merge( merging, classId(), infoArrA, finish );
}

void vlf_ChannelSearch::scanScale( const ets_IntRect& regionA ) const
{
    Work& work = *workE;
    const Plan& plan = *planE;
    const eim_ByteImage& image = work.scaled.image();
    const int32 width = settingsE.patchSize.width, height = settingsE.patchSize.height;
    if( image.width() <= width || image.height() <= height )
        return;
    work.tables.start( image, settingsE.sectionHeight, height, classId() );
    // Regions to skip are given in the whole image, so the origin needs the corner of the region
    // added. Hits do without it here and get it in finish().
    ets_Float3DVec origin = work.scaled.sourceUls( 0, 0 );
    origin.x += float( regionA.vecMin.x );
    origin.y += float( regionA.vecMin.y );
    work.skipped.set( *skipRegionsE, regionA, origin, width, height );

    // Each place of the grid stands for its surroundings. With a step of 5 the reach is 2, so the
    // place at 2 covers 0 to 4 and the next, at 7, covers 5 to 9. The last places stay a reach
    // away from the end, so that lookAround() never leaves the image.
    const int32 step = plan.first().transStep(), reach = step / 2;
    const int32 lastX = image.width() - width - reach, lastY = image.height() - height - reach;
    for( int32 y = reach; y <= lastY; y += step )
    {
        // All rows that patches around this place can touch: with a height of 24 and a reach of 2
        // these are 28, from y - 2 on.
        work.tables.cover( y - reach, height + 2 * reach );
        if( plan.preChannels.empty() )
        {
            scanRow( y, lastX, step );
            continue;
        }
        work.skipped.goToRow( y );
        for( int32 x = reach; x <= lastX; x += step )
            if( !work.skipped.skips( x ) )
                lookAround( work.tables.patch( width, height, x, y ), reach );
    }
}

// Lets all channels judge the places of one row. This is the way without a first look.
void vlf_ChannelSearch::scanRow( int32 yA, int32 lastXA, int32 stepA ) const
{
    Work& work = *workE;
    const int32 channels = int32( planE->channels.size() ), first = stepA / 2;
    vlf_Patch patch = work.tables.patch( settingsE.patchSize.width, settingsE.patchSize.height, first, yA );
    if( stepA > 1 )
    {
        for( int32 x = first; x <= lastXA; x += stepA )
        {
            patch.moveTo( x, yA );
            for( int32 channel = 0; channel < channels; ++channel )
                judge( patch, channel );
        }
        return;
    }
    // With a step of 1 the row begins at 0, so lastXA + 1 is the number of places. Each channel
    // takes the whole row at once.
    const int32 count = lastXA + 1;
    // Opinions lie channel by channel: with 100 places, channel 2 at x = 5 has index 205.
    work.opinions.resize( size_t( channels ) * size_t( count ) );
    for( int32 channel = 0; channel < channels; ++channel )
        planE->channels[size_t( channel )]->evaluateRow( patch, count, &work.opinions[size_t( channel * count )] );
    // Goes by place first and channel second, so hits are recorded in the same order as with
    // larger steps.
    for( int32 x = 0; x < count; ++x )
        for( int32 channel = 0; channel < channels; ++channel )
            take( work.opinions[size_t( channel * count + x )], channel, x, yA );
}

// Judges each pixel within reach of a place, but only with the channels that the first look has
// chosen there. If it chose none, the place is done.
void vlf_ChannelSearch::lookAround( const vlf_Patch& patchA, int32 reachA ) const
{
    const std::vector<int32>& chosen = chooseChannels( patchA );
    if( chosen.empty() )
        return;
    vlf_Patch patch = patchA;
    for( int32 y = patchA.y - reachA; y <= patchA.y + reachA; ++y )
        for( int32 x = patchA.x - reachA; x <= patchA.x + reachA; ++x )
        {
            patch.moveTo( x, y );
            for( const int32 channel : chosen )
                judge( patch, channel );
        }
}

void vlf_ChannelSearch::judge( const vlf_Patch& patchA, int32 channelA ) const
{
    vlf_Opinion opinion = vlf_Feature::unjudged();
    planE->channels[size_t( channelA )]->evaluate( patchA, opinion );
    take( opinion, channelA, patchA.x, patchA.y );
}

// Records the opinion if the recorder takes it. The index of the channel goes along, since
// refineRoll() needs it to find the channel again, so the plan must not change in between.
void vlf_ChannelSearch::take( const vlf_Opinion& opinionA, int32 channelA, int32 xA, int32 yA ) const
{
    if( workE->hits.takes( opinionA ) )
        workE->hits.add( opinionA, planE->channels[size_t( channelA )]->specs(), channelA,
                         workE->scaled.sourceUls( xA, yA ), opinionA.hit );
}

// Looks at what was found under several rolls.
void vlf_ChannelSearch::refineRoll( const eim_ByteImage& imageA, vde_DetInfo& infoA ) const
{
    Work& work = *workE;
    const vlf_Feature& channel = *planE->channels[size_t( infoA.gdx )];
    const int32 width = settingsE.patchSize.width, height = settingsE.patchSize.height;
    const ets_Float2DVec middle( 0.5f * float( width ), 0.5f * float( height ) );
    // The place is the upper left corner and z the scale: a corner at (50,30) with scale 2 and a
    // patch of 24 gives (74,54).
    const ets_Float2DVec center( infoA.uls.x + infoA.uls.z * middle.x, infoA.uls.y + infoA.uls.z * middle.y );
    // Five angles around the roll of the channel: with a rollDev of 10 the step is 4, which gives
    // -8, -4, 0, 4 and 8.
    const float step = 0.4f * channel.specs().rollDev;
    double bestScore = -1;
    float bestAngle = 0;
    for( int32 i = -2; i <= 2; ++i )
    {
        const float angle = float( i ) * step;
        // Leads from the patch to the image: turn, scale, then a shift chosen so that the middle
        // of the patch falls on the center of the face at each angle. The warp is given the
        // inverse.
        ets_Float2DAlt toImage;
        toImage.mat.setRotation( angle * M_PI / 180 );
        toImage.mat *= infoA.uls.z;
        toImage.vec = center;
        toImage.vec -= toImage.mat.apply( middle );
        eim_filterWarpInterpolation( work.turned, imageA, toImage.invert(), width, height, work.warpBuffer, 2 );
        vlf_Patch patch;
        patch.attach( work.turned, work.turnedSums, work.turnedSquares );
        vlf_Opinion opinion = vlf_Feature::unjudged();
        channel.evaluate( patch, opinion );
        // Of equal scores the first one stays, thus the smaller angle. If no score exceeds -1, the
        // roll remains as it was.
        if( opinion.score() > bestScore )
        {
            bestScore = opinion.score();
            bestAngle = angle;
        }
    }
    // Added to the roll that is there already. The corner and the scale are left alone.
    infoA.roll += bestAngle;
}

const egp_SpatialGraph& vlf_ChannelSearch::refGraph() const
{
    return settingsE.refGraph.object<egp_SpatialGraph>();
}

bool vlf_ChannelSearch::createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const
{
    graphA = vde_placedHead( refGraph(), infoA, patchWidth(), patchHeight(), 0 );
    return true;
}

vde_ScaleRange vlf_ChannelSearch::scales( float minDistA, float maxDistA, const char* functionA ) const
{
    return vde_scaleRange( settingsE.refGraph.as<egp_SpatialGraph>(), settingsE.refId1, settingsE.refId2, minDistA,
                           maxDistA, classId(), vde_ScaledImage::leastScale, functionA );
}
