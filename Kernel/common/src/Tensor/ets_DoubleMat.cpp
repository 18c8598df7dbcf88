/*
 * Gives an array of double-precision rows the behaviour of a matrix, mostly by handing itself to
 * row helpers and to the elimination template.
 */
#include "ets_DoubleMat.h"

#include "ebs_DotProduct.h"
#include "ets_Elimination.h"
#include "ets_Rows.h"

void ets_DoubleMat::fields( ebs_Fields& f )
{
    ets_DoubleVecArr::fields( f );
    ets_checkRows( f, *this );
}
esm_InStream& ets_DoubleMat::read( esm_InStream& inA )
{
    // Text that starts with the class's identity is read as a full record, anything else as bare
    // rows.
    return record().isNext( inA ) ? ets_DoubleVecArr::read( inA ) : ets_readRows( inA, *this );
}

void ets_DoubleMat::size( int32 widthA, int32 heightA )
{
    ets_sizeRows( *this, widthA, heightA );
}
void ets_DoubleMat::setIdentity( int32 sizeA )
{
    ets_setIdentity( *this, sizeA );
}
void ets_DoubleMat::fill( double valueA )
{
    for( ets_DoubleVec& row : *this )
        row.fill( valueA );
}

// The elimination works on a copy, so this matrix stays unchanged. For a singular one the result
// is no inverse; only successA, which may be null, tells.
ets_DoubleMat ets_DoubleMat::inverse( bool* successA ) const
{
    return ets_inverse( *this, successA );
}

ets_DoubleVec ets_doubleMatVecProduct( const ets_DoubleMat& matA, const ets_DoubleVec& vecA )
{
    ets_checkVector( "ets_DoubleVec ets_doubleMatVecProduct( const ets_DoubleMat& matA, const ets_DoubleVec& vecA )",
                     matA, vecA );
    ets_DoubleVec products;
    products.size( matA.size() );
    for( int32 row = 0; row < matA.size(); ++row )
        products[row] = ebs_dotProduct( matA[row].data(), vecA.data(), matA[row].size() );
    return products;
}
