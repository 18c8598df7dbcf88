#include "egc_DispGraphImageRelator.h"

#include "egc_APhSpcCueImg.h"
#include "egc_CueGraph.h"
#include "egc_lib.h"
#include "egc_testing.h"
#include "ege_Cluster2D.h"

using namespace ebs_testing;
using egc_testing::arrOfJets;
using egc_testing::bank;
using egc_testing::jet;
using testing::HasSubstr;

namespace
{

// Counts the jets that it is asked for.
class CountingImage : public egc_APhSpcCueImg
{
public:
    using egc_APhSpcCueImg::operator=;
    using egc_APhSpcCueImg::cue;
    const egc_APhCue& cue( float xA, float yA ) const override
    {
        ++asked;
        return egc_APhSpcCueImg::cue( xA, yA );
    }
    mutable int32 asked = 0;
};

class egc_DispGraphImageRelatorTest : public Library<egc_initLib>
{
protected:
    // The bunches know what the picture looks like at two points.
    egc_DispGraphImageRelatorTest()
    {
        image.create( egc_testing::waves( 64 ), bank() );
        egc_APhBunchCueArr bunches;
        bunches.setup( 2, bank() );
        for( int32 i = 0; i < 2; ++i )
            bunches.setCue( i, arrOfJets( { jet( bank(), 1 ), image.cue( points[i] ), jet( bank(), 2 ) } ) );
        graph.setCueCollection( bunches );
        image.asked = 0;
    }
    static egc_DispGraphImageRelator relator( const char* settingsA )
    {
        egc_DispGraphImageRelator relator;
        read( relator,
              std::string( "egc_DispGraphImageRelator evc_GraphImageRelator version = 1.00 1.00 " ) + settingsA );
        return relator;
    }

    const ege_Cluster2D points = arrOf<ege_Cluster2D>( { { 20, 30 }, { 40, 25 } } );
    egc_APhBunchGraph graph;
    CountingImage image;
    ets_Float2DVecArr vecs;
    ebs_FloatArr sims;
};

} // namespace

TEST_F( egc_DispGraphImageRelatorTest, TellsWhereNodesFitBetter )
{
    ege_Cluster2D places = points;
    places.translate( { 1, -1 } );
    for( const char* settings :
         { "fast disp fraction = 1 ignore high levels = 0 ignore low levels = 0 cached positions = 1",
           "fast disp fraction = 0.3 ignore high levels = 0 ignore low levels = 0 cached positions = 0",
           "fast disp fraction = 1 ignore high levels = 1 ignore low levels = 1 cached positions = 0",
           "fast disp fraction = 0.3 ignore high levels = 1 ignore low levels = 0 cached positions = 0" } )
    {
        const egc_DispGraphImageRelator fit = relator( settings );
        const float sim = fit.disp( graph, places, image, vecs, sims );
        EXPECT_GT( sim, 0.9f ) << settings;
        EXPECT_NEAR( sim, ( sims[0] + sims[1] ) / 2, 1e-6 );
        EXPECT_EQ( fit.sim( graph, places, image ), sim );
        for( const ets_Float2DVec& vec : vecs )
        {
            EXPECT_NEAR( vec.x, -1, 0.3 ) << settings;
            EXPECT_NEAR( vec.y, 1, 0.3 ) << settings;
        }
    }
    const egc_DispGraphImageRelator fit;
    EXPECT_EQ( fit.disp( graph, ege_Cluster2D(), image, vecs, sims ), 0 );
    places.append( { 1, 1 } );
    EXPECT_THAT( raised( [&] { fit.sim( graph, places, image ); } ), HasSubstr( "2 cues in place of 3" ) );
    graph.setCueCollection( arrOfJets( { jet( bank(), 1 ) } ) );
    EXPECT_THAT( raised( [&] { fit.sim( graph, ege_Cluster2D( points ), image ); } ), HasSubstr( "in place of" ) );
    evc_CueGraph plain;
    EXPECT_THAT( raised( [&] { fit.assign( evc_CueGraphPtr( &plain ) ); } ),
                 HasSubstr( "cannot assign graph 'evc_CueGraph' to 'egc_DispGraphImageRelator' for" ) );
}

TEST_F( egc_DispGraphImageRelatorTest, RemembersResults )
{
    const auto asked = [&]( int32 cachedPositionsA, std::initializer_list<float> shiftsA )
    {
        const egc_DispGraphImageRelator fit =
            relator( ebs_String( "fast disp fraction = 1 ignore high levels = 0 ignore "
                                 "low levels = 0 cached positions = %i",
                                 cachedPositionsA )
                         .text() );
        fit.assign( evc_CueGraphPtr( &graph ) );
        fit.assign( evc_CueImagePtr( &image ) );
        int32 count = 0;
        for( const float shift : shiftsA )
        {
            const auto places = arrOf<ege_Cluster2D>( { points[0], { points[1].x + shift, points[1].y } } );
            ets_Float2DVec vec;
            image.asked = 0;
            const float sim = fit.disp( 1, places[1], vec );
            count += image.asked;
            egc_DispGraphImageRelator().disp( graph, places, image, vecs, sims );
            EXPECT_NEAR( sim, sims[1], 1e-3 );
            EXPECT_NEAR( vec.x, vecs[1].x, 1e-2 );
        }
        return count;
    };
    EXPECT_EQ( asked( 1, { 0, 0, 1, 1, 0 } ), 3 );
    EXPECT_EQ( asked( 2, { 0, 1, 0, 2, 0, 1 } ), 4 ) << "the last place takes what is new";
    EXPECT_EQ( asked( 2, { 0, 0.001f } ), 1 ) << "nearly the same position";
    EXPECT_EQ( asked( 0, { 0, 0 } ), 2 );
    EXPECT_EQ( asked( -1, { 0, 0 } ), 2 );

    const egc_DispGraphImageRelator fit;
    fit.assign( evc_CueGraphPtr( &graph ) );
    fit.assign( evc_CueImagePtr( &image ) );
    image.asked = 0;
    fit.sim( points );
    fit.sim( graph, points, image );
    EXPECT_EQ( image.asked, 2 );
    fit.assign( evc_CueImagePtr( &image ) );
    fit.disp( points, vecs, sims );
    EXPECT_EQ( image.asked, 4 ) << "another image has other jets";
}
