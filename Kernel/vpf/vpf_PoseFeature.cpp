#include "vpf_PoseFeature.h"

#include "ebs_Fields.h"
#include "vpf_PyramidSatFeature.h"
#include "vpf_RollEstimator.h"
#include "vpf_ViewScan.h"

void vpf_PoseFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "pyramid feature list = ", pyramidFeatureList );
    f( "roll estimator ref = ", rollEstimatorRef );
    f( "ref id 1 = ", refId1 );
    f( "ref id 2 = ", refId2 );
    f( "ref graph = ", refGraph );
    f( "hit limit = ", hitLimit );
    if( version > 101 )
    {
        f( "mirror X flag = ", mirrorXFlag );
        f( "ref distance scale factor = ", refDistanceScaleFactor );
    }
}

void vpf_PoseFeature::check( const char* functionA ) const
{
    if( pyramidFeatureList.size() == 0 )
        ert_raiseError( "%s\n:empty pyramidFeatureList\n", functionA );
    for( int32 i = 0; i < pyramidFeatureList.size(); ++i )
        if( !pyramidFeatureList[i].as<vpf_PyramidSatFeature>() )
            ert_raiseError( "%s\n:only vpf_PyramidSatFeature is supported\n", functionA );
}

int32 vpf_PoseFeature::patchWidth() const
{
    check( "int32 vpf_PoseFeature::patchWidth() const" );
    return pyramidFeatureList[0].object<vpf_Feature>().patchWidth();
}
int32 vpf_PoseFeature::patchHeight() const
{
    check( "int32 vpf_PoseFeature::patchHeight() const" );
    return pyramidFeatureList[0].object<vpf_Feature>().patchHeight();
}

float vpf_PoseFeature::activity( const uint8*, int32, float, float ) const
{
    ert_raiseError( "%s:\nfunction is not implemented",
                    "float vpf_PoseFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float "
                    "invDevA ) const" );
}

const vpf_PoseFeature::Sectors& vpf_PoseFeature::sectors( float rollStartA, float rollWidthA ) const
{
    Sectors& sectors = *sectorsE;
    if( !sectors.features.empty() && sectors.rollStart == rollStartA && sectors.rollWidth == rollWidthA )
        return sectors;
    check( "void vpf_PoseFeature::init() const" );
    sectors = { rollStartA, rollWidthA, {} };
    for( const vpf_RollSector& sector : vpf_rollSectors( pyramidFeatureList.size(), rollStartA, rollWidthA ) )
        sectors.features.emplace_back( sector.angle,
                                       vpf_turned( pyramidFeatureList.objectPtr( sector.index ), sector.quarter ) );
    return sectors;
}

void vpf_PoseFeature::scanScale( const vpf_SatScanner& scannerA, float rollStartA, float rollWidthA, float overlapThrA,
                                 float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA ) const
{
    hitsA.size( 0 );
    for( const auto& [angle, feature] : sectors( rollStartA, rollWidthA ).features )
        ebs_as<vpf_PyramidSatFeature>( static_cast<const vpf_Feature*>( feature ) )
            ->scanScale( scannerA, angle, minVarA, hitsA, bestA );
    hitsA.suppressOverlapsSamePose( overlapThrA, patchWidth(), patchHeight() );
    if( rollEstimatorRef )
        vpf_refineRolls( scannerA, rollEstimatorRef.object<vpf_RollEstimator>(),
                         float( 90.0 / pyramidFeatureList.size() ), hitsA );
}

void vpf_PoseFeature::setGraphId( ebs_ObjectList& graphListA )
{
    check( "void vpf_PoseFeature::setGraphId( ebs_ObjectList &graphListA ) const" );
    for( int32 i = 0; i < pyramidFeatureList.size(); ++i )
        pyramidFeatureList[i].object<vpf_PyramidSatFeature>().setGraphId( graphListA );
    sectorsE.clear();
}

void vpf_PoseFeature::compactFeatures()
{
    check( "int32 vpf_PoseFeature::compactFeatures() const" );
    for( int32 i = 0; i < pyramidFeatureList.size(); ++i )
        pyramidFeatureList[i].object<vpf_PyramidSatFeature>().compactFeatures();
    sectorsE.clear();
}

void vpf_PoseFeature::mirrorX()
{
    const int32 width = patchWidth();
    vpf_mirrorSectors( pyramidFeatureList, []( ebs_ObjectRef& refA, bool isTurnedA )
                       { refA.object<vpf_PyramidSatFeature>().mirrorX( isTurnedA ); } );
    if( refId2 == 45 && ( refId1 == 0 || refId1 == 1 ) ) // the distance from an eye to the mouth
        refId1 ^= 1;
    vpf_mirrorGraph( refGraph, width );
    mirrorXFlag = false;
    sectorsE.clear();
}
