/*
 * Samples an image at one place as seen on a tilted surface, either as Gabor magnitudes or as a
 * small patch. vfv_frame() yields the 2 by 2 matrix from the surface to the image, and both ways
 * of sampling use its inverse. For a patch, take() has to run before toVec(), which reads the
 * image that take() left behind.
 */
#include "vfv_Sampling.h"

#include "ebs_Number.h"
#include "eim_checkSide.h"
#include "eim_ImageTrafo.h"
#include "eim_Warp.h"
#include "vfs_ImageProjector.h"
#include "vfv_Gabor.h"

static constexpr double degree = M_PI / 180;

// A turn about an axis in the plane.
static ets_Float3DMat turn( float xA, float yA, double angleA )
{
    return ets_Float3DMat().setRotation( ets_Float3DVec( xA, yA, 0 ).normalize() *= float( angleA ) );
}

ets_Float2DMat vfv_frame( const ets_Float3DVec& surfaceA, const ets_Float3DMat& poseA, float maxDepthAngleA )
{
    const ets_Float3DVec normal = surfaceA.normalized();
    // The turn carries (0, 0, -1), the direction towards the camera, onto the normal. The pose of
    // the head is applied after it.
    ets_Float3DMat frame = ets_float3DMatProduct( poseA, turn( normal.y, -normal.x, ebs_arcCosine( -normal.z ) ) );
    if( maxDepthAngleA < 180 )
    {
        const ets_Float3DVec depth = frame.column( 2 ).normalized();
        // The angle between the tilted depth axis and the line of sight. At 80 degrees with a
        // limit of 60, the surface is turned back by 20.
        const double excess = ebs_arcCosine( depth.z ) - maxDepthAngleA * degree;
        if( excess > 0 )
            frame = ets_float3DMatProduct( turn( -depth.y, depth.x, -excess ), frame );
    }
    // Dropping the third row and column projects along the line of sight. A surface tilted by 60
    // degrees shrinks to half its width.
    return { frame.at[0][0], frame.at[0][1], frame.at[1][0], frame.at[1][1] };
}

void vfv_jetAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                const eim_ByteImage& imageA, const vfv_Gabor& gaborA, ets_FloatVec& jetA, const char* signatureA )
{
    const float logPrecision = infoA.logPrecision( signatureA );
    // The inner loop writes without checking the end, so the size has to be a multiple of the
    // number of directions.
    jetA.size( infoA.jetSize() );
    ets_Float2DMat inverse = frameA;
    inverse.invert();
    // Keeps each component just below pi, the highest frequency that a pixel grid can carry. A
    // strongly tilted frame would otherwise exceed it.
    const auto limited = []( float kA ) { return std::clamp( kA, -3.141f, 3.141f ); };

    const int32 directions = std::abs( infoA.spin );
    const double spread = float( std::pow( 0.5, infoA.axp ) );
    // With an axp of 0 the directions share half a circle, 45 degrees apart for a spin of 4. The
    // other half would repeat the same magnitudes. A negative spin runs the other way round, as in
    // a mirror.
    const auto step = float( M_PI / directions * ( infoA.spin < 0 ? -spread : spread ) );
    float kAbs = infoA.kAbs;
    for( int32 i = 0; i < jetA.size(); kAbs *= infoA.factor )
    {
        auto angle = float( infoA.angle * degree );
        for( int32 direction = 0; direction < directions; ++direction, angle += step )
        {
            // Wave vectors follow the transposed inverse of what points follow.
            const float kx = kAbs * std::sin( angle ), ky = kAbs * std::cos( angle );
            const ets_Float2DVec k( limited( inverse.xx * kx + inverse.yx * ky ),
                                    limited( inverse.xy * kx + inverse.yy * ky ) );
            jetA[i++] = float( gaborA.response( imageA, placeA, k, infoA.sigma, logPrecision ).norm() );
        }
    }
}

void vfv_unitJetAt( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                    const eim_ByteImage& imageA, const vfv_Gabor& gaborA, ets_FloatVec& jetA, const char* signatureA )
{
    // A sigma of 0 makes every response 0, which leaves no length to normalise by.
    if( infoA.sigma == 0 )
        ert_raiseError( "%s:\nsigma == 0", signatureA );
    vfv_jetAt( placeA, frameA, infoA, imageA, gaborA, jetA, signatureA );
    jetA.normalize();
}

void vfv_Patch::take( const ets_Float2DVec& placeA, const ets_Float2DMat& frameA, const vfv_CueInfo& infoA,
                      const eim_ByteImage& imageA, const char* signatureA )
{
    // Written as a negation so that NaN is refused too.
    if( !( infoA.radius >= 1 ) )
        ert_raiseError( "%s:\nradius < 1", signatureA );
    const int32 size = ebs_round( 2 * infoA.radius );
    eim_checkSize( signatureA, size, size );
    // The middle in pixel indices: a radius of 3.5 gives 7 pixels, 0 to 6, with the centre at 3.
    const float center = float( size - 1 ) * 0.5f;
    ets_Float2DAlt toPatch( {}, frameA );
    toPatch.mat.invert();
    // Chosen so that placeA lands on the centre: the inverse frame applied to it, plus this
    // offset, gives center.
    toPatch.vec = ets_float2DVecDiff( { center, center }, toPatch.mat.apply( placeA ) );
    eim_filterWarp( imageE, imageA, toPatch, size, size, bufferE, 3, true );
    // Points with a negative spin are mirror images, so flipping their patch makes it comparable
    // with that of the other side.
    if( infoA.spin < 0 )
        imageE.mirrorX();
}

void vfv_Patch::toVec( const ebs_ObjectRef& imageVecMapA, const vfv_CueInfo& infoA, ets_FloatVec& vecA,
                       const char* signatureA ) const
{
    if( imageVecMapA )
        imageVecMapA.object<eim_ImageVecMap>().map( imageE, vecA );
    else
        vecA = vfs_normalizedImageVec( imageE );
    if( !infoA.map )
        return;
    const auto* const map = infoA.map.as<ets_VectorMap>();
    if( !map )
        ert_raiseError( "%s:\ninvalid vector map %s", signatureA, infoA.map.get()->classId().name() );
    // The map of the point works in place on the result of the image map or of the normalisation.
    map->map( vecA, vecA );
}
