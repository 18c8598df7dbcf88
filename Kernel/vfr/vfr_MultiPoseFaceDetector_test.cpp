#include "vfr_MultiPoseFaceDetector.h"

#include "ebs_ObjectArr.h"
#include "vfr_lib.h"
#include "vpf_PoseFeature.h"
#include "vpf_PyramidSatDetector.h"
#include "vpf_PyramidSatFeature.h"
#include "vpf_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

// A channel for heads of that pan; the higher the threshold, the weaker they are.
vpf_PoseFeature channelOf( float panA, float thresholdA )
{
    egp_SpatialGraph eyes;
    eyes.addNode().position = { 2, 10, 0 };
    eyes.addNode().position = { 12, 10, 0 };
    eyes.node( 1 ).id = 1;
    vpf_PyramidSatFeature heads;
    heads.mainFeatureRef = vpf_testing::sideFeature( thresholdA );
    heads.mainPoseList = arrOf<ets_Float3DVecArr>( { { 0, panA, 0 } } );
    heads.mainGraphList.append( eyes );
    vpf_PoseFeature channel;
    channel.pyramidFeatureList.append( heads );
    channel.refGraph = eyes;
    channel.hitLimit = 1;
    return channel;
}

class vfr_MultiPoseFaceDetectorTest : public Library<vfr_initLib>
{
protected:
    vfr_MultiPoseFaceDetectorTest() { vpf_testing::sidePicture( 0 ) >> carrier; }
    static std::string textOf( const std::string& detectorA, const std::string& restA )
    {
        return "vfr_MultiPoseFaceDetector epi_Module version = 2.01 module id = 0 process approved only = 1 1.03 "
               "detector ref = " +
               detectorA + " ref distance scale = ebs_FloatArr size = 0 ( ) overlap threshold = 0.25 " + restA;
    }
    static std::string detectorText()
    {
        ebs_ObjectArr channels;
        channels.size( 2 );
        channels[0] = channelOf( 30, 270 );
        channels[1] = channelOf( 0, 290 );
        vpf_SatSettings settings;
        settings.minContrast = 1;
        settings.feature = channels;
        vpf_PyramidSatDetector detector;
        detector.setSettings( settings );
        return written( detector );
    }
    static constexpr const char* const rest =
        "slant start angle deg = 0 slant step angle deg = 22.5 slant steps = 0 scan region = ets_IntRect vecMin = ( 0, "
        "0 ) vecMax = ( 0, 0 ) frontal take over = %d min ref distance = 0 max ref distance = -1";

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( vfr_MultiPoseFaceDetectorTest, PrefersFacesThatLookAhead )
{
    const struct
    {
        int factor;
        bool takesOver;
        float pan;
    } rows[] = { { 1, false, 30 }, { 1, true, 0 }, { 10, false, 0 } };
    for( const auto& row : rows )
    {
        vfr_MultiPoseFaceDetector detector;
        read( detector, textOf( detectorText(), ebs_String( "frontal adjust factor = %d ", row.factor ).text() +
                                                    std::string( ebs_String( rest, row.takesOver ).text() ) ) );
        carrier >> detector;
        const epi_CommonDCR face = detector.output();
        ASSERT_TRUE( face.isApproved() );
        EXPECT_EQ( face.record<ebs_FloatArr>( epi_FACE_POSE_INFO )[1], row.pan );
        EXPECT_NEAR( face.boundingBox().width(), 56, 6 );
        EXPECT_NEAR( face.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 1 ).position.x, 50, 3 );
        EXPECT_FALSE( detector.output().isApproved() ) << "both views are of the same face";

        const float tooLarge[] = { 40, 60 };
        detector.execute( "set range", tooLarge );
        carrier >> detector;
        EXPECT_FALSE( detector.output().isApproved() );
    }
}

// The faces that were left are those of a model that is gone.
TEST_F( vfr_MultiPoseFaceDetectorTest, BeginsAfreshWithAnotherModel )
{
    vfr_MultiPoseFaceDetector detector;
    read( detector,
          textOf( detectorText(), "frontal adjust factor = 2 " + std::string( ebs_String( rest, 0 ).text() ) ) );
    const vfr_MultiPoseFaceDetector other = detector;
    const std::function<void()> changes[] = { [&] { detector = other; }, [&] { read( detector, written( other ) ); } };
    for( const auto& change : changes )
    {
        carrier >> detector;
        change();
        EXPECT_FALSE( detector.output().isApproved() );
        carrier >> detector;
        EXPECT_TRUE( detector.output().isApproved() );
    }
}

TEST_F( vfr_MultiPoseFaceDetectorTest, TellsWhatIsWrongWithItsDetector )
{
    const std::string end = "frontal adjust factor = 2 " + std::string( ebs_String( rest, 0 ).text() );
    for( const auto& [text, message] :
         { std::pair( "NULL", "detector is missing" ), std::pair( "ebs_IntObj 5", "must be vpf_PyramidSatDetector" ) } )
    {
        vfr_MultiPoseFaceDetector detector;
        read( detector, textOf( text, end ) );
        EXPECT_THAT( raised( [&] { carrier >> detector; } ), HasSubstr( message ) );
    }
    vfr_MultiPoseFaceDetector detector;
    EXPECT_THAT( raised( [&] { read( detector, textOf( written( vpf_PyramidSatDetector() ), end ) ); } ),
                 HasSubstr( "detector has no feature" ) );
}
