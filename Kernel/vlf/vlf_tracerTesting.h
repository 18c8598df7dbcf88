#pragma once

#include "ebs_testLibrary.h"
#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "vlf_lib.h"
#include "vlf_Tracer.h"

#include <cmath>
#include <functional>

// What tests of those share that work with tracers.

// Does what the test says. It knows a face with a reference distance of 10.
class exc_Tracer : public vlf_Tracer
{
    K_OBJECT( exc_Tracer, vlf_Tracer )
    void fields( ebs_Fields& ) override {}
    void getRefGraph( egp_SpatialGraph& graphA ) const override
    {
        graphA = egp_testing::graphAt( { { -5, 0, 2 }, { 5, 0, 2 }, { 0, 8, 0 } } );
    }
    void getSpecs( vlf_Specs& specsA ) const override { specsA.refDistance.value = 10; }
    vlf_PatchSize sampleSize() const override { return { 40, 30 }; }
    int32 evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const override
    {
        step( imageA, wayPointA );
        return wayPointA.status;
    }
    void attachSharedData( const ebs_Object& dataA ) const override { data = &dataA; }
    void detachSharedData( const ebs_Object& ) const override { data = nullptr; }

    inline static std::function<void( const eim_ByteImage&, vlf_WayPoint& )> step;
    inline static const ebs_Object* data = nullptr;
};

#define EXC_CLASSES( K_CLASS ) K_CLASS( 1, exc_Tracer, vlf_Tracer )
K_TEST_LIBRARY( exc, 8, EXC_CLASSES )

inline void exc_initTracers()
{
    vlf_initLib();
    exc_registerLib();
}

namespace vlf_testing
{

// A bright disc with a dark spot where its top is, for a roll in degrees.
inline void draw( eim_ByteImage& imageA, const ets_Float2DVec& centerA, float radiusA, float rollA )
{
    const float angle = rollA * float( M_PI ) / 180;
    const ets_Float2DVec top( centerA.x + 0.6f * radiusA * std::sin( angle ),
                              centerA.y - 0.6f * radiusA * std::cos( angle ) );
    for( int32 y = 0; y < imageA.height(); ++y )
        for( int32 x = 0; x < imageA.width(); ++x )
        {
            const ets_Float2DVec pixel( float( x ) + 0.5f, float( y ) + 0.5f );
            if( ets_float2DVecDiff( pixel, centerA ).norm() < radiusA )
                imageA.row( y )[x] = ets_float2DVecDiff( pixel, top ).norm() < 0.3f * radiusA ? 0 : 200;
        }
}

// Goes to the disc around the way point and tells its scale, if it is upright and its radius is 8 pixels or up to a
// quarter more or less.
inline void findDisc( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA )
{
    constexpr int32 reach = 14;
    const int32 left = ebs_round( wayPointA.pos.x ) - reach, top = ebs_round( wayPointA.pos.y ) - reach;
    eim_ByteImage window, disc( 2 * reach, 2 * reach );
    window.copy( imageA, { left, top, left + 2 * reach, top + 2 * reach } );
    float mass = 0, sumX = 0, sumY = 0;
    for( int32 y = 0; y < window.height(); ++y )
        for( int32 x = 0; x < window.width(); ++x )
        {
            const float weight = float( window.row( y )[x] ) / 200;
            mass += weight;
            sumX += weight * ( float( x ) + 0.5f );
            sumY += weight * ( float( y ) + 0.5f );
        }
    const float radius = std::sqrt( mass / float( M_PI ) / 0.91f ); // less the spot
    wayPointA.status = -1;
    if( !( radius > 6 && radius < 10 ) )
        return;
    const ets_Float2DVec place( sumX / mass, sumY / mass - 0.06f * radius );
    std::fill( disc.begin(), disc.end(), uint8( 0 ) );
    draw( disc, place, radius, 0 );
    int32 difference = 0;
    for( int32 i = 0; i < disc.size(); ++i )
        difference += std::abs( disc.data()[i] - window.data()[i] );
    if( float( difference ) > 0.15f * 200 * mass )
        return;
    wayPointA.pos = { float( left ) + place.x, float( top ) + place.y };
    wayPointA.lScale = std::log10( radius / 8 );
    wayPointA.status = 0;
    wayPointA.activity += 1;
    wayPointA.confidence += 2;
    ++wayPointA.stage;
}

} // namespace vlf_testing
