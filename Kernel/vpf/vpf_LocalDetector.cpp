#include "vpf_LocalDetector.h"

#include "ebs_Fields.h"
#include "ebs_ObjectList.h"
#include "ebs_ObjectSet.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_EigenShapeMap.h"

// There may be several lists of features, each with one for each landmark; only a list can be used.
static bool areFeatures( const ebs_ObjectCollection& featuresA, int32 countA )
{
    if( featuresA.size() == 0 || !ebs_as<ebs_ObjectCollection>( featuresA.at( 0 ) ) )
        return featuresA.size() == countA;
    for( int32 i = 0; i < featuresA.size(); ++i )
    {
        const auto* const level = ebs_as<ebs_ObjectCollection>( featuresA.at( i ) );
        if( !level || level->size() != countA )
            return false;
    }
    return true;
}

void vpf_LocalDetector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103 );
    const bool isJoined = f.text() && f.reading() && ebs_ObjectList::record().isNext( f.in() );
    if( isJoined )
    {
        ebs_ObjectList detectors;
        f.value( detectors );
        create( detectors );
    }
    else
    {
        f( "patch width =          ", patchWidthE );
        f( "patch height =         ", patchHeightE );
        f( "scan width =           ", scanWidthE );
        f( "scan height =          ", scanHeightE );
        f( "interpolated warping = ", modelE.interpolatedWarping );
        f( "warp scale threshold = ", modelE.warpScaleThreshold );
        f( "ref graph =         ", modelE.refGraph );
        if( !f.text() )
            f.value( modelE.scanPositions );
        f( "feature arr =       ", featureArrE );
        f( "outlier distance =  ", outlierDistanceE );
        if( version < 102 )
            oldShapeMap( f );
        else
            f( "shape map =         ", modelE.shapeMap );
        if( f.text() )
            vde_landmarkLines( f, modelE.scanPositions, { &featureTagListE, &labelListE, &secondLabelListE } );
        else
            for( ebs_StringList* const list : { &labelListE, &featureTagListE, &secondLabelListE } )
                f.value( *list );
    }
    f( "weighted position =          ", weightedPositionE );
    f( "reset undetected positions = ", modelE.resetUndetectedPositions );
    f( "keep input nodes =           ", modelE.keepInputNodes );
    if( version > 100 )
    {
        f( "compact features =           ", compactFeaturesE );
        f( "min contrast =               ", minContrastE );
    }
    if( isJoined )
        f( "shape map =", modelE.shapeMap );
    if( version > 102 )
        f( "ref pose =                   ", refPoseE );
    if( !f.reading() )
        return;

    const int32 count = modelE.scanPositions.size();
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    f.check( patchWidthE >= 0 && patchHeightE >= 0, "a size is below 0" );
    vde_checkScan( f, scanWidthE, scanHeightE );
    f.check( featureTagListE.size() == count && labelListE.size() == count && secondLabelListE.size() == count,
             "each landmark has its tags" );
    f.check( !features || areFeatures( *features, count ), "each landmark has a feature" );
    prune();
}

// Old data hold the shapes as objects with known numbers.
void vpf_LocalDetector::oldShapeMap( ebs_Fields& f )
{
    ebs_ObjectRef pcaMap;
    int32 subDim = 0;
    f( "pca map =", pcaMap );
    f( "dim pca sub space =", subDim );
    modelE.shapeMap.release();
    if( !pcaMap )
        return;
    const auto& shapes = pcaMap.object<ebs_ObjectSet>();
    vpf_EigenShapeMap map;
    map.eigenMat = *shapes.object( 515 );
    map.avg = *shapes.object( 516 );
    map.refGraph = *shapes.object( 2 );
    map.subDim = subDim;
    modelE.shapeMap = map;
}

void vpf_LocalDetector::prune()
{
    vde_pruneLandmarks( featureTagListE, modelE.scanPositions, featureArrE,
                        { &featureTagListE, &labelListE, &secondLabelListE } );
    featuresE.clear();
}

bool vpf_LocalDetector::convert( const ebs_Object& objectA )
{
    const auto* const detectors = ebs_as<ebs_ObjectCollection>( &objectA );
    if( detectors )
        create( *detectors );
    return detectors;
}

void vpf_LocalDetector::create( const ebs_ObjectCollection& detectorArrA )
{
    const char* const signature = "void vpf_LocalDetector::create( const ebs_ObjectCollection& detectorArrE ) const";
    if( detectorArrA.size() == 0 )
        ert_raiseError( "%s:\narray is empty", signature );
    vpf_LocalDetector joined;
    for( int32 i = 0; i < detectorArrA.size(); ++i )
    {
        const auto* const detector = ebs_as<vpf_LocalDetector>( detectorArrA.at( i ) );
        if( !detector )
            ert_raiseError( "%s:\ninvalid detector in array (%s)", signature, detectorArrA.classId( i ).name() );
        if( i )
            joined.merge( *detector );
        else
            joined = *detector;
    }
    *this = joined;
    prune();
}

