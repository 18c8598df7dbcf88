/*
 * Checks that vfr_SdkRelator passes its calls on to the relator it refers to, that it can be used
 * in part while its references are empty, and that copies are independent. The last test groups
 * exported templates through the relator and its clusterer together.
 */
#include "vfr_SdkRelator.h"

#include "vfr_ClusterRelators.h"
#include "vfr_lib.h"
#include "vfr_simTesting.h"
#include "vfr_SowGrowClusterer.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using vfr_SdkRelatorTest = Library<vfr_initLib>;

TEST_F( vfr_SdkRelatorTest, LeavesComparingToItsRelator )
{
    // Each number is returned by one method only, so a call that is passed on to the wrong one
    // shows up in the result.
    class Inner : public evc_Relator
    {
    public:
        using evc_Relator::operator=;
        using evc_Relator::repair;
        bool acceptsCue1( const evc_Cue& ) const override { return false; }
        bool acceptsCue2( const evc_Cue& ) const override { return false; }
        int32 formatId() const override { return 2; }
        int32 query( const void*, const void* ) const override { return 3; }
        float sim( const evc_Cue&, const evc_Cue& ) const override { return 4; }
        float disp( const evc_Cue&, const evc_Cue&, ets_Float2DVec& ) const override { return 5; }
        float sim( const uint32*, int32, const uint32*, int32 ) const override { return 6; }
        void vec( const evc_Cue&, const evc_Cue&, ets_FloatVec& vecA ) const override { vecA.size( 7 ); }
        uint32 imageStamp( const evc_Cue& ) const override { return 8; }
        uint32 imageStamp( const uint32*, int32 ) const override { return 9; }
        int32 repair( void*, int32 ) const override { return 77; }
        bool isConsistent( const void*, ebs_String* ) const override { return true; }
        bool needsParent() const override { return true; }
        void setParent( const ebs_Object* parentA ) override { parent = parentA; }
        const ebs_Object* parent = nullptr;
    };
    Inner inner;
    vfr_SdkRelator relator;
    // Shared, not copied: the test looks at inner.parent later, which a copy would not change.
    relator.relatorRef.share( &inner );
    const Value cue( 1 );
    ets_Float2DVec displacement;
    ets_FloatVec vec;
    uint32 words[] = { 16, 1, 2, 0 };
    // The last word is the sum word, worked out while it is still 0. The first, 16, is the size of
    // the four words in bytes.
    words[3] = evc_sumWord( words, 4 );
    EXPECT_FALSE( relator.acceptsCue1( cue ) || relator.acceptsCue2( cue ) );
    EXPECT_EQ( relator.formatId(), 2 );
    EXPECT_EQ( relator.query( nullptr, nullptr ), 3 );
    EXPECT_EQ( relator.sim( cue, cue ), 4 );
    EXPECT_EQ( relator.disp( cue, cue, displacement ), 5 );
    // The form without sizes ends up in the same method of Inner as the one with them.
    EXPECT_EQ( relator.sim( words, words ), 6 );
    EXPECT_EQ( relator.sim( words, 4, words, 4 ), 6 );
    relator.vec( cue, cue, vec );
    EXPECT_EQ( vec.size(), 7 );
    EXPECT_EQ( relator.imageStamp( cue ), 8 );
    EXPECT_EQ( relator.imageStamp( words, 4 ), 9 );
    EXPECT_TRUE( relator.isConsistent( nullptr, nullptr ) );
    EXPECT_TRUE( relator.needsParent() );
    relator.setParent( &inner );
    EXPECT_EQ( inner.parent, &inner );

    // repair() is not passed on, or it would return the 77 of Inner. The words are intact here,
    // hence 0.
    EXPECT_EQ( relator.repair( words ), 0 ); // its own test
    // Now the sum word no longer fits the words, and repair() reports it with 10.
    ++words[2];
    EXPECT_EQ( relator.repair( words, 16 ), 10 );
    // Inner is a local variable, so the reference gives it up before it goes out of scope.
    relator.relatorRef.release();
}

TEST_F( vfr_SdkRelatorTest, HoldsWhatGroupsTemplates )
{
    vfr_SdkRelator relator;
    EXPECT_FALSE( relator.clusterer() || relator.clusterRelator() || relator.needsParent() );
    EXPECT_EQ( relator.query( nullptr, nullptr ), 0 );
    // Does nothing without a relator, whereas sim() below raises an error.
    relator.setParent( &relator );
    EXPECT_THAT( raised( [&] { relator.sim( Value( 1 ), Value( 1 ) ); } ), HasSubstr( "no object is referenced" ) );

    relator.relatorRef = evc_Relator();
    relator.clustererRef = vfr_SowGrowClusterer();
    relator.clusterRelatorRef = vfr_StdClusterRelator();
    vfr_SdkRelator copy;
    copy = relator;
    // The copy has a clusterer of its own: the 0.25 set there leaves the 0.7 of the first one as
    // it was.
    copy.clustererRef.object<vfr_SowGrowClusterer>().simThr = 0.25f;
    EXPECT_EQ( dynamic_cast<const vfr_SowGrowClusterer&>( *relator.clusterer() ).simThr, 0.7f );
    EXPECT_TRUE( ebs_as<vfr_StdClusterRelator>( copy.clusterRelator() ) );
}

TEST_F( vfr_SdkRelatorTest, OutsideCodeGroupsTemplatesByTheirWords )
{
    vfr_SdkRelator relator;
    relator.relatorRef = evc_CompactCueRelator();
    relator.clustererRef = vfr_SowGrowClusterer();
    // The first and third vectors have a product of 1 + 0.2 = 1.2, the first and second one of
    // -0.8. The last has a negative product with each of the others, so it joins no cluster and
    // gets -1.
    const std::vector<Words> templates = {
        exported( compactCue( { 1, -0.4f } ) ), exported( compactCue( { -0.4f, 1 } ) ),
        exported( compactCue( { 1, -0.5f } ) ), exported( compactCue( { -0.5f, 1 } ) ),
        exported( compactCue( { -1, -1 } ) ) };
    EXPECT_THAT( vfr_testing::clustersOf( templates, relator ), testing::ElementsAre( 0, 1, 0, 1, -1 ) );
}
