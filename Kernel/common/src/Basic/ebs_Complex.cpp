/*
 * Converts complex values between their two forms with tables in place of trigonometric calls, and
 * stores them as text or binary. ebs_initPhaseTables() has to run first, since the tables hold
 * zeros until then. Both directions share them: atan2() looks up angles, while sin() and cos()
 * serve the way back.
 */
#include "ebs_Complex.h"

#include "ebs_Number.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <algorithm>

static constexpr int32 quarterTurn = 16384;
static constexpr int32 halfTurn = 32768;
static constexpr double unit = M_PI / halfTurn; // in radians

// Sine and cosine at the centres of 512 sectors, and the angles of the tangents k / 16384.
static constexpr int32 sectorSize = 128;
static constexpr int32 tangentSteps = 16384;
static float sines[65536 / sectorSize];
static float cosines[65536 / sectorSize];
// One entry more than there are steps, because a tangent of exactly 1 has index 16384; it holds
// 8192, an eighth of a turn.
static uint16 angles[tangentSteps + 1];

void ebs_initPhaseTables()
{
    for( int32 i = 0; i < 65536 / sectorSize; ++i )
    {
        sines[i] = float( std::sin( ( i + 0.5 ) * sectorSize * unit ) );
        cosines[i] = float( std::cos( ( i + 0.5 ) * sectorSize * unit ) );
    }
    for( int32 k = 0; k <= tangentSteps; ++k )
        angles[k] = uint16( std::floor( 0.5 + std::atan( double( k ) / tangentSteps ) / unit ) );
}

ebs_Phase::ebs_Phase( const ebs_Complex& valueA ) : ebs_Phase( atan2( valueA.re, valueA.im ) ) {}

// Looks up the shorter side over the longer, which gives at most an eighth of a turn, and mirrors
// that to where the vector lies. For (-2, 2) the table gives 8192, the diagonal leaves 16384 -
// 8192 = 8192, and the negative x makes it 32768 - 8192 = 24576.
ebs_Phase ebs_Phase::atan2( float xA, float yA )
{
    const float width = std::fabs( xA ), height = std::fabs( yA );
    const float longer = std::max( width, height ), shorter = std::min( width, height );
    // Must precede the division: 0 / 0 or an infinite side would give no usable index.
    if( longer == 0 || !std::isfinite( width ) || !std::isfinite( height ) )
        return ebs_Phase( 0 );

    int32 angle = angles[ebs_round( shorter / longer * tangentSteps )];
    // This mirror comes first, as the next two need the angle measured from the x axis.
    if( width <= height )
        angle = quarterTurn - angle;
    if( xA < 0 )
        angle = halfTurn - angle;
    return ebs_Phase( yA < 0 ? -angle : angle );
}

// On a straight line through the value at the sector's centre.
static float nearCentre( uint16 angleA, const float* valuesA, const float* slopesA, double slopeUnitA )
{
    const int32 sector = angleA / sectorSize;
    // From -64 to 63 units: angle 100 lies in sector 0 with offset 36.
    const float offset = float( angleA % sectorSize - sectorSize / 2 );
    return float( valuesA[sector] + offset * slopesA[sector] * slopeUnitA );
}

float ebs_Phase::sin() const
{
    return nearCentre( angle, sines, cosines, unit );
}
float ebs_Phase::cos() const
{
    // The cosine's slope is the negative sine, hence the sign of the unit.
    return nearCentre( angle, cosines, sines, -unit );
}

esm_OutStream& ebs_Phase::write( esm_OutStream& outA ) const
{
    if( outA.isText() )
    {
        // As int16 the upper half of the turn becomes negative: 49152 is -16384 and is written as
        // -0.5PI.
        outA.write( double( int16( angle ) ) / halfTurn );
        outA.write( "PI " );
    }
    else
        outA.write( int16( angle ) );
    return outA;
}

esm_InStream& ebs_Phase::read( esm_InStream& inA )
{
    if( !inA.isText() )
    {
        inA.read( angle );
        return inA;
    }
    float halfTurns;
    inA.read( halfTurns );
    inA.expect( "PI" );
    // The cast wraps whole turns away, so 1.5 and -0.5 both give 49152.
    angle = uint16( ebs_round( halfTurns * halfTurn ) );
    return inA;
}

ebs_Complex::ebs_Complex( const ebs_AbsPhase& valueA )
    : re( valueA.magnitude * valueA.phase.cos() ), im( valueA.magnitude * valueA.phase.sin() )
{
}

float ebs_Complex::abs() const
{
    // In double, as the square of a large float such as 1e20 would overflow a float.
    return float( std::sqrt( double( re ) * re + double( im ) * im ) );
}

esm_OutStream& ebs_Complex::write( esm_OutStream& outA ) const
{
    const bool isText = outA.isText();
    outA.write( isText ? "( " : "" );
    outA.write( re );
    // A negative imaginary part keeps its sign behind the i, as in ( 1.5 + i-2 ).
    outA.write( isText ? " + i" : "" );
    outA.write( im );
    outA.write( isText ? " )" : "" );
    return outA;
}

esm_InStream& ebs_Complex::read( esm_InStream& inA )
{
    const bool isText = inA.isText();
    inA.expect( isText ? "(" : nullptr );
    inA.read( re );
    inA.expect( isText ? "+ i" : nullptr );
    inA.read( im );
    inA.expect( isText ? ")" : nullptr );
    return inA;
}

esm_OutStream& ebs_AbsPhase::write( esm_OutStream& outA ) const
{
    const bool isText = outA.isText();
    outA.write( magnitude );
    outA.write( isText ? " exp( " : "" );
    // The phase brings its own "PI " along, which makes the whole text 2 exp( 0.5PI i ).
    phase.write( outA );
    outA.write( isText ? "i ) " : "" );
    return outA;
}

esm_InStream& ebs_AbsPhase::read( esm_InStream& inA )
{
    const bool isText = inA.isText();
    inA.read( magnitude );
    inA.expect( isText ? "exp(" : nullptr );
    phase.read( inA );
    inA.expect( isText ? "i )" : nullptr );
    return inA;
}
