#include "vtp_TopologyFit.h"

#include "ebs_Fields.h"
#include "ege_Cluster2D.h"
#include "vtp_Detection.h"
#include "vtp_Topology.h"

#include <limits>

namespace
{

constexpr float failure = std::numeric_limits<float>::max();

float told( float errorA ) // measurements that are no numbers fit nothing
{
    return std::isnan( errorA ) ? failure : errorA;
}

void checkIds( const char* signatureA, const vtp_Topology& topologyA, const vtp_Detection& detectionA )
{
    if( !topologyA.ids.isEqual( detectionA.ids() ) )
        ert_raiseError( "%s:\nid arrays do not match", signatureA );
    if( topologyA.ids.size() == 0 )
        ert_raiseError( "%s:\nid array is empty", signatureA );
}

// The isotropic system. Without a measurement one node is pinned, or it would be singular.
ets_FloatMat isotropicMat( const vtp_Topology& topologyA, const vtp_Detection& detectionA )
{
    ets_FloatMat mat;
    topologyA.isotropicPrecisionMat( mat );
    detectionA.addIsotropicInformation( mat );
    if( detectionA.measurementCount() == 0 )
        mat[0][0] += 1;
    return mat;
}

ets_Float3DMat transposed( const ets_Float3DMat& matA )
{
    ets_Float3DMat transposed;
    for( int32 i = 0; i < 3; ++i )
        transposed.setColumn( i, { matA.at[i][0], matA.at[i][1], matA.at[i][2] } );
    return transposed;
}

// A turn in the plane, taken apart into its cosine, its sine and a scale.
struct Turn
{
    Turn( float xA, float yA ) : scale( float( std::sqrt( double( xA * xA + yA * yA ) ) ) )
    {
        inverseScale = scale > 1e-8 ? float( 1.0 / scale ) : 1;
        cosine = inverseScale * xA;
        sine = inverseScale * yA;
    }
    float scale;
    float inverseScale;
    float cosine;
    float sine;
};

// How the picture must be turned and scaled (the first two unknowns) and the model (the other two) to differ least.
class PlaneSystem
{
public:
    PlaneSystem( float pictureA, const float ( &mixedA )[2][2], const float ( &modelA )[3], const float ( &sideA )[4] )
        : matE( 4, 4 )
    {
        const float mat[4][4] = { { pictureA, 0, mixedA[0][0], mixedA[0][1] },
                                  { 0, pictureA, mixedA[1][0], mixedA[1][1] },
                                  { mixedA[0][0], mixedA[1][0], modelA[0], modelA[1] },
                                  { mixedA[0][1], mixedA[1][1], modelA[1], modelA[2] } };
        for( int32 row = 0; row < 4; ++row )
            std::copy_n( mat[row], 4, matE[row].begin() );
        sideE.size( 4 );
        std::copy_n( sideA, 4, sideE.begin() );
    }

    bool solve()
    {
        bool isSuccess = false;
        solutionE = matE.solve( sideE, &isSuccess );
        return isSuccess;
    }
    Turn picture() const { return { solutionE[0], solutionE[1] }; }
    Turn model() const { return { solutionE[2], solutionE[3] }; }

    double error() const // but for a part that the solution doesn't change
    {
        double sum = 0;
        for( int32 i = 0; i < 4; ++i )
        {
            double mixed = 0;
            for( int32 k = 0; k < i; ++k )
                mixed += matE[i][k] * solutionE[k];
            sum += solutionE[i] * solutionE[i] * matE[i][i] + 2 * solutionE[i] * mixed - 2.0 * sideE[i] * solutionE[i];
        }
        return sum;
    }

private:
    ets_FloatMat matE;
    ets_FloatVec sideE;
    ets_FloatVec solutionE;
};

// Weighted sums over all measurements, by which the shape and the picture meet. The shape of a head that is turned by
// a matrix is a part that stays, and the matrix times a point for each node.
struct Sums
{
    Sums( const ets_FloatMat& shapeA, const vtp_Detection& detectionA )
    {
        int32 last = -1;
        detectionA.forEach(
            [&]( int32 i, const vtp_Detection::Measurement& m )
            {
                nodeCount += i != last;
                last = i;
                const float weight = m.weight(), dx = shapeA[0][i] - m.x, dy = shapeA[1][i] - m.y;
                const float p[] = { shapeA[2][i], shapeA[3][i], shapeA[4][i] };
                offsets += weight * dx * dx + weight * dy * dy;
                offsetsX += { weight * dx * p[0], weight * dx * p[1], weight * dx * p[2] };
                offsetsY += { weight * dy * p[0], weight * dy * p[1], weight * dy * p[2] };
                for( int32 row = 0; row < 3; ++row )
                    for( int32 column = 0; column < 3; ++column )
                        points.at[row][column] += weight * p[row] * p[column];
            } );
    }

