/*
 * Moves a patch over a window around the predicted place of each landmark, asks the cascade of
 * that landmark at each stop and takes the weighted mean of the stops as the place found. fields()
 * loads tags, positions and features, which belong together by index. process() opens the search,
 * calls scan() for each index, drops outliers and closes the search into the output graph. Though
 * const, process() writes to workE, and actArr() shows what the last call left there.
 */
#include "vlf_LocalDetector.h"

#include "ebs_Fields.h"
#include "ebs_ObjectList.h"

void vlf_LocalDetector::fields( ebs_Fields& f )
{
    // Data of version 100 lack the stride and the threshold, so a new object keeps 1 and 0 for
    // them. Then reach in scan() is 0 and each place of the window is looked at once.
    const int32 version = f.version( record(), 101 );
    f( "patch size =           ", patchSizeE );
    f( "scan width =           ", scanWidthE );
    f( "scan height =          ", scanHeightE );
    if( version > 100 )
    {
        f( "stride =               ", strideE );
        f( "dense conf thr =       ", denseConfThrE );
    }
    f( "interpolated warping = ", modelE.interpolatedWarping );
    f( "warp scale threshold = ", modelE.warpScaleThreshold );
    f( "ref graph =         ", modelE.refGraph );
    if( nodeLines( f ) )
        f( "feature arr =       ", featureArrE );
    f( "stage base = ", stageBaseE );
    f( "outlier distance =  ", outlierDistanceE );
    // In text the tags stand in the node lines. Other data have them here, behind the outlier
    // distance, and moving this line would break the reading of what is already stored.
    if( !f.text() )
        f.value( tagListE );
    f( "reset undetected positions = ", modelE.resetUndetectedPositions );
    f( "keep input nodes =           ", modelE.keepInputNodes );
    f( "specs =     ", specsE );
    f( "shape map = ", modelE.shapeMap );

    const int32 count = modelE.scanPositions.size();
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    // scan() adds strideE to its loop counters, so with 0 it would never end.
    f.check( patchSizeE.width >= 0 && patchSizeE.height >= 0 && strideE > 0, "a size is below 0" );
    vde_checkScan( f, scanWidthE, scanHeightE );
    // process() and feature() use one index for all three lists, hence the equal sizes. A missing
    // feature list passes here, but process() raises an error as soon as there is a landmark.
    f.check( tagListE.size() == count && ( !features || features->size() == count ),
             "each landmark has a tag and a feature" );
}

// False when the features were among the nodes, or when there are neither.
bool vlf_LocalDetector::nodeLines( ebs_Fields& f )
{
    if( !f.text() )
    {
        f.value( modelE.scanPositions );
        return true;
    }
    if( !f.reading() )
    {
        f.line( "scan nodes:" );
        for( int32 i = 0; i < tagListE.size(); ++i )
        {
            f.value( tagListE[i] );
            f.word( " " );
            f.value( modelE.scanPositions[i] );
            f.line( "" );
        }
        f.line( "end_of_nodes" );
        return true;
    }
    const bool withFeatures = f.in().accept( "scan data:" );
    if( !withFeatures && !f.in().accept( "scan nodes:" ) )
        return false;
    tagListE.clear();
    modelE.scanPositions.free();
    ebs_ObjectList features;
    while( !f.in().accept( withFeatures ? "end_of_data" : "end_of_nodes" ) )
    {
        ebs_String tag;
        ets_Float2DVec position;
        f.value( tag );
        f.value( position );
        tagListE.append( tag );
        modelE.scanPositions.append( position );
        // An entry is appended even for a node that names no feature, which keeps the list in step
        // with the tags. The tag has to be in tagListE by now, since readFeature() looks up the
        // last one.
        if( withFeatures )
            readFeature( f.in(), features.append() );
    }
    if( withFeatures )
        featureArrE = features;
    return !withFeatures;
}

// The feature of the last node, or that which another detector has for it.
void vlf_LocalDetector::readFeature( esm_InStream& inA, ebs_ObjectRef& featureA )
{
    if( !inA.accept( "feature =" ) )
        return;
    featureA.read( inA );
    // A whole detector may stand in the place of a feature: if the last tag is "n3", its feature
    // for "n3" is taken, and an error is raised if it has none.
    if( const auto* const detector = featureA.as<vlf_LocalDetector>() )
        featureA = ebs_ObjectRef( detector->feature( tagListE[tagListE.size() - 1] ) );
}

const vlf_Feature& vlf_LocalDetector::feature( const ebs_String& tagA ) const
{
    const char* const signature = "const vlf_Feature& vlf_LocalDetector::feature( const ebs_String& tagA ) const";
    int32 index = 0;
    // If a tag occurs twice, the first one counts.
    while( index < tagListE.size() && !ebs_strEqual( tagListE[index].text(), tagA.text() ) )
        ++index;
    if( index == tagListE.size() )
        ert_raiseError( "%s:\ncould not find tag '%s'", signature, tagA.text() );
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    if( !features )
        ert_raiseError( "%s:\nno features specified", signature );
    const auto* const feature = index < features->size() ? ebs_as<vlf_Feature>( features->at( index ) ) : nullptr;
    if( !feature )
        ert_raiseError( "%s:\nno feature for tag '%s' available", signature, tagA.text() );
    return *feature;
}

