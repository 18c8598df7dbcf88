/*
 * Implements the 2 x 2 matrices: their stored form, scaling, inversion, rotation and product. The
 * changing methods build a complete new matrix from the old elements and then assign it, so no
 * element is overwritten while it is still needed.
 */
#include "ets_Float2DMat.h"

#include "ets_Tuple.h"

// One template serves float and double; the elements go by reference because the same calls fill
// them when f reads.
template<class Mat>
static void rows( ebs_Fields& f, Mat& matA )
{
    f.word( "( " );
    ets_tuple( f, matA.xx, matA.xy );
    f.word( ", " );
    ets_tuple( f, matA.yx, matA.yy );
    f.word( " )" );
}

void ets_Float2DMat::fields( ebs_Fields& f )
{
    rows( f, *this );
}
void ets_Double2DMat::fields( ebs_Fields& f )
{
    rows( f, *this );
}

ets_Float2DMat& ets_Float2DMat::operator*=( float factorA )
{
    return *this = { xx * factorA, xy * factorA, yx * factorA, yy * factorA };
}

ets_Float2DMat& ets_Float2DMat::invert()
{
    const float d = det();
    // For ( 2, 0, 0, 4 ) d is 8, which gives ( 0.5, 0, 0, 0.25 ).
    return *this = d == 0 ? ets_Float2DMat() : ets_Float2DMat( yy / d, -xy / d, -yx / d, xx / d );
}

ets_Float2DMat& ets_Float2DMat::setRotation( double angleA )
{
    const float cosine = float( std::cos( angleA ) ), sine = float( std::sin( angleA ) );
    return *this = { cosine, -sine, sine, cosine };
}

// Applying the product equals applying mat2A first and mat1A second.
ets_Float2DMat ets_float2DMatProduct( const ets_Float2DMat& mat1A, const ets_Float2DMat& mat2A )
{
    return { mat1A.xx * mat2A.xx + mat1A.xy * mat2A.yx, mat1A.xx * mat2A.xy + mat1A.xy * mat2A.yy,
             mat1A.yx * mat2A.xx + mat1A.yy * mat2A.yx, mat1A.yx * mat2A.xy + mat1A.yy * mat2A.yy };
}
