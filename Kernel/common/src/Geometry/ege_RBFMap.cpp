/*
 * Warps points by an affine map plus a weighted sum of pulls, each a radial function of the
 * distance to a centre. init() fits the affine map, then solves a linear system for the weights
 * that make up what it leaves at the source points. map() adds the two parts up in blocks. Both
 * get the function from withPull() and must use the same type, sigma and widths, or the weights no
 * longer fit; for the automatic types pulls() writes the sigma that map() reads later.
 */
#include "ege_RBFMap.h"

#include "ebs_Fields.h"

#include <array>
#include <limits>

// The argument only selects this overload. The table is built on the first call and serves both
// directions, from value to name and back.
const ebs_Names& ebs_names( ege_RBFType )
{
    static const ebs_Names names( "ets_string( ege_RBFType ): invalid type number '%i'",
                                  "ege_RBFType( ebs_String stringA ): invalid string '%s'",
                                  { { ege_RBF_IDENTITY, "ege_RBF_IDENTITY" },
                                    { ege_RBF_LINEAR, "ege_RBF_LINEAR" },
                                    { ege_RBF_THIN_PLATE_SPLINE, "ege_RBF_THIN_PLATE_SPLINE" },
                                    { ege_RBF_GAUSSIAN, "ege_RBF_GAUSSIAN" },
                                    { ege_RBF_GAUSSIAN_AUTO, "ege_RBF_GAUSSIAN_AUTO" },
                                    { ege_RBF_GAUSSIAN_AUTO_LOCAL, "ege_RBF_GAUSSIAN_AUTO_LOCAL" },
                                    { ege_RBF_TRANS_FUNC, "ege_RBF_TRANS_FUNC" },
                                    { ege_RBF_ONE_SIDE_CUBIC_SPLINE, "ege_RBF_ONE_SIDE_CUBIC_SPLINE" },
                                    { ege_RBF_HAIRY, "ege_RBF_HAIRY" },
                                    { ege_RBF_HAIRY_AUTO, "ege_RBF_HAIRY_AUTO" },
                                    { ege_RBF_HAIRY_AUTO_LOCAL, "ege_RBF_HAIRY_AUTO_LOCAL" } } );
    return names;
}

const char* ets_string( ege_RBFType typeA )
{
    return ebs_names( typeA ).name( typeA );
}

ege_RBFType ege_rbfType( const ebs_String& stringA )
{
    return ege_RBFType( ebs_names( ege_RBFType() ).value( stringA.text() ) );
}

// These types share one width, the smallest distance between two centres.
static bool isAuto( ege_RBFType typeA )
{
    return typeA == ege_RBF_GAUSSIAN_AUTO || typeA == ege_RBF_HAIRY_AUTO;
}
// These types give each centre its own width, the distance to its nearest neighbour.
static bool isLocal( ege_RBFType typeA )
{
    return typeA == ege_RBF_GAUSSIAN_AUTO_LOCAL || typeA == ege_RBF_HAIRY_AUTO_LOCAL;
}

