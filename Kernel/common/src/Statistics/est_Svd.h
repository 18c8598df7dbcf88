#pragma once

#include "ets_FloatMat.h"

// Eigenvalues and singular values, largest first. Eigenvectors are the rows of their matrix. None of this fails: what
// does not converge ends at a limit.

// Decomposes a symmetric matrix and leaves its tridiagonal form in it. Negative eigenvalues and the last zeroCountA
// become 0; the first skipA are left out, and countA follow (-1: all). A part lacks the vectors that cannot be told
// apart.
void est_symmetricEigen( ets_FloatMat& aA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA, int32 skipA,
                         int32 countA, int32 zeroCountA );

// a = u * diag( d ) * transposed v. Columns of u that belong to a zero are zero.
void est_svd( const ets_FloatMat& aA, ets_FloatMat& uA, ebs_FloatArr& dA, ets_FloatMat& vA );

// The steps, on the way from a symmetric matrix to a tridiagonal one.

// Turns a into transposed q * a * q, which is tridiagonal.
void est_tridiagonalize( ets_FloatMat& aA, ets_FloatMat* qA = nullptr );
ebs_FloatArr est_tridiagonalEigenvalues( const ets_FloatMat& tA ); // in no order

// Eigenvectors for eigenvalues in descending order, which are refined. Vectors that cannot be told apart complete an
// orthonormal set; a subset lacks them.
void est_inverseIteration( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA );
void est_inverseIterationSubset( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA );

// Factors t less the shift on its diagonal, t being packed as d0, e0, d1, e1 ..., with e beside the diagonal.
void est_tridiagonalFactor( const ebs_FloatArr& packedA, float shiftA, ebs_DoubleArr& factorA );
void est_tridiagonalSolve( const ebs_DoubleArr& factorA, const ebs_DoubleArr& bA, ebs_DoubleArr& xA );

double est_randomVec( int32 sizeA, double seedA, ets_FloatVec& vecA ); // elements up to 0.5; returns the next seed
float est_nonZero( float valueA );                                     // at least 1e-20 from zero
