#include "evc_CueImage.h"

#include "ebs_FloatArr.h"
#include "ege_Cluster2D.h"
#include "ets_Float2DVecArr.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_CueImageTest = Library<evc_initLib>;

TEST_F( evc_CueImageTest, HandsOutCuesOfItsOwn )
{
    const Points image;
    evc_CueArr cues;
    image.extractCues( arrOf<ege_Cluster2D>( { { 1, 2 }, { 3, 4 } } ), cues );
    const evc_FloatCue cue1 = floatCue( { 1, 2 } ), cue2 = floatCue( { 3, 4 } );
    EXPECT_EQ( written( cues ), written( arrOfCues( { &cue1, &cue2 } ) ) );
    image.extractCues( ege_Cluster2D(), cues );
    EXPECT_EQ( cues.count(), 0 );

    class Others : public evc_CueCollection
    {
    public:
        using evc_CueCollection::operator=;
        int32 count() const override { return 0; }
        const evc_Cue& cue( int32 ) const override { return *this; }
    } others;
    EXPECT_THAT( raised( [&] { image.extractCues( ege_Cluster2D(), others ); } ),
                 HasSubstr( "cannot store extracted cues into 'evc_CueCollection'" ) );
    EXPECT_TRUE( image.acceptsCueClass( evc_CueArr::record() ) );
    EXPECT_FALSE( image.acceptsCueClass( evc_Relator::record() ) );
    EXPECT_THAT( raised( [] { evc_CueImagePtr().create( evc_CueArr::record() ); } ),
                 HasSubstr( "classIdA 'evc_CueArr' is not a cue image" ) );
}

TEST_F( evc_CueImageTest, IsComparedInTheOrderOfTheArguments )
{
    const Points image;
    const ege_Cluster2D places = arrOf<ege_Cluster2D>( { { 1, 2 }, { 5, 5 } } );
    Point cue( 1, 3 );
    evc_CueArr cues;
    cues.arr().size( 2 );
    cues.arr()[0].share( &cue );
    cues.arr()[1].share( &cue );
    ebs_FloatArr sims;
    ets_Float2DVecArr vecs;
    const ebs_FloatArr expected = arrOf<ebs_FloatArr>( { 0.5f, 1.0f / 21 } );
    EXPECT_TRUE( image.simArr( places, cues, sims ).nearlyEqual( expected ) );
    EXPECT_TRUE( image.simArr( cues, places, sims ).nearlyEqual( expected ) );
    EXPECT_TRUE( image.dispArr( places, cues, sims, vecs ) == arrOf<ets_Float2DVecArr>( { { 0, 1 }, { -4, -2 } } ) );
    EXPECT_TRUE( image.dispArr( cues, places, sims, vecs ) == arrOf<ets_Float2DVecArr>( { { 0, -1 }, { 4, 2 } } ) );
    EXPECT_TRUE( sims.nearlyEqual( expected ) );
    cues.arr().size( 1 );
    EXPECT_THAT( raised( [&] { image.simArr( places, cues, sims ); } ), HasSubstr( "1 cues in place of 2" ) );
}
