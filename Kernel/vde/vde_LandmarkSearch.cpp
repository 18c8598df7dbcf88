/*
 * A search starts with open, which warps the image into an upright window and predicts where the
 * landmarks lie in it. The caller then looks around these places and fills in found, activities
 * and isFound, for the last of which findByActivity can be used. From them close bends the model
 * and takes it back into the image, after which pose can read the roll. The remaining functions
 * work on the models' landmark lists: they check sizes, rate activities, drop marked entries, and
 * read or write the text form.
 */
#include "vde_LandmarkSearch.h"

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"
#include "ebs_Sort.h"
#include "egp_GraphMerger.h"
#include "eim_Warp.h"
#include "vde_Pose.h"

void vde_checkScan( ebs_Fields& f, int32 widthA, int32 heightA )
{
    const auto isSide = []( int32 sideA ) { return sideA >= 0 && sideA <= 128; };
    f.check( isSide( widthA ) && isSide( heightA ), "a landmark is searched in at most 128 x 128 places" );
}

void vde_LandmarkSearch::open( const vde_LandmarkModel& modelA, const eim_ByteImage& imageA,
                               const egp_SpatialGraph& inGraphA, const ets_Float2DVec& reachA )
{
    const auto& refGraph = modelA.refGraph.object<egp_SpatialGraph>();
    // A rigid fit first brings the rough graph into the frame of the model. The RBF map then takes
    // up what still differs between the two, and carries the scan positions and the model's nodes
    // to where the rough graph suggests them.
    altE = egp_alt2D( inGraphA, refGraph, ets_RIGID_MIRROR );
    graphE = inGraphA;
    graphE.map( altE );
    egp_initRBFMap2D( refGraph, graphE, mapE, ets_RIGID_MIRROR, ege_RBF_LINEAR );
    mapE.map( modelA.scanPositions, predicted );
    graphE = refGraph;
    graphE.map( mapE );

    ets_FloatRect box = predicted.boundingBox();
    // One pixel more than the reach leaves room for rounding at the border. With a reach of 7, the
    // leftmost landmark lies at x = 8 in the window.
    const ets_Float2DVec margin( reachA.x + 1, reachA.y + 1 );
    box.vecMin -= margin;
    box.vecMax += margin;
    // Predicted places, model and altE must all get this shift, or they would no longer speak of
    // the same window. The warp below already needs the shifted altE.
    const ets_Float2DVec toWindow( -box.vecMin.x, -box.vecMin.y );
    predicted.translate( toWindow );
    graphE.translate( toWindow );
    altE.vec += toWindow;
    const int32 width = ebs_toInt32( box.width() ), height = ebs_toInt32( box.height() );
    // The product is taken in 64 bits, as two large sides would overflow 32. A window of 4096 x
    // 4096 is just allowed.
    if( int64( width ) * height > 1 << 24 )
        ert_raiseError( "vde_LandmarkSearch: the landmarks lie too far apart for a window (%i x %i pixels)", width,
                        height );
    eim_filterWarp( window, imageA, altE, width, height, warpBufferE, modelA.warpScaleThreshold,
                    modelA.interpolatedWarping );

    // A landmark that the search does not touch stays at its predicted place with activity 0 and
    // not found. As findByActivity accepts 0, a search that relies on it has to set a negative
    // activity for what it misses.
    reachE = reachA;
    found = predicted;
    activities.size( predicted.size() );
    activities.fill( 0 );
    isFound.size( predicted.size() );
    isFound.fill( false );
}

ets_IntRect vde_LandmarkSearch::region( int32 indexA ) const
{
    const ets_Float2DVec& center = predicted[indexA];
    return { ebs_round( center.x - reachE.x ), ebs_round( center.y - reachE.y ), ebs_round( center.x + reachE.x ),
             ebs_round( center.y + reachE.y ) };
}

