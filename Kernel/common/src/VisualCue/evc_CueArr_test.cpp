#include "ebs_FloatArr.h"
#include "ets_Float2DVecArr.h"
#include "evc_CueCollectionRelator.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_CueArrTest = Library<evc_initLib>;

TEST_F( evc_CueArrTest, ComparesMemberByMember )
{
    const evc_FloatCue cue1 = floatCue( { 0.01f, 0.05f } ), cue2 = floatCue( { 0.04f, 0 } ),
                       cue3 = floatCue( { 0, 0.03f } );
    const evc_CueArr three = arrOfCues( { &cue1, &cue2, &cue3 } ), two = arrOfCues( { &cue2, &cue1 } );
    EXPECT_FLOAT_EQ( three.sim( two ), cue1.sim( cue2 ) );
    EXPECT_FLOAT_EQ( two.sim( three ), cue1.sim( cue2 ) );
    EXPECT_FLOAT_EQ( three.sim( cue2 ), ( cue1.sim( cue2 ) + cue2.sim( cue2 ) + cue3.sim( cue2 ) ) / 3 );

    ebs_FloatArr sims;
    evc_CueCollectionRelator().simArr( cue2, three, sims );
    EXPECT_TRUE( sims.isEqual( arrOf<ebs_FloatArr>( { cue2.sim( cue1 ), cue2.sim( cue2 ), cue2.sim( cue3 ) } ) ) );
    EXPECT_THAT( raised( [] { evc_CueCollectionRelator().simArrIgnoreId(); } ), HasSubstr( "not available in" ) );
}

TEST_F( evc_CueArrTest, TellsWhereItFitsBest )
{
    Point left( 0, 0 ), right( 4, 0 );
    evc_CueArr places;
    places.arr().size( 2 );
    places.arr()[0].share( &left );
    places.arr()[1].share( &right );
    const Point probe( 1, 2 );
    const evc_FloatCue target = probe;
    ets_Float2DVec vec( 9, 9 );
    EXPECT_FLOAT_EQ( places.disp( probe, vec ), ( 1.0f / 6 + 1.0f / 14 ) / 2 );
    EXPECT_EQ( vec, ets_Float2DVec( -1, 2 ) );

    ets_Float2DVecArr vecs;
    ebs_FloatArr sims;
    places.disps( arrOfCues( { &target, &target } ), vecs, sims );
    EXPECT_TRUE( vecs == arrOf<ets_Float2DVecArr>( { { 1, 2 }, { -3, 2 } } ) );
    EXPECT_TRUE( sims.nearlyEqual( arrOf<ebs_FloatArr>( { 1.0f / 6, 1.0f / 14 } ) ) );
    EXPECT_THAT( raised( [&] { places.disps( arrOfCues( { &target } ), vecs, sims ); } ),
                 HasSubstr( "1 cues in place of 2" ) );

    const evc_CueArr none;
    EXPECT_EQ( none.sim( probe ), 0 );
    EXPECT_EQ( none.disp( probe, vec ), 0 );
    EXPECT_EQ( vec, ets_Float2DVec( 0, 0 ) );
    EXPECT_FALSE( none.createTrafo( 2 ) );
}

TEST_F( evc_CueArrTest, ComesBackFromItsTemplate )
{
    const evc_CompactCue cue1 = compactCue( { 0.6f, 0.8f } ), cue2 = compactCue( { 1, 2, 3 }, 12 );
    const Words words = exported( arrOfCues( { &cue1, &cue2 } ) );
    const uint32 size = uint32( 4 + cue1.exportSize() + cue2.exportSize() );
    EXPECT_EQ( Words( words.begin(), words.begin() + 4 ), Words( { 4 * size, 0x15007, 2, ~( 4 * size + 0x15007 ) } ) );
    EXPECT_TRUE( evc_checkTemplate( words.data() ) );

    evc_CueArr arr = arrOfCues( { &cue2, &cue2, &cue2 } );
    EXPECT_EQ( arr.importArr( words.data(), int32( size ) ), int32( size ) );
    EXPECT_EQ( arr.count(), 2 );
    EXPECT_EQ( exported( arr ), words );

    const auto refusal = []( const Words& wordsA )
    { return raised( [&] { evc_CueArr().importArr( wordsA.data(), int32( wordsA.size() ) ); } ); };
    EXPECT_THAT( refusal( Words( words.begin(), words.end() - 1 ) ), HasSubstr( "Buffer too small" ) );
    EXPECT_THAT( refusal( exported( cue1 ) ), HasSubstr( "detected id is of object evc_CompactCue" ) );
    Words foreign = words;
    foreign[5] = evc_Relator::record().id();
    EXPECT_THAT( refusal( foreign ), HasSubstr( "Data Corrupt" ) );
    foreign[2] = ~0u;
    EXPECT_THAT( refusal( foreign ), HasSubstr( "Data Corrupt" ) );
    Words small( 10 );
    EXPECT_THAT( raised( [&] { arr.exportArr( small.data(), 10 ); } ), HasSubstr( "buffer too small" ) );
}
