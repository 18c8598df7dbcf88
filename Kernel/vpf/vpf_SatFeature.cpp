/*
 * Searches one scale for a view with a main feature and, if there is one, a pre-feature. scanScale
 * gets the classifiers turned for the roll range from sectors, scans with each, merges the hits
 * and may refine their roll. The turned classifiers are cached for the last range, so a method
 * that changes the features has to clear sectorsE.
 */
#include "vpf_SatFeature.h"

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_RollEstimator.h"
#include "vpf_RollSectors.h"
#include "vpf_SatDetector.h"
#include "vpf_ViewScan.h"

// Models may name a detector where they mean its landmarks.
static void unwrapGraph( ebs_ObjectRef& refA )
{
    // An empty reference stays as it is, since landmarks are optional.
    if( const auto* const detector = refA.as<vpf_SatDetector>() )
        refA = ebs_ObjectRef( detector->refGraph() );
    else if( refA && !refA.as<egp_SpatialGraph>() )
        ert_raiseError( "%s:\nreading feature object (%s)",
                        "void vpf_SatFeature_readGraph( esm_InStream& inA, ebs_ObjectRef& refA )",
                        refA.get()->classId().name() );
}
void vpf_SatFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "pre scan stride =   ", preScanStride );
    f( "pre scan activity = ", preScanActivity );
    f( "graph ref =         ", graphRef );
    f( "pre feature ref =   ", preFeatureRef );
    f( "main feature ref =  ", mainFeatureRef );
    // Version 100 has no estimator; reading it leaves rollEstimatorRef alone.
    if( version > 100 )
        f( "roll estimator ref = ", rollEstimatorRef );
    // What follows converts and checks what was just read, so writing ends here.
    if( !f.reading() )
        return;
    if( f.text() )
    {
        unwrapGraph( graphRef );
        for( ebs_ObjectRef* const ref : { &preFeatureRef, &mainFeatureRef } )
            vpf_unwrapFeature<vpf_SatDetector>(
                *ref, "void vpf_SatFeature_readFeature( esm_InStream& inA, ebs_ObjectRef& refA )" );
    }
    if( preScanStride > 1 && !preFeatureRef )
        ert_raiseError( "%s:\npreScanStrideE > 1 but no pre feature attached",
                        "esm_InStream& vpf_SatFeature::read( esm_InStream& inA )" );
}

int32 vpf_SatFeature::patchWidth() const
{
    // In a collection the first feature speaks for the size of all.
    return vpf_mainFeature( mainFeatureRef, "int32 vpf_SatFeature::patchWidth() const" ).patchWidth();
}
int32 vpf_SatFeature::patchHeight() const
{
    return vpf_mainFeature( mainFeatureRef, "int32 vpf_SatFeature::patchHeight() const" ).patchHeight();
}

const egp_SpatialGraph& vpf_SatFeature::graph() const
{
    if( !graphRef )
        ert_raiseError( "%s:\nno graph available", "const egp_SpatialGraph& vpf_SatFeature::graph() const" );
    return graphRef.object<egp_SpatialGraph>();
}

int32 vpf_SatFeature::rollFeatures() const
{
    if( !mainFeatureRef )
        ert_raiseError( "%s:\nno main feature attached", "int32 vpf_SatFeature::rollFeatures() const" );
    // A single feature gives 0, which means no regard to roll; a collection of one gives 1 and is
    // searched at four angles.
    const auto* const collection = mainFeatureRef.as<ebs_ObjectCollection>();
    return collection ? collection->size() : 0;
}

float vpf_SatFeature::activity( const uint8*, int32, float, float ) const
{
    ert_raiseError( "%s:\nfunction is not implemented",
                    "float vpf_SatFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float "
                    "invDevA ) const" );
}

