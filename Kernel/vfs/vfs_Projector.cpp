#include "vfs_Projector.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ert_Clones.h"
#include "ets_CompactVec.h"

namespace
{

// Adds four rows, each so many times, in their order. Not inlined: GCC would forget what is restricted.
ERT_CLONES __attribute__( ( noinline ) ) void addFour( const float* const* rowsA, const float* timesA, int32 sizeA,
                                                       float* __restrict sumA )
{
    const float *const row0 = rowsA[0], *const row1 = rowsA[1], *const row2 = rowsA[2], *const row3 = rowsA[3];
    const float times0 = timesA[0], times1 = timesA[1], times2 = timesA[2], times3 = timesA[3];
    for( int32 i = 0; i < sizeA; ++i )
        sumA[i] = sumA[i] + times0 * row0[i] + times1 * row1[i] + times2 * row2[i] + times3 * row3[i];
}

// As many rows at a time as stay in the cache from their products to the sum.
class Block
{
public:
    static constexpr int32 size = 8;

    void add( const ets_FloatVec& rowA, float factorA )
    {
        rowsE[countE] = rowA.data();
        factorsE[countE++] = factorA;
    }

    // Adds each row times its product with the vector; with the factors to the first sum, and without to the other one.
    void project( const ets_FloatVec& vecA, ets_FloatVec& sumA, ets_FloatVec* plainSumA = nullptr )
    {
        float products[size];
        ebs_dotProducts( rowsE, countE, vecA.data(), sumA.size(), products );
        if( plainSumA )
            addRows( products, *plainSumA );
        for( int32 i = 0; i < countE; ++i )
            products[i] *= factorsE[i];
        addRows( products, sumA );
    }

private:
    void addRows( const float* timesA, ets_FloatVec& sumA ) const
    {
        int32 row = 0;
        for( ; row + 4 <= countE; row += 4 )
            addFour( rowsE + row, timesA + row, sumA.size(), sumA.data() );
        for( ; row < countE; ++row )
            for( int32 i = 0; i < sumA.size(); ++i )
                sumA[i] += timesA[row] * rowsE[row][i];
    }

    const float* rowsE[size];
    float factorsE[size];
    int32 countE = 0;
};

ets_FloatVec zeros( int32 sizeA )
{
    ets_FloatVec vec;
    vec.size( sizeA );
    vec.fill( 0 );
    return vec;
}

int32 sizeOf( const ebs_ObjectRef& directionA ) // -1 when it is none
{
    if( const auto* const vec = directionA.as<ets_FloatVec>() )
        return vec->size();
    const auto* const compact = directionA.as<ets_CompactVec>();
    return compact ? compact->size() : -1;
}

} // namespace

void vfs_Projector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "alt = ", altE );
}

void vfs_Projector::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( inVecA.size() < altE.width() )
        ert_raiseError( "%s:\ninVecA.size() (%i) < altE.width() (%i)",
                        "const ets_VectorMap& vfs_Projector::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const",
                        inVecA.size(), altE.width() );
    ets_FloatVec sum = zeros( altE.width() );
    for( int32 first = 0; first < altE.height(); first += Block::size )
    {
        Block block;
        for( int32 i = first; i < std::min( first + Block::size, altE.height() ); ++i )
            block.add( altE[i], 1 );
        block.project( inVecA, sum );
    }
    outVecA.swap( sum );
}

void vfs_LdpMap::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103 );
    if( version > 101 )
        f( "vec arr =   ", vecArrE );
    else
    {
        ets_FloatVecArr vecArr;
        f( "vec arr =   ", vecArr );
        vecArrE.size( vecArr.size() );
        for( int32 i = 0; i < vecArr.size(); ++i )
            vecArrE[i] = vecArr[i];
    }
    f( "diag arr =      ", diagArrE );
    f( "complementary = ", complementaryE );
    if( version > 100 )
        f( "vec = ", vecE );
    if( version > 102 )
        f( "bijective = ", bijectiveE );

    f.check( diagArrE.size() == 0 || diagArrE.size() >= vecArrE.size(), "each direction needs a factor" );
    for( const ebs_ObjectRef& direction : std::as_const( vecArrE ) )
        f.check( sizeOf( direction ) == -1 || sizeOf( direction ) == inDim(), "the directions must be equally long" );
}

int32 vfs_LdpMap::inDim() const
{
    return vecArrE.size() ? std::max( sizeOf( vecArrE[0] ), 0 ) : 0;
}

void vfs_LdpMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( inVecA.size() != inDim() )
        ert_raiseError( "%s:\ninVecA.size() (%i) != inDimL (%i)",
                        "const ets_VectorMap& vfs_LdpMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const",
                        inVecA.size(), inDim() );
    ets_FloatVec sum = zeros( inVecA.size() ), plainSum = zeros( inVecA.size() );
    ets_FloatVec expanded[Block::size];
    for( int32 first = 0; first < vecArrE.size(); first += Block::size )
    {
        Block block;
        for( int32 i = first; i < std::min( first + Block::size, vecArrE.size() ); ++i )
        {
            const auto* direction = vecArrE[i].as<ets_FloatVec>();
            if( const auto* const compact = vecArrE[i].as<ets_CompactVec>() )
            {
                compact->toFloatVec( expanded[i - first] );
                direction = &expanded[i - first];
            }
            if( direction )
                block.add( *direction, diagArrE.size() ? diagArrE[i] : 1 );
        }
        block.project( inVecA, sum, bijectiveE ? &plainSum : nullptr );
    }
    if( complementaryE )
        sum = ets_floatVecDiff( inVecA, sum );
    else if( bijectiveE )
        sum += ets_floatVecDiff( inVecA, plainSum );
    sum += vecE;
    outVecA.swap( sum );
}
