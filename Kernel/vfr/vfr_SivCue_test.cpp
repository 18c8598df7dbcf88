/*
 * Checks the similarities of single regions, their weighted sum and the refusals of vfr_SivCue.
 * cueOf() builds a cue from features, and sims() returns what simArr() finds, so neither weights
 * nor the Fermi function affect it.
 */
#include "vfr_SivCue.h"

#include "ebs_ScalarObj.h"
#include "ets_CompactVec.h"
#include "evc_testing.h"
#include "vfr_faceTesting.h"

using namespace ebs_testing;
using namespace evc_testing;
using namespace vfr_testing;
using testing::HasSubstr;

using vfr_SivCueTest = Library<vfr_initLib>;

static vfr_SivCue cueOf( std::initializer_list<const ebs_Object*> featuresA )
{
    vfr_SivCue cue;
    for( const ebs_Object* const feature : featuresA )
    {
        cue.vecArr.append() = *feature;
        // One weight for each region, as sim() demands.
        cue.wgtArr.append( 1 );
    }
    return cue;
}

static Values sims( const vfr_SivCue& cue1A, const vfr_SivCue& cue2A )
{
    ebs_FloatArr arr;
    cue1A.simArr( cue2A, arr );
    return Values( arr.begin(), arr.end() );
}

TEST_F( vfr_SivCueTest, ComparesRegionByRegion )
{
    const ets_FloatVec x = vfs_testing::vecOf( { 1, 0 } ), y = vfs_testing::vecOf( { 0.25f, 0.5f } );
    // The products are 1 * 0.25 = 0.25 and 0.0625 + 0.25 = 0.3125. The third region has no partner
    // and is left out.
    EXPECT_THAT( sims( cueOf( { &x, &y, &y } ), cueOf( { &y, &y } ) ), isNear( { 0.25f, 0.3125f } ) );
    const ets_CompactVec compactX( x, 16 ), compactY( y, 16 );
    EXPECT_THAT( sims( cueOf( { &compactX, &compactY } ), cueOf( { &compactY, &compactY } ) ),
                 testing::Pointwise( testing::FloatNear( 1e-3f ), { 0.25f, 0.3125f } ) );
    const evc_FloatCue cueX = floatCue( { 1, 0 } ), cueY = floatCue( { 0, 1 } );
    EXPECT_EQ( sims( cueOf( { &cueX } ), cueOf( { &cueY } ) ), Values{ cueX.sim( cueY ) } );
    // A number is no feature that can be compared, so its region gets 0 and no error.
    const ebs_IntObj number( 5 );
    EXPECT_EQ( sims( cueOf( { &number } ), cueOf( { &number } ) ), Values{ 0 } );
    EXPECT_EQ( sims( cueOf( {} ), cueOf( { &x } ) ), Values() );
}

TEST_F( vfr_SivCueTest, WeighsTheRegions )
{
    const ets_FloatVec one = vfs_testing::vecOf( { 1 } );
    vfr_SivCue cue = cueOf( { &one, &one } );
    cue.wgtArr = arrOf<ebs_FloatArr>( { 0.25f, 0.25f } );
    // The sum, 0.25 + 0.25, lies right at the threshold of the Fermi function, which gives one
    // half.
    EXPECT_FLOAT_EQ( cue.sim( cue ), 0.5f );
    cue.wgtArr[1] = 2.75f;
    // A sum of 3 still stays below 1.
    EXPECT_FLOAT_EQ( cue.sim( cue ), 0.99999f );
    EXPECT_EQ( cue.sim( cueOf( {} ) ), 0 );
}

TEST_F( vfr_SivCueTest, RefusesWhatCannotBeCompared )
{
    const ets_FloatVec one = vfs_testing::vecOf( { 1 } ), two = vfs_testing::vecOf( { 1, 2 } );
    const evc_FloatCue cue = floatCue( { 1 } );
    vfr_SivCue otherId = cueOf( { &one } ), unweighted = otherId;
    otherId.id = 3;
    unweighted.wgtArr.clear();
    const auto refusal = [&]( const vfr_SivCue& cueA, const evc_Cue& otherA )
    { return raised( [&] { cueA.sim( otherA ); } ); };
    // This cue lacks its weights as well, but the class is checked first, then the id, and the
    // weights last.
    EXPECT_THAT( refusal( unweighted, cue ), HasSubstr( "float vfr_SivCue::sim( const evc_Cue& cueA ) const:\n"
                                                        "incorrect cueA (evc_FloatCue); must be vfr_SivCue" ) );
    EXPECT_THAT( refusal( unweighted, otherId ), HasSubstr( "cue id mismatch" ) );
    EXPECT_THAT( refusal( unweighted, unweighted ), HasSubstr( "0 weights for 1 regions" ) );
    EXPECT_THAT( refusal( cueOf( { &one } ), cueOf( { &two } ) ), HasSubstr( "vectors of 1 and 2 elements" ) );
    // The first region decides that ets_FloatVec is expected, and the second holds an
    // evc_FloatCue.
    EXPECT_THAT( refusal( cueOf( { &one, &cue } ), cueOf( { &one, &one } ) ), HasSubstr( "ets_FloatVec" ) );
}
