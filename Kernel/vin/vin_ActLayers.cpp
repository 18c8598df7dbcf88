/*
 * Carries out the activation layers, for float images and for 8-bit images whose values count in
 * units of 2^exp. The fwdMap() of each base class checks the areas, moves the row pointers to the
 * offsets and leaves the arithmetic to mapRow(), one row at a time. Layers with a bias check its
 * size before that. The 8-bit tanh layers share one table, built at first use, and convertToInt8()
 * makes the 8-bit layer from the settings and biases of a float one.
 */
#include "vin_ActLayers.h"

// 128 * tanh( x ), rounded, in a fifth of the time of tanh(), which would take longer than the convolution before it.
// The result has 256 steps, at most one in each 128th of x.
class TanhSteps
{
public:
    TanhSteps()
    {
        // Entry i stands for x = i / 128 - 4. Entry 576 is x = 0.5, where 128 * 0.4621 = 59.15
        // gives 59.
        for( int32 i = 0; i <= range; ++i )
            resultsE[i] = vin_toInt8( 128 * std::tanh( i / 128.0 - 4 ) );
        // A result begins half a step below itself: 60 at atanh( 59.5 / 128 ), about 0.5035. For
        // -128 the argument would be less than -1 and give NaN, so index 0 stays unset; operator()
        // reads from index 1 on.
        for( int32 result = -127; result <= 127; ++result )
            beginsE[result + 128] = std::atanh( ( result - 0.5 ) / 128 );
        // Nothing follows 127, so no finite x may reach the next beginning.
        beginsE[256] = std::numeric_limits<double>::infinity();
    }
    int8 operator()( double xA ) const
    {
        const int32 result = resultsE[std::clamp( ebs_toInt32( ( xA + 4 ) * 128 ), 0, range )];
        // The result can rise by one between two entries, so the beginning of the next result, at
        // result + 1 + 128, decides. For x = 0.5 the entry is 59 and 60 begins at 0.5035, so it
        // stays 59.
        return int8( result + ( xA >= beginsE[result + 129] ) );
    }

private:
    static constexpr int32 range = 1024; // from -4 to 4; beyond them nothing changes
    int8 resultsE[range + 1];
    double beginsE[257]; // where each result but the least begins
};

static const TanhSteps& tanhSteps()
{
    // C++ builds this once, even if several threads come first together. The callers fetch it once
    // per row, outside the loop over the values.
    static const TanhSteps steps;
    return steps;
}

// Computes in double and rounds once at the end; the tests compare with exactly this.
static float tanhOf( float xA )
{
    return float( std::tanh( double( xA ) ) );
}

// Shared by the float and the 8-bit layer with a bias, which differ only in the class of the
// image.
template<class Image>
static void biasedFields( ebs_Fields& f, const ebs_ClassId& classIdA, vin_ActSettings& settingsA, Image& biasA )
{
    f.version( classIdA, 100 );
    f.block(
        [&]
        {
            settingsA.fields( f );
            f( "bias =   ", biasA );
        } );
}

void vin_ActLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                           vin_Image& rImgA ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    // y counts from the top of the area, not of the image, so that mapRow() can use it as the row
    // of the bias.
    for( int32 y = 0; y < rArea().h; ++y )
        mapRow( y, fImgA.row( fOffA.y + y ) + fOffA.x, rImgA.row( rOffA.y + y ) + rOffA.x );
}

void vin_BiasedActLayer::fields( ebs_Fields& f )
{
    biasedFields( f, classId(), settingsE, biasE );
}

void vin_BiasedActLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                                 vin_Image& rImgA ) const
{
    // mapRow() reads a bias for each value without looking at the width, so a bias image that is
    // too small must be refused here.
    checkContains( biasE, {}, rArea() );
    vin_ActLayer::fwdMap( fOffA, rOffA, fImgA, rImgA );
}

void vin_BiasedFermiLayer::mapRow( int32 yA, const float* inA, float* outA ) const
{
    std::transform( inA, inA + rArea().w, biasE.row( yA ), outA,
                    []( float value, float bias ) { return fastFermi( value + bias ); } );
}

void vin_BiasedTanhLayer::mapRow( int32 yA, const float* inA, float* outA ) const
{
    std::transform( inA, inA + rArea().w, biasE.row( yA ), outA,
                    []( float value, float bias ) { return tanhOf( value + bias ); } );
}