// Calls workA with the pull as a function of the squared distance, so that the type is looked at once for many.
template<class Work>
static void withPull( ege_RBFType typeA, float sigmaA, float sqrWidthA, const Work& workA )
{
    const float sqrWidth = isLocal( typeA ) ? sqrWidthA : sigmaA * sigmaA;
    switch( typeA )
    {
    case ege_RBF_LINEAR:
        return workA( []( float sqrA ) { return std::sqrt( sqrA ); } );
    case ege_RBF_THIN_PLATE_SPLINE:
        // The limit at distance 0 is 0, but the logarithm there would turn the product into NaN.
        // At distance 2 the pull is 4 * log( 2 ), about 2.77.
        return workA( []( float sqrA )
                      { return sqrA == 0 ? 0 : float( sqrA * std::log( std::sqrt( double( sqrA ) ) ) ); } );
    case ege_RBF_GAUSSIAN:
    case ege_RBF_GAUSSIAN_AUTO:
    case ege_RBF_GAUSSIAN_AUTO_LOCAL:
        // Distance 0 is handled apart, as a width of 0 would otherwise give 0 / 0.
        return workA( [=]( float sqrA ) { return sqrA == 0 ? 1 : float( std::exp( -double( sqrA ) / sqrWidth ) ); } );
    case ege_RBF_TRANS_FUNC:
        return workA(
            [=]( float sqrA )
            {
                // Falls smoothly from 1 at the centre through 0.5 at half of sigma to 0 at sigma,
                // and stays 0 beyond.
                const float t = std::sqrt( sqrA ) / sigmaA;
                return t <= 1 ? 1 - 3 * t * t + 2 * t * t * t : 0;
            } );
    case ege_RBF_ONE_SIDE_CUBIC_SPLINE:
        return workA(
            [=]( float sqrA )
            {
                // Two cubic pieces that meet at t = 0.5, where both give 0.25.
                const float t = std::sqrt( sqrA ) / sigmaA, rest = 1 - t;
                return t <= 0.5f ? 1 - 6 * t * t + 6 * t * t * t : t <= 1 ? 2 * rest * rest * rest : 0;
            } );
    case ege_RBF_HAIRY:
    case ege_RBF_HAIRY_AUTO:
    case ege_RBF_HAIRY_AUTO_LOCAL:
        // The width rounds off the tip that a plain distance has at the centre: distance 3 and
        // width 4 give 5.
        return workA( [=]( float sqrA ) { return std::sqrt( sqrA + sqrWidth ); } );
    default:
        // ege_RBF_IDENTITY would end here too, but init() gives it no weights, so map() never asks
        // for its pull.
        ert_raiseError( "estimateRBFTransform: undefined radial basis function type '%d'", typeA );
    }
}

// The array's length gives the templates their number of dimensions, so one body serves plane and
// space.
static std::array<float, 2> coordinates( const ets_Float2DVec& vecA )
{
    return { vecA.x, vecA.y };
}
static std::array<float, 3> coordinates( const ets_Float3DVec& vecA )
{
    return { vecA.x, vecA.y, vecA.z };
}

template<class Vec>
static float sqrDistance( const Vec& vec1A, const Vec& vec2A )
{
    Vec difference = vec1A;
    return float( ( difference -= vec2A ).sqrNorm() );
}

// The squared diagonal of the box around the points.
template<class Cluster>
static float sqrExtent( const Cluster& clusterA )
{
    // Needs at least one point; init() calls this only with more points than dimensions.
    auto least = coordinates( clusterA[0] ), most = least;
    float sqr = 0;
    for( size_t axis = 0; axis < least.size(); ++axis )
    {
        for( const auto& point : clusterA )
        {
            least[axis] = std::min( least[axis], coordinates( point )[axis] );
            most[axis] = std::max( most[axis], coordinates( point )[axis] );
        }
        sqr += ( most[axis] - least[axis] ) * ( most[axis] - least[axis] );
    }
    return sqr;
}

// How strongly each point, by its column, pulls at the others.
template<class Cluster>
static ets_FloatMat pulls( const Cluster& centersA, ege_RBFType typeA, float& sigmaA, ebs_FloatArr& sqrWidthsA )
{
    const int32 size = centersA.size();
    constexpr float most = std::numeric_limits<float>::max();
    sqrWidthsA.size( size );
    sqrWidthsA.fill( most );
    float smallest = most;
    // Visits each pair once and updates both partners, so afterwards each width is the squared
    // distance to the nearest other centre. A lone centre keeps the largest float.
    for( int32 i = 1; i < size; ++i )
        for( int32 j = 0; j < i; ++j )
        {
            const float sqr = sqrDistance( centersA[i], centersA[j] );
            smallest = std::min( smallest, sqr );
            sqrWidthsA[i] = std::min( sqrWidthsA[i], sqr );
            sqrWidthsA[j] = std::min( sqrWidthsA[j], sqr );
        }
    // Changes the caller's sigma, which map() needs for the same function.
    if( isAuto( typeA ) )
        sigmaA = std::sqrt( smallest );

    ets_FloatMat mat( size, size );
    for( int32 i = 0; i < size; ++i )
        withPull( typeA, sigmaA, sqrWidthsA[i],
                  [&]( const auto& pullA )
                  {
                      for( int32 j = 0; j < size; ++j )
                          mat[j][i] = pullA( sqrDistance( centersA[i], centersA[j] ) );
                  } );
    return mat;
}

