#include "vbf_testing.h"
#include "vpf_lib.h"
#include "vpf_ScanDetector.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vbf_testing;
using vpf_ScanDetectorTest = Library<vpf_initLib>;

// Gives the same activity to all patches.
static vpf_RectFeature constant( float activityA )
{
    vpf_RectFeature feature( 24, 24, 1 );
    feature.add( { { 0, 0, 24, 24, 0 } }, 0, { activityA } );
    return feature;
}

TEST_F( vpf_ScanDetectorTest, GreyValuesHaveTheLastWord )
{
    const vbf_BitParam param( 4, 0 );
    vbf_ScanSettings settings;
    settings.bitParam = param;
    settings.feature = faceFeature( param, 40 );
    vbf_ScanDetector bitDetector;
    bitDetector.setSettings( settings );

    vpf_ScanDetector detector;
    detector = bitDetector;
    EXPECT_EQ( detector.settings().patchWidth, 24 );
    const eim_ByteImage image = facePicture( 160, 120, 50, 30, 48 );
    ets_Float3DVecArr uls;
    ebs_FloatArr acts;
    detector.process( image, uls, acts );
    expectFace( uls[0], 50, 30, 2 );
    EXPECT_EQ( acts[0], 1 );

    detector.patchFeature = constant( 2 );
    detector.process( image, uls, acts );
    expectFace( uls[0], 50, 30, 2 );
    EXPECT_NEAR( acts[0], ( 1 + std::tanh( 1 ) ) / 2, 1e-5 );

    detector.patchFeature = constant( -2 );
    EXPECT_EQ( detector.process( image, uls, acts ), 1 );
    EXPECT_NEAR( acts[0], -std::tanh( 1 ), 1e-5 );
}
