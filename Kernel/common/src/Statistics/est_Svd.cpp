#include "est_Svd.h"

#include "ebs_DotProduct.h"
#include "est_InverseIteration.h"

#include <algorithm>
#include <cmath>

// Divides a vector by a power of two, so that its largest element is about 1. Returns the exponent.
static int32 bringNearOne( ets_FloatVec& vecA )
{
    float largest = 0;
    for( const float element : vecA )
        largest = std::max( largest, std::fabs( element ) );
    int32 exponent = 0;
    std::frexp( largest, &exponent );
    for( float& element : vecA )
        element = std::ldexp( element, -exponent );
    return exponent;
}

// A reflection takes each row, from the last one up, to its element beside the diagonal.
void est_tridiagonalize( ets_FloatMat& aA, ets_FloatMat* qA )
{
    const int32 size = aA.width();
    if( qA )
        qA->setIdentity( size );
    ets_FloatVec normal, p;
    normal.size( size );
    p.size( size );
    for( int32 k = size - 1; k > 0; --k )
    {
        std::copy_n( aA[k].begin(), k, normal.begin() );
        normal[k] = 0;
        const int32 exponent = bringNearOne( normal ); // whose square fits into a float
        const float sqrLength = ebs_dotProduct( normal.data(), normal.data(), k ), beside = normal[k - 1];
        const float length = beside > 0 ? std::sqrt( sqrLength ) : -std::sqrt( sqrLength );
        const float halfSqrNorm = sqrLength + beside * length;
        const float factor = halfSqrNorm > 0 ? 1 / halfSqrNorm : 0;
        normal[k - 1] = beside + length;

        ets_rowProducts( aA, k, k + 1, normal.data(), p.data() );
        for( int32 i = 0; i <= k; ++i )
            p[i] *= factor;
        const float overlap = ebs_dotProduct( p.data(), normal.data(), k ) * factor / 2;
        for( int32 i = 0; i < k; ++i )
            p[i] -= normal[i] * overlap;

        for( int32 i = 0; i < k; ++i )
        {
            float* __restrict const row = aA[i].data();
            const float* __restrict const normals = normal.data(), * __restrict const ps = p.data();
            const float normalI = normals[i], pI = ps[i];
            for( int32 j = 0; j < k; ++j )
                row[j] -= normalI * ps[j] + pI * normals[j];
        }
        std::fill_n( aA[k].begin(), k, 0.0f );
        for( int32 i = 0; i < k; ++i )
            aA[i][k] = 0;
        aA[k][k - 1] = aA[k - 1][k] = -std::ldexp( length, exponent );

        if( !qA )
            continue;
        ets_rowProducts( *qA, k, size, normal.data(), p.data() );
        for( int32 i = 0; i < size; ++i )
        {
            float* __restrict const row = ( *qA )[i].data();
            const float* __restrict const normals = normal.data();
            const float share = p[i] * factor;
            for( int32 j = 0; j < k; ++j )
                row[j] -= normals[j] * share;
        }
    }
}

// The QR method with shifts: each step turns the matrix so that its last element beside the diagonal shrinks.
ebs_FloatArr est_tridiagonalEigenvalues( const ets_FloatMat& tA )
{
    const int32 size = tA.width();
    ebs_DoubleArr diagonal, beside;
    diagonal.size( size );
    beside.size( size );
    for( int32 i = 0; i < size; ++i )
    {
        diagonal[i] = tA[i][i];
        beside[i] = i + 1 < size ? tA[i][i + 1] : 0;
    }

    int32 active = size;
    for( int32 step = 0; step <= 30 * size; ++step )
    {
        const auto isApart = [&]( int32 lastA )
        {
            const double d1 = diagonal[lastA - 1], d2 = diagonal[lastA], e = beside[lastA - 1];
            return e * e <= ( d1 * d1 + d2 * d2 ) * 1e-8;
        };
        while( active > 1 && isApart( active - 1 ) )
            --active;
        if( active < 2 )
            break;

        const double p = diagonal[active - 2], q = diagonal[active - 1], e = beside[active - 2];
        const double middle = ( p + q ) / 2, radius = std::sqrt( e * e + ( p - q ) * ( p - q ) / 4 );
        const double shift = middle > q ? middle - radius : middle + radius;

        // The matrix less the shift is a product QR of turns and a triangle; the next one is RQ plus the shift. x and
        // above are what the turns before have made of a row's first two elements.
        double x = diagonal[0] - shift, above = beside[0], lastC = 1, lastS = 0;
        for( int32 i = 0; i + 1 < active; ++i )
        {
            const double y = beside[i], sqrLength = x * x + y * y;
            const bool isZero = sqrLength < 1e-290; // too small for a turn of length 1
            const double length = isZero ? 0 : std::sqrt( sqrLength );
            const double c = isZero ? 1 : x / length, s = isZero ? 0 : y / length;
            const double next = diagonal[i + 1] - shift;
            if( i > 0 )
                beside[i - 1] = lastS * length;
            diagonal[i] = lastC * c * length + s * ( c * above + s * next ) + shift;
            x = c * next - s * above;
            above = c * beside[i + 1];
            lastC = c;
            lastS = s;
        }
        beside[active - 2] = lastS * x;
        diagonal[active - 1] = lastC * x + shift;
    }

    ebs_FloatArr eigenValues;
    eigenValues.import( diagonal );
    return eigenValues;
}