void vpf_LocalDetector::merge( const vde_LocalDetector& detectorA )
{
    const char* const signature = "void vpf_LocalDetector::merge( const vde_LocalDetector& detectorA )";
    const auto* const other = ebs_as<vpf_LocalDetector>( &detectorA );
    if( !other )
        ert_raiseError( "%s:\nIncorrect detector (%s)", signature, detectorA.classId().name() );
    const struct
    {
        bool isEqual;
        const char* name;
    } settings[] = { { patchWidthE == other->patchWidthE, "patchWidthE" },
                     { patchHeightE == other->patchHeightE, "patchHeightE" },
                     { scanWidthE == other->scanWidthE, "scanWidthE" },
                     { scanHeightE == other->scanHeightE, "scanHeightE" },
                     { modelE.interpolatedWarping == other->modelE.interpolatedWarping, "interpolatedWarpingE" },
                     { modelE.warpScaleThreshold == other->modelE.warpScaleThreshold, "warpScaleThresholdE" } };
    for( const auto& setting : settings )
        if( !setting.isEqual )
            ert_raiseError( "%s:\n%s differs", signature, setting.name );

    ebs_ObjectArr features;
    for( const vpf_LocalDetector* const detector : { const_cast<const vpf_LocalDetector*>( this ), other } )
        if( const auto* const arr = detector->featureArrE.as<ebs_ObjectCollection>() )
            for( int32 i = 0; i < arr->size(); ++i )
                features.append() = *arr->at( i );
    featureArrE = features;
    modelE.scanPositions.append( other->modelE.scanPositions );
    labelListE.append( other->labelListE );
    featureTagListE.append( other->featureTagListE );
    secondLabelListE.append( other->secondLabelListE );
    featuresE.clear();
}

const ert_TmplArr<const vpf_Feature*>& vpf_LocalDetector::features() const
{
    if( featuresE->isReady )
        return featuresE->arr;
    const char* const signature = "void vpf_LocalDetector::init() const";
    if( featureArrE && !featureArrE.as<ebs_ObjectCollection>() )
        ert_raiseError( "%s:\nfeatureArrE contains wrong object (%s)", signature, featureArrE.get()->classId().name() );
    if( compactFeaturesE && minContrastE < 1 )
        ert_raiseError( "%s:\nUse of compact features but minContrastE < 1.0When using compact features keep the "
                        "contrast limit at or above 1.0 to avoid overflow",
                        signature );

    if( compactFeaturesE )
        vpf_compactFeatures( featuresE->compact = featureArrE );
    const auto* const features = ( compactFeaturesE ? featuresE->compact : featureArrE ).as<ebs_ObjectCollection>();
    featuresE->arr.size( 0 );
    for( int32 i = 0; i < modelE.scanPositions.size(); ++i )
    {
        const ebs_Object* object = features && i < features->size() ? features->at( i ) : nullptr;
        const auto* const feature = ebs_as<vpf_Feature>( object );
        if( !feature || feature->patchWidth() > patchWidthE || feature->patchHeight() > patchHeightE )
            ert_raiseError( "%s:\nlandmark %i has no feature that fits the patch", signature, i );
        featuresE->arr.append( feature );
    }
    featuresE->isReady = true;
    return featuresE->arr;
}

float vpf_LocalDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                                  egp_SpatialGraph& outGraphA ) const
{
    const auto& features = this->features();
    vde_LandmarkSearch& search = workE->search;
    search.open(
        modelE, imageA, inGraphA,
        { ( float( patchWidthE ) + float( scanWidthE ) ) / 2, ( float( patchHeightE ) + float( scanHeightE ) ) / 2 } );
    workE->scanner.setPatchSize( patchWidthE, patchHeightE );
    workE->scanner.setImage( search.window );
    for( int32 i = 0; i < features.size(); ++i )
        scan( i, *features[i] );
    search.findByActivity( outlierDistanceE );

    search.close( modelE, inGraphA, outGraphA,
                  "float vpf_LocalDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA, "
                  "egp_SpatialGraph& outGraphA ) const" );
    outGraphA.principalMat = search.pose( modelE, refPoseE );
    return vde_foundRatio( search.activities );
}

// Looks for one landmark.
void vpf_LocalDetector::scan( int32 indexA, const vpf_Feature& featureA ) const
{
    vde_LandmarkSearch& search = workE->search;
    vpf_LocalScanner& scanner = workE->scanner;
    scanner.setRegion( search.region( indexA ) );
    const float contrast = float( patchWidthE * patchHeightE ) * minContrastE, limit = contrast * contrast;

    float best = -std::numeric_limits<float>::max(), sum = 0;
    ets_Float2DVec bestPlace, weightedPlace;
    do
    {
        const auto activity = float( ebs_tanhHalf( 0.01 * scanner.evaluate( featureA, limit ) ) );
        const ets_Float2DVec place( scanner.position() );
        if( activity > 0 )
        {
            sum += activity;
            weightedPlace += ets_Float2DVec( place ) *= activity;
        }
        if( activity > best )
        {
            best = activity;
            bestPlace = place;
        }
    } while( scanner.next( 1 ) );

    search.found[indexA] = sum > 0 && weightedPositionE ? weightedPlace *= 1 / sum : bestPlace;
    search.found[indexA] += { float( patchWidthE ) / 2, float( patchHeightE ) / 2 }; // from its corner to its centre
    search.activities[indexA] = sum > 0 ? sum : best;
}
