#include "vbf_LocalDetector.h"

#include "ebs_ObjectArr.h"
#include "ebs_ObjectSet.h"
#include "ets_FloatMat.h"
#include "vbf_CoverFeatures.h"
#include "vbf_lib.h"
#include "vde_landmarkTesting.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vde_testing::error;
using vde_testing::model;
using vde_testing::rough;

using vbf_LocalDetectorTest = ebs_testing::Library<vbf_initLib>;

static vbf_BitParam bits( int32 innerA, int32 outerA )
{
    vbf_BitParam param;
    param.innerRadius = innerA;
    param.outerRadius = outerA;
    return param;
}

// Each landmark is a bright square with a dark spot.
static eim_ByteImage picture()
{
    return vde_testing::picture(
        24, []( int32 xA, int32 yA )
        { return uint8( std::max( std::abs( 2 * xA + 1 ), std::abs( 2 * yA + 1 ) ) < 12 ? 40 : 200 ); } );
}

// Knows the first landmark by its bits: the fewer of them differ, the more votes it gets.
static vbf_FullFeature feature( const vbf_BitParam& paramA, int32 scaleExpA )
{
    vbf_LocalScanner scanner;
    const int32 size = 20 >> scaleExpA;
    scanner.patchWidth = scanner.patchHeight = size;
    scanner.scaleExp = scaleExpA;
    scanner.assign( picture(), paramA );
    const auto x = int32( vde_testing::truth().node( 0 ).position.x ) - 10;
    scanner.setRegion( { x, x, x + 20, x + 20 } );
    vbf_FullFeature feature;
    feature.patchSize( size, size );
    for( int32 vote = 0; vote < 10; ++vote )
    {
        for( int32 column = 0; column < size; ++column )
            for( const uint32 word : { ( 1u << size ) - 1, scanner.patch( 0 )[column] } ) // the mask comes first
                feature.mpArr.append( int32( word ) );
        feature.thrArr.append( int16( vote * size / 2 ) );
        feature.ffcArr.append( 0.09f );
    }
    return feature;
}

static std::string detector( const std::vector<vbf_BitParam>& levelsA, int32 scaleExpA, const char* filterA )
{
    ebs_ObjectArr features, params;
    for( const vbf_BitParam& param : levelsA )
    {
        ebs_ObjectArr level;
        for( int32 i = 0; i < 5; ++i )
            level.append() = feature( param, scaleExpA );
        features.append() = level;
        params.append() = param;
    }
    std::string nodes;
    for( int32 i = 0; i < model().nodeCount(); ++i )
    {
        const ets_Float3DVec& place = model().node( i ).position;
        nodes += "\"a\" \"b\" ( " + std::to_string( place.x ) + ", " + std::to_string( place.y ) + " ) ";
    }
    const std::string size = std::to_string( 20 >> scaleExpA );
    return "vbf_AdvancedLocalScanDetector 1.05 patch width = " + size + " patch height = " + size +
           " scan width = 14 scan height = 14 scale exp = " + std::to_string( scaleExpA ) +
           " interpolated warping = true warp scale threshold = 2 ref graph = ebs_ObjectRef to " + written( model() ) +
           " feature arr = ebs_ObjectRef to " + written( features ) + " bit param = ebs_ObjectRef to " +
           written( params ) + " outlier distance = -1 sequential filter = " + filterA +
           " pca map = ebs_ObjectRef to NULL dim pca sub space = 0 scan nodes: " + nodes +
           "\"-\" \"none\" ( 0, 0 ) end_of_nodes weighted position = " + filterA +
           " reset undetected positions = false keep input nodes = false";
}

