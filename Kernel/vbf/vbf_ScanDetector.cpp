/*
 * Finds patches in an image by running a list of features over it at several scales, each feature
 * judging only what those before it left. Both working forms of process first call init, which
 * builds the scanner and the stages from the settings once; setSettings and setRange discard that
 * work. One form scans scaled images with firstHits and hands the hits to judge, the other starts
 * judge at given places. take turns the remaining hits into results without overlaps, and Result
 * falls back on the best dropped place. The scanner is shared state that even the const methods
 * move, so the order of their calls matters.
 */
#include "vbf_ScanDetector.h"

#include "ebs_Fields.h"
#include "ebs_ObjectCollection.h"
#include "egp_SpatialGraph.h"
#include "vbf_Cascade.h"
#include "vde_RefDistance.h"

#include <cfloat>

// A detector that does not override this form ends here with an error naming its own class.
int32 vbf_Detector::process( const eim_ByteImage&, ets_Float3DVecArr&, ebs_FloatArr& ) const
{
    ert_raiseError( "%s:\nFunction is not implemented in %s",
                    "int32 vbf_Detector::process( const eim_ByteImage& imageA, ets_Float3DVecArr& ulsArrA, "
                    "ebs_FloatArr& actArrA ) const",
                    classId().name() );
}
int32 vbf_Detector::process( const eim_ByteImage&, const ets_Float3DVecArr&, ets_Float3DVecArr&, ebs_FloatArr& ) const
{
    ert_raiseError( "%s:\nFunction is not implemented in %s",
                    "int32 vbf_Detector::process( const eim_ByteImage& imageA, const ets_Float3DVecArr& inUlsArrA, "
                    "ets_Float3DVecArr& outUlsArrA, ebs_FloatArr& outActArrA ) const",
                    classId().name() );
}

void vbf_ScanDetector::fields( ebs_Fields& f )
{
    settingsFields( f, f.version( record(), 104 ), "feature =       " );
}

void vbf_ScanDetector::settingsFields( ebs_Fields& f, int32 versionA, const char* featureTagA )
{
    settingsE.windowFields( f, versionA > 100 );
    f( "bit param =     ", settingsE.bitParam );
    f( featureTagA, settingsE.feature );
    f( "ref graph = ", settingsE.refGraph );
    // Each test guards fields that data of a lower version lacks: version 101 ends after the ref
    // graph, and the settings behind it keep their values. The order of the calls is the order in
    // the data.
    if( versionA > 101 )
    {
        f( "ref id 1 =  ", settingsE.refId1 );
        f( "ref id 2 =  ", settingsE.refId2 );
    }
    if( versionA > 102 )
    {
        f( "pre scan stride = ", settingsE.preScanStride );
        f( "pre scan level =  ", settingsE.preScanLevel );
    }
    if( versionA > 103 )
        f( "pre filter = ", settingsE.preFilter );
    if( f.reading() )
        minScaleE = maxScaleE = -1;
}

void vbf_ScanDetector::setSettings( const vbf_ScanSettings& settingsA )
{
    settingsE = settingsA;
    minScaleE = maxScaleE = -1;
    // The stages point to the feature and bit param objects of the old settings, so they must not
    // outlive them.
    workE.clear();
}

// The object, or the one at that place of a collection; none when there is none.
template<class T>
static const T* member( const ebs_ObjectRef& refA, int32 indexA )
{
    // A lone object counts as a list of one: index 0 gives it and index 1 gives none, which ends
    // the loop in init.
    const auto* const collection = refA.as<ebs_ObjectCollection>();
    if( !collection )
        return indexA == 0 ? refA.as<T>() : nullptr;
    return indexA < collection->size() ? ebs_as<T>( collection->at( indexA ) ) : nullptr;
}