ebs_IntArr vde_LandmarkSearch::outliers( float distanceA ) const
{
    // Written as a negation so that NaN gives no outliers either.
    if( !( distanceA > 0 ) )
        return {};
    // All landmarks take part in this fit, including the outliers themselves, which pull it a
    // little towards them. What is left after the common motion is compared squared, to save the
    // root.
    const ets_Float2DAlt common = predicted.alt( found, ets_RIGID_MIRROR );
    ebs_IntArr indices;
    for( int32 i = 0; i < found.size(); ++i )
        if( ets_float2DVecDiff( found[i], common.apply( predicted[i] ) ).sqrNorm() > distanceA * distanceA )
            indices.append( i );
    return indices;
}

void vde_LandmarkSearch::findByActivity( float outlierDistanceA )
{
    // This comes first, so that the loop below sees the -1 and marks the outliers as not found.
    for( const int32 i : outliers( outlierDistanceA ) )
        activities[i] = -1;
    for( int32 i = 0; i < found.size(); ++i )
        isFound[i] = activities[i] >= 0;
}

void vde_LandmarkSearch::close( const vde_LandmarkModel& modelA, const egp_SpatialGraph& inGraphA,
                                egp_SpatialGraph& outGraphA, const char* signatureA )
{
    ebs_FloatArr sorted;
    const ebs_IntArr order = sorted.sortIndex( activities, ebs_DESCENDING );
    ege_Cluster2D from, to;
    for( int32 rank = 0; rank < order.size(); ++rank )
    {
        const int32 i = order[rank];
        // The strongest come first. Of 5 landmarks, ranks 0 and 1 are used even if not found; from
        // rank 2 on the first one not found ends the loop. After findByActivity none behind it is
        // found either. With resetUndetectedPositions all take part, and those not found hold the
        // model at their predicted places.
        if( !isFound[i] && !modelA.resetUndetectedPositions && rank >= order.size() / 2 )
            break;
        from.append( predicted[i] );
        to.append( !isFound[i] && modelA.resetUndetectedPositions ? predicted[i] : found[i] );
    }
    // The map from open is reused with new points, now from predicted to found places within the
    // window.
    mapE.srcCluster( from, true );
    mapE.dstCluster( to, true );
    graphE.map( mapE );
    // A copy is inverted, so altE itself stays. graphE is in image coordinates from here on, so
    // another close needs another open first.
    graphE.map( ets_Float2DAlt( altE ).invert() );

    // Input nodes are in image coordinates, so they join only after the way back. They are read
    // before outGraphA is written, as both may be the same graph.
    for( int32 i = 0; modelA.keepInputNodes && i < inGraphA.nodeCount(); ++i )
        if( graphE.nodeIndex( inGraphA.node( i ).id ) < 0 )
            graphE.addNode() = inGraphA.node( i );

    if( !modelA.shapeMap )
    {
        outGraphA = graphE;
        return;
    }
    const auto* const shapeMap = modelA.shapeMap.as<egp_SpatialMap>();
    if( !shapeMap )
        ert_raiseError( "%s:\nwrong shape map attached (%s)", signatureA, modelA.shapeMap.get()->classId().name() );
    shapeMap->map( graphE, outGraphA );
}

ets_Float3DMat vde_LandmarkSearch::pose( const vde_LandmarkModel& modelA, const ets_Float3DVec& modelPoseA ) const
{
    const ets_Float2DMat turn = egp_alt2D( modelA.refGraph.object<egp_SpatialGraph>(), graphE, ets_RIGID_MIRROR ).mat;
    // Scale cancels out, as both arguments carry it. A roll of 0.3 radians adds about 17.2 degrees
    // to the model's z angle.
    const double roll = std::atan2( -turn.xy, turn.yy ); // by the way from top to bottom, which a mirror leaves alone
    return vde_poseMat( { modelPoseA.x, modelPoseA.y, modelPoseA.z + float( roll * 180 / M_PI ) }, 0 );
}