const std::vector<vpf_SatFeature::Sector>& vpf_SatFeature::sectors( float rollStartA, float rollWidthA ) const
{
    auto& [rollStart, rollWidth, sectors] = *sectorsE;
    // Empty means not made yet, so the stored range counts only when there are sectors.
    if( !sectors.empty() && rollStart == rollStartA && rollWidth == rollWidthA )
        return sectors;
    rollStart = rollStartA;
    rollWidth = rollWidthA;
    sectors.clear();
    const auto turned = []( const ebs_ObjectRef& refA, const vpf_RollSector& sectorA )
    {
        const auto* const features = refA.as<ebs_ObjectCollection>();
        // vpf_turned fails on null, but a missing pre-feature is allowed and has to come out as an
        // empty pointer.
        if( !refA )
            return vpf_FeaturePtr();
        // A single pre-feature serves all sectors and is turned by quarters only: with 3 main
        // features, the sector at 150 degrees has main feature 2 and the pre-feature, both turned
        // once. A collection that is too short ends in the error of vpf_turned.
        const bool isThere = features && sectorA.index < features->size();
        return vpf_turned( isThere ? features->objectPtr( sectorA.index ) : refA.pointer(), sectorA.quarter );
    };
    if( rollFeatures() > 0 )
        for( const vpf_RollSector& sector : vpf_rollSectors( rollFeatures(), rollStart, rollWidth ) )
            sectors.push_back( { sector.angle, turned( mainFeatureRef, sector ), turned( preFeatureRef, sector ) } );
    else if( rollStart != 0 || rollWidth != 0 )
        ert_raiseError( "%s:\nSatFeature is not configured for roll handling", "void vpf_SatFeature::init() const" );
    else
        sectors.push_back( { 0, turned( mainFeatureRef, {} ), turned( preFeatureRef, {} ) } );
    return sectors;
}

void vpf_SatFeature::scanScale( const vpf_SatScanner& scannerA, float rollStartA, float rollWidthA, float overlapThrA,
                                float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA ) const
{
    // Hits are those of this scale alone, while bestA is kept from call to call.
    hitsA.size( 0 );
    for( const Sector& sector : sectors( rollStartA, rollWidthA ) )
    {
        vpf_View view = { sector.main, {}, 1 };
        view.info.roll = sector.angle;
        vpf_scanViews( scannerA, { sector.pre, preScanStride, preScanActivity }, { view }, minVarA, hitsA, bestA );
    }
    // Merged over all sectors, as neighbouring angles may find the same head. Doing this before
    // the refinement spares the estimator the hits that vanish.
    hitsA.suppressOverlaps( overlapThrA, patchWidth(), patchHeight() );
    // The range handed over is one sector wide, 30 degrees for 3 features, as the sector already
    // tells the rough roll.
    if( rollEstimatorRef && rollFeatures() > 0 )
        vpf_refineRolls( scannerA, rollEstimatorRef.object<vpf_RollEstimator>(), float( 90.0 / rollFeatures() ),
                         hitsA );
}

void vpf_SatFeature::compactFeatures()
{
    vpf_compactFeatures( preFeatureRef );
    vpf_compactFeatures( mainFeatureRef );
    // The cached sectors still point to the features from before.
    sectorsE.clear();
}

void vpf_SatFeature::mirrorX()
{
    if( !mainFeatureRef )
        ert_raiseError( "vpf_SatFeature::mirrorX(): no main feature" );
    const int32 width = patchWidth();
    // With 3 features, the one at 30 degrees knows -30 once mirrored, and 60 after a quarter to
    // the right. That is the place of feature 2, so vpf_mirrorSectors then swaps 1 and 2. The one
    // at 0 needs no turn.
    const auto mirror = []( ebs_ObjectRef& refA, bool isTurnedA )
    {
        vpf_Feature& feature = refA.object<vpf_Feature>();
        feature.mirrorX();
        if( isTurnedA )
            feature.rotateRight90();
    };
    for( ebs_ObjectRef* const ref : { &preFeatureRef, &mainFeatureRef } )
        if( ref->as<ebs_ObjectCollection>() )
        {
            // The features are mirrored and swapped in an array of their own, which then replaces
            // the collection.
            ebs_ObjectArr features( *ref->get() );
            vpf_mirrorSectors( features, mirror );
            *ref = features;
        }
        else if( *ref )
            mirror( *ref, false );
    // Landmarks have to follow the classifier, or they would lie on the wrong side.
    if( graphRef )
        vpf_mirrorGraph( graphRef.object<egp_SpatialGraph>(), width );
    // Sectors made earlier know the pattern that is not mirrored.
    sectorsE.clear();
}
