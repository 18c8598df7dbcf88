#include "ets_CompactVec.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

static int32 wordCount( int32 sizeA, int32 bitsA )
{
    return int32( int64( sizeA ) * bitsA / 16 ) + 1;
}

void ets_CompactVec::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size =       ", sizeE );
    f( "bits =       ", bitsE );
    f( "bwd factor = ", bwdFactorE );
    f( "data arr =   ", dataArrE );
    const bool isEmpty = sizeE == 0 && dataArrE.size() == 0;
    f.check( sizeE >= 0 && bitsE >= 2 && bitsE <= 16, "a compact vector has codes of 2 to 16 bits" );
    f.check( isEmpty || dataArrE.size() == wordCount( sizeE, bitsE ), "the codes of a compact vector are incomplete" );
}

void ets_CompactVec::free()
{
    dataArrE.free();
    sizeE = 0;
}

bool ets_CompactVec::operator==( const ebs_Object& objectA ) const
{
    const auto* const vec = ebs_as<ets_CompactVec>( &objectA );
    return vec && vec->sizeE == sizeE && vec->bitsE == bitsE && vec->bwdFactorE == bwdFactorE &&
           vec->dataArrE.isEqual( dataArrE );
}

bool ets_CompactVec::convert( const ebs_Object& objectA )
{
    const auto* const vec = ebs_as<ets_FloatVec>( &objectA );
    if( vec )
        create( *vec, bitsE );
    return vec;
}

void ets_CompactVec::create( const ets_FloatVec& vecA, int32 bitsA )
{
    if( bitsA < 2 || bitsA > 16 )
        ert_raiseError( "%s\nbitsA > 16 or bitsA < 2 not supported",
                        "void ets_CompactVec::create( const ets_FloatVec& vecA, int32 bitsA )" );
    sizeE = vecA.size();
    bitsE = bitsA;
    const float largest = sizeE ? std::max( vecA.max(), -vecA.min() ) : 0;
    const int32 largestCode = ( 1 << ( bitsA - 1 ) ) - 1;
    const float scale = largest > 0 ? float( largestCode ) / largest : 1;
    bwdFactorE = largest / float( largestCode << ( 16 - bitsA ) );

    dataArrE.size( wordCount( sizeE, bitsE ) );
    dataArrE.fill( 0 );
    for( int32 i = 0; i < sizeE; ++i )
    {
        const uint32 code = uint32( ebs_round( vecA[i] * scale ) ) & ( ( 1u << bitsA ) - 1 );
        const int64 position = int64( i ) * bitsA;
        const uint32 placed = code << ( position % 16 );
        int16* const word = dataArrE.data() + position / 16;
        word[0] = int16( word[0] | placed );
        if( placed >> 16 )
            word[1] = int16( placed >> 16 );
    }
}

// Sixteen codes fill as many words as a code has bits. They go to the top of 16 bits, which keeps their signs.
template<int32 bits>
static void decodeSixteens( const int16* wordsA, int32 countA, int16* valuesA )
{
    for( int32 group = 0; group < countA; ++group, wordsA += bits, valuesA += 16 )
        for( int32 i = 0; i < 16; ++i )
        {
            const int32 word = i * bits / 16, shift = i * bits % 16;
            uint32 code = uint16( wordsA[word] ) >> shift;
            if( shift + bits > 16 )
                code |= uint32( uint16( wordsA[word + 1] ) ) << ( 16 - shift );
            valuesA[i] = int16( code << ( 16 - bits ) );
        }
}

