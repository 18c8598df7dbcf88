#pragma once

#include "ets_FloatVecArr.h"

// The counterpart of ets_FloatMat in double precision.
class ets_DoubleMat : public ets_DoubleVecArr
{
    K_OBJECT( ets_DoubleMat, ets_DoubleVecArr )
    void fields( ebs_Fields& f ) override;
    esm_InStream& read( esm_InStream& inA ) override; // also the rows alone, without identity and version

    using ert_TmplArr<ets_DoubleVec>::size;
    void size( int32 widthA, int32 heightA ); // the elements are not initialised
    int32 width() const { return size() ? ( *this )[0].size() : 0; }
    void fill( double valueA );
    void setIdentity( int32 sizeA );
    ets_DoubleMat inverse( bool* successA = nullptr ) const; // as that of ets_FloatMat
};

ets_DoubleVec ets_doubleMatVecProduct( const ets_DoubleMat& matA, const ets_DoubleVec& vecA );
