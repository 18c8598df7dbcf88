#pragma once

#include "ebs_ObjectArr.h"
#include "vbf_CoverFeatures.h"
#include "vbf_LocalDetector.h"
#include "vde_landmarkTesting.h"

// What tests of landmark detectors on bit images share.
namespace vbf_testing
{

inline vbf_BitParam bits( int32 innerA, int32 outerA )
{
    vbf_BitParam param;
    param.innerRadius = innerA;
    param.outerRadius = outerA;
    return param;
}

// Each landmark is a bright square with a dark spot.
inline eim_ByteImage picture()
{
    return vde_testing::picture(
        24, []( int32 xA, int32 yA )
        { return uint8( std::max( std::abs( 2 * xA + 1 ), std::abs( 2 * yA + 1 ) ) < 12 ? 40 : 200 ); } );
}

// Knows the first landmark by its bits: the fewer of them differ, the more votes it gets.
inline vbf_FullFeature feature( const vbf_BitParam& paramA, int32 scaleExpA )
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

// A detector that finds the landmarks by such features.
inline std::string detector( const std::vector<vbf_BitParam>& levelsA, int32 scaleExpA, const char* filterA )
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
    for( int32 i = 0; i < vde_testing::model().nodeCount(); ++i )
    {
        const ets_Float3DVec& place = vde_testing::model().node( i ).position;
        nodes += "\"a\" \"b\" ( " + std::to_string( place.x ) + ", " + std::to_string( place.y ) + " ) ";
    }
    const std::string size = std::to_string( 20 >> scaleExpA );
    return "vbf_AdvancedLocalScanDetector 1.05 patch width = " + size + " patch height = " + size +
           " scan width = 14 scan height = 14 scale exp = " + std::to_string( scaleExpA ) +
           " interpolated warping = true warp scale threshold = 2 ref graph = ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::model() ) + " feature arr = ebs_ObjectRef to " +
           ebs_testing::written( features ) + " bit param = ebs_ObjectRef to " + ebs_testing::written( params ) +
           " outlier distance = -1 sequential filter = " + filterA +
           " pca map = ebs_ObjectRef to NULL dim pca sub space = 0 scan nodes: " + nodes +
           "\"-\" \"none\" ( 0, 0 ) end_of_nodes weighted position = " + filterA +
           " reset undetected positions = false keep input nodes = false";
}

} // namespace vbf_testing