// Decodes a block of values, from a multiple of its size on. Returns how many there are.
int32 ets_CompactVec::decode( int32 firstA, int16* valuesA ) const
{
    using Decoder = void ( * )( const int16* wordsA, int32 countA, int16* valuesA );
    static constexpr Decoder decoders[] = { nullptr,
                                            nullptr,
                                            decodeSixteens<2>,
                                            decodeSixteens<3>,
                                            decodeSixteens<4>,
                                            decodeSixteens<5>,
                                            decodeSixteens<6>,
                                            decodeSixteens<7>,
                                            decodeSixteens<8>,
                                            decodeSixteens<9>,
                                            decodeSixteens<10>,
                                            decodeSixteens<11>,
                                            decodeSixteens<12>,
                                            decodeSixteens<13>,
                                            decodeSixteens<14>,
                                            decodeSixteens<15>,
                                            decodeSixteens<16> };
    const int32 count = std::min( blockSize, sizeE - firstA ), whole = count / 16;
    const int16* const words = dataArrE.data() + int64( firstA ) * bitsE / 16;
    decoders[bitsE]( words, whole, valuesA );
    if( count % 16 )
    {
        int16 rest[16] = {};
        std::copy( words + whole * bitsE, dataArrE.end(), rest );
        decoders[bitsE]( rest, 1, valuesA + whole * 16 );
    }
    return count;
}

void ets_CompactVec::toFloatVec( ets_FloatVec& vecA ) const
{
    vecA.size( sizeE );
    int16 values[blockSize];
    for( int32 first = 0; first < sizeE; first += blockSize )
    {
        const int32 count = decode( first, values );
        for( int32 i = 0; i < count; ++i )
            vecA[first + i] = float( values[i] ) * bwdFactorE;
    }
}

float ets_CompactVec::operator*( const ets_CompactVec& vecA ) const
{
    if( vecA.sizeE != sizeE )
        ert_raiseError( "%s:\nVectors have different size\n",
                        "float ets_CompactVec::operator*( const ets_CompactVec& vecA )" );
    int16 values[blockSize], others[blockSize];
    int64 sum = 0;
    for( int32 first = 0; first < sizeE; first += blockSize )
    {
        const int32 count = decode( first, values );
        vecA.decode( first, others );
        for( int32 i = 0; i < count; ++i )
            sum += int32( values[i] ) * others[i];
    }
    return float( double( sum ) * bwdFactorE * vecA.bwdFactorE );
}

float ets_CompactVec::dot( const float* vecA ) const
{
    constexpr int32 lanes = 4;
    int16 values[blockSize];
    double sums[lanes] = {};
    for( int32 first = 0; first < sizeE; first += blockSize )
    {
        const float* const others = vecA + first;
        const int32 count = decode( first, values );
        int32 i = 0;
        for( ; i + lanes <= count; i += lanes )
            for( int32 lane = 0; lane < lanes; ++lane )
                sums[lane] += float( values[i + lane] ) * others[i + lane];
        for( ; i < count; ++i )
            sums[0] += float( values[i] ) * others[i];
    }
    return float( ( ( sums[0] + sums[1] ) + ( sums[2] + sums[3] ) ) * bwdFactorE );
}

void ets_CompactMat::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =    ", widthE );
    f( "height =   ", heightE );
    f( "vec arr =  ", vecArrE );
    f( "offs arr = ", offsArrE );
    f.check( vecArrE.size() == heightE && offsArrE.size() == heightE, "the matrix has as many vectors as rows" );
    for( int32 i = 0; i < offsArrE.size(); ++i )
    {
        const auto* const row = ebs_as<ets_CompactVec>( vecArrE.at( i ) );
        f.check( row && offsArrE[i] >= 0 && row->size() <= widthE - offsArrE[i], "a row does not fit into the matrix" );
    }
}

const ets_CompactMat::Rows& ets_CompactMat::rows() const
{
    if( rowsE->size() != heightE )
    {
        rowsE->size( heightE );
        for( int32 i = 0; i < heightE; ++i )
            ( *rowsE )[i] = ebs_as<ets_CompactVec>( vecArrE.at( i ) );
    }
    return *rowsE;
}

void ets_CompactMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( inVecA.size() != widthE )
        ert_raiseError( "const ets_VectorMap& ets_CompactMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const:\ninVecA has wrong size %i - it should be %i",
                        inVecA.size(), widthE );
    ets_FloatVec products;
    products.size( heightE );
    for( int32 i = 0; i < heightE; ++i )
        products[i] = row( i ).dot( inVecA.data() + offs( i ) );
    outVecA = products;
}

void ets_CompactAlt::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "mat = ", mat );
    f( "vec = ", vec );
}

void ets_CompactAlt::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = ets_floatVecSum( vec, mat.ets_VectorMap::map( inVecA ) );
}