    PlaneSystem yawSystem() const
    {
        const auto &g = offsetsX, &h = offsetsY;
        const auto& s = points.at;
        return { offsets, { { g.x, -g.z }, { h.x, -h.z } }, { s[0][0], -s[0][2], s[2][2] }, { -h.y, g.y, 0, 0 } };
    }
    PlaneSystem pitchSystem( const Turn& yawA ) const
    {
        const auto &g = offsetsX, &h = offsetsY;
        const auto& s = points.at;
        const float cosine = yawA.cosine, sine = yawA.sine, sqrSine = sine * sine;
        return { offsets,
                 { { h.y - sine * g.z, h.z + sine * g.y }, { -g.y - sine * h.z, -g.z + sine * h.y } },
                 { s[1][1] + sqrSine * s[2][2], ( 1 - sqrSine ) * s[1][2], s[2][2] + sqrSine * s[1][1] },
                 { -cosine * g.x, -cosine * h.x, sine * cosine * s[0][2], -sine * cosine * s[0][1] } };
    }

    void turn( const ets_Float3DMat& matA )
    {
        offsetsX = matA.apply( offsetsX );
        offsetsY = matA.apply( offsetsY );
        points = ets_float3DMatProduct( matA, transposed( ets_float3DMatProduct( matA, points ) ) );
    }

    int32 nodeCount = 0; // of those with measurements
    float offsets = 0;   // of the part that stays from the measurements
    ets_Float3DVec offsetsX;
    ets_Float3DVec offsetsY;
    ets_Float3DMat points;
};

// Moves the measurements to their centre, which it returns: far out in a large picture single precision tells too
// little of the shape.
ets_Float2DVec center( vtp_Detection& detectionA )
{
    ege_Cluster2D places;
    detectionA.forEach( [&]( int32, const vtp_Detection::Measurement& m ) { places.append( { m.x, m.y } ); } );
    const ets_Float2DVec center = places.center();
    detectionA.transform( { { -center.x, -center.y }, { 1, 0, 0, 1 } } );
    return center;
}

ets_Float3DMat rotation( const Turn& pitchA, const Turn& yawA, const Turn& rollA )
{
    const float cp = pitchA.cosine, sp = pitchA.sine, cy = yawA.cosine, sy = yawA.sine;
    const float cr = rollA.cosine, sr = rollA.sine;
    return ets_Float3DMat( cr * cy, cr * sp * sy - sr * cp, -cr * cp * sy - sr * sp, //
                           sr * cy, sr * sp * sy + cr * cp, cr * sp - sr * cp * sy,  //
                           sy, -sp * cy, cp * cy );
}

} // namespace

void vtp_TopologyFit::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "topology =         ", topology );
            f( "default std dev =  ", defaultStdDev );
            f( "rigid iterations = ", rigidIterations );
            f( "isotropic fit =    ", isIsotropic );
        } );
    f.check( rigidIterations <= 1000, "a topology fit takes at most 1000 rigid iterations" );
}

float vtp_TopologyFit::fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, int32 iterationsA,
                            ets_Float3DMat& rigidA )
{
    checkIds( "float vtp_TopologyFit::fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, int32 "
              "iterationsA, ets_Float3DMat& rigidA )",
              topologyA, detectionA );
    rigidA = ets_Float3DMat::identity();
    ets_FloatMat sides;
    sides.size( 5 );
    detectionA.isotropicInformationVecs( sides[0], sides[1] );
    topologyA.isotropicPrecisionVecs( sides[2], sides[3], sides[4] );
    bool isSuccess = false;
    const ets_FloatMat shape = isotropicMat( topologyA, detectionA ).solveSymmetric( sides, &isSuccess );
    if( !isSuccess )
        return failure;

    Sums sums( shape, detectionA );
    if( sums.nodeCount < 3 ) // the systems are singular, which rounding errors may hide
        return failure;
    double error = failure;
    float rest = 0; // what the last pitch system leaves out of its error
    for( int32 i = 0; i < iterationsA; ++i )
    {
        PlaneSystem system = sums.yawSystem();
        if( !system.solve() )
            return failure;
        const Turn yaw = system.model();
        Turn pitch( 1, 0 );
        float scale = yaw.scale;
        if( std::fabs( yaw.cosine ) > 0.1f ) // a profile doesn't tell the pitch
        {
            system = sums.pitchSystem( yaw );
            if( !system.solve() )
                return failure;
            pitch = system.model();
            scale = pitch.scale;
            rest = yaw.cosine * yaw.cosine * sums.points.at[0][0];
        }
        const Turn roll = system.picture();
        const ets_Float3DMat step = ets_float3DMatScale( rotation( pitch, yaw, roll ), roll.inverseScale * scale );
        rigidA = ets_float3DMatProduct( step, rigidA );
        sums.turn( step );
        error = system.error() + rest;
    }
    return told( float( error ) );
}