void est_symmetricEigen( ets_FloatMat& aA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA, int32 skipA,
                         int32 countA, int32 zeroCountA )
{
    const int32 size = aA.width(), skip = std::clamp( skipA, 0, size );
    ets_FloatMat q;
    est_tridiagonalize( aA, &q );
    ebs_FloatArr values = est_tridiagonalEigenvalues( aA );
    for( float& value : values )
        value = std::max( value, 0.0f );
    std::sort( values.begin(), values.end(), std::greater<float>() );
    std::fill( values.begin() + std::clamp( size - zeroCountA, 0, size ), values.end(), 0.0f );

    eigenValueArrA.size( countA == -1 ? size - skip : std::clamp( countA, 0, size - skip ) );
    std::copy_n( values.begin() + skip, eigenValueArrA.size(), eigenValueArrA.begin() );
    if( skip == 0 && countA == -1 )
        est_inverseIteration( aA, eigenValueArrA, eigenVectorMatA );
    else
        est_inverseIterationSubset( aA, eigenValueArrA, eigenVectorMatA );
    for( ets_FloatVec& vec : eigenVectorMatA )
    {
        ets_rowProducts( q, size, size, vec.data(), values.data() );
        std::copy( values.begin(), values.end(), vec.begin() );
    }
}

// Turns two images of vectors to a right angle, and the vectors with them; the longer one comes first. False when all
// was so.
static bool straighten( ets_FloatVec& image1A, ets_FloatVec& image2A, ets_FloatVec& vec1A, ets_FloatVec& vec2A )
{
    double sqr1 = 0, sqr2 = 0, overlap = 0;
    for( int32 i = 0; i < image1A.size(); ++i )
    {
        const double element1 = image1A[i], element2 = image2A[i];
        sqr1 += element1 * element1;
        sqr2 += element2 * element2;
        overlap += element1 * element2;
    }
    const bool isSwapped = sqr1 < sqr2; // others have met only one of the two
    if( isSwapped )
    {
        std::swap( sqr1, sqr2 );
        std::swap( image1A, image2A );
        std::swap( vec1A, vec2A );
    }
    if( std::fabs( overlap ) <= 1e-6 * std::sqrt( sqr1 * sqr2 ) )
        return isSwapped;

    const double angle = std::atan2( 2 * overlap, sqr1 - sqr2 ) / 2, c = std::cos( angle ), s = std::sin( angle );
    const auto turn = [=]( ets_FloatVec& firstA, ets_FloatVec& secondA )
    {
        for( int32 i = 0; i < firstA.size(); ++i )
        {
            const double first = firstA[i], second = secondA[i];
            firstA[i] = float( c * first + s * second );
            secondA[i] = float( c * second - s * first );
        }
    };
    turn( image1A, image2A );
    turn( vec1A, vec2A );
    return true;
}

// The eigenvectors of transposed a * a. Its squares have lost what is small beside the largest value.
static void findNearVectors( const ets_FloatMat& aA, ets_FloatMat& vecsA )
{
    const int32 width = aA.width();
    ets_FloatMat square( width, width );
    square.fill( 0 );
    for( const ets_FloatVec& row : aA )
        for( int32 i = 0; i < width; ++i )
        {
            float* __restrict const sums = square[i].data();
            const float* __restrict const elements = row.data();
            for( int32 j = 0; j <= i; ++j )
                sums[j] += elements[j] * elements[i];
        }
    for( int32 i = 0; i < width; ++i )
        for( int32 j = 0; j < i; ++j )
            square[j][i] = square[i][j];
    ebs_FloatArr values;
    est_symmetricEigen( square, values, vecsA, 0, -1, std::max( width - aA.height(), 0 ) );
}

void est_svd( const ets_FloatMat& aA, ets_FloatMat& uA, ebs_FloatArr& dA, ets_FloatMat& vA )
{
    const int32 width = aA.width(), height = aA.height();
    if( width > 4 )
        findNearVectors( aA, vA );
    else
        vA.setIdentity( width ); // from anywhere it takes a few turns only

    // Vectors are right when their images stand at right angles.
    ets_FloatMat images( height, width );
    for( int32 i = 0; i < width; ++i )
        ets_rowProducts( aA, width, height, vA[i].data(), images[i].data() );
    bool isTurned = true;
    for( int32 round = 0; isTurned && round < 30; ++round )
    {
        isTurned = false;
        for( int32 i = 0; i < width; ++i )
            for( int32 j = i + 1; j < width; ++j )
                isTurned |= straighten( images[i], images[j], vA[i], vA[j] );
    }

    uA.size( width, height );
    dA.size( width );
    for( int32 i = 0; i < width; ++i )
    {
        const float length = std::sqrt( images[i].sqrNorm() );
        dA[i] = i == 0 || length > 1e-6f * dA[0] ? length : 0; // or what rounding left
        const float factor = dA[i] > 0 ? 1 / dA[i] : 0;
        for( int32 row = 0; row < height; ++row )
            uA[row][i] = images[i][row] * factor;
        for( int32 j = 0; j < i; ++j )
            std::swap( vA[i][j], vA[j][i] );
    }
}
