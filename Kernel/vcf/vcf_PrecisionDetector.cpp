/*
 * Searches a colour picture for faces at a geometric series of scales. process() has init()
 * prepare the channels, then for each scale halves the source as far as the scale allows, cuts the
 * region into overlapping tiles and slides the patch over the scaled image of a tile. What the
 * channels accept is recorded as hits in picture coordinates and merged into results after the
 * scan. The progress of a scan is kept in a local Scan, but images, tables and hits sit in workE,
 * where a call overwrites what the one before left.
 */
#include "vcf_PrecisionDetector.h"

#include "egp_SpatialGraph.h"
#include "eim_Scaling.h"
#include "vcf_AngleMap.h"
#include "vde_ScaledImage.h"

void vcf_PrecisionDetector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    const vde_WideTags wide = { f, 30 };
    wide( "patch size =", patchSizeE );
    rangeE.fields( wide );
    wide( "min variance =", minVarianceE );
    wide( "scale step =", scaleStepE );
    wide( "border width =", borderWidthE );
    wide( "border height =", borderHeightE );
    wide( "split size =", splitSizeE );
    wide( "downscale exp =", downscaleExpE );
    wide( "border softening =", borderSofteningE );
    mergingE.thresholds( wide );
    wide( "ref graph =", refGraphE );
    wide( "ref distance =", refDistanceE );
    wide( "pre channels =", preChannelsE );
    wide( "main channels =", mainChannelsE );
    wide( "pan map =", panMapE );
    wide( "tilt map =", tiltMapE );
    // Data up to version 100 lack these two, which then keep the values they had, by default -1
    // objects, that is, no limit.
    if( version > 100 )
    {
        wide( "max objects =", maxObjectsE );
        wide( "detections per object =", detectionsPerObjectE );
    }
}

const egp_SpatialGraph& vcf_PrecisionDetector::refGraph() const
{
    return refGraphE.object<egp_SpatialGraph>();
}

bool vcf_PrecisionDetector::createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const
{
    graphA = vde_placedHead( refGraph(), infoA, patchWidth(), patchHeight(), 0 );
    return true;
}

bool vcf_PrecisionDetector::setRange( float minDistA, float maxDistA )
{
    // This needs no new init(): process() reads the distances at each call, while rolls and
    // sensitivity go into the prepared channels.
    rangeE.setDistances( minDistA, maxDistA );
    return true;
}
bool vcf_PrecisionDetector::setRollRange( float startA, float widthA )
{
    if( rangeE.setRolls( startA, widthA ) )
        isReadyE.clear();
    return true;
}
bool vcf_PrecisionDetector::setSensitivity( float sensitivityA )
{
    if( rangeE.setSensitivity( sensitivityA ) )
        isReadyE.clear();
    return true;
}
bool vcf_PrecisionDetector::setMaxObjects( float maxObjectsA )
{
    maxObjectsE = maxObjectsA;
    return true;
}

bool vcf_PrecisionDetector::addRegion( const ets_IntRect& regionA )
{
    skipRegionsE->append( regionA );
    return true;
}
bool vcf_PrecisionDetector::clearRegions()
{
    skipRegionsE.clear();
    return true;
}