float vtp_TopologyFit::fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_FloatVec& pA )
{
    checkIds( "float vtp_TopologyFit::fit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, "
              "ets_FloatVec& pA )",
              topologyA, detectionA );
    ets_FloatMat mat, side;
    topologyA.precisionMat( mat );
    detectionA.addInformation( mat );
    if( detectionA.measurementCount() == 0 )
    {
        mat[0][0] += 1;
        mat[1][1] += 1;
    }
    mat[2][2] += 1; // no measurement tells the depth
    side.size( 1 );
    topologyA.precisionVec( side[0] );
    detectionA.addInformationVec( side[0] );
    bool isSuccess = false;
    pA = mat.solveSymmetric( side, &isSuccess )[0];
    return isSuccess ? told( topologyA.error( pA ) ) : failure;
}

float vtp_TopologyFit::isotropicFit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_FloatVec& pA )
{
    checkIds( "float vtp_TopologyFit::isotropicFit( const vtp_Topology& topologyA, const vtp_Detection& detectionA, "
              "ets_FloatVec& pA )",
              topologyA, detectionA );
    ets_FloatMat sides, measured;
    sides.size( 3 );
    measured.size( 2 );
    topologyA.isotropicPrecisionVecs( sides[0], sides[1], sides[2] );
    detectionA.isotropicInformationVecs( measured[0], measured[1] );
    sides[0] += measured[0];
    sides[1] += measured[1];
    bool isSuccess = false;
    const ets_FloatMat shape = isotropicMat( topologyA, detectionA ).solveSymmetric( sides, &isSuccess );
    if( !isSuccess )
        return failure;
    pA.size( 3 * topologyA.ids.size() );
    for( int32 i = 0; i < pA.size(); ++i )
        pA[i] = shape[i % 3][i / 3];
    return told( topologyA.error( pA ) );
}

float vtp_TopologyFit::estimate( const vtp_Detection& detectionA, ets_Float3DMat& rigidA,
                                 egp_SpatialGraph& graphA ) const
{
    return estimate( topology.object<vtp_Topology>(), detectionA, rigidA, graphA );
}

float vtp_TopologyFit::estimate( const vtp_Topology& topologyA, const vtp_Detection& detectionA, ets_Float3DMat& rigidA,
                                 egp_SpatialGraph& graphA ) const
{
    vtp_Detection centered = detectionA;
    const ets_Float2DVec middle = center( centered );
    ets_Float3DMat rigid;
    float error = fit( topologyA, centered, rigidIterations, rigid );
    if( error > 1e30 )
        return error;
    vtp_Topology turned = topologyA;
    turned.transform( rigid );
    ets_FloatVec positions;
    error = isIsotropic ? isotropicFit( turned, centered, positions ) : fit( turned, centered, positions );
    if( error > 1e30 )
        return error;
    rigidA = rigid;
    graphA = turned.createGraph( positions );
    graphA.translate( { middle.x, middle.y, 0 } );
    return error;
}

static const vtp_Topology& checked( const ebs_ObjectRef& topologyA, const char* signatureA )
{
    const auto* const topology = topologyA.as<vtp_Topology>();
    if( !topology )
        ert_raiseError( "%s:\ninvalid topology", signatureA );
    return *topology;
}

ets_Float3DMat vtp_TopologyFit::rigidMat( const vtp_Detection& detectionA ) const
{
    const vtp_Topology& head =
        checked( topology, "ets_Float3DMat vtp_TopologyFit::rigidMat( const vtp_Detection& detectionA ) const" );
    vtp_Detection centered = detectionA;
    center( centered );
    ets_Float3DMat rigid;
    fit( head, centered, rigidIterations, rigid );
    return rigid;
}

ets_Float3DMat vtp_TopologyFit::rigidMat( const egp_SpatialGraph& graphA ) const
{
    const vtp_Topology& head =
        checked( topology, "ets_Float3DMat vtp_TopologyFit::rigidMat( const egp_SpatialGraph& graphA ) const" );
    vtp_Detection detection;
    detection.setFromGraph( head.ids, graphA, defaultStdDev );
    return rigidMat( detection );
}

void vtp_TopologyFit::process( const egp_SpatialGraph& graphA, ets_Float3DMat& outPoseMatA ) const
{
    outPoseMatA = rigidMat( graphA );
    if( outPoseMatA.det() > 0 )
        outPoseMatA.normalizeDet();
}

void vtp_TopologyFit::setTopology( const vtp_Topology& topologyA, const egp_SpatialGraph& graphA )
{
    vtp_Topology scaled = topologyA;
    scaled.scale( graphA );
    topology = scaled;
}
