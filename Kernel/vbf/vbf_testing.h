#pragma once

#include "ebs_testing.h"
#include "eim_testing.h"
#include "vbf_CoverFeatures.h"
#include "vbf_ScanDetector.h"
#include "vde_faceTesting.h"

// What tests of bit detectors share.
namespace vbf_testing
{

using vde_testing::facePicture;

// Knows the face by its bits: of the middle of the patch no more may differ than the limit.
inline vbf_FullFeature faceFeature( const vbf_BitParam& paramA, int16 limitA )
{
    vbf_Scanner scanner;
    scanner.assign( facePicture( 60, 60, 10, 10, 24 ), paramA );
    vbf_FullFeature feature;
    feature.patchSize( 24, 24 );
    scanner.goTo( 10, 10 );
    const uint32* const patch = scanner.patch();
    for( int32 x = 0; x < 24; ++x )
        for( const uint32 word : { 0x000FFFF0u, patch[x] } ) // the mask comes first
            feature.mpArr.append( int32( word ) );
    feature.thrArr.append( limitA );
    feature.ffcArr.append( 1 );
    return feature;
}

inline void expectFace( const ets_Float3DVec& ulsA, float xA, float yA, float scaleA )
{
    EXPECT_NEAR( ulsA.x, xA, 1.5f * scaleA );
    EXPECT_NEAR( ulsA.y, yA, 1.5f * scaleA );
    EXPECT_NEAR( ulsA.z, scaleA, 0.15f * scaleA );
}

} // namespace vbf_testing