void vcf_PrecisionDetector::init() const
{
    // The flag is set at the very end, so after a failure the next call checks the data again.
    if( *isReadyE )
        return;
    const auto refuse = []( const char* textA )
    { ert_raiseError( "void vcf_PrecisionDetector::init() const:\n%s", textA ); };
    for( const vcf_ChannelArr* const channels : { &preChannelsE, &mainChannelsE } )
    {
        if( !channels->fits( patchWidth(), patchHeight() ) )
            refuse( "patch size mismatch" );
        channels->init( rangeE.minRoll, rangeE.rollWidth(), patchWidth(), patchHeight() );
    }
    // An empty list must end here, as element 0 is used further down and in scanTile().
    if( mainChannelsE.size() == 0 )
        ert_raiseError( "int32 vcf_PrecisionDetector::process( const eim_Image& imageA, const ets_IntRect& regionA, "
                        "vde_DetInfoArr& infoArrA ) const:\nno active channels" );
    mainChannelsE.reduceStages( rangeE.clippedStages() );

    // Damaged data: the search would fail anywhere or go on without end.
    if( patchWidth() < 1 || patchHeight() < 1 || splitSizeE < 1 )
        refuse( "the patch or the split size is smaller than a pixel" );
    // Negated so that NaN is refused too. process() divides by this distance.
    if( !( refDistanceE > 0 ) )
        refuse( "the reference distance must be positive" );
    // process() multiplies the scale by this step, so with 1 the loop would stay at its first
    // scale.
    if( !( scaleStepE >= 1.01f ) )
        refuse( "the scale step is too small" );
    if( borderWidthE < 0 || borderHeightE < 0 || borderWidthE > 1000 || borderHeightE > 1000 )
        refuse( "the border is too large or smaller than nothing" );
    // scanTile() moves on by this step and with 0 would stay in place. If there are pre channels,
    // their first one sets the step.
    if( ( preChannelsE.size() ? preChannelsE : mainChannelsE )[0].transStep() < 1 )
        refuse( "the first channel tolerates no translation" );
    *isReadyE = true;
}

int32 vcf_PrecisionDetector::process( const eim_Image& imageA, const ets_IntRect& regionA,
                                      vde_DetInfoArr& infoArrA ) const
{
    const char* const signature = "int32 vcf_PrecisionDetector::process( const eim_Image& imageA, const ets_IntRect& "
                                  "regionA, vde_DetInfoArr& infoArrA ) const";
    const auto* const image = ebs_as<eim_SegmLCByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\nColor image required.\nInput image (%s) must be eim_SegmLCByteImage", signature,
                        imageA.classId().name() );
    if( image->log2SizeRatio() != 0 )
        ert_raiseError( "%s:\neim_SegmLCByteImage::log2SizeRatio != 0", signature );
    init();

    Scan scan;
    scan.source = image;
    scan.region = regionA.intersect( image->rect() );
    // An empty region, or one wholly beside the picture, stands for the whole picture.
    if( scan.region.isEmpty() )
        scan.region = image->rect();
    // The scale up to which the patch fits, given the border on both sides and the spare pixel
    // that scanTile() asks for: patch 24, border 4 and 160 pixels give 160 / 17 = 9.4. A wide
    // border cannot press the divisor below half a patch, nor below 1.
    const auto largest = []( int32 sizeA, int32 patchA, int32 borderA ) {
        return float( sizeA ) / float( std::max( { patchA + 1 - 2 * borderA, patchA / 2, 1 } ) );
    };
    const float minScale = rangeE.minDistance / refDistanceE, maxScale = rangeE.maxDistance / refDistanceE;
    constexpr float least = vde_ScaledImage::leastScale;
    const float limit =
        std::min( { largest( scan.region.width(), patchWidth(), borderWidthE ),
                    largest( scan.region.height(), patchHeight(), borderHeightE ), std::max( maxScale, least ) } );
    // For 2 objects with 210 hits each the scan ends at 420 hits. With 0 objects it ends before
    // the first scale.
    if( maxObjectsE >= 0 )
        scan.hitLimit = ebs_round( maxObjectsE * detectionsPerObjectE );

    // The recorder is kept from call to call, so it must start anew before isDone() counts its
    // hits.
    workE->hits.start();
    for( scan.scale = std::max( std::min( minScale, maxScale ), least ); scan.scale < limit && !isDone( scan );
         scan.scale *= scaleStepE )
    {
        // With exponent 0, scale 1.1 takes one halving and 2.5 takes two, so the first scale may
        // need several at once. The size check ends the loop where the exponent is so low that the
        // power becomes 0.
        while( scan.scale > std::exp2( float( scan.level ) + float( downscaleExpE ) ) && scan.source->width() > 1 &&
               scan.source->height() > 1 )
            halve( scan );
        scanScale( scan );
    }

    // Work on a copy, so that the stored settings stay as they are. Its hit limit is that of the
    // range, not the one that ends the scan.
    vde_HitMerging merging = mergingE;
    merging.patchWidth = patchWidth();
    merging.patchHeight = patchHeight();
    merging.hitLimit = rangeE.hitLimit();
    merging.maxObjects = maxObjectsE >= 0 ? ebs_round( maxObjectsE ) : -1;
    merging.panMap = panMapE ? &panMapE.object<vcf_AngleMap>() : nullptr;
    merging.tiltMap = tiltMapE ? &tiltMapE.object<vcf_AngleMap>() : nullptr;
    return workE->hits.merge( merging, record(), infoArrA );
}

