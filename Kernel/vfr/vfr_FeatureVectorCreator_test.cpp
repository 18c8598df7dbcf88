/*
 * Joins the vectors of two real creators, one with confidence 1 and one with 0.5, and compares the
 * result with the same vectors joined by hand. The rows vary weighting, normalization and map. An
 * empty list and an object of the wrong kind are tried as well.
 */
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

namespace
{

class vfr_FeatureVectorCreatorTest : public Library<vfr_initLib>
{
protected:
    // The list text begins with the number of creators, as in "2 " before two of them, because it
    // follows "size = ".
    static std::string creators( const std::string& listA, const std::string& settingsA )
    {
        return "vfr_FeatureVectorCreatorArr 1.01 arr = ebs_ObjectArr size = " + listA + settingsA;
    }

    // Must stand before the two settings texts, which are built from it.
    const egp_SpatialGraph face = faceAt( 2, 2, 2 );
    const eim_ByteImage image = eim_testing::picture( 16, 16 );

    // One is sure of its vector, the other one half sure. Both have length 1.
    const std::string pixels = "vfr_DirectFeatureVectorCreator 1.00 ref graph = " + written( face ) +
                               " eye distance = 2 image width = 4 normalize landmarks = false normalize vector = true "
                               "vector map = NULL";
    const std::string texture = "vfr_HighResFeatureVectorCreator 1.01 ref graph = " + written( face ) +
                                " eye distance = 2 patch width = 8 patch bit = -1 f min = 0.5 f max = 2 normalize "
                                "vector = true vector map = NULL frq profile vec = " +
                                vfs_testing::text( { 0 } ) + " conf fermi factor = 1";
};

} // namespace

TEST_F( vfr_FeatureVectorCreatorTest, PutsVectorsTogether )
{
    // Weighting leaves the first vector as it is, since its confidence is 1. Only the values of
    // the second are halved.
    Values together = features( pixels, image, face ), weighted = together;
    const size_t firstSize = together.size();
    for( const float value : features( texture, image, face ) )
    {
        together.push_back( value );
        weighted.push_back( value / 2 );
    }
    Values mapped;
    // Two vectors of length 1, one behind the other, have the length sqrt( 1 + 1 ).
    for( const float value : together )
        mapped.push_back( value / std::sqrt( 2.0f ) );
    // The map with offset 1 and size 2 keeps the second and third values. They are divided by the
    // length of the whole vector, because normalizing comes before the map.
    mapped = { mapped[1], mapped[2] };

    const std::string both = "2 " + pixels + " " + texture;
    const struct
    {
        std::string creator;
        Values vec;
    } rows[] = {
        { creators( both, " weight by confidence = false normalize vector = false vector map = NULL" ), together },
        { creators( both, " weight by confidence = true normalize vector = false vector map = NULL" ), weighted },
        { creators( both, " weight by confidence = false normalize vector = true vector map = vfs_SubVecMap 1.00 "
                          "offset = 1 size = 2" ),
          mapped },
    };
    for( const auto& row : rows )
    {
        float confidence = -1;
        EXPECT_THAT( features( row.creator, image, face, &confidence ), isNear( row.vec ) ) << row.creator;
        const float share = float( firstSize ) / float( together.size() );
        // With 16 of 64 values from the sure creator, the share is 0.25 and the confidence 0.25 +
        // 0.75 / 2 = 0.625. It is the same for all rows, as neither weighting nor normalization
        // nor the map touches it.
        EXPECT_FLOAT_EQ( confidence, share + ( 1 - share ) / 2 );
    }
}

TEST_F( vfr_FeatureVectorCreatorTest, MayBeEmptyOrWrong )
{
    // Nothing is joined, yet normalization and map still run: the map adds its 7 to an empty
    // vector and gives one value. The confidence is 0 instead of a division by zero.
    const std::string empty = creators( "0", " weight by confidence = false normalize vector = true vector map = "
                                             "vfs_TransVecMap 1.00 vec = " +
                                                 vfs_testing::text( { 7 } ) );
    float confidence = -1;
    EXPECT_EQ( features( empty, image, face, &confidence ), Values{ 7 } );
    EXPECT_EQ( confidence, 0 );
    // Version 1.00 has no field for the weighting, so the text leaves it out.
    const std::string wrong = "vfr_FeatureVectorCreatorArr 1.00 arr = ebs_ObjectArr size = 1 ebs_IntObj 5 normalize "
                              "vector = false vector map = NULL";
    EXPECT_THAT( raised( [&] { features( wrong, image, face ); } ), HasSubstr( "FeatureVectorCreator" ) );
}
