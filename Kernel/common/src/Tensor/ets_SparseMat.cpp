#include "ets_SparseMat.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ets_CompactVec.h"

void ets_SparseMat::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =    ", widthE );
    f( "height =   ", heightE );
    f( "vec arr =  ", vecArrE );
    f( "offs arr = ", offsArrE );
    f.check( vecArrE.size() == heightE && offsArrE.size() == heightE, "the matrix has as many runs as rows" );
    for( int32 i = 0; i < offsArrE.size(); ++i )
        f.check( offsArrE[i] >= 0 && vecArrE[i].size() <= widthE - offsArrE[i], "a run reaches beyond its row" );
}

void ets_SparseMat::size( int32 widthA, int32 heightA )
{
    widthE = widthA;
    heightE = heightA;
    vecArrE.clear();
    vecArrE.size( heightA );
    offsArrE.size( heightA );
    offsArrE.fill( 0 );
}

// Values below a hundred-thousandth of the row's root mean square are left out at its ends.
void ets_SparseMat::row( int32 indexA, const ets_FloatVec& vecA )
{
    const char* const signature = "ets_FloatVec ets_SparseMat::row( int32 indexA, const ets_FloatVec& vecA )";
    if( indexA < 0 || indexA >= heightE )
        ert_raiseError( "%s:\nindexA is out of range", signature );
    if( vecA.size() != widthE )
        ert_raiseError( "%s:\nvecA has wrong size", signature );
    const float length = std::sqrt( vecA.sqrNorm() );
    const float scale = length == 0 ? 0 : float( std::sqrt( double( widthE ) ) / length );
    const auto counts = [scale]( float valueA ) { return std::fabs( scale * valueA ) >= 1e-5; };
    const float* first = std::find_if( vecA.begin(), vecA.end(), counts );
    const float* last = vecA.end();
    while( last > first && !counts( last[-1] ) )
        --last;
    vecArrE[indexA].size( int32( last - first ) );
    std::copy( first, last, vecArrE[indexA].begin() );
    offsArrE[indexA] = int32( first - vecA.begin() );
}

ets_FloatVec ets_SparseMat::row( int32 indexA ) const
{
    ets_FloatVec vec;
    vec.size( widthE );
    vec.fill( 0 );
    std::copy( vecArrE[indexA].begin(), vecArrE[indexA].end(), vec.begin() + offsArrE[indexA] );
    return vec;
}

void ets_SparseMat::import( const ets_FloatMat& matA )
{
    size( matA.width(), matA.height() );
    for( int32 i = 0; i < heightE; ++i )
        row( i, matA[i] );
}
void ets_SparseMat::import( const ets_CompactMat& matA )
{
    size( matA.width(), matA.height() );
    for( int32 i = 0; i < heightE; ++i )
    {
        matA.row( i ).toFloatVec( vecArrE[i] );
        offsArrE[i] = matA.offs( i );
    }
}
void ets_SparseMat::toFloatMat( ets_FloatMat& matA ) const
{
    matA.size( heightE );
    for( int32 i = 0; i < heightE; ++i )
        matA[i] = row( i );
}
bool ets_SparseMat::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_FloatMat>( *this, objectA );
}

void ets_SparseMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( inVecA.size() != widthE )
        ert_raiseError( "const ets_VectorMap& ets_SparseMat::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const:\ninVecA has wrong size" );
    ets_FloatVec products;
    products.size( heightE );
    for( int32 i = 0; i < heightE; ++i )
        products[i] = ebs_dotProduct( inVecA.data() + offsArrE[i], vecArrE[i].data(), vecArrE[i].size() );
    outVecA = products;
}

void ets_SparseAlt::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "mat = ", mat );
    f( "vec = ", vec );
}
void ets_SparseAlt::free()
{
    mat.free();
    vec.free();
}

void ets_SparseAlt::import( const ets_FloatAlt& altA )
{
    mat.import( altA.mat );
    vec = altA.vec;
}
void ets_SparseAlt::toFloatAlt( ets_FloatAlt& altA ) const
{
    mat.toFloatMat( altA.mat );
    altA.vec = vec;
}
bool ets_SparseAlt::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_FloatAlt>( *this, objectA );
}

void ets_SparseAlt::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = ets_floatVecSum( mat.ets_VectorMap::map( inVecA ), vec );
}
