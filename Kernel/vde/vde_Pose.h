#pragma once

#include "ets_Float3DMat.h"
#include "ets_FloatVec.h"

// The pose of a head: tilt, pan and roll in degrees, the turns about the axes x, y and z. As a matrix it is the
// principal matrix of a landmark graph. The convention tells whether tilt (0) or pan (1) comes first.
using vde_EulerConvention = int32;

ets_Float3DMat vde_poseMat( const ets_Float3DVec& poseVecA, vde_EulerConvention conventionA );
ets_Float3DVec vde_poseVec( const ets_Float3DMat& poseMatA, vde_EulerConvention conventionA );
void vde_poseFlipYaw( ets_Float3DMat& poseMatA, vde_EulerConvention conventionA ); // the pose seen in a mirror

// The three angles and the scale that goes with them.
ets_Float3DMat vde_rigidMat( const ets_FloatVec& rigidVecA, vde_EulerConvention conventionA );
ets_FloatVec vde_rigidVec( const ets_Float3DMat& rigidMatA, vde_EulerConvention conventionA );

// The rotation within the matrix of an alignment, whose scale is the length of its first row. One without it stays.
ets_Float3DMat vde_unitPose( const ets_Float3DMat& matA );

ets_FloatVec vde_toFloatVec( const ets_Float3DVec& vecA );
