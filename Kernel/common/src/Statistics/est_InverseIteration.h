#pragma once

#include "ets_FloatMat.h"

// Eigenvectors of a tridiagonal matrix for eigenvalues in descending order, which are refined. Vectors that cannot be
// told apart complete an orthonormal set; a subset lacks them.
void est_inverseIteration( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA );
void est_inverseIterationSubset( const ets_FloatMat& tA, ebs_FloatArr& eigenValueArrA, ets_FloatMat& eigenVectorMatA );

// Factors t less the shift on its diagonal, t being packed as d0, e0, d1, e1 ..., with e beside the diagonal.
void est_tridiagonalFactor( const ebs_FloatArr& packedA, float shiftA, ebs_DoubleArr& factorA );
void est_tridiagonalSolve( const ebs_DoubleArr& factorA, const ebs_DoubleArr& bA, ebs_DoubleArr& xA );

double est_randomVec( int32 sizeA, double seedA, ets_FloatVec& vecA ); // elements up to 0.5; returns the next seed
float est_nonZero( float valueA );                                     // at least 1e-20 from zero
