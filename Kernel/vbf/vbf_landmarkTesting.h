#pragma once

#include "ebs_ObjectArr.h"
#include "vbf_CoverFeatures.h"
#include "vbf_LocalDetector.h"
#include "vde_landmarkTesting.h"

// What tests of landmark detectors on bit images share.
namespace vbf_testing
{

// Each landmark is a bright square with a dark spot.
inline eim_ByteImage picture()
{
    return vde_testing::picture(
        24, []( int32 xA, int32 yA )
        { return uint8( std::max( std::abs( 2 * xA + 1 ), std::abs( 2 * yA + 1 ) ) < 12 ? 40 : 200 ); } );
}

// Knows the first landmark by its bits: the fewer of them differ, the more votes it gets.
inline vbf_FullFeature feature( const vbf_BitParam& paramA, int32 scaleExpA, float voteA = 0.09f )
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
            for( const uint32 word : { ( 1u << size ) - 1, scanner.patch()[column] } ) // the mask comes first
                feature.mpArr.append( int32( word ) );
        feature.thrArr.append( int16( vote * size / 2 ) );
        feature.ffcArr.append( voteA );
    }
    return feature;
}

inline ebs_ObjectArr several( const vbf_FullFeature& featureA, int32 countA )
{
    ebs_ObjectArr features;
    for( int32 i = 0; i < countA; ++i )
        features.append() = featureA;
    return features;
}

// The landmarks as models list them.
inline std::string nodes()
{
    std::string nodes;
    for( int32 i = 0; i < vde_testing::model().nodeCount(); ++i )
    {
        const ets_Float3DVec& place = vde_testing::model().node( i ).position;
        nodes += "\"a\" \"b\" ( " + std::to_string( place.x ) + ", " + std::to_string( place.y ) + " ) ";
    }
    return nodes;
}

// A detector that finds the landmarks by such features.
inline std::string detector( const std::vector<vbf_BitParam>& levelsA, int32 scaleExpA, const char* filterA )
{
    ebs_ObjectArr levels, params;
    for( const vbf_BitParam& param : levelsA )
    {
        levels.append() = several( feature( param, scaleExpA ), 5 );
        params.append() = param;
    }
    const std::string size = std::to_string( 20 >> scaleExpA );
    return "vbf_AdvancedLocalScanDetector 1.05 patch width = " + size + " patch height = " + size +
           " scan width = 14 scan height = 14 scale exp = " + std::to_string( scaleExpA ) +
           " interpolated warping = true warp scale threshold = 2 ref graph = ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::model() ) + " feature arr = ebs_ObjectRef to " +
           ebs_testing::written( levels ) + " bit param = ebs_ObjectRef to " + ebs_testing::written( params ) +
           " outlier distance = -1 sequential filter = " + filterA +
           " pca map = ebs_ObjectRef to NULL dim pca sub space = 0 scan nodes: " + nodes() +
           "\"-\" \"none\" ( 0, 0 ) end_of_nodes weighted position = " + filterA +
           " reset undetected positions = false keep input nodes = false";
}
inline std::string plainDetector( const vbf_BitParam& paramA, float voteA = 0.09f )
{
    return "vbf_LocalScanDetector 1.00 patch width = 20 patch height = 20 scan width = 14 scan height = 14 ref graph = "
           "ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::model() ) + " feature arr = ebs_ObjectRef to " +
           ebs_testing::written( several( feature( paramA, 0, voteA ), 4 ) ) + " bit param = ebs_ObjectRef to " +
           ebs_testing::written( paramA ) + " pca map = ebs_ObjectRef to NULL dim pca sub space = 0 nodes = 4 " +
           nodes();
}

} // namespace vbf_testing
