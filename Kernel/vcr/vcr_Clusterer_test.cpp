#include "vcr_Clusterer.h"

#include "ebs_ScalarObj.h"
#include "vcr_lib.h"
#include "vcr_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vcr_testing;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{

class vcr_ClustererTest : public Library<vcr_initLib>
{
protected:
    vcr_ClustererTest() { sparing.setMemoryLimit( 0 ); }

    vcr_Clusterer clusterer;
    vcr_Clusterer sparing; // compares most cues again and again
    const std::vector<const evc_Clusterer*> all = { &clusterer, &sparing };
};

} // namespace

TEST_F( vcr_ClustererTest, FormsClustersOfWhatIsSimilar )
{
    Table relator;
    relator.sims = { { { 0, 1 }, 0.9f }, { { 0, 2 }, 0.8f }, { { 3, 4 }, 0.75f }, { { 4, 5 }, 0.7f }, { { 6, 7 }, 1 } };
    const struct
    {
        float thr;
        int32 count;
        std::vector<int64> ids;
    } rows[] = { { -1, 2, { 3, 3, 3, 4, 4, 0, 1, 2 } }, // by its own threshold, which the last pair but one only meets
                 { 0.6f, 2, { 3, 3, 3, 4, 4, 4, 1, 2 } },
                 { 0.85f, 1, { 3, 3, 0, 0, 0, 0, 1, 2 } },
                 { 1.5f, 0, { 0, 0, 0, 0, 0, 0, 1, 2 } } };
    for( const evc_Clusterer* const each : all )
        for( const auto& row : rows )
        {
            Faces faces( 8 );
            faces.inClusters( { 0, 0, 0, 0, 0, 0, 1, 2 } );
            EXPECT_EQ( each->createClusters( relator, row.thr, faces.infos ), row.count );
            EXPECT_EQ( faces.outClusters(), row.ids ) << row.thr;
            EXPECT_FLOAT_EQ( faces.infos[1].outConfidence, row.thr < 1 ? 0.9f : 0 );
            EXPECT_EQ( faces.infos[7].outConfidence, 1 );
        }
}
