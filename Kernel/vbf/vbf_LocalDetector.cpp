/*
 * Moves each landmark of a graph to where its feature responds best to the bits around the
 * predicted place. process() opens the search on the image, gives its window to the scanner, and
 * lets either findBest() or sequentialScan() fill in places and activities; then it closes the
 * search into the output graph and may fit that to a shape model. Search and scanner live in workE
 * and are shared by these methods, and actArr() reads the activities from there after a run. The
 * features and bit parameters are resolved once by levels() and then kept.
 */
#include "vbf_LocalDetector.h"

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"
#include "ebs_ObjectSet.h"
#include "egp_EigenShapeMap.h"

#include <limits>

// For detectors that keep no activities for each landmark; those that do override it.
const ebs_FloatArr& vbf_LocalDetector::actArr() const
{
    ert_raiseError( "const ebs_FloatArr& vbf_LocalDetector::actArr() const:\nFunction is not implemented" );
}

void vbf_AdvancedLocalScanDetector::fields( ebs_Fields& f )
{
    // Later versions added fields in the middle as well as at the end, so the order of these calls
    // is the file format. A field that an older file lacks keeps the value the object has.
    const int32 version = f.version( record(), 105 );
    f( "patch width =          ", patchWidthE );
    f( "patch height =         ", patchHeightE );
    f( "scan width =           ", scanWidthE );
    f( "scan height =          ", scanHeightE );
    f( "scale exp =            ", scaleExpE );
    if( version > 102 )
    {
        f( "interpolated warping = ", modelE.interpolatedWarping );
        f( "warp scale threshold = ", modelE.warpScaleThreshold );
    }
    f( "ref graph =         ", modelE.refGraph );
    // Text carries the scan positions in the landmark lines of shapeFields(), next to their tags;
    // binary data has them here.
    if( !f.text() )
        f.value( modelE.scanPositions );
    f( "feature arr =       ", featureArrE );
    f( "bit param =         ", bitParamE );
    if( version > 100 )
        f( "outlier distance =  ", outlierDistanceE );
    if( version > 101 )
        f( "sequential filter = ", sequentialFilterE );
    shapeFields( f );
    if( version > 104 )
        f( "weighted position =          ", weightedPositionE );
    if( version > 103 )
    {
        f( "reset undetected positions = ", modelE.resetUndetectedPositions );
        f( "keep input nodes =           ", modelE.keepInputNodes );
    }
    check( f );
    // This comes after check(), which makes sure that there is one label and one tag for each scan
    // position.
    if( f.reading() )
        vde_pruneLandmarks( featureTagListE, modelE.scanPositions, featureArrE, { &featureTagListE, &labelListE } );
}

void vbf_LocalScanDetector::fields( ebs_Fields& f )
{
    // Scale, levels as a filter, outlier distance and weighted position are not read, so in a new
    // object they stay at 0, false, -1 and false.
    f.version( record(), 100 );
    f( "patch width =       ", patchWidthE );
    f( "patch height =      ", patchHeightE );
    f( "scan width =        ", scanWidthE );
    f( "scan height =       ", scanHeightE );
    f( "ref graph =         ", modelE.refGraph );
    if( !f.text() )
        f.value( modelE.scanPositions );
    f( "feature arr =       ", featureArrE );
    f( "bit param =         ", bitParamE );
    shapeFields( f );
    check( f );
}

void vbf_AdvancedLocalScanDetector::shapeFields( ebs_Fields& f )
{
    f( "pca map =           ", pcaMapE );
    f( "dim pca sub space = ", dimPcaSubSpaceE );
    if( f.text() )
        vde_landmarkLines( f, modelE.scanPositions, { &featureTagListE, &labelListE } );
    else
    {
        f.value( labelListE );
        f.value( featureTagListE );
    }
}

void vbf_AdvancedLocalScanDetector::check( ebs_Fields& f )
{
    if( !f.reading() )
        return;
    // Saving skips these tests. The upper limit of scaleExpE keeps the shifts in findBest() below
    // the 32 bits of an int32.
    const int32 count = modelE.scanPositions.size();
    f.check( patchWidthE >= 0 && patchHeightE >= 0 && scaleExpE >= 0 && scaleExpE < 16 && dimPcaSubSpaceE >= 0,
             "a size is out of range" );
    vde_checkScan( f, scanWidthE, scanHeightE );
    // An empty tag still takes its place in the list, as the entries belong to landmarks by index.
    f.check( labelListE.size() == count && featureTagListE.size() == count, "each landmark has its tags" );
}

