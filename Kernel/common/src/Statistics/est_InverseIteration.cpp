#include "est_InverseIteration.h"

#include "ebs_Random.h"

#include <algorithm>
#include <cmath>
#include <limits>

float est_nonZero( float valueA )
{
    return std::fabs( valueA ) < 1e-20f ? std::copysign( 1e-20f, valueA > 0 ? 1.0f : -1.0f ) : valueA;
}
static double nonZero( double valueA )
{
    return std::fabs( valueA ) < 1e-20f ? std::copysign( double( 1e-20f ), valueA > 0 ? 1 : -1 ) : valueA;
}

double est_randomVec( int32 sizeA, double seedA, ets_FloatVec& vecA )
{
    double seed = seedA;
    vecA.size( sizeA );
    for( float& element : vecA )
    {
        seed = ebs_randomDouble( seed );
        element = float( seed - 0.5 );
    }
    return seed;
}

void est_tridiagonalFactor( const ebs_FloatArr& packedA, float shiftA, ebs_DoubleArr& factorA )
{
    // For each row the share of the row above, the pivot and the element beside it.
    const int32 size = ( packedA.size() + 1 ) / 2;
    factorA.size( 3 * size );
    for( int32 i = 0; i < size; ++i )
    {
        double* const row = factorA.data() + 3 * i;
        const double above = i ? packedA[2 * i - 1] : 0;
        row[0] = i ? above / row[-2] : 0;
        row[1] = nonZero( double( packedA[2 * i] ) - shiftA - above * row[0] );
        row[2] = i + 1 < size ? packedA[2 * i + 1] : 0;
    }
}

void est_tridiagonalSolve( const ebs_DoubleArr& factorA, const ebs_DoubleArr& bA, ebs_DoubleArr& xA )
{
    const int32 size = bA.size();
    xA.size( size );
    double last = 0;
    for( int32 i = 0; i < size; ++i )
        last = xA[i] = bA[i] - last * factorA[3 * i];
    last = 0;
    for( int32 i = size - 1; i >= 0; --i )
        last = xA[i] = ( xA[i] - last * factorA[3 * i + 2] ) / factorA[3 * i + 1];
}

namespace
{

// In double, from four sums side by side.
template<class Number1, class Number2>
double dot( const ert_TmplArr<Number1>& vec1A, const ert_TmplArr<Number2>& vec2A )
{
    const Number1* const data1 = vec1A.data();
    const Number2* const data2 = vec2A.data();
    const int64 size = vec1A.size();
    double sums[4] = {};
    int64 i = 0; // int32 may wrap, so that compilers would not take four neighbours at once
    for( ; i + 4 <= size; i += 4 )
        for( int32 lane = 0; lane < 4; ++lane )
            sums[lane] += double( data1[i + lane] ) * data2[i + lane];
    for( ; i < size; ++i )
        sums[0] += double( data1[i] ) * data2[i];
    return ( sums[0] + sums[1] ) + ( sums[2] + sums[3] );
}

void addScaled( ets_FloatVec& vecA, const ets_FloatVec& otherA, double factorA )
{
    const float factor = float( factorA );
    for( int32 i = 0; i < vecA.size(); ++i )
        vecA[i] += factor * otherA[i];
}

void normalize( ebs_DoubleArr& vecA )
{
    const double factor = 1 / std::sqrt( dot( vecA, vecA ) );
    for( double& element : vecA )
        element *= factor;
}

class EigenvectorSearch
{
public:
    // The vectors found become rows of a matrix.
    EigenvectorSearch( const ets_FloatMat& tA, const ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA )
        : eigenValuesE( eigenValueArrA ), vectorsE( eigenVectorMatA ), sizeE( tA.width() )
    {
        packedE.size( 2 * sizeE - 1 );
        for( int32 i = 0; i < sizeE; ++i )
        {
            packedE[2 * i] = tA[i][i];
            if( i + 1 < sizeE )
                packedE[2 * i + 1] = tA[i][i + 1];
        }
        const double first = eigenValueArrA[0];
        seedE = std::fabs( first ) >= 1 ? 1 / first : first;
        std::frexp( first, &exponentE );
        for( ebs_FloatArr* const values : { &packedE, &eigenValuesE } )
            for( float& value : *values )
                value = std::ldexp( value, -exponentE );
        startsE.size( std::min( sizeE, 100 ) );
        foundE.size( eigenValueArrA.size() );
    }

