/*
 * Checks that the integrator returns just what its network would.
 */
#include "egc_NetIntegrator.h"

#include "ebs_FloatArr.h"
#include "ebs_testing.h"
#include "egc_lib.h"
#include "enn_MlpNet.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;
using egc_NetIntegratorTest = Library<egc_initLib>;

TEST_F( egc_NetIntegratorTest, NetworksIntegrateSimilarities )
{
    enn_MlpNet net;
    net.append( 1 );
    egc_NetIntegrator integrator;
    integrator = static_cast<const ebs_Object&>( net );
    const auto sims = arrOf<ebs_FloatArr>( { 0.5f, 0.25f } );
    EXPECT_EQ( integrator.integrate( sims ), net.recallActivity( sims ) );
    // Gives up the network, after which integrating must raise instead of returning a score.
    integrator.free();
    EXPECT_THAT( raised( [&] { integrator.integrate( sims ); } ), HasSubstr( "no object is referenced" ) );
}
