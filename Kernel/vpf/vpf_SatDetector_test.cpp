#include "ebs_ObjectArr.h"
#include "egp_SpatialGraph.h"
#include "vpf_CompactRectFeature.h"
#include "vpf_lib.h"
#include "vpf_RollEstimator.h"
#include "vpf_SatDetector.h"
#include "vpf_SatFeature.h"
#include "vpf_testing.h"

using namespace ebs_testing;
using namespace vpf_testing;
using testing::HasSubstr;
using vpf = Library<vpf_initLib>;

static vpf_SatDetector detectorWith( const ebs_Object& featureA )
{
    vpf_SatSettings settings;
    settings.minContrast = 1;
    settings.feature = featureA;
    vpf_SatDetector detector;
    detector.setSettings( settings );
    return detector;
}

static void expectAt( const vde_DetInfo& infoA, float xA, float yA, float scaleA )
{
    EXPECT_NEAR( infoA.uls.x, xA, 1.5f * scaleA );
    EXPECT_NEAR( infoA.uls.y, yA, 1.5f * scaleA );
    EXPECT_NEAR( infoA.uls.z, scaleA, 0.1f * scaleA );
}

TEST_F( vpf, DetectorsFindASquare )
{
    const eim_ByteImage image = squarePicture( 128, 96, 40, 30, 48 );
    const vpf_SatDetector detector = detectorWith( squareFeature() );
    vde_DetInfoArr infos;
    ASSERT_EQ( detector.process( image, infos ), 1 );
    expectAt( infos[0], 40, 30, 2 );
    EXPECT_EQ( infos[0].hit, 5 );
    EXPECT_GT( infos[0].act, 0 );
}
