/*
 * Feeds tiny pictures whose values tell where each pixel ended up, and checks their order with and
 * without split halves. Face and reference graph are the same and the sizes agree, so the
 * resampling leaves the pixels alone. A plain picture, an odd width and a wrong type of image
 * cover the edge cases.
 */
#include "eim_FloatImage.h"
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfr_DirectFeatureVectorCreatorTest = Library<vfr_initLib>;

// The eye distance of 2 is that of the graphs made by faceAt( 2, 2, 2 ), so scaling changes
// nothing.
static std::string creator( const egp_SpatialGraph& refGraphA, int32 widthA, const std::string& settingsA )
{
    return "vfr_DirectFeatureVectorCreator 1.01 ref graph = " + written( refGraphA ) +
           " eye distance = 2 image width = " + std::to_string( widthA ) + settingsA + " vector map = NULL";
}

TEST_F( vfr_DirectFeatureVectorCreatorTest, TakesPixelsInOrder )
{
    const auto image =
        eim_testing::imageOf<eim_ByteImage>( 4, { 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16 } );
    const egp_SpatialGraph face = faceAt( 2, 2, 2 );
    Values rows;
    // The mean of 1 to 16 is 136 / 16 = 8.5.
    for( int32 i = 1; i <= 16; ++i )
        rows.push_back( float( i ) - 8.5f );
    Values halves;
    // First the left two pixels of each row, then the right two of each row from the edge inwards:
    // 4 3 for the row 1 2 3 4.
    for( const int32 i : { 1, 2, 5, 6, 9, 10, 13, 14, 4, 3, 8, 7, 12, 11, 16, 15 } )
        halves.push_back( float( i ) - 8.5f );
    for( const char* const landmarks : { " normalize landmarks = false", " normalize landmarks = true" } )
    {
        const std::string settings = landmarks;
        EXPECT_THAT(
            features( creator( face, 4, settings + " separate symmetric halves = false normalize vector = false" ),
                      image, face ),
            isNear( rows ) );
        EXPECT_THAT(
            features( creator( face, 4, settings + " separate symmetric halves = true normalize vector = false" ),
                      image, face ),
            isNear( halves ) );
    }

    const std::string settings =
        " normalize landmarks = false separate symmetric halves = true normalize vector = true";
    // Less its mean, a plain picture is all zeros. Normalizing must leave these as they are, and
    // the confidence is 1 all the same.
    eim_ByteImage plain( 4, 4 );
    plain.fill( 77 );
    float confidence = 0;
    EXPECT_EQ( features( creator( face, 4, settings ), plain, face, &confidence ), Values( 16 ) );
    EXPECT_EQ( confidence, 1 );
    // An odd width is refused here because the settings ask for split halves.
    EXPECT_THAT( raised( [&] { features( creator( face, 5, settings ), image, face ); } ),
                 HasSubstr( "width of working image (imageWidthE) must be even" ) );
    EXPECT_THAT( raised( [&] { features( creator( face, 4, settings ), eim_FloatImage(), face ); } ),
                 HasSubstr( "void vfr_DirectFeatureVectorCreator::process( const eim_Image& imageA, const "
                            "egp_SpatialGraph& graphA, ets_FloatVec& vecA ) const:\nimageA must be eim_ByteImage" ) );
}