    // Looks for the vector of an eigenvalue. False when it cannot be told from those found before or still to come.
    bool find( int32 indexA, int32 rowA, float& refinedA )
    {
        double value = 0;
        if( !iterate( eigenValuesE[indexA], value ) )
            return false;
        const float refined = float( value );
        const auto distance = [&]( int32 otherA ) { return std::fabs( eigenValuesE[otherA] - refined ); };
        for( int32 later = indexA + 1; later < eigenValuesE.size(); ++later )
            if( distance( later ) < distance( indexA ) )
                return false;

        ets_FloatVec& vec = vectorsE[rowA];
        std::copy( vecE.begin(), vecE.end(), vec.begin() );
        orthogonalize( vec );
        if( dot( vec, vec ) <= 0.99 )
            return false;
        vec.normalize();
        for( int32 i = 0; i < startCountE; ++i )
            removePart( startsE[i], vec );
        foundE[foundCountE++] = rowA;
        refinedA = std::ldexp( refined, exponentE );
        return true;
    }

    // Vectors that make an orthonormal set of those found.
    void complete( ert_TmplArr<ets_FloatVec>& vecsA )
    {
        for( int32 i = 0; i < vecsA.size(); ++i )
        {
            seedE = est_randomVec( sizeE, seedE, vecsA[i] );
            for( int32 round = 0; round < 2; ++round ) // once more for what rounding left
                separate( vecsA, i );
        }
    }

    // Turns vectors within their own space until they are eigenvectors. Returns the eigenvalues.
    ebs_FloatArr align( ert_TmplArr<ets_FloatVec>& vecsA ) const
    {
        const ert_TmplArr<ets_FloatVec> space = vecsA;
        const double rounding = 1e-7 * ( sizeE + 16 ) * eigenValuesE.max(); // what products of zero may come to
        double change = 1;
        for( int32 round = 0; round < 100 && change >= vecsA.size() * 1e-10; ++round )
        {
            change = 0;
            for( int32 i = 0; i < vecsA.size(); ++i )
            {
                const ets_FloatVec image = product( vecsA[i] );
                ets_FloatVec turned = ets_floatVecNormalized( image );
                turned -= vecsA[i];
                if( std::sqrt( image.sqrNorm() ) > rounding )
                    change += double( turned.sqrNorm() ) * turned.sqrNorm();

                turned.fill( 0 );
                for( const ets_FloatVec& axis : space )
                    addScaled( turned, axis, dot( axis, image ) );
                const auto removeEarlier = [&]
                {
                    for( int32 before = 0; before < i; ++before )
                        removePart( turned, vecsA[before] );
                };
                removeEarlier();
                if( std::sqrt( turned.sqrNorm() ) <= rounding ) // an eigenvalue of 0: any direction left will do
                    turned = vecsA[i];
                for( int32 again = 0; again < 2; ++again )
                {
                    removeEarlier();
                    turned.normalize();
                }
                vecsA[i] = turned;
            }
        }

        ebs_FloatArr eigenValues;
        eigenValues.size( vecsA.size() );
        for( int32 i = 0; i < vecsA.size(); ++i )
        {
            separate( vecsA, i );
            eigenValues[i] = std::ldexp( std::sqrt( product( vecsA[i] ).sqrNorm() ), exponentE );
        }
        return eigenValues;
    }

private:
    static void removePart( ets_FloatVec& vecA, const ets_FloatVec& axisA )
    {
        addScaled( vecA, axisA, -dot( axisA, vecA ) );
    }
    void orthogonalize( ets_FloatVec& vecA ) const
    {
        for( int32 i = 0; i < foundCountE; ++i )
            removePart( vecA, vectorsE[foundE[i]] );
    }

    // Takes out of a vector what it shares with those found and with the ones before it.
    void separate( ert_TmplArr<ets_FloatVec>& vecsA, int32 indexA ) const
    {
        orthogonalize( vecsA[indexA] );
        for( int32 before = 0; before < indexA; ++before )
            removePart( vecsA[indexA], vecsA[before] );
        vecsA[indexA].normalize();
    }

    // Random vectors from which the iteration may start; they are made when they are needed.
    const ets_FloatVec& start( int32 indexA )
    {
        for( ; startCountE <= indexA; ++startCountE )
        {
            seedE = est_randomVec( sizeE, seedE, startsE[startCountE] );
            orthogonalize( startsE[startCountE] );
        }
        return startsE[indexA];
    }