template<class Cluster, class Alt>
void ege_RBFWarp<Cluster, Alt>::init() const
{
    constexpr int32 dimensions = std::tuple_size_v<decltype( coordinates( Vec() ) )>;
    const int32 size = srcClusterE.size();
    if( size != dstClusterE.size() )
        ert_raiseError( "void ege_RBFMap%iD::init() const: source and destination clusters have incompatible size "
                        "'%d' '%d'",
                        dimensions, size, dstClusterE.size() );
    Fit fit;
    // The affine part is fitted first, to all points, and the weights only have to make up the
    // rest. With up to two points in the plane or three in space it stands alone.
    fit.alt = srcClusterE.alt( dstClusterE, altTypeE );
    if( size > dimensions && rbfTypeE != ege_RBF_IDENTITY )
    {
        // A thin plate that is to bend sharply between two near points throws others far off: these count as one.
        const float sqrSame = rbfTypeE == ege_RBF_THIN_PLATE_SPLINE ? sqrExtent( srcClusterE ) * 1e-4f : 0;
        ets_FloatMat rests; // what the affine map leaves
        for( int32 i = 0; i < size; ++i )
        {
            // For most types the limit is 0 and only exact duplicates merge. For a thin plate on
            // points in a 30 by 40 box it is 2500 * 1e-4 = 0.25, so points up to 0.5 apart count
            // as one.
            const auto isSame = [&]( const Vec& centerA ) { return sqrDistance( centerA, srcClusterE[i] ) <= sqrSame; };
            // The first point of such a group stays. The targets of the others count only in the
            // affine fit; equal centres would give equal rows and a system without a unique
            // solution.
            if( std::any_of( fit.centers.begin(), fit.centers.end(), isSame ) )
                continue;
            fit.centers.append( srcClusterE[i] );
            Vec rest = dstClusterE[i];
            const auto sides = coordinates( rest -= fit.alt.apply( srcClusterE[i] ) );
            ets_FloatVec& row = rests.append();
            row.size( dimensions );
            std::copy( sides.begin(), sides.end(), row.begin() );
        }
        bool isSuccess = false;
        // Each centre gets a row of weights, one per coordinate.
        fit.weights = pulls( fit.centers, rbfTypeE, sigmaE, fit.sqrWidths ).solve( rests, &isSuccess );
        // Merged points are reported as well, even when the smaller system was solved.
        if( !isSuccess || fit.centers.size() < size )
            for( int32 i = 0; i < dimensions; ++i )
                ert_printMessage( "init: matrix inversion failed for %cCoeffs.\n", "xyz"[i] );
        // Without weights map() skips its loop over the centres, and the affine map remains.
        if( !isSuccess )
            fit.weights.free();
    }
    // The fit is built aside and stored as a whole, so an error raised above leaves the earlier
    // one in place.
    fit.isReady = true;
    *fitE = fit;
}

// Takes many points at once, each coordinate in a row of its own, and goes from centre to centre. So each point adds up
// its pulls in the same order as if it came alone.
template<class Cluster, class Alt>
void ege_RBFWarp<Cluster, Alt>::map( const Vec* inA, int32 countA, Vec* outA ) const
{
    constexpr int32 dimensions = std::tuple_size_v<decltype( coordinates( Vec() ) )>, most = 128;
    const Fit& fit = this->fit();
    for( int32 first = 0; first < countA; first += most )
    {
        const int32 count = std::min( most, countA - first );
        float from[dimensions][most], to[dimensions][most];
        for( int32 k = 0; k < count; ++k )
        {
            // A block is read completely before any of it is written, so outA may be the same
            // array as inA; applyRow() depends on this.
            const auto point = coordinates( inA[first + k] ), image = coordinates( fit.alt.apply( inA[first + k] ) );
            for( int32 axis = 0; axis < dimensions; ++axis )
            {
                from[axis][k] = point[axis];
                to[axis][k] = image[axis];
            }
        }
        for( int32 i = 0; i < fit.weights.size(); ++i )
        {
            const auto center = coordinates( fit.centers[i] );
            const float* const weight = fit.weights[i].data();
            const auto add = [&]( const auto& pullA )
            {
                // The pull depends on the distance alone, so it is worked out once per point and
                // then weighted for each coordinate.
                float pull[most];
                for( int32 k = 0; k < count; ++k )
                {
                    float sqr = 0;
                    for( int32 axis = 0; axis < dimensions; ++axis )
                        sqr += ( from[axis][k] - center[axis] ) * ( from[axis][k] - center[axis] );
                    pull[k] = pullA( sqr );
                }
                for( int32 axis = 0; axis < dimensions; ++axis )
                    for( int32 k = 0; k < count; ++k )
                        to[axis][k] += pull[k] * weight[axis];
            };
            withPull( rbfTypeE, sigmaE, fit.sqrWidths[i], add );
        }
        // The choice is made at compile time, because in the plane there is no third row to read.
        for( int32 k = 0; k < count; ++k )
            if constexpr( dimensions == 2 )
                outA[first + k] = { to[0][k], to[1][k] };
            else
                outA[first + k] = { to[0][k], to[1][k], to[2][k] };
    }
}