const vlf_Specs& vlf_LocalDetector::specs() const
{
    if( specsE )
        return specsE.object<vlf_Specs>();
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    const auto* const first = features && features->size() ? ebs_as<vlf_Feature>( features->at( 0 ) ) : nullptr;
    if( !first )
        ert_raiseError( "%s:\ndetector has no features", "const vlf_Specs& vlf_LocalDetector::specs() const" );
    return first->specs();
}

float vlf_LocalDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                                  egp_SpatialGraph& outGraphA ) const
{
    const char* const initSignature = "void vlf_LocalDetector::init() const";
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    if( featureArrE && !features )
        ert_raiseError( "%s:\nfeatureArrE contains wrong object (%s)", initSignature,
                        featureArrE.get()->classId().name() );
    const int32 count = modelE.scanPositions.size();
    vde_LandmarkSearch& search = workE->search;
    // With a patch of 20 and a scan width of 14 the moving patch covers 17 pixels on each side of
    // the predicted place, which is the extent passed here.
    search.open( modelE, imageA, inGraphA,
                 { float( patchSizeE.width + scanWidthE ) / 2, float( patchSizeE.height + scanHeightE ) / 2 } );
    workE->patch.attach( search.window, workE->sums, workE->squares );
    workE->patch.width = patchSizeE.width;
    workE->patch.height = patchSizeE.height;
    for( int32 i = 0; i < count; ++i )
    {
        const auto* const feature = features ? ebs_as<vlf_Feature>( features->at( i ) ) : nullptr;
        if( !feature )
            ert_raiseError( "%s:\nlandmark %i has no feature", initSignature, i );
        scan( i, *feature );
    }
    // An outlier loses its flag but keeps its activity, so actArr() still reports it while the sum
    // below leaves it out.
    for( const int32 i : search.outliers( outlierDistanceE ) )
        search.isFound[i] = false;

    // The sum is divided by the number of all landmarks, so those not found lower the result:
    // activities of 500 for two out of four give a mean of 250 and an argument of 0.5.
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        if( search.isFound[i] )
            sum += search.activities[i];
    search.close( modelE, inGraphA, outGraphA,
                  "float vlf_LocalDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA, "
                  "egp_SpatialGraph& outGraphA ) const" );
    // Set after close(), which also gets outGraphA. refPose() goes through specs(), so own specs
    // or a first feature are needed even when there are no landmarks.
    outGraphA.principalMat = search.pose( modelE, { refPose().x, refPose().y, 0 } );
    return count ? float( ebs_tanhHalf( sum / float( count ) * 0.002f ) ) : 0;
}

// Looks for one landmark.
void vlf_LocalDetector::scan( int32 indexA, const vlf_Feature& featureA ) const
{
    vde_LandmarkSearch& search = workE->search;
    vlf_Patch patch = workE->patch;
    const int32 stages = featureA.activeStages();
    float sum = 0;
    ets_Float2DVec place;
    // Each place looked at adds its weight to the mean, even where evaluate() returns -1. One
    // place with another result is enough to mark the landmark as found.
    const auto score = [&]( int32 xA, int32 yA )
    {
        patch.moveTo( xA, yA );
        vlf_Opinion opinion = vlf_Feature::unjudged();
        if( featureA.evaluate( patch, opinion ) != -1 )
            search.isFound[indexA] = true;
        const float weight = opinion.weight( stages, stageBaseE );
        place += { weight * float( xA ), weight * float( yA ) };
        sum += weight;
        return opinion.score();
    };

    const ets_Float2DVec center = search.predicted[indexA];
    const int32 left = ebs_round( center.x - float( patch.width + scanWidthE ) / 2 );
    const int32 top = ebs_round( center.y - float( patch.height + scanHeightE ) / 2 );
    // Stride 3 gives a reach of 1: with a scan width of 14 the coarse stops are left + 1, 4, 7, 10
    // and 13, and their neighbours fill in the rest from left to left + 14. The limits at the
    // image border are drawn in by reach so that the neighbours stay inside, too.
    const int32 reach = strideE / 2;
    const int32 right = std::min( left + scanWidthE, patch.imgWidth - patch.width - reach );
    const int32 bottom = std::min( top + scanHeightE, patch.imgHeight - patch.height - reach );
    // The score of a neighbour is not compared with the threshold, so a dense area does not spread
    // beyond its coarse stop.
    for( int32 y = std::max( top, 0 ) + reach; y <= bottom; y += strideE )
        for( int32 x = std::max( left, 0 ) + reach; x <= right; x += strideE )
            if( score( x, y ) > denseConfThrE )
                for( int32 dy = -reach; dy <= reach; ++dy )
                    for( int32 dx = -reach; dx <= reach; ++dx )
                        if( dx || dy )
                            score( x + dx, y + dy );

    search.activities[indexA] = sum;
    // Without weight nothing is divided and the entry in found stays as it was. Otherwise half a
    // patch leads from the mean corner to the centre: weights of 1 at x = 10 and 3 at x = 14 give
    // 13, and with a patch of 20 the landmark lies at 23.
    if( sum > 1e-10f )
        search.found[indexA] =
            ets_float2DVecSum( place *= 1 / sum, { float( patch.width ) / 2, float( patch.height ) / 2 } );
}
