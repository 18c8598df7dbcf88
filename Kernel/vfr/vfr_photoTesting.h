/*
 * Draws faces as grey pictures with known landmarks. A Face gives the shape in its own units, a
 * View places it, and photo() joins them: it takes each pixel back to the units of the face to
 * shade it, and sends the landmarks the other way with the same turn and scale, so that they fit
 * the drawing.
 */
#pragma once

#include "egp_testing.h"
#include "eim_ByteImage.h"

#include <cmath>

// Photos of people for tests of recognition.
namespace vfr_testing
{

// A face drawn as dark spots on an oval. The eyes are at -1 and 1 on the x axis, and y points down.
struct Face
{
    // A spot is darkest at its centre, by depth grey levels, and fades to about 37 % of that at
    // one width or height away: 120 becomes 44.
    struct Spot
    {
        float x, y, width, height, depth;
    };
    // These place landmarks only. The dark spots for nose and mouth must be listed on their own,
    // at fitting positions.
    float noseY, mouthY, mouthX;
    std::vector<Spot> spots;
};

inline const Face anna = { 1.1f,
                           1.9f,
                           0.7f,
                           { { -1, 0, 0.35f, 0.15f, 120 },
                             { 1, 0, 0.35f, 0.15f, 120 },
                             { -1, -0.5f, 0.6f, 0.1f, 70 },
                             { 1, -0.5f, 0.6f, 0.1f, 70 },
                             { 0, 1.1f, 0.3f, 0.15f, 60 },
                             { 0, 1.9f, 0.7f, 0.12f, 90 } } };
inline const Face bert = { 1.3f,
                           2.2f,
                           0.9f,
                           { { -1, 0, 0.25f, 0.25f, 140 },
                             { 1, 0, 0.25f, 0.25f, 140 },
                             { -0.9f, -0.6f, 0.8f, 0.2f, 110 },
                             { 0.9f, -0.6f, 0.8f, 0.2f, 110 },
                             { 0, 1.1f, 0.2f, 0.5f, 70 },
                             { 0, 1.7f, 0.9f, 0.15f, 110 },
                             { 0, 2.2f, 0.9f, 0.2f, 60 },
                             { 0, 3, 0.8f, 0.4f, 80 } } };
// The last two spots lie at different places left and right, so this face differs from its mirror
// image.
inline const Face clara = { 1,
                            1.7f,
                            0.5f,
                            { { -1, 0, 0.45f, 0.1f, 130 },
                              { 1, 0, 0.45f, 0.1f, 130 },
                              { 0, 0.6f, 0.1f, 0.6f, 60 },
                              { 0, 1.7f, 0.5f, 0.25f, 100 },
                              { -1.2f, 1.1f, 0.2f, 0.2f, 50 },
                              { 1.3f, 1.2f, 0.2f, 0.2f, 50 } } };

struct View
{
    ets_Float2DVec center; // between the eyes
    float scale;           // half the distance of the eyes
    float angle;           // in radians
    float brightness;
};

struct Photo
{
    eim_ByteImage image;
    egp_SpatialGraph landmarks; // eyes, nose and corners of the mouth
};

inline Photo photo( const Face& faceA, const View& viewA )
{
    constexpr int32 size = 240;
    const float cosine = std::cos( viewA.angle ) * viewA.scale, sine = std::sin( viewA.angle ) * viewA.scale;
    Photo photo;
    photo.image.size( size, size );
    for( int32 i = 0; i < size * size; ++i )
    {
        const float dx = float( i % size ) - viewA.center.x, dy = float( i / size ) - viewA.center.y;
        // cosine and sine already hold the scale, so dividing by its square leaves units of the
        // face: with a scale of 20 and no turn, a dx of 40 gives 40 * 20 / 400 = 2. The scale must
        // not be 0.
        const float x = ( dx * cosine + dy * sine ) / ( viewA.scale * viewA.scale );
        const float y = ( dy * cosine - dx * sine ) / ( viewA.scale * viewA.scale );
        const auto bump = [&]( const Face::Spot& spotA )
        {
            return spotA.depth * std::exp( -std::pow( ( x - spotA.x ) / spotA.width, 2.0f ) -
                                           std::pow( ( y - spotA.y ) / spotA.height, 2.0f ) );
        };
        // A soft oval around ( 0, 0.8 ) with half axes of 2.2 and 3: close to 180 in the middle,
        // 120 on its edge and falling to 60 outside.
        float shade = 60 + 120 / ( 1 + std::exp( 8 * ( std::hypot( x / 2.2f, ( y - 0.8f ) / 3 ) - 1 ) ) );
        for( const Face::Spot& spot : faceA.spots )
            shade -= bump( spot );
        // Clamped before the cast, as a float beyond the range of uint8 has no defined result.
        photo.image[i] = uint8( std::clamp( viewA.brightness * shade, 0.0f, 255.0f ) );
    }

    std::vector<ets_Float3DVec> positions;
    for( const auto& [x, y] : { std::pair( -1.0f, 0.0f ),
                                { 1, 0 },
                                { 0, faceA.noseY },
                                { -faceA.mouthX, faceA.mouthY },
                                { faceA.mouthX, faceA.mouthY } } )
        positions.emplace_back( viewA.center.x + x * cosine - y * sine, viewA.center.y + x * sine + y * cosine, 0.0f );
    photo.landmarks = egp_testing::graphAt( positions );
    return photo;
}

} // namespace vfr_testing