// The features of one level or, in each element, those of a level.
static std::vector<const ebs_ObjectCollection*> featureLevels( const ebs_ObjectRef& featuresA )
{
    std::vector<const ebs_ObjectCollection*> levels;
    const auto* const features = featuresA.as<ebs_ObjectCollection>();
    // The first element decides: if it is a collection itself, each element is a level. Otherwise
    // there is one level, null if the object is no collection, which levels() reports at the first
    // landmark. The result is never empty, so process() may use levels[0].
    if( features && features->size() && ebs_as<ebs_ObjectCollection>( features->at( 0 ) ) )
        for( int32 i = 0; i < features->size(); ++i )
            levels.push_back( ebs_as<ebs_ObjectCollection>( features->at( i ) ) );
    else
        levels.push_back( features );
    return levels;
}

const vbf_AdvancedLocalScanDetector::Levels& vbf_AdvancedLocalScanDetector::levels() const
{
    if( !levelsE->empty() )
        return *levelsE;
    const ebs_String signature( "void %s::init() const", classId().name() );
    // The levels are built aside and stored at the end, so an error leaves the cache empty and the
    // next call checks again.
    Levels levels;
    for( const ebs_ObjectCollection* const features : featureLevels( featureArrE ) )
    {
        const auto number = int32( levels.size() );
        const auto* const params = bitParamE.as<ebs_ObjectCollection>();
        // A single parameter serves all levels. From a collection each level takes the one with
        // its number, and a collection that is too short ends in the error below.
        const auto* const param = params
                                      ? number < params->size() ? ebs_as<vbf_BitParam>( params->at( number ) ) : nullptr
                                      : bitParamE.as<vbf_BitParam>();
        if( !param )
            ert_raiseError( "%s:\nIncorrect bit parameter attached", signature.text() );
        levels.emplace_back();
        levels.back().bitParam = *param;
        for( int32 i = 0; i < modelE.scanPositions.size(); ++i )
        {
            // Features belong to landmarks by index. A missing one is an error, while surplus ones
            // are ignored.
            const auto* const feature =
                features && i < features->size() ? ebs_as<vbf_Feature>( features->at( i ) ) : nullptr;
            if( !feature || feature->patchWidth() > patchWidthE || feature->patchHeight() > patchHeightE )
                ert_raiseError( "%s:\nlandmark %i has no feature that fits the patch", signature.text(), i );
            levels.back().features.push_back( feature );
        }
    }
    *levelsE = levels;
    return *levelsE;
}

float vbf_AdvancedLocalScanDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                                              egp_SpatialGraph& outGraphA ) const
{
    const Levels& levels = this->levels();
    vde_LandmarkSearch& search = workE->search;
    vbf_LocalScanner& scanner = workE->scanner;
    scanner.patchWidth = patchWidthE;
    scanner.patchHeight = patchHeightE;
    scanner.scaleExp = scaleExpE;
    const ets_Float2DVec halfScan( float( scanWidthE ) / 2, float( scanHeightE ) / 2 );
    search.open( modelE, imageA, inGraphA, ets_float2DVecSum( scanner.halfPatch(), halfScan ) );
    // findBest() replaces an activity only by a higher one. So here a place must rise above -1 to
    // count, but in a plain detector any finite activity will do.
    search.activities.fill( isPlain() ? std::numeric_limits<float>::lowest() : -1 );
    // Must happen before assign(), as the scanner takes its bits from this window.
    if( isPlain() )
        search.window.copy( search.window, { 0, 0, search.window.width() - 1, search.window.height() - 1 } );
    scanner.assign( search.window, levels[0].bitParam );
    if( sequentialFilterE )
        sequentialScan( levels );
    else
        findBest( levels );
    search.findByActivity( outlierDistanceE );
    search.close( modelE, inGraphA, outGraphA, "" );
    // The shape is fitted in place, so it needs the graph that close() has filled.
    if( pcaMapE )
        constrainShape( outGraphA );
    return vde_foundRatio( search.activities );
}

