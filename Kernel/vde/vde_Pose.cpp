#include "vde_Pose.h"

static constexpr double degree = 0.017453292519943295;
static constexpr double quarterTurn = 90 * degree;

static void checkConvention( vde_EulerConvention conventionA, const char* functionA )
{
    if( conventionA != 0 && conventionA != 1 )
        ert_raiseError( "%s:\nunhandled convention '%i'", functionA, conventionA );
}

static ets_Float3DMat poseMat( double tiltA, double panA, double rollA, double scaleA, vde_EulerConvention conventionA )
{
    double a = tiltA * degree, b = panA * degree;
    const double c = rollA * degree;
    // The angles cannot be told from a matrix that looks along an axis.
    if( std::cos( a ) < 0.0001 )
        a *= 0.9999;
    if( std::abs( std::cos( b ) ) < 0.0001 )
        b *= std::cos( b ) < 0 ? 1.0001 : 0.9999;

    const double ca = std::cos( a ), sa = std::sin( a ), cb = std::cos( b ), sb = std::sin( b );
    const double cc = std::cos( c ), sc = std::sin( c );
    const auto matrix = [scaleA]( auto... elementsA ) { return ets_Float3DMat( float( elementsA * scaleA )... ); };
    if( conventionA == 0 )
        return matrix( cc * cb, -sc * ca + sb * sa * cc, -sc * sa - ca * sb * cc, //
                       sc * cb, cc * ca + sb * sa * sc, cc * sa - ca * sb * sc,   //
                       sb, -sa * cb, cb * ca );
    return matrix( cc * cb - sc * sa * sb, -sc * ca, -sc * sa * cb - cc * sb, //
                   sc * cb + cc * sa * sb, cc * ca, cc * sa * cb - sc * sb,   //
                   sb * ca, -sa, cb * ca );
}

static ets_Float3DVec poseVec( const ets_Float3DMat& matA, vde_EulerConvention conventionA )
{
    const auto& m = matA.at;
    const double m20 = m[2][0], m21 = m[2][1], m22 = m[2][2];
    const double steep = 1e-10;
    double tilt, pan, roll;
    if( conventionA == 0 )
    {
        const double forward = m21 * m21 + m22 * m22;
        const double sign = std::abs( m22 ) > steep && m22 < 0 ? -1 : 1;
        roll = std::atan2( sign * m[1][0], sign * m[0][0] );
        pan = std::atan2( m20, sign * std::sqrt( forward ) );
        if( std::abs( m22 ) > steep )
            tilt = std::atan2( -sign * m21, sign * m22 );
        else if( forward > steep )
            tilt = m21 < 0 ? quarterTurn : -quarterTurn;
        else
        {
            tilt = 0;
            pan = m20 > 0 ? quarterTurn : -quarterTurn;
            roll = std::atan2( -m[0][1], m[1][1] );
        }
    }
    else
    {
        const double forward = m20 * m20 + m22 * m22;
        roll = std::atan2( -m[0][1], m[1][1] );
        tilt = std::atan2( -m21, std::sqrt( forward ) );
        if( std::abs( m22 ) > steep )
            pan = std::atan2( m20, m22 );
        else if( forward > steep )
            pan = m20 > 0 ? quarterTurn : -quarterTurn;
        else
        {
            pan = 0;
            tilt = m21 < 0 ? quarterTurn : -quarterTurn;
            roll = std::atan2( m[1][0], m[0][0] );
        }
    }
    return { float( tilt / degree ), float( pan / degree ), float( roll / degree ) };
}

ets_Float3DMat vde_poseMat( const ets_Float3DVec& poseVecA, vde_EulerConvention conventionA )
{
    checkConvention( conventionA, "ets_Float3DMat vde_poseMat( const ets_Float3DVec& poseVecA, "
                                  "vde_EulerConvention conventionA )" );
    return poseMat( poseVecA.x, poseVecA.y, poseVecA.z, 1, conventionA );
}

ets_Float3DVec vde_poseVec( const ets_Float3DMat& poseMatA, vde_EulerConvention conventionA )
{
    checkConvention( conventionA, "ets_Float3DVec vde_poseVec( const ets_Float3DMat& poseMatA, "
                                  "vde_EulerConvention conventionA )" );
    return poseVec( poseMatA, conventionA );
}

void vde_poseFlipYaw( ets_Float3DMat& poseMatA, vde_EulerConvention conventionA )
{
    ets_Float3DVec pose = vde_poseVec( poseMatA, conventionA );
    pose.y = -pose.y;
    poseMatA = vde_poseMat( pose, conventionA );
}

ets_Float3DMat vde_rigidMat( const ets_FloatVec& rigidVecA, vde_EulerConvention conventionA )
{
    const char* const signature = "ets_Float3DMat vde_rigidMat( const ets_FloatVec& rigidVecA, "
                                  "vde_EulerConvention conventionA )";
    checkConvention( conventionA, signature );
    if( rigidVecA.size() < 4 )
        ert_raiseError( "%s:\nrigidVecA.size() < 4", signature );
    return poseMat( rigidVecA[0], rigidVecA[1], rigidVecA[2], rigidVecA[3], conventionA );
}

ets_FloatVec vde_rigidVec( const ets_Float3DMat& rigidMatA, vde_EulerConvention conventionA )
{
    checkConvention( conventionA, "ets_FloatVec vde_rigidVec( const ets_Float3DMat& rigidMatA, "
                                  "vde_EulerConvention conventionA )" );
    ets_FloatVec rigid = vde_toFloatVec( poseVec( rigidMatA, conventionA ) );
    rigid.append( float( std::pow( double( rigidMatA.det() ), 1.0 / 3 ) ) );
    return rigid;
}

ets_Float3DMat vde_unitPose( const ets_Float3DMat& matA )
{
    const double scale = matA.row( 0 ).norm();
    return scale > 0 ? ets_float3DMatScale( matA, float( 1 / scale ) ) : matA;
}

ets_FloatVec vde_toFloatVec( const ets_Float3DVec& vecA )
{
    ets_FloatVec vec;
    vec.size( 3 );
    vec[0] = vecA.x;
    vec[1] = vecA.y;
    vec[2] = vecA.z;
    return vec;
}
