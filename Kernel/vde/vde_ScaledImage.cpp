#include "vde_ScaledImage.h"

#include "eim_Scaling.h"

void vde_ScaledImage::start( const Settings& settingsA, const ebs_ClassId& classIdA )
{
    settingsE = settingsA;
    classIdE = &classIdA;
    const char* const signature = "assign( const eim_ByteImage& imageA, const ets_IntRect& regionA ) const";
    const float least = settingsE.enlarges ? leastScale : 1;
    if( !( settingsE.minScale >= least ) )
        ert_raiseError( "void %s::%s:\nminScaleE == %f < %.1f is not allowed", classIdA.name(), signature,
                        double( settingsE.minScale ), double( least ) );
    if( settingsE.borderWidth < 0 || settingsE.borderHeight < 0 || settingsE.leastWidth < 1 ||
        settingsE.leastHeight < 1 )
        ert_raiseError( "void %s::%s:\nthe patch or the border is smaller than nothing", classIdA.name(), signature );
    // Such settings only come from damaged data, and a search with them would not end.
    if( settingsE.scaleStep > 1 && settingsE.scaleStep < 1.01f )
        ert_raiseError( "void %s::%s:\nscaleStepE == %g is too small", classIdA.name(), signature,
                        double( settingsE.scaleStep ) );
    if( settingsE.borderWidth > 1000 )
        ert_raiseError( "void %s::%s:\nborderWidthE == %i is too large", classIdA.name(), signature,
                        settingsE.borderWidth );

    scaleE = settingsE.minScale;
    scaleLimitE = std::min( float( source.height() ) / float( settingsE.leastHeight ),
                            float( source.width() ) / float( settingsE.leastWidth ) );
    if( settingsE.maxScale >= 0 )
        scaleLimitE = std::min( scaleLimitE, settingsE.maxScale );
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