void vbf_AdvancedLocalScanDetector::findBest( const Levels& levelsA ) const
{
    vde_LandmarkSearch& search = workE->search;
    const vbf_LocalScanner& scanner = workE->scanner;
    const int32 lastX = search.window.width() - ( patchWidthE << scaleExpE );
    const int32 lastY = search.window.height() - ( patchHeightE << scaleExpE );
    // Activities carry over between phases and levels, so the result is the maximum over all of
    // them. The comparison is strict: of equal places the first one stays.
    do
        for( const Level& level : levelsA )
        {
            scanner.setBitParam( level.bitParam );
            for( int32 i = 0; i < search.found.size(); ++i )
            {
                ets_IntRect region = search.region( i );
                // A window 49 wide and a patch of 20 at scale 0 give lastX = 29, so a region
                // starting at 30 is moved back to 29.
                region.vecMin = { std::min( region.vecMin.x, lastX ), std::min( region.vecMin.y, lastY ) };
                scanner.setRegion( region ); // with room for a patch, also where a plain window lacks a column or row
                for( int32 place = 0; place < scanner.places(); ++place )
                {
                    scanner.goToIndex( place );
                    const float activity = level.features[size_t( i )]->activity( scanner.patch() );
                    if( activity > search.activities[i] )
                    {
                        search.activities[i] = activity;
                        // The scanner's position is the corner of the patch, while a landmark is
                        // its centre.
                        search.found[i] = ets_float2DVecSum( scanner.position( place ), scanner.halfPatch() );
                    }
                }
            }
        }
    while( scanner.nextPhase() );
}

// The first level rates each place of a region. Later levels rate only those still listed in the
// landmark's vbf_LocalScanInfo, which is why the infos outlive the loop over the levels. Place and
// activity are written after each level, so the last one to run decides.
void vbf_AdvancedLocalScanDetector::sequentialScan( const Levels& levelsA ) const
{
    // This scan does not step through phases with nextPhase(), so it takes scale 0 only.
    if( scaleExpE != 0 )
        ert_raiseError( "%s:\nscannerE.scaleExp() != 0",
                        "void vbf_AdvancedLocalScanDetector::sequentialScan( const eim_ByteImage& imageA, const "
                        "ebs_ObjectArr& bitParamArrA, const ebs_ObjectArr& featureArrArrA, const ege_Cluster2D& "
                        "inClusterA, ege_Cluster2D& outClusterA, ebs_FloatArr& actArrA ) const" );
    vde_LandmarkSearch& search = workE->search;
    const vbf_LocalScanner& scanner = workE->scanner;
    std::vector<vbf_LocalScanInfo> infos( size_t( search.found.size() ) );
    for( size_t number = 0; number < levelsA.size(); ++number )
    {
        const Level& level = levelsA[number];
        scanner.setBitParam( level.bitParam );
        for( size_t i = 0; i < infos.size(); ++i )
        {
            scanner.setRegion( search.region( int32( i ) ) );
            // No room for the patch: the landmark keeps the place and activity it has, -1 if no
            // level has scanned it.
            if( scanner.places() == 0 )
                continue;
            const auto activity = [&]( int32 placeA )
            {
                scanner.goToIndex( placeA );
                return level.features[i]->activity( scanner.patch() );
            };
            vbf_LocalScanInfo& info = infos[i];
            if( number == 0 )
            {
                info.weightedBestPosition = weightedPositionE;
                info.reset();
                for( int32 place = 0; place < scanner.places(); ++place )
                    info.add( place, activity( place ) );
            }
            else
                for( int32 left = 0; left < info.idxArr.size(); ++left )
                    info.set( int32( number ), left, activity( info.idxArr[left] ) );
            info.finish( int32( number ), scanner );
            search.found[int32( i )] = info.bestPos;
            search.activities[int32( i )] = info.score();
        }
    }
}

void vbf_AdvancedLocalScanDetector::constrainShape( egp_SpatialGraph& graphA ) const
{
    const auto& shapes = pcaMapE.object<ebs_ObjectSet>();
    // The numbers are keys of the shape model: 2 is its graph, 516 the mean shape, 515 the matrix
    // of eigenvectors.
    const egp_SpatialGraph model( *shapes.object( 2 ) );
    const ets_FloatVec mean( *shapes.object( 516 ) );
    const ets_FloatMat eigenMat( *shapes.object( 515 ) );
    // The graph is both input and output.
    egp_constrainShape( graphA, model, mean, eigenMat, dimPcaSubSpaceE, graphA );
}