float vde_foundRatio( const ebs_FloatArr& activitiesA )
{
    int32 count = 0;
    double sum = 0;
    for( const float activity : activitiesA )
        if( activity >= 0 )
        {
            sum += activity;
            ++count;
        }
    // Activities 0.5, -1, 0.25 and -1 give a count of 2 and a mean of 0.375, so ( 2 - 1 + 0.375 )
    // / 4 = 0.344. With none found, the mean of 1 makes the numerator 0 - 1 + 1 = 0.
    const double mean = count ? sum / count : 1;
    return activitiesA.size() ? float( ( count - 1 + mean ) / activitiesA.size() ) : 0;
}

// The elements of a list or of a collection at some places.
static void select( ebs_StringList& listA, const ebs_IntArr& indicesA )
{
    ebs_StringList selected;
    for( const int32 index : indicesA )
        selected.append( listA[index] );
    listA = selected;
}
static ebs_ObjectArr selected( const ebs_ObjectCollection& collectionA, const ebs_IntArr& indicesA )
{
    ebs_ObjectArr arr;
    arr.select( collectionA, indicesA, ebs_SHARE );
    return arr;
}

void vde_pruneLandmarks( const ebs_StringList& featureTagsA, ege_Cluster2D& positionsA, ebs_ObjectRef& featureArrA,
                         std::initializer_list<ebs_StringList*> listsA )
{
    ebs_IntArr kept;
    for( int32 i = 0; i < featureTagsA.size(); ++i )
        if( featureTagsA[i] != "-" )
            kept.append( i );
    // Without a mark nothing is touched or rebuilt.
    if( kept.size() == featureTagsA.size() )
        return;

    if( const auto* const features = featureArrA.as<ebs_ObjectCollection>() )
    {
        ebs_ObjectArr rest;
        // The first element decides for all: if it is a collection, each of the others must be one
        // too, and the same indices are taken from every level.
        if( features->size() && ebs_as<ebs_ObjectCollection>( features->at( 0 ) ) )
            for( int32 level = 0; level < features->size(); ++level )
                rest.append() = selected( *ebs_as<ebs_ObjectCollection>( features->at( level ) ), kept );
        else
            rest = selected( *features, kept );
        featureArrA = rest;
    }
    ege_Cluster2D positions;
    for( const int32 index : kept )
        positions.append( positionsA[index] );
    positionsA = positions;
    // The tags may be among these lists themselves; that does no harm, as kept is complete by now.
    for( ebs_StringList* const list : listsA )
        select( *list, kept );
}

static void landmarkLine( ebs_Fields& f, int32 indexA, ege_Cluster2D& positionsA,
                          std::initializer_list<ebs_StringList*> listsA )
{
    // The same calls read and write, so the entry at the index has to exist in both cases.
    for( ebs_StringList* const list : listsA )
    {
        f.value( ( *list )[indexA] );
        f.word( " " );
    }
    f.value( positionsA[indexA] );
    f.line( "" );
}

void vde_landmarkLines( ebs_Fields& f, ege_Cluster2D& positionsA, std::initializer_list<ebs_StringList*> listsA )
{
    int32 count = positionsA.size();
    // Text comes in two forms: a count followed by that many lines, or lines up to an end word.
    // Writing uses the count.
    const bool endsByWord = f.reading() && f.in().accept( "scan nodes:" );
    if( !endsByWord )
        f( "nodes = ", count );
    if( !f.reading() )
    {
        for( int32 i = 0; i < count; ++i )
            landmarkLine( f, i, positionsA, listsA );
        return;
    }
    positionsA.free();
    for( ebs_StringList* const list : listsA )
        list->clear();
    for( int32 i = 0; endsByWord ? !f.in().accept( "end_of_nodes" ) : i < count; ++i )
    {
        // Blank entries are made first for landmarkLine to fill in.
        positionsA.append( ets_Float2DVec() );
        for( ebs_StringList* const list : listsA )
            list->append( "" );
        landmarkLine( f, i, positionsA, listsA );
    }
}