int32 vbf_ScanDetector::patchWidth() const
{
    const auto* const feature = member<vbf_Feature>( settingsE.feature, 0 );
    // A setting of -1 leaves the width to the first feature; without a feature it is 0.
    return settingsE.patchWidth != -1 ? settingsE.patchWidth : feature ? feature->patchWidth() : 0;
}
int32 vbf_ScanDetector::patchHeight() const
{
    const auto* const feature = member<vbf_Feature>( settingsE.feature, 0 );
    return settingsE.patchHeight != -1 ? settingsE.patchHeight : feature ? feature->patchHeight() : 0;
}
const egp_SpatialGraph& vbf_ScanDetector::refGraph() const
{
    return settingsE.refGraph.object<egp_SpatialGraph>();
}

bool vbf_ScanDetector::setRange( float minDistA, float maxDistA )
{
    const vde_ScaleRange range = vde_scaleRange( settingsE.refGraph.as<egp_SpatialGraph>(), settingsE.refId1,
                                                 settingsE.refId2, minDistA, maxDistA, classId() );
    minScaleE = range.min;
    maxScaleE = range.max;
    // init hands the scales to the scanner, so a scanner built for the old range has to go.
    workE.clear();
    return true;
}

void vbf_ScanDetector::init() const
{
    auto& [isReady, scanner, stages] = *workE;
    if( isReady )
        return;
    const auto refuse = [this]( const char* textA )
    { ert_raiseError( "void %s::init() const:\n%s", classId().name(), textA ); };
    settingsE.applyTo( scanner, minScaleE, maxScaleE );
    scanner.preFilter = settingsE.preFilter;
    scanner.patchWidth = patchWidth();
    scanner.patchHeight = patchHeight();

    // An attempt that ended in an error may have left stages behind, since isReady is set only at
    // the very end.
    stages.clear();
    while( const auto* const feature = member<vbf_Feature>( settingsE.feature, int32( stages.size() ) ) )
    {
        // Features and bit params are paired by index, so a lone bit param serves one feature only
        // and a second feature is refused.
        const auto* const bitParam = member<vbf_BitParam>( settingsE.bitParam, int32( stages.size() ) );
        if( !bitParam )
            refuse( "a feature has no bit param" );
        // The first feature or the settings decide the width of all patches. A narrower feature is
        // accepted, a wider one would lack columns.
        if( feature->patchWidth() > scanner.patchWidth )
            refuse( "patch width inconsistent" );
        stages.push_back( { feature, bitParam } );
    }
    if( stages.empty() )
        refuse( "feature missing" );
    isReady = true;
}

// The start value lies below any usual activity, so even a very negative one sets the place.
vbf_ScanDetector::Peak::Peak( int32 stageA ) : act( -FLT_MAX ), stage( stageA ) {}
void vbf_ScanDetector::Peak::add( float actA, int32 placeA )
{
    // In this form the test also turns away a NaN. Of equal activities the first keeps its place.
    if( !( actA > act ) )
        return;
    act = actA;
    place = placeA;
}

// The later the feature that dropped it, the higher.
float vbf_ScanDetector::depthScore( const Peak& peakA ) const
{
    // An activity from -1 to 0 puts each stage in a range of its own. Of four stages, -0.2 at
    // stage 2 gives (-0.2 + 1 + 2 - 4) / 4 = -0.3, and at stage 0 it gives -0.8.
    const float count = float( workE->stages.size() );
    return ( peakA.act + 1 + float( peakA.stage ) - count ) / count;
}

// What a run has found, and the best of what it has not.
struct vbf_ScanDetector::Result
{
    // The outputs are emptied at once, so an input that shares their array has to be copied
    // before.
    Result( ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA ) : ulsArr( ulsArrA ), actArr( actArrA )
    {
        ulsArr.size( 0 );
        actArr.size( 0 );
    }
    void drop( float scoreA, const ets_Float3DVec& ulsA )
    {
        // As bestScore starts at -1, a score of -1 or less is never kept.
        if( !( scoreA > bestScore ) )
            return;
        bestScore = scoreA;
        bestUls = ulsA;
    }
    int32 finish()
    {
        // Without a hit one entry is still returned, so a count of 1 may also stand for a dropped
        // place.
        if( actArr.size() == 0 )
        {
            ulsArr.append( bestUls );
            actArr.append( bestScore );
        }
        return actArr.size();
    }