ebs_ObjectRef vin_BiasedTanhLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_BiasedTanhInt8Layer( settingsE, biasE ) );
}

void vin_TanhLayer::mapRow( int32, const float* inA, float* outA ) const
{
    std::transform( inA, inA + rArea().w, outA, tanhOf );
}

ebs_ObjectRef vin_TanhLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_TanhInt8Layer( settingsE ) );
}

void vin_ClinActLayer::mapRow( int32, const float* inA, float* outA ) const
{
    // NaN fails both comparisons and passes through.
    std::transform( inA, inA + rArea().w, outA, []( float value ) { return value > 1 ? 1 : value < -1 ? -1 : value; } );
}

ebs_ObjectRef vin_ClinActLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_ClinActInt8Layer( settingsE ) );
}

void vin_RlinActLayer::mapRow( int32, const float* inA, float* outA ) const
{
    std::transform( inA, inA + rArea().w, outA, []( float value ) { return value < 0 ? 0 : value; } );
}

ebs_ObjectRef vin_RlinActLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_RlinActInt8Layer( settingsE ) );
}

void vin_Int8ActLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                               vin_Int8Image& rImgA, ebs_ObjectStack& ) const
{
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    // Fetched before the result gets its exponent, so the input keeps its scale even if both were
    // one image.
    const int32 exp = fImgA.exp();
    rImgA.exp( resultExp( exp ) );
    for( int32 y = 0; y < rArea().h; ++y )
        mapRow( y, fImgA.row( fOffA.y + y ) + fOffA.x, exp, rImgA.row( rOffA.y + y ) + rOffA.x );
}

void vin_TanhInt8Layer::mapRow( int32, const int8* inA, int32 expA, int8* outA ) const
{
    const TanhSteps& steps = tanhSteps();
    // With exponent -5 a unit is 1/32: the value 16 means 0.5 and becomes 59, which at the
    // result's exponent of -7 is 0.461.
    const double unit = std::ldexp( 1.0, expA );
    std::transform( inA, inA + rArea().w, outA, [&]( int8 value ) { return steps( value * unit ); } );
}

vin_BiasedTanhInt8Layer::vin_BiasedTanhInt8Layer( const vin_ActSettings& settingsA, const vin_Image& biasA )
    : vin_Int8ActLayer( settingsA )
{
    biasE.quantize( biasA );
}

void vin_BiasedTanhInt8Layer::fields( ebs_Fields& f )
{
    biasedFields( f, classId(), settingsE, biasE );
}

void vin_BiasedTanhInt8Layer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                      vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const
{
    checkContains( biasE, {}, rArea() );
    vin_Int8ActLayer::fwdMap( fOffA, rOffA, fImgA, rImgA, stackA );
}

void vin_BiasedTanhInt8Layer::mapRow( int32 yA, const int8* inA, int32 expA, int8* outA ) const
{
    const TanhSteps& steps = tanhSteps();
    // Input and bias have exponents of their own, so they are added as doubles. 64 at -7 and -77
    // at -9 give 0.5 - 0.1504 = 0.3496, and the result is 43.
    const double unit = std::ldexp( 1.0, expA ), biasUnit = std::ldexp( 1.0, biasE.exp() );
    std::transform( inA, inA + rArea().w, biasE.row( yA ), outA,
                    [&]( int8 value, int8 bias ) { return steps( value * unit + bias * biasUnit ); } );
}

void vin_ClinActInt8Layer::mapRow( int32, const int8* inA, int32 expA, int8* outA ) const
{
    // The integer that means 1: 32 at exponent -5. Above 0 a single unit is already 2 or more, so
    // only 0 lies within the limits. Below -7 no 8-bit value reaches 1, and 128 clips nothing
    // without a shift that could be too long. As 128 is no int8, the clamp works in int32.
    const int32 one = expA > 0 ? 0 : expA < -7 ? 128 : 1 << -expA;
    std::transform( inA, inA + rArea().w, outA,
                    [=]( int8 value ) { return int8( std::clamp<int32>( value, -one, one ) ); } );
}

// Needs no exponent, as the sign and 0 are the same at every scale.
void vin_RlinActInt8Layer::mapRow( int32, const int8* inA, int32, int8* outA ) const
{
    std::transform( inA, inA + rArea().w, outA, []( int8 value ) { return std::max( value, int8( 0 ) ); } );
}
