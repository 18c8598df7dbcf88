#pragma once

#include "egp_testing.h"
#include "vde_faceTesting.h"
#include "vin_ActLayers.h"
#include "vin_BundledConvLayer.h"
#include "vin_BundledMaxPoolLayer.h"
#include "vin_HmsTracer.h"
#include "vin_tracerTesting.h"
#include "vlf_TiledDetector.h"

// A detector whose networks know drawn faces of 12 x 12 pixels. They see 24 x 24, which hold 13 x 13 such places.
namespace vin_testing
{

inline const vin_ImageSize faceSize( 12, 12 ), faceFront( 24, 24 ), faceMap( 13, 13 );

// How much each place looks like the drawing: 1 where it is there.
inline vin_BundledConvLayer faceLayer()
{
    constexpr int32 detail = 8;
    const int32 side = detail * faceSize.w;
    const eim_ByteImage drawing = vde_testing::facePicture( side, side, 0, 0, float( side ) );
    vin_Image kernel( faceSize, 0 );
    for( int32 y = 0; y < side; ++y )
        for( int32 x = 0; x < side; ++x )
            kernel.row( y / detail )[x / detail] += float( drawing.row( y )[x] ) / ( 128 * detail * detail );
    float mean = 0, squares = 0;
    for( const float value : kernel )
        mean += value / float( kernel.size() );
    for( float& value : kernel )
    {
        value -= mean;
        squares += value * value;
    }
    kernel *= 1 / squares;
    return layerOf<vin_BundledConvLayer>( "f bundle = 1 r bundle = 1 r exp = -6 kernel size =", faceSize,
                                          "f area =", faceFront, "r size =", faceMap, "r area =", faceMap,
                                          "weight image arr =", ebs_testing::arrOf<vin_ImageArr>( { kernel } ) );
}

// The sums of the map's columns and of its rows, as heat maps of x and y.
inline vin_FullLayer sumLayer()
{
    const int32 steps = faceMap.w;
    std::vector<vin_Image> weights( size_t( 2 * steps ), vin_Image( faceMap, 0 ) );
    for( int32 i = 0; i < steps; ++i )
        for( int32 j = 0; j < steps; ++j )
            weights[i].row( j )[i] = weights[steps + i].row( i )[j] = 1;
    return fullLayer( faceMap, { steps, 2 }, weights, -5 );
}

// Both tracers work with 8-bit networks of one set.
inline vlf_TiledDetector tiledDetector()
{
    ebs_ObjectSSet networks;
    const auto add = [&]( const char* nameA, const vin_Net& netA )
    { networks.set( nameA, *netA.convertToInt8().get() ); };
    const vin_ImageSize one( 1, 1 );
    const auto best = layerOf<vin_BundledMaxPoolLayer>( "f bundle = 1 step = ( 1, 1 ) f area =", faceMap,
                                                        "pool area =", faceMap, "steps =", one, "r area =", one );
    const auto threshold = layerOf<vin_BiasedTanhLayer>( "r area =", faceMap, "bias =", vin_Image( faceMap, -0.5f ) );
    add( "tile", layerOf<vin_ClinActLayer>( "r area =", faceSize ) ); // which changes nothing
    add( "merge", stackOf<vin_NetStack>( faceLayer(), best ) );
    add( "place", stackOf<vin_NetStack>( faceLayer(), threshold, layerOf<vin_RlinActLayer>( "r area =", faceMap ),
                                         sumLayer() ) );

    vlf_Specs specs;
    specs.refDistance.value = float( faceSize.w );
    return layerOf<vlf_TiledDetector>(
        "scales per octave = 3 tile size = (12,12) patch width = 12 patch height = 12 stage base = 100 shared data =",
        networks, "scan tracer =",
        layerOf<vin_TileMergeScanInt8Tracer>(
            "tile net = ebs_StringObj \"tile\" merge net = ebs_StringObj \"merge\" act index = 0 rej thr = 0.6 "
            "specs ref =",
            specs, "ref graph ref =", egp_testing::graphAt( { { -2.4f, -1.8f, 0 }, { 2.4f, -1.8f, 0 } } ) ),
        "local tracer =",
        layerOf<vin_HmsTracer>( "net = ebs_StringObj \"place\" ground act = 0.01 net row idx arr = ebs_IntArr size = 2 "
                                "( 0, 1 ) diag = ets_FloatVec size = 2 ( 6, 6 )" ),
        "local logger = vlf_HitLogger 1.00 { collect distance = 15 } global logger = vlf_HitLogger 1.00 { collect "
        "distance = 8 }" );
}

} // namespace vin_testing
