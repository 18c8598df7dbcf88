#include "vde_ScaledImage.h"

#include "eim_Scaling.h"

static void check( const vde_ScaledImage::Settings& settingsA, const ebs_ClassId& classIdA )
{
    const char* const signature = "assign( const eim_ByteImage& imageA, const ets_IntRect& regionA ) const";
    const float least = settingsA.enlarges ? vde_ScaledImage::leastScale : 1;
    if( !( settingsA.minScale >= least ) )
        ert_raiseError( "void %s::%s:\nminScaleE == %f < %.1f is not allowed", classIdA.name(), signature,
                        double( settingsA.minScale ), double( least ) );
    if( settingsA.borderWidth < 0 || settingsA.borderHeight < 0 || settingsA.leastWidth < 1 ||
        settingsA.leastHeight < 1 )
        ert_raiseError( "void %s::%s:\nthe patch or the border is smaller than nothing", classIdA.name(), signature );
    // Such settings only come from damaged data, and a search with them would not end.
    if( settingsA.scaleStep > 1 && settingsA.scaleStep < 1.01f )
        ert_raiseError( "void %s::%s:\nscaleStepE == %g is too small", classIdA.name(), signature,
                        double( settingsA.scaleStep ) );
    if( settingsA.borderWidth > 1000 )
        ert_raiseError( "void %s::%s:\nborderWidthE == %i is too large", classIdA.name(), signature,
                        settingsA.borderWidth );
}

static float scaleLimit( const vde_ScaledImage::Settings& settingsA, int32 widthA, int32 heightA )
{
    const float limit =
        std::min( float( heightA ) / float( settingsA.leastHeight ), float( widthA ) / float( settingsA.leastWidth ) );
    return settingsA.maxScale >= 0 ? std::min( limit, settingsA.maxScale ) : limit;
}

std::vector<float> vde_ScaledImage::scales( const Settings& settingsA, int32 widthA, int32 heightA,
                                            const ebs_ClassId& classIdA )
{
    check( settingsA, classIdA );
    const float limit = scaleLimit( settingsA, widthA, heightA );
    std::vector<float> scales = { settingsA.minScale };
    for( float next = settingsA.scaleStep * scales[0]; next > scales.back() && next < limit;
         next *= settingsA.scaleStep )
        scales.push_back( next );
    return scales;
}

void vde_ScaledImage::start( const Settings& settingsA, const ebs_ClassId& classIdA )
{
    check( settingsA, classIdA );
    settingsE = settingsA;
    classIdE = &classIdA;
    scaleE = settingsE.minScale;
    scaleLimitE = scaleLimit( settingsE, source.width(), source.height() );
    // A scale just below a power of two needs no larger source.
    for( octaveE = 0; scaleE < std::exp2( float( octaveE ) - 0.001f ); --octaveE )
        eim_double( source );
    create();
}

// Shrinks the source by halves, and by what is left between 1 and 2.
void vde_ScaledImage::create()
{
    if( settingsE.borderHeight > 31 )
        ert_raiseError( "void %s::createWorkImage() const:\n borderHeightE >= 32", classIdE->name() );
    while( scaleE > std::ldexp( 1.0f, octaveE + 1 ) && source.size() > 0 )
    {
        octaveE < 0 ? eim_undouble( source ) : eim_halve( source );
        ++octaveE;
    }
    const int32 left = settingsE.borderWidth, top = settingsE.borderHeight;
    eim_resample( source, std::ldexp( scaleE, -octaveE ), imageE, rowBufE, left, top, settingsE.border );
    eim_softenBorder( imageE.data(), imageE.width(), imageE.height(), 1,
                      { left, top, imageE.width() - left, imageE.height() - top }, settingsE.softening );
}

bool vde_ScaledImage::next()
{
    const float next = settingsE.scaleStep * scaleE;
    return next > scaleE && next < scaleLimitE && goTo( next );
}

bool vde_ScaledImage::goTo( float scaleA )
{
    if( scaleA == scaleE )
        return true;
    if( scaleA < scaleE )
        ert_raiseError( "%s:\nscaleA < scaleE: This function can only handle increasing scales",
                        "void goToScale( float scaleA ) const" );
    if( !( scaleA <= scaleLimitE ) )
        return false;
    scaleE = scaleA;
    create();
    return true;
}

ets_Float3DVec vde_ScaledImage::sourceUls( int32 xA, int32 yA ) const
{
    return { float( xA - settingsE.borderWidth ) * scaleE, float( yA - settingsE.borderHeight ) * scaleE, scaleE };
}

ets_Int2DVec vde_ScaledImage::position( const ets_Float2DVec& vecA ) const
{
    return { settingsE.borderWidth + int16( ebs_round( vecA.x / scaleE ) ),
             settingsE.borderHeight + int16( ebs_round( vecA.y / scaleE ) ) };
}

void vde_ScaledImage::free()
{
    source.free();
    imageE.free();
    rowBufE.clear();
}
