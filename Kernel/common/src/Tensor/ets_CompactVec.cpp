/*
 * Keeps vectors as packed codes with one factor and computes with them directly. Each operation
 * walks through the codes in blocks of 1024, decodes a block into a buffer on the stack and
 * applies the factor to the decoded values or to the finished sum. A matrix holds such vectors as
 * rows with a starting column each and maps by one dot product per row; the affine map adds a
 * vector to that. The checks made in the field functions keep later decoding and mapping within
 * their arrays.
 */
#include "ets_CompactVec.h"

#include "ebs_Fields.h"
#include "ert_Clones.h"
#include "ets_Codes.h"

void ets_CompactVec::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size =       ", sizeE );
    f( "bits =       ", bitsE );
    f( "bwd factor = ", bwdFactorE );
    f( "data arr =   ", dataArrE );
    // A new or freed vector has no words at all, whereas a packed one of size 0 has one, so the
    // empty state needs its own case.
    const bool isEmpty = sizeE == 0 && dataArrE.size() == 0;
    f.check( sizeE >= 0 && bitsE >= 2 && bitsE <= 16, "a compact vector has codes of 2 to 16 bits" );
    f.check( isEmpty || dataArrE.size() == ets_Codes::wordCount( sizeE, bitsE ),
             "the codes of a compact vector are incomplete" );
}

// The width stays, and convert() packs with it when a float vector is assigned later.
void ets_CompactVec::free()
{
    dataArrE.free();
    sizeE = 0;
}

// Compares the packed form: the same numbers packed with another width are not equal.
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
    // Checked before any member changes, so a refused width leaves the vector as it was.
    if( bitsA < 2 || bitsA > 16 )
        ert_raiseError( "%s\nbitsA > 16 or bitsA < 2 not supported",
                        "void ets_CompactVec::create( const ets_FloatVec& vecA, int32 bitsA )" );
    sizeE = vecA.size();
    bitsE = bitsA;
    bwdFactorE = ets_Codes::pack( vecA, bitsA, dataArrE );
}

void ets_CompactVec::toFloatVec( ets_FloatVec& vecA ) const
{
    vecA.size( sizeE );
    int16 values[ets_Codes::blockSize];
    for( int32 first = 0; first < sizeE; first += ets_Codes::blockSize )
    {
        const int32 count = codes().decode( first, values );
        for( int32 i = 0; i < count; ++i )
            vecA[first + i] = float( values[i] ) * bwdFactorE;
    }
}

ERT_CLONES static int64 product( const int16* codesA, const int16* othersA, int32 countA )
{
    int64 sum = 0;
    // A product of two 16-bit codes is at most 2^30 and fits into int32, but a block of 1024 may
    // add up to 2^40, hence the wide sum.
    for( int32 i = 0; i < countA; ++i )
        sum += codesA[i] * othersA[i];
    return sum;
}

float ets_CompactVec::operator*( const ets_CompactVec& vecA ) const
{
    // The block loop takes its counts from this vector alone, so the other one must be as long.
    // The widths may differ.
    if( vecA.sizeE != sizeE )
        ert_raiseError( "%s:\nVectors have different size\n",
                        "float ets_CompactVec::operator*( const ets_CompactVec& vecA )" );
    return float( double( codes().sumOf( vecA.codes(), product ) ) * bwdFactorE * vecA.bwdFactorE );
}

float ets_CompactVec::dot( const float* vecA ) const
{
    // Four separate sums fix the order of the additions, so the lanes can be computed side by side
    // without reordering floating-point arithmetic. A block of 1024 divides evenly; only the last
    // one can leave up to three numbers, which go to the first sum.
    constexpr int32 lanes = 4;
    int16 values[ets_Codes::blockSize];
    double sums[lanes] = {};
    for( int32 first = 0; first < sizeE; first += ets_Codes::blockSize )
    {
        const float* const others = vecA + first;
        const int32 count = codes().decode( first, values );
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
        // The offset is tested first and then subtracted from the width, so a huge offset cannot
        // overflow a sum. With width 5, a row of 2 fits at offset 3 but not at 4.
        f.check( row && offsArrE[i] >= 0 && row->size() <= widthE - offsArrE[i], "a row does not fit into the matrix" );
    }
}

// Looks up the typed row pointers once, so that row() needs no cast at each call. The rows
// themselves stay in vecArrE.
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
    // Rows read inVecA from their offset on without a check of their own; this one and the row
    // check in fields() together keep them inside.
    if( inVecA.size() != widthE )
        ert_raiseError( "const ets_VectorMap& ets_CompactMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const:\ninVecA has wrong size %i - it should be %i",
                        inVecA.size(), widthE );
    // Collected apart from outVecA, which may be the same object as inVecA and is still read by
    // later rows.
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
    // The matrix comes first, so vec is a shift in the output space, with one number for each row.
    outVecA = ets_floatVecSum( vec, mat.ets_VectorMap::map( inVecA ) );
}
