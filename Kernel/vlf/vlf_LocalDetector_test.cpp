/*
 * Reads detectors from text and runs them on a drawn picture whose landmarks are known. detector()
 * and nodes() put the text together, with the same simple cascade for each landmark. The test
 * compares three forms of that text and then checks an even picture and two errors.
 */
#include "vlf_LocalDetector.h"

#include "vde_landmarkTesting.h"
#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vde_testing::error;
using vde_testing::model;
using vde_testing::rough;
using vlf_testing::halves;

using vlf_LocalDetectorTest = ebs_testing::Library<vlf_initLib>;

// Each landmark lies between a dark and a bright half.
static eim_ByteImage picture()
{
    return vde_testing::picture( 20, []( int32 xA, int32 ) { return uint8( xA < 0 ? 160 : 40 ); } );
}

// Version and stride text go together: the stride and its threshold are read from 1.01 on and must
// be absent in 1.00.
static std::string detector( const std::string& nodesA, const char* versionA = "1.00", const char* strideA = "" )
{
    return std::string( "vlf_LocalDetector " ) + versionA +
           " patch size = vlf_PatchSize 1.00 width = 20 height = 20 scan width = 14 scan height = 14 " + strideA +
           " interpolated warping = true warp scale threshold = 2 ref graph = ebs_ObjectRef to " + written( model() ) +
           nodesA +
           " stage base = 0.5 outlier distance = -1 reset undetected positions = false keep input nodes = false "
           "specs = ebs_ObjectRef to NULL shape map = ebs_ObjectRef to NULL";
}

// A node for each landmark; the text tells where its feature comes from.
static std::string nodes( const std::string& featureA )
{
    // In this form each node carries its feature, so no field for the feature array follows.
    std::string text = " scan data:";
    for( int32 i = 0; i < model().nodeCount(); ++i )
    {
        const ets_Float3DVec& place = model().node( i ).position;
        text += " \"n" + std::to_string( i ) + "\" ( " + std::to_string( place.x ) + ", " + std::to_string( place.y ) +
                " ) feature = ebs_ObjectRef to " + featureA;
    }
    return text + " end_of_data";
}

TEST_F( vlf_LocalDetectorTest, FindsLandmarks )
{
    const std::string text = detector( nodes( halves( "4" ) ) );
    const std::string coarse = detector( nodes( halves( "4" ) ), "1.01", "stride = 3 dense conf thr = 0" );
    // Each node holds the entire detector from text as its feature, and reading picks the one with
    // the same tag out of it.
    const std::string borrowed = detector( nodes( text ) );
    for( const std::string& form : { text, coarse, borrowed } )
    {
        vlf_LocalDetector finder, again;
        read( finder, form );
        // Writing puts nodes and features into separate lists, so the second object is read from a
        // different form and still has to give equal results.
        read( again, written( finder ) );
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( picture(), rough(), found ), 0 );
        EXPECT_LT( error( found ), 2 );
        vde_testing::expectLandmarks( finder, picture(), 2.5 );
        vde_testing::expectRolls( finder, picture() );
        EXPECT_EQ( again.process( picture(), rough(), found ), finder.process( picture(), rough(), found ) );
        // The specs are NULL in the text, so the pan of 20 comes from the first feature.
        EXPECT_EQ( finder.refPose().y, 20 );
    }

    vlf_LocalDetector finder;
    read( finder, text );
    eim_ByteImage empty = picture();
    // In an even grey no landmark may add to the sum, so the result is exactly 0.
    empty.fill( 100 );
    egp_SpatialGraph found;
    EXPECT_EQ( finder.process( empty, rough(), found ), 0 );
    EXPECT_NE( raised( [&] { finder.feature( "nose" ); } ).find( "could not find tag 'nose'" ), std::string::npos );
    EXPECT_NE( raised( [] { vlf_LocalDetector().specs(); } ).find( "detector has no features" ), std::string::npos );
}