TEST_F( vbf_LocalDetectorTest, FindsLandmarks )
{
    const vbf_BitParam fine = bits( 0, 3 ), coarse = bits( 1, 5 );
    for( const std::string& text : { detector( { fine }, 0, "false" ), detector( { coarse, fine }, 0, "false" ),
                                     detector( { coarse, fine }, 0, "true" ), detector( { fine }, 1, "false" ) } )
    {
        vbf_AdvancedLocalScanDetector finder;
        read( finder, text );
        egp_SpatialGraph found;
        EXPECT_GT( finder.process( picture(), rough(), found ), 0.75 );
        EXPECT_LT( error( found ), 1.6 );
        vde_testing::expectLandmarks( finder, picture(), 2.5 );
        EXPECT_EQ( finder.actArr().size(), 4 );
    }
    vbf_AdvancedLocalScanDetector finder;
    read( finder, detector( { fine }, 1, "true" ) );
    egp_SpatialGraph found;
    EXPECT_NE( raised( [&] { finder.process( picture(), rough(), found ); } ).find( "scannerE.scaleExp() != 0" ),
               std::string::npos );
}

TEST_F( vbf_LocalDetectorTest, ScansAllPhases )
{
    vbf_LocalScanner scanner;
    scanner.patchWidth = scanner.patchHeight = 8;
    scanner.scaleExp = 1;
    scanner.assign( picture(), bits( 0, 1 ) );
    const ets_IntRect region( 20, 30, 20 + 2 * 9, 30 + 2 * 11 );
    const ets_Float2DVec last[] = { { 20, 34 }, { 21, 34 }, { 20, 35 }, { 21, 35 } };
    for( int32 phase = 0; phase < 4; ++phase )
    {
        scanner.setRegion( region );
        ASSERT_EQ( scanner.places(), 3 ) << "one column";
        EXPECT_EQ( scanner.position( 2 ), last[phase] );
        EXPECT_EQ( scanner.nextPhase(), phase < 3 );
    }
    scanner.setRegion( { 20, 30, 34, 60 } );
    EXPECT_EQ( scanner.places(), 0 ) << "smaller than the patch";
}

TEST_F( vbf_LocalDetectorTest, LaterLevelsCountMore )
{
    vbf_LocalScanner scanner;
    scanner.assign( picture(), bits( 0, 1 ) );
    vbf_LocalScanInfo info;
    info.reset();
    info.add( 4, 0.75f );
    info.add( 5, -0.25f );
    info.add( 6, 0.5f );
    info.finish( 0, scanner );
    EXPECT_EQ( info.score(), 0.75f );
    info.set( 1, 0, -0.75f );
    info.set( 1, 1, -0.5f );
    info.finish( 1, scanner );
    EXPECT_EQ( info.bestIdx, 6 );
    EXPECT_EQ( info.idxArr.size(), 0 );
    info.finish( 2, scanner );
    EXPECT_EQ( info.score(), -0.5f ) << "rejected by the second of three";
}

TEST_F( vbf_LocalDetectorTest, KeepsToTheMeanShape )
{
    ets_FloatVec mean;
    for( int32 i = 0; i < model().nodeCount(); ++i )
    {
        mean.append( model().node( i ).position.x );
        mean.append( model().node( i ).position.y );
    }
    ets_FloatMat shapes;
    shapes.append( mean );
    ebs_ObjectSet map;
    map.set( 515, shapes );
    map.set( 516, mean );
    map.set( 2, model() );
    std::string text = detector( { bits( 0, 3 ) }, 0, "false" );
    const std::string none = "pca map = ebs_ObjectRef to NULL";
    text.replace( text.find( none ), none.size(), "pca map = ebs_ObjectRef to " + written( map ) );
    vbf_AdvancedLocalScanDetector finder;
    read( finder, text );
    egp_SpatialGraph found;
    finder.process( picture(), rough(), found );
    const auto ratio = []( const egp_SpatialGraph& graphA )
    {
        const auto distance = [&]( int32 index1A, int32 index2A )
        { return ets_float3DVecDiff( graphA.node( index1A ).position, graphA.node( index2A ).position ).norm(); };
        return distance( 0, 1 ) / distance( 2, 3 );
    };
    EXPECT_NEAR( ratio( found ), ratio( model() ), 1e-3 );
    EXPECT_LT( error( found ), 8 );
}
