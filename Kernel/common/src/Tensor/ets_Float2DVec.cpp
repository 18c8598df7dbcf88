/*
 * Holds the larger methods of the plane vectors: their stored form, normalizing, the signed angle
 * and the rounding to pixels.
 */
#include "ets_Float2DVec.h"

#include "ets_Tuple.h"

void ets_Float2DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y );
}
void ets_Double2DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y );
}
void ets_Int2DVec::fields( ebs_Fields& f )
{
    ets_tuple( f, x, y );
}

// The length is taken before scaling, as the caller gets the former one.
double ets_Float2DVec::normalize()
{
    const double length = norm();
    if( length != 0 )
        *this *= float( 1 / length );
    return length;
}

double ets_Double2DVec::normalize()
{
    const double length = norm();
    if( length != 0 )
        *this *= 1 / length;
    return length;
}

float ets_float2DVecAngle( const ets_Float2DVec& vec1A, const ets_Float2DVec& vec2A )
{
    // A zero vector has no direction, and the division below needs a divisor other than 0.
    const float lengths = float( std::sqrt( vec1A.sqrNorm() * vec2A.sqrNorm() ) );
    if( lengths == 0 )
        return 0;
    const float cosine = ets_float2DVecDot( vec1A, vec2A ) / lengths;
    const double angle = ebs_arcCosine( cosine );
    // The arc cosine has no sign, so the cross product supplies it: from ( 0, 1 ) to ( 1, 0 ) it
    // is 0 * 0 - 1 * 1 = -1, giving minus a quarter turn.
    const bool isClockwise = vec1A.x * vec2A.y - vec1A.y * vec2A.x < 0;
    return float( isClockwise ? -angle : angle );
}

static int32 toPixel( double coordinateA, ebs_FloatConvType convTypeA )
{
    switch( convTypeA )
    {
    case ebs_NEAREST:
        // 2.5 becomes floor( 3.0 ) = 3 and -2.5 becomes floor( -2.0 ) = -2.
        return ebs_toInt32( std::floor( coordinateA + 0.5 ) );
    case ebs_DOWN:
        return ebs_toInt32( std::floor( coordinateA ) );
    case ebs_UP:
        return ebs_toInt32( std::ceil( coordinateA ) );
    }
    // Reached when a number outside the enum was cast to it; the text names import(), the caller
    // of this helper.
    ert_raiseError( "ets_Int2DVec& ets_Int2DVec::import( const ets_Float2DVec& float2DVecA, ebs_FloatConvType "
                    "convTypeA ): unhandled conversion type" );
}

ets_Int2DVec& ets_Int2DVec::import( const ets_Float2DVec& float2DVecA, ebs_FloatConvType convTypeA )
{
    // Both coordinates are converted before the assignment, so an error leaves the old pixel in
    // place.
    return *this = { toPixel( float2DVecA.x, convTypeA ), toPixel( float2DVecA.y, convTypeA ) };
}