    ets_Float3DVecArr& ulsArr;
    ebs_FloatArr& actArr;
    float bestScore = -1;
    ets_Float3DVec bestUls;
};

// The place where the first feature is the most active, within the step of the pre-scan.
vbf_ScanDetector::Hit vbf_ScanDetector::refined( const Hit& hitA ) const
{
    const vbf_Scanner& scanner = workE->scanner;
    // Setting the lowest bit makes the side odd, so that it has a middle: 4 becomes 5 and 3 stays
    // 3.
    const int32 side = settingsE.preScanStride | 1, width = scanner.workImage().width();
    Peak peak( 0 );
    scanner.setSubRegion( hitA.place, side, side );
    // The whole first feature is asked here, even if the pre-scan ran only some of its stages. The
    // place is kept as x + width * y, the form in which judge passes it to goToIndex.
    do
        peak.add( workE->stages[0].feature->activity( scanner.patch() ),
                  scanner.place().x + width * scanner.place().y );
    while( scanner.next( 1 ) );
    return { peak.place, peak.act };
}

std::vector<vbf_ScanDetector::Hit> vbf_ScanDetector::firstHits( Peak& peakA ) const
{
    const vbf_Scanner& scanner = workE->scanner;
    const vbf_Feature& feature = *workE->stages[0].feature;
    const int32 stride = std::max( settingsE.preScanStride, 1 );
    const auto* const cascade = stride > 1 ? ebs_as<vbf_Stages>( &feature ) : nullptr;
    // Only a scan with a step above 1 cuts a cascade short, and never beyond the number of its
    // stages.
    const int32 level = cascade ? std::clamp( settingsE.preScanLevel, 0, cascade->featureArr.size() ) : 0;
    std::vector<Hit> hits;
    do
    {
        const uint32* const patch = scanner.patch();
        const float act = cascade ? cascade->activity( patch, level ) : feature.activity( patch );
        peakA.add( act, scanner.positionIndex() );
        if( act > 0 )
            hits.push_back( { scanner.positionIndex(), act } );
    } while( scanner.next( stride ) );
    // Refining waits for the end of the scan because it moves the same scanner into small regions;
    // setRegion then restores the whole image. Hits close together may end at the same place.
    if( stride > 1 )
    {
        for( Hit& hit : hits )
            hit = refined( hit );
        scanner.setRegion( scanner.workImage().rect() );
    }
    return hits;
}

// Each feature drops hits and has its say about the activity of the rest.
void vbf_ScanDetector::judge( size_t firstStageA, std::vector<Hit>& hitsA, Peak& peakA ) const
{
    const vbf_Scanner& scanner = workE->scanner;
    for( size_t stage = firstStageA; stage < workE->stages.size() && !hitsA.empty(); ++stage )
    {
        const auto& [feature, bitParam] = workE->stages[stage];
        scanner.setBitParam( *bitParam );
        // The peak starts anew for each stage, so if no hit is left it tells of the stage that
        // dropped the last ones.
        peakA = Peak( int32( stage ) );
        std::vector<Hit> left;
        for( const Hit& hit : hitsA )
        {
            // A place the scanner cannot go to counts as -1 and is dropped.
            const float act = scanner.goToIndex( hit.place ) ? feature->activity( scanner.patch() ) : -1;
            peakA.add( act, hit.place );
            // The newest activity makes up half of the result: 0.8, 0.4 and 0.2 give 0.6 and then
            // 0.4. At stage 0 there is no earlier one to average with.
            if( act > 0 )
                left.push_back( { hit.place, stage == 0 ? act : ( act + hit.act ) * 0.5f } );
        }
        hitsA.swap( left );
    }
}

