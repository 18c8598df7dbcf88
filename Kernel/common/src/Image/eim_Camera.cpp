/*
 * Derives the projection matrix of a camera from picture size and field of view, and compares and
 * stores cameras.
 */
#include "eim_Camera.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

#include <cmath>

eim_Camera::eim_Camera()
{
    setProjection( 320, 240, 0.16 * M_PI );
}

void eim_Camera::setProjection( double widthA, double heightA, double fieldOfViewA )
{
    // Half the width over the tangent of half the angle: a width of 320 seen under 90 degrees
    // gives 160.
    const double focalLength = widthA / ( 2 * std::tan( fieldOfViewA / 2 ) );
    // The last row makes the divisor -z, so the camera looks along negative z. For 320 x 240, the
    // point ( 0, 0, -1 ) lands on ( 160, 120 ), the centre.
    projectionMatrix = { { { focalLength, 0, -widthA / 2 }, { 0, -focalLength, -heightA / 2 }, { 0, 0, -1 } } };
}

bool eim_Camera::operator==( const eim_Camera& cameraA ) const
{
    return projectionMatrix == cameraA.projectionMatrix && ebs_doubleEqual( baseWidth, cameraA.baseWidth ) &&
           ebs_doubleEqual( vergenceAngle, cameraA.vergenceAngle );
}

void eim_Camera::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    f.line( "projection matrix:" );
    f.value( projectionMatrix );
    f.line( "" );
    f( "base width = ", baseWidth );
    f( "vergence angle = ", vergenceAngle );
}
