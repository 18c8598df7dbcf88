#include "vfr_GroupCue.h"

#include "evc_testing.h"
#include "vfr_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using vfr_GroupCueTest = Library<vfr_initLib>;

namespace
{

vfr_GroupCue groupOf( std::initializer_list<float> valuesA )
{
    vfr_GroupCue group;
    group.cueArr = valuesOf( valuesA );
    return group;
}

vfr_GroupRelator relatorOf( const std::string& typeA, bool handlesNegativeA = false )
{
    vfr_GroupRelator relator;
    read( relator, "vfr_GroupRelator 1.01 sim type = vfr_GS_" + typeA +
                       " neg sim handling = " + ( handlesNegativeA ? "true" : "false" ) + " sub relator = NULL" );
    return relator;
}

} // namespace

TEST_F( vfr_GroupCueTest, IsAsSimilarAsItsBestMember )
{
    EXPECT_EQ( groupOf( { 0.25f, -1, 0.5f } ).sim( Value( 0.5f ) ), 0.25f );
    EXPECT_EQ( groupOf( { 0.25f, -1, 0.5f } ).sim( groupOf( { -0.75f, 1 } ) ), 0.75f );
    EXPECT_EQ( groupOf( { -1, -0.5f } ).sim( Value( 1 ) ), 0 );
    EXPECT_EQ( groupOf( {} ).sim( Value( 1 ) ), 0 );
}

TEST_F( vfr_GroupCueTest, ARelatorCombinesTheSimilaritiesOfMembers )
{
    struct Row
    {
        const char* type;
        bool handlesNegative;
        std::initializer_list<float> sims;
        float result;
    };
    for( const Row& row :
         { Row{ "AVG", false, { 0.8f, -0.2f, -0.9f }, 0 }, Row{ "AVG", false, { 0.8f, -0.2f }, 0.3f },
           Row{ "AVG", true, { 0.8f, -0.2f, -0.9f }, 0.8f }, Row{ "AVG", true, { -0.8f, -0.2f, -0.9f }, -1 },
           Row{ "RMS", false, { 0.6f, -0.8f }, 0.70710678f }, Row{ "RMC", false, { 0.5f, 0.5f }, 0.50003466f },
           Row{ "RMC", false, { 0.5f, -0.6f }, 0 }, Row{ "MAX", true, { -0.5f, -0.2f }, -0.2f },
           Row{ "MAX", false, {}, 0 }, Row{ "MED", false, { 0.1f, 0.4f, 0.2f, 0.9f }, 0.4f },
           Row{ "MED", false, {}, 0 } } )
    {
        SCOPED_TRACE( row.type );
        const vfr_GroupRelator relator = relatorOf( row.type, row.handlesNegative );
        EXPECT_NEAR( relator.sim( groupOf( row.sims ), Value( 1 ) ), row.result, 1e-6 );
        EXPECT_NEAR( relator.sim( Value( 1 ), groupOf( row.sims ) ), row.result, 1e-6 );
    }
    for( const char* type : { "RMS", "RMC", "MED" } )
        EXPECT_THAT( raised( [&] { relatorOf( type, true ).sim( Value( 1 ), groupOf( { 1 } ) ); } ),
                     HasSubstr( ":\n neg sim handling not implemented for vfr_GS_" + std::string( type ) ) );
}

TEST_F( vfr_GroupCueTest, InnerGroupsCountAsOneCue )
{
    vfr_GroupCue outer;
    outer.cueArr.append() = groupOf( { 1, 0, 0.5f } );
    outer.cueArr.append() = Value( 0.1f );
    EXPECT_FLOAT_EQ( relatorOf( "AVG" ).sim( outer, Value( 1 ) ), 0.3f );
}

TEST_F( vfr_GroupCueTest, SingleCuesGoToTheInnerRelatorIfThereIsOne )
{
    EXPECT_EQ( relatorOf( "MED" ).sim( Value( 0.5f ), Value( 0.5f ) ), 0.25f );
    vfr_GroupRelator relator;
    read( relator, "vfr_GroupRelator 1.00 sim type = vfr_GS_MED sub dim = 5 sub relator = evc_CompactCueRelator 1.00 "
                   "sim map = evc_SM_RAW_SIM" );
    EXPECT_THAT( written( relator ),
                 HasSubstr( "neg sim handling = false\nsub relator = ebs_ObjectRef to evc_Compact" ) );
    const evc_CompactCue cue = compactCue( { 1, 0 } );
    EXPECT_NEAR( relator.sim( cue, compactCue( { 0, 1 } ) ), 0.5f, 0.01 );
    EXPECT_THAT( raised( [&] { relator.sim( Value( 1 ), cue ); } ), HasSubstr( "evc_CompactCue" ) );
}