bool vcf_PrecisionDetector::isDone( const Scan& scanA ) const
{
    // Asked between scales and between tiles, not inside a tile, so the count may go past the
    // limit.
    return scanA.hitLimit >= 0 && workE->hits.size() >= scanA.hitLimit;
}

// The first half is that of the region. Later ones take the place of the one before.
void vcf_PrecisionDetector::halve( Scan& scanA ) const
{
    eim_SegmLCByteImage& half = workE->half;
    const ets_IntRect rect = scanA.level ? half.rect() : scanA.region;
    const int32 width = rect.width(), height = rect.height();
    const eim_ByteImage& grey = *scanA.source->yPlane();
    const eim_UVByteImage& color = *scanA.source->uvPlane();
    // At first the target is a separate image and needs its size before it is written. Later it is
    // source and target in one, halved in place, and may shrink only afterwards, since its width
    // is still needed to step through the old rows. An odd last row or column is dropped: 15
    // becomes 7.
    if( scanA.level == 0 )
        half.size( width >> 1, height >> 1 );
    eim_halveBytePlane( half.yPlane()->data(), grey.row( rect.vecMin.y ) + rect.vecMin.x, grey.width(), width, height );
    eim_halveUVPlane( half.uvPlane()->data(), color.row( rect.vecMin.y ) + rect.vecMin.x, color.width(), width,
                      height );
    half.size( width >> 1, height >> 1 );
    scanA.source = &half;
    // The halves start at the corner of the region, not of the picture; scanTile() passes this on
    // to place them.
    scanA.corner = scanA.region.vecMin;
    ++scanA.level;
}

// Divides a length into nearly equal parts, which reach into each other by so much.
struct Parts
{
    // A length of 168 and parts of 30 give ceil( 5.6 ) = 6 parts of 28. Half a patch, rounded up,
    // is added on either side of a cut, so neighbours share at least a patch and one that
    // straddles the cut still lies whole in a part.
    Parts( int32 firstA, int32 lengthA, float partA, float patchA )
        : first( firstA ), length( lengthA ), count( ebs_round( std::ceil( double( float( lengthA ) / partA ) ) ) ),
          overlap( ebs_round( std::ceil( double( patchA ) * 0.5 ) ) )
    {
    }
    int32 begin( int32 indexA ) const { return at( indexA ) - ( indexA > 0 ? overlap : 0 ); }
    int32 end( int32 indexA ) const { return at( indexA + 1 ) + ( indexA + 1 < count ? overlap : 0 ); }
    // The remainder goes to the first parts, a pixel each: 100 in 3 parts begins at 0, 34 and 67
    // and ends at 100.
    int32 at( int32 indexA ) const { return first + indexA * ( length / count ) + std::min( indexA, length % count ); }

    int32 first;
    int32 length;
    int32 count;
    int32 overlap;
};

