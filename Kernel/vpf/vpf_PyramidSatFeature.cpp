#include "vpf_PyramidSatFeature.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_RollSectors.h"
#include "vpf_SatSearch.h"
#include "vpf_ViewScan.h"

void vpf_PyramidSatFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "pre scan stride =   ", preScanStride );
    f( "pre scan activity = ", preScanActivity );
    f( "pre feature ref =   ", preFeatureRef );
    f( "main feature ref =  ", mainFeatureRef );
    f( "main pose list =    ", mainPoseList );
    f( "main graph list =   ", mainGraphList );
    if( version > 101 )
        f( "main weight arr =   ", mainWeightArr );
    if( !f.reading() )
        return;
    if( f.text() )
        for( ebs_ObjectRef* const ref : { &preFeatureRef, &mainFeatureRef } )
            vpf_unwrapFeature<vpf_SatSearch>(
                *ref, "void vpf_PyramidSatFeature_readFeature( esm_InStream& inA, ebs_ObjectRef& refA )" );
    if( preScanStride > 1 && !preFeatureRef )
        ert_raiseError( "%s:\npreScanStrideE > 1 but no pre feature attached",
                        "esm_InStream& vpf_PyramidSatFeature::read( esm_InStream& inA )" );
    check();
    if( mainWeightArr.size() != mainCount() )
    {
        mainWeightArr.size( mainCount() );
        mainWeightArr.fill( 1 );
    }
}

void vpf_PyramidSatFeature::check() const
{
    const char* const signature = "void vpf_PyramidSatFeature::init() const";
    if( preFeatureRef.as<ebs_ObjectCollection>() )
        ert_raiseError( "%s:\n there can only be one pre feature in \n", signature );
    if( !mainFeatureRef )
        ert_raiseError( "%s:\n no main feature attached\n", signature );
    if( mainPoseList.size() != mainCount() || mainGraphList.size() != mainCount() )
        ert_raiseError( "%s:\n mismatch in main feature size with pose and/or graph \n", signature );
}

int32 vpf_PyramidSatFeature::mainCount() const
{
    const auto* const features = mainFeatureRef.as<ebs_ObjectCollection>();
    return features ? features->size() : 1;
}
ebs_ObjectPtr vpf_PyramidSatFeature::mainFeature( int32 indexA ) const
{
    const auto* const features = mainFeatureRef.as<ebs_ObjectCollection>();
    return features ? features->objectPtr( indexA ) : mainFeatureRef.pointer();
}

int32 vpf_PyramidSatFeature::patchWidth() const
{
    return vpf_mainFeature( mainFeatureRef, "int32 vpf_PyramidSatFeature::patchWidth() const" ).patchWidth();
}
int32 vpf_PyramidSatFeature::patchHeight() const
{
    return vpf_mainFeature( mainFeatureRef, "int32 vpf_PyramidSatFeature::patchHeight() const" ).patchHeight();
}

float vpf_PyramidSatFeature::activity( const uint8*, int32, float, float ) const
{
    ert_raiseError( "%s:\nfunction is not implemented",
                    "float vpf_PyramidSatFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float "
                    "invDevA ) const" );
}

void vpf_PyramidSatFeature::scanScale( const vpf_SatScanner& scannerA, float rollA, float minVarA,
                                       vde_DetInfoArr& hitsA, vde_DetInfo& bestA ) const
{
    check();
    std::vector<vpf_FeaturePtr> features;
    std::vector<vpf_View> views;
    for( int32 i = 0; i < mainCount(); ++i )
    {
        features.push_back( vpf_turned( mainFeature( i ), 0 ) );
        vpf_View view = { features.back(), {}, mainWeightArr.size() == mainCount() ? mainWeightArr[i] : 1 };
        view.info.tilt = mainPoseList[i].x;
        view.info.pan = mainPoseList[i].y;
        view.info.roll = rollA;
        view.info.gdx = i < graphIdsE.size() ? graphIdsE[i] : 0;
        views.push_back( view );
    }
    vpf_scanViews( scannerA, { preFeatureRef.as<vpf_Feature>(), preScanStride, preScanActivity }, views, minVarA, hitsA,
                   bestA );
}

void vpf_PyramidSatFeature::setGraphId( ebs_ObjectList& graphListA )
{
    graphIdsE.size( 0 );
    for( int32 i = 0; i < mainGraphList.size(); ++i )
    {
        graphIdsE.append( graphListA.size() );
        graphListA.append( mainGraphList[i].object<egp_SpatialGraph>() );
    }
}

void vpf_PyramidSatFeature::compactFeatures()
{
    vpf_compactFeatures( preFeatureRef );
    vpf_compactFeatures( mainFeatureRef );
}

void vpf_PyramidSatFeature::turn( void ( vpf_Feature::*turnA )() )
{
    if( preFeatureRef )
        ( preFeatureRef.object<vpf_Feature>().*turnA )();
    for( int32 i = 0; i < mainCount(); ++i )
        ( vpf_turned( mainFeature( i ), 0 )->*turnA )();
}

void vpf_PyramidSatFeature::mirrorX()
{
    mirrorX( mainPoseList.size() > 0 && mainPoseList[0].z > 0 );
}

void vpf_PyramidSatFeature::mirrorX( bool isTurnedA )
{
    check();
    const int32 width = patchWidth();
    const auto mirror = [=]( const ebs_ObjectPtr& objectA )
    {
        auto* const feature = ebs_as<vpf_Feature>( objectA );
        if( !feature )
            ert_raiseError( " %s, non rectangle feature detected ", "float vpf_PyramidSatFeature::mirrorX() " );
        feature->mirrorX();
        if( isTurnedA )
            feature->rotateRight90();
    };
    if( preFeatureRef )
        mirror( preFeatureRef.pointer() );
    for( int32 i = 0; i < mainCount(); ++i )
    {
        ets_Float3DVec& pose = mainPoseList[i];
        mirror( mainFeature( i ) );
        pose.y = -pose.y;
        if( pose.z > 0 )
            pose.z = 90 - pose.z;
        vpf_mirrorGraph( mainGraphList[i].object<egp_SpatialGraph>(), width );
    }
}