void vbf_ScanDetector::take( const std::vector<Hit>& hitsA, Result& resultA ) const
{
    ebs_IntArr places;
    ebs_FloatArr actArr;
    for( const Hit& hit : hitsA )
    {
        places.append( hit.place );
        actArr.append( hit.act );
    }
    // Overlaps are suppressed here among the places of one scale, and below among all results so
    // far, other scales included. The loop between them pairs both arrays by index.
    workE->scanner.suppressOverlaps( settingsE.overlapThr, places, actArr );
    for( int32 i = 0; i < actArr.size(); ++i )
    {
        resultA.ulsArr.append( workE->scanner.uls( places[i] ) );
        resultA.actArr.append( actArr[i] );
    }
    vde_suppressOverlaps( settingsE.overlapThr, patchWidth(), patchHeight(), resultA.ulsArr, resultA.actArr );
}

// Small pictures have no faces.
bool vbf_ScanDetector::holdsBoxes() const
{
    // A hit has to pass all stages, so one box that does not fit rules out the scale.
    return std::all_of( workE->stages.begin(), workE->stages.end(),
                        [this]( const Stage& stageA ) { return workE->scanner.holdsBox( *stageA.bitParam ); } );
}

int32 vbf_ScanDetector::process( const eim_ByteImage& imageA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA ) const
{
    init();
    const vbf_Scanner& scanner = workE->scanner;
    Result result( ulsArrA, actArrA );
    scanner.assign( imageA, scanner.minScale );
    // The first scale without places or without room for the boxes ends the scan; later scales are
    // not tried.
    for( bool isLeft = true; isLeft && scanner.hasPlaces() && holdsBoxes(); isLeft = scanner.nextScale() )
    {
        // firstHits relies on this bit param, while judge sets one for each stage itself.
        scanner.setBitParam( *workE->stages[0].bitParam );
        Peak peak( 0 );
        std::vector<Hit> hits = firstHits( peak );
        judge( 1, hits, peak );
        judgeLast( scanner, hits, peak );
        if( hits.empty() )
            result.drop( droppedScore( peak ), scanner.uls( peak.place ) );
        else
            take( hits, result );
    }
    return result.finish();
}

int32 vbf_ScanDetector::process( const eim_ByteImage& imageA, const ets_Float3DVecArr& inUlsArrA,
                                 ets_Float3DVecArr& outUlsArrA, ebs_FloatArr& outActArrA ) const
{
    init();
    const vbf_Scanner& scanner = workE->scanner;
    const ets_Float3DVecArr places = inUlsArrA; // which may be the output
    Result result( outUlsArrA, outActArrA );
    // This comes before places[0] is read, and the outputs are already empty, without a fallback
    // entry.
    if( places.size() == 0 )
        return 0;
    scanner.assign( imageA, places[0].z );
    for( int32 i = 0; i < places.size(); )
    {
        // Neighbouring places of exactly equal scale are judged together: 1, 1, 2 makes a group of
        // two and a group of one.
        const float scale = places[i].z;
        if( scale < scanner.scale() )
            ert_raiseError( "int32 %s::process( const eim_ByteImage& imageA, const ets_Float3DVecArr& inUlsArrA, "
                            "ets_Float3DVecArr& outUlsArrA, ebs_FloatArr& outActArrA ) const:\nScales in inUlsArrA are "
                            "not sorted in ascending order",
                            classId().name() );
        const bool isScale = scanner.goToScale( scale ) && holdsBoxes();
        std::vector<Hit> hits;
        // The index moves on even if the scale cannot be used; its places are then passed over.
        do
            if( isScale )
                hits.push_back( { scanner.positionIndex( ets_xy( places[i] ) ), 0 } );
        while( ++i < places.size() && places[i].z == scale );

        Peak peak( 0 );
        // Nothing has been judged yet, so all stages run, and stage 0 replaces the activity of 0
        // given above.
        judge( 0, hits, peak );
        if( !hits.empty() )
            take( hits, result );
        else if( isScale )
            result.drop( depthScore( peak ), scanner.uls( peak.place ) );
    }
    return result.finish();
}