void vcf_PrecisionDetector::scanScale( const Scan& scanA ) const
{
    // Border and split size count pixels of the scaled image: at scale 2 a border of 4 takes 8
    // pixels of the picture, and a split size of 30 takes 60.
    const int32 borderWidth = ebs_round( float( borderWidthE ) * scanA.scale );
    const int32 borderHeight = ebs_round( float( borderHeightE ) * scanA.scale );
    const float part = float( splitSizeE ) * scanA.scale;
    const ets_IntRect& region = scanA.region;
    const Parts columns( region.vecMin.x - borderWidth, region.width() + 2 * borderWidth, part,
                         float( patchWidth() ) * scanA.scale );
    const Parts rows( region.vecMin.y - borderHeight, region.height() + 2 * borderHeight, part,
                      float( patchHeight() ) * scanA.scale );
    for( int32 row = 0; row < rows.count; ++row )
        for( int32 column = 0; column < columns.count && !isDone( scanA ); ++column )
            scanTile( scanA, { columns.begin( column ), rows.begin( row ), columns.end( column ), rows.end( row ) } );
}

void vcf_PrecisionDetector::scanTile( const Scan& scanA, const ets_IntRect& tileA ) const
{
    Work& work = *workE;
    vcf_Image3C& image = work.image;
    const ets_Float3DVec origin =
        image.create( *scanA.source, scanA.level, scanA.corner.x, scanA.corner.y, tileA, scanA.scale,
                      mainChannelsE[0].specs().colorFormat, borderSofteningE, work.buffer );
    if( image.width <= patchWidth() || image.height <= patchHeight() )
        return;
    image.buildIntegrals( work.sums, work.squares );
    work.skipped.set( *skipRegionsE, tileA, origin, patchWidth(), patchHeight() );

    vcf_Patch patch;
    patch.width = patchWidth();
    patch.height = patchHeight();
    patch.imgWidth = image.width;
    patch.imgHeight = image.height;
    patch.intWidth = work.sums.width();
    // Differences of unsigned entries wrap modulo 2^32, so a box sum comes out right if it fits 32
    // bits itself, even where the running total does not.
    patch.sums = reinterpret_cast<const uint32*>( work.sums.data() );
    patch.squares = reinterpret_cast<const uint32*>( work.squares.data() );
    // The patch is captured by reference, so a hit is placed where the patch stands at the call:
    // with origin -10 and scale 0.5, patch x 20 lies at 0.
    const auto take = [&]( const vcf_Opinion& opinionA, const vcf_Specs& specsA, int32 channelA )
    {
        if( work.hits.takes( opinionA ) )
            work.hits.add(
                opinionA, specsA, channelA,
                { origin.x + origin.z * float( patch.x ), origin.y + origin.z * float( patch.y ), origin.z } );
    };

    const bool hasFirstLook = preChannelsE.size() > 0;
    // With step 3 the reach is 1: first looks at 1, 4 and 7 stand for positions 0 to 8 without
    // gaps. Staying a reach away from both edges keeps the near positions inside the image.
    const int32 step = ( hasFirstLook ? preChannelsE : mainChannelsE )[0].transStep(), reach = step / 2;
    const int32 lastX = image.width - patchWidth() - reach, lastY = image.height - patchHeight() - reach;
    for( int32 y = reach; y <= lastY; y += step )
    {
        work.skipped.goToRow( y );
        for( int32 x = reach; x <= lastX; x += step )
        {
            patch.moveTo( x, y );
            if( !hasFirstLook )
            {
                mainChannelsE.evaluateAll( patch, take );
                continue;
            }
            if( work.skipped.skips( x ) || preChannelsE.preEvaluate( patch, minVarianceE ) == 0 )
                continue;
            // The main channels are chosen once, from the pre channels just evaluated here, and
            // then serve the near positions.
            mainChannelsE.selectCovered( preChannelsE );
            for( int32 nearY = y - reach; nearY <= y + reach; ++nearY )
                for( int32 nearX = x - reach; nearX <= x + reach; ++nearX )
                {
                    patch.moveTo( nearX, nearY );
                    mainChannelsE.evaluateSelected( patch, take );
                }
        }
    }
}
