#pragma once

#include "ets_Float3DMat.h"

// The camera that took a picture, or the pair of them.
class eim_Camera : public ebs_Object
{
    K_OBJECT( eim_Camera )
    eim_Camera();
    void fields( ebs_Fields& f ) override;
    using ebs_Object::operator==;
    bool operator==( const eim_Camera& cameraA ) const; // as far as rounding goes

    void setProjection( double widthA, double heightA, double fieldOfViewA ); // horizontal, in radians

    ets_Double3DMat projectionMatrix; // from the camera's space to homogeneous image coordinates
    double baseWidth = 0.08;          // between the cameras of a pair
    double vergenceAngle = 0;         // between their axes
};
