/*
 * Runs the detector test on one generated picture with ten known faces, while a hook plays the
 * face finder. Each row lists the graphs that the hook gives out, the limits, and the message
 * expected from run(). The settings go in as text, so reading them is tested as well. The last
 * check runs a test without any settings.
 */
#include "epi_DetectorTest.h"

#include "egp_SpatialGraph.h"
#include "epi_testing.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_DetectorTestTest = Library<exa_initLib>;

TEST_F( epi_DetectorTestTest, CountsWhatIsFoundAndMissed )
{
    // The process id keeps test runs at the same time from sharing a file.
    const std::string file =
        std::filesystem::path( testing::TempDir() ) / ( "faces" + std::to_string( getpid() ) + ".ppm" );
    // Three bytes a pixel make 500000 pixels, half a megapixel, so a single false positive gives a
    // rate of 2.
    std::ofstream( file ) << "P6\n1000 500\n255\n" << std::string( 3 * 1000 * 500, 'a' );
    const auto face = []( float xA )
    {
        egp_SpatialGraph graph;
        for( const int32 id : { 1, 2 } )
        {
            egp_SpatialNode& node = graph.addNode();
            node.id = id;
            node.position = { xA, 40.0f * float( id ), 0 };
        }
        return graph;
    };
    // The known faces stand at 0, 100, 200 and so on. The first graph equals one of them, the
    // stranger lies halfway between two, and the broken one has no usable position.
    const egp_SpatialGraph first = face( 0 ), stranger = face( 50 ), broken = face( NAN );
    ebs_ObjectList faces, pictures;
    for( int32 i = 0; i < 10; ++i )
    {
        ebs_ObjectSet known;
        known.set( 2, face( 100.0f * float( i ) ) );
        faces.append( known );
    }
    ebs_ObjectSet picture;
    picture.set( 0, ebs_StringObj( file.c_str() ) );
    picture.set( 9, faces );
    pictures.append( picture );

    // One face of ten is found in each row, so the FNR is 0.9: it passes a limit of 0.9 and fails
    // one of 0.8.
    const struct
    {
        std::vector<egp_SpatialGraph> found;
        const char *limits, *message;
    } rows[] = { { { first }, "max fpr = 0 max fnr = 0.9", "nothing" },
                 { { first }, "max fpr = 0 max fnr = 0.8", "FNR (0.9) exceeds expected maximum (0.8)" },
                 { { first, stranger }, "max fpr = 1 max fnr = 1", "FPR (2) exceeds expected maximum (1)" },
                 { { first, broken }, "max fpr = 1 max fnr = 1", "FPR (2) exceeds expected maximum (1)" } };
    for( const auto& row : rows )
    {
        size_t next = 0;
        exa_Hook::out = [&]( epi_CommonDCR& carrierA )
        {
            // Once the graphs of the row are used up the carrier is not approved, which ends the
            // loop in runPicture().
            carrierA.setApproved( next < row.found.size() );
            if( carrierA.isApproved() )
                carrierA.set( epi_MAIN_SPATIAL_GRAPH, row.found[next++] );
        };
        epi_DetectorTest test;
        read( test,
              "epi_DetectorTest 1.00 1.00 module = exa_Hook min distance = 10 max distance = 100 max roll = 30 ground "
              "truth = " +
                  written( pictures ) + " graph sim threshold = 0.8 " + row.limits );
        esm_OutMemStream report( esm_IO_ASCII );
        test.setReport( &report );
        EXPECT_THAT( raised( [&] { test.run(); } ), HasSubstr( row.message ) );
        const std::string text( reinterpret_cast<const char*>( report.data() ), size_t( report.length() ) );
        EXPECT_THAT( text, HasSubstr( "images  = 1\npixels  = 500000\nobjects = 10\n" ) );
    }
    // The hook holds references to variables of the loop, which are gone by now.
    exa_Hook::out = nullptr;
    std::filesystem::remove( file );
    EXPECT_THAT( raised( [] { epi_DetectorTest().run(); } ), HasSubstr( "no module defined" ) );
}
