#include "vcv_testing.h"
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfr_FeatureVectorCreatorTest = Library<exb_initLib>;

static std::string creators( const std::string& listA, const std::string& endA )
{
    return "vfr_FeatureVectorCreatorArr 1.01 arr = ebs_ObjectArr size = " + listA + endA;
}

static Values vector( const std::string& creatorA, float& confidenceA )
{
    vfr_initLib();
    return features( creatorA, eim_ByteImage(), egp_SpatialGraph(), &confidenceA );
}

TEST_F( vfr_FeatureVectorCreatorTest, PutsVectorsTogether )
{
    const std::string plain = " weight by confidence = false normalize vector = false vector map = NULL";
    const std::string three =
        creators( "3 exb_Vector value = 0.5 exb_Vector value = 0.5 exb_Vector value = 0.5", plain );
    const std::string four = "2 exb_Vector value = 1 " + three;
    const struct
    {
        std::string creator;
        Values vec;
        float confidence;
    } rows[] = {
        { creators( four, plain ), { 1, 0.5f, 0.5f, 0.5f }, 2.5f / 4 },
        { creators( four, " weight by confidence = true normalize vector = false vector map = NULL" ),
          { 1, 0.25f, 0.25f, 0.25f },
          2.5f / 4 },
        { creators( "2 exb_Vector value = 3 exb_Vector value = 4",
                    " weight by confidence = false normalize vector = true vector map = vfs_TransVecMap 1.00 vec = " +
                        vfs_testing::text( { 1, 1 } ) ),
          { 1.6f, 1.8f },
          3.5f },
        { "vfr_FeatureVectorCreatorArr 1.00 arr = ebs_ObjectArr size = 1 exb_Vector value = 3 normalize vector = false "
          "vector map = NULL",
          { 3 },
          3 },
        { creators( "0",
                    " weight by confidence = false normalize vector = true vector map = vfs_TransVecMap 1.00 vec = " +
                        vfs_testing::text( { 7 } ) ),
          { 7 },
          0 },
    };
    for( const auto& row : rows )
    {
        float confidence = -1;
        EXPECT_THAT( vector( row.creator, confidence ), isNear( row.vec ) ) << row.creator;
        EXPECT_FLOAT_EQ( confidence, row.confidence ) << row.creator;
    }
    float confidence = 0;
    EXPECT_THAT( raised( [&] { vector( creators( "1 ebs_IntObj 5", plain ), confidence ); } ),
                 HasSubstr( "vcv_FeatureVectorCreator" ) );
}
