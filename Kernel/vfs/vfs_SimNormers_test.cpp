#include "vfs_SimNormers.h"

#include "evc_testing.h"
#include "vfs_testing.h"

using namespace ebs_testing;
using namespace vfs_testing;

using vfs_SimNormersTest = Library<vfs_initLib>;

TEST_F( vfs_SimNormersTest, BringSimilaritiesToACommonScale )
{
    const std::string avg = "vfs_AvgSimNormer 1.00 ", l1 = "vfs_L1SimNormer 1.00 factor = 0.25 ",
                      deviation = "vfs_StdDevSimNormer 1.00 factor = 0.1 ";
    const struct
    {
        std::string normer;
        Values in, out;
    } rows[] = {
        { "vfs_DummySimNormer 1.00", { 1, 2 }, { 1, 2 } },
        { avg, { 0.2f, 0.4f, 0.6f }, { 0.4f, 0.5f, 0.6f } },
        { avg, { 0.8f, 0.9f, 1 }, { 0.45f, 0.5f, 0.55f } },
        { "vfs_MaxQSimNormer 1.00", { 1, 2, 3 }, { 1, 2, 3 } },
        { "vfs_MaxQSimNormer 1.00", { 0.1f, 0.9f, 0.2f, 0.3f }, { 0.1f, 0.5f, 0.15f, 0.2f } },
        { l1, { 1, -3 }, { 0.125f, -0.375f } },
        { l1, { 0, 0 }, { 0, 0 } },
        { "vfs_L2SimNormer 1.00 factor = 0.5", { 1, 7 }, { 0.1f, 0.7f } },
        { "vfs_L2SimNormer 1.00 factor = 0.5", { 0, 0 }, { 0, 0 } },
        { deviation, { 0.5f, 0.7f }, { 0.5f, 0.7f } },
        { deviation, Values( 1000, 0.7f ), Values( 1000, 0.7f ) },
        { deviation, { 50, 50.5f }, { 20, 20.2f } },
        { "vfs_SimNormerArr 1.00 arr = ebs_ObjectArr size = 2 " + l1 + avg, { 1, 3 }, { 0.4375f, 0.5625f } },
        { "vfs_WindowSimNormer 1.00 min sim = 0 max sim = 1 sim normer = " + avg,
          { 1, 0.2f, -1, 0.6f },
          { 1, 0.4f, -1, 0.6f } },
        { "vfs_WindowSimNormer 1.00 min sim = 10 max sim = 20 sim normer = " + avg, { 10, 1, 18 }, { 13, 1, 17 } },
        { "vfs_WindowSimNormer 1.00 min sim = 1 max sim = 1 sim normer = " + avg, { 1, 2 }, { 1, 2 } },
        { "vfs_WindowSimNormer 1.00 min sim = 0 max sim = 1 sim normer = NULL", { 0.5f }, { 0.5f } },
    };
    for( const auto& row : rows )
    {
        const ebs_ObjectRef normer = objectOf( row.normer );
        ebs_FloatArr sims = vecOf( row.in );
        normer.object<vfs_SimNormer>().normalize( sims );
        EXPECT_THAT( Values( sims.begin(), sims.end() ), isNear( row.out ) ) << row.normer;
        ebs_FloatArr none;
        normer.object<vfs_SimNormer>().normalize( none );
        EXPECT_EQ( none.size(), 0 );
    }
}

TEST_F( vfs_SimNormersTest, NormalizeWhatARelatorFinds )
{
    const evc_FloatCue cue = evc_testing::floatCue( { 1, 0 } ), other = evc_testing::floatCue( { 0, 1 } );
    const evc_CueArr gallery = evc_testing::arrOfCues( { &cue, &other } );
    ebs_FloatArr plain, sims;
    evc_ArrRelator().sim( cue, gallery.arr(), plain );
    vfs_RelatorSimNormerArrRelator relator;
    relator.sim( cue, gallery.arr(), sims );
    EXPECT_EQ( written( sims ), written( plain ) );

    relator.fromString(
        "vfs_RelatorSimNormerArrRelator 1.00 1.00 relator = vfs_ScalarMapRelator 1.00 scalar map = NULL "
        "sim normer = vfs_AvgSimNormer 1.00" );
    relator.sim( cue, gallery.arr(), sims );
    EXPECT_THAT( Values( sims.begin(), sims.end() ), isNear( { 0.75f, 0.25f } ) );
}