template<class Cluster, class Alt>
void ege_RBFWarp<Cluster, Alt>::map( const Cluster& inA, Cluster& outA ) const
{
    // The copy lets both arguments be the same cluster and keeps the input whole while outA is
    // resized.
    const Cluster in = inA;
    outA.size( in.size() );
    map( in.data(), in.size(), outA.data() );
}

template<class Cluster, class Alt>
void ege_RBFWarp<Cluster, Alt>::fields( ebs_Fields& f )
{
    // Centres and weights are left out, as init() works them out from these values.
    f( "src cluster = ", srcClusterE );
    f( "dst cluster = ", dstClusterE );
    f( "type = ", rbfTypeE );
    f( "alt type = ", altTypeE );
    f( "sigma = ", sigmaE );
}

template<class Cluster, class Alt>
bool ege_RBFWarp<Cluster, Alt>::isEqual( const ege_RBFWarp& otherA ) const
{
    return rbfTypeE == otherA.rbfTypeE && altTypeE == otherA.altTypeE && sigmaE == otherA.sigmaE &&
           srcClusterE == otherA.srcClusterE && dstClusterE == otherA.dstClusterE;
}

// Drops the points and the fit, but keeps the types and sigma.
template<class Cluster, class Alt>
void ege_RBFWarp<Cluster, Alt>::free()
{
    srcClusterE.free();
    dstClusterE.free();
    fitE.clear();
}

// The member templates are defined in this source file, so other sources can link only against the
// two kinds instantiated here.
template class ege_RBFWarp<ege_Cluster2D, ets_Float2DAlt>;
template class ege_RBFWarp<ege_Cluster3D, ets_Float3DAlt>;

void ege_RBFMap2D::fields( ebs_Fields& f )
{
    f.version( record(), 101, ebs_NAMED, ebs_VALUE );
    ege_RBFWarp::fields( f );
}
void ege_RBFMap3D::fields( ebs_Fields& f )
{
    f.version( record(), 101, ebs_NAMED, ebs_VALUE );
    ege_RBFWarp::fields( f );
}

bool ege_RBFMap2D::operator==( const ebs_Object& objectA ) const
{
    const auto* const map = ebs_as<ege_RBFMap2D>( &objectA );
    return map && isEqual( *map );
}
bool ege_RBFMap3D::operator==( const ebs_Object& objectA ) const
{
    const auto* const map = ebs_as<ege_RBFMap3D>( &objectA );
    return map && isEqual( *map );
}

ets_Float2DVec ege_RBFMap2D::apply( const ets_Float2DVec& vecA ) const
{
    ets_Float2DVec image;
    // Goes through the block version, so a single point gets the same result as it would among
    // many.
    map( &vecA, 1, &image );
    return image;
}
ets_Float3DVec ege_RBFMap3D::apply( const ets_Float3DVec& vecA ) const
{
    ets_Float3DVec image;
    map( &vecA, 1, &image );
    return image;
}

void ege_RBFMap2D::applyRow( int32 yA, int32 countA, ets_Float2DVec* outA ) const
{
    // The output array first holds the pixel positions (0, yA), (1, yA) and so on, and is then
    // mapped in place.
    for( int32 x = 0; x < countA; ++x )
        outA[x] = { float( x ), float( yA ) };
    map( outA, countA, outA );
}