    // Solving again and again leaves the vector whose eigenvalue is nearest, and that value.
    bool iterate( float eigenValueA, double& valueA )
    {
        est_tridiagonalFactor( packedE, eigenValueA, factorE );
        double best = -1;
        for( int32 i = 0; i < startsE.size() && best <= 10000; ++i )
        {
            sideE.import( start( i ) );
            normalize( sideE );
            est_tridiagonalSolve( factorE, sideE, solutionE );
            const double sqrNorm = dot( solutionE, solutionE );
            if( sqrNorm > best )
            {
                best = sqrNorm;
                vecE = solutionE;
            }
        }
        if( best <= 1 )
            return false;
        normalize( vecE );

        double lastError = std::numeric_limits<float>::max();
        for( int32 round = 0; round < 100; ++round )
        {
            valueA = quotient();
            const double factor = 1 / valueA;
            double error = 0;
            for( int32 i = 0; i < sizeE; ++i )
            {
                const double difference = productE[i] * factor - vecE[i];
                error += difference * difference;
            }
            if( error < 1e-24 || ( round > 2 && error >= lastError ) )
                break;
            if( round > 2 )
                est_tridiagonalFactor( packedE, float( valueA ), factorE );
            sideE = vecE;
            est_tridiagonalSolve( factorE, sideE, vecE );
            normalize( vecE );
            lastError = error;
        }
        return true;
    }

    // The eigenvalue that fits the vector best; leaves the matrix times the vector in productE.
    double quotient()
    {
        multiply( vecE, productE );
        return nonZero( dot( vecE, productE ) );
    }

    template<class Vec>
    void multiply( const Vec& vecA, Vec& productA ) const
    {
        productA.size( sizeE );
        for( int32 i = 0; i < sizeE; ++i )
        {
            const double above = i ? double( packedE[2 * i - 1] ) * vecA[i - 1] : 0;
            const double below = i + 1 < sizeE ? double( packedE[2 * i + 1] ) * vecA[i + 1] : 0;
            productA[i] = typename Vec::value_type( above + double( packedE[2 * i] ) * vecA[i] + below );
        }
    }
    ets_FloatVec product( const ets_FloatVec& vecA ) const
    {
        ets_FloatVec product;
        multiply( vecA, product );
        return product;
    }

    ebs_FloatArr eigenValuesE;
    ets_FloatMat& vectorsE;
    const int32 sizeE;
    ebs_FloatArr packedE;
    int exponentE; // of the first eigenvalue; the matrix is divided by that power of two, so that limits fit any size
    double seedE;
    ert_TmplArr<ets_FloatVec> startsE; // orthogonal to what has been found
    int32 startCountE = 0;
    ert_TmplArr<int32> foundE; // their rows
    int32 foundCountE = 0;
    ebs_DoubleArr factorE, sideE, solutionE, vecE, productE;
};

} // namespace

void est_inverseIteration( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA )
{
    const int32 count = eigenValueArrA.size();
    eigenVectorMatA.size( tA.width(), count );
    if( count == 0 )
        return;
    const float largest = eigenValueArrA.max();
    EigenvectorSearch search( tA, eigenValueArrA, eigenVectorMatA );
    ert_TmplArr<int32> failed;
    float largestFailed = 0;
    for( int32 i = 0; i < count; ++i )
        if( eigenValueArrA[i] == 0 || !search.find( i, i, eigenValueArrA[i] ) )
        {
            failed.append( i );
            largestFailed = std::max( largestFailed, std::fabs( eigenValueArrA[i] ) );
        }

    ert_TmplArr<ets_FloatVec> rest;
    rest.size( failed.size() );
    search.complete( rest );
    if( largestFailed > 1e-5f * largest )
    {
        const ebs_FloatArr values = search.align( rest );
        for( int32 i = 0; i < failed.size(); ++i )
            eigenValueArrA[failed[i]] = values[i];
    }
    for( int32 i = 0; i < failed.size(); ++i )
        eigenVectorMatA[failed[i]] = rest[i];
}

void est_inverseIterationSubset( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA )
{
    eigenVectorMatA.size( tA.width(), eigenValueArrA.size() );
    if( eigenValueArrA.size() == 0 )
        return;
    EigenvectorSearch search( tA, eigenValueArrA, eigenVectorMatA );
    int32 found = 0;
    for( int32 i = 0; i < eigenValueArrA.size(); ++i )
        found += search.find( i, found, eigenValueArrA[found] );
    eigenValueArrA.size( found );
    eigenVectorMatA.size( found );
}
