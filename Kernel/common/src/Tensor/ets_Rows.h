#pragma once

#include "ebs_Elements.h"

// What the matrices of either precision have in common.

template<class Mat>
void ets_sizeRows( Mat& matA, int32 widthA, int32 heightA )
{
    matA.size( heightA );
    for( auto& row : matA )
        row.size( widthA );
}

template<class Mat>
void ets_setIdentity( Mat& matA, int32 sizeA )
{
    matA.size( sizeA, sizeA );
    matA.fill( 0 );
    for( int32 i = 0; i < sizeA; ++i )
        matA[i][i] = 1;
}

template<class Mat>
void ets_checkRows( ebs_Fields& f, const Mat& matA )
{
    for( const auto& row : matA )
        f.check( row.size() == matA.width(), "the rows of a matrix are equally long" );
}

// The rows alone, without identity and version.
template<class Mat>
esm_InStream& ets_readRows( esm_InStream& inA, Mat& matA )
{
    ebs_Fields f( inA );
    ebs_elements( f, matA );
    ets_checkRows( f, matA );
    return inA;
}

template<class Mat, class Vec>
void ets_checkVector( const char* signatureA, const Mat& matA, const Vec& vecA )
{
    if( vecA.size() < matA.width() )
        ert_raiseError( "%s:\nvecA.size() (%i) < matA.width() (%i)", signatureA, vecA.size(), matA.width() );
}
