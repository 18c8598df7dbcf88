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

// The first steps on the way there; est_InverseIteration.h has the others.

// Turns a into transposed q * a * q, which is tridiagonal.
void est_tridiagonalize( ets_FloatMat& aA, ets_FloatMat* qA = nullptr );
ebs_FloatArr est_tridiagonalEigenvalues( const ets_FloatMat& tA ); // in no order
