#include "egc_FrqKernel.h"

#include "ebs_Fields.h"
#include "egc_Math.h"

// Where a section begins that is centred there, or as near as the spectrum allows.
static int32 sectionBegin( int32 centreA, int32 widthA, int32 imageWidthA )
{
    return std::clamp( centreA - widthA / 2, 0, imageWidthA - widthA );
}

void egc_FrqKernel::init( const ets_Float2DVec& kA, float sigmaA, float precisionA, int32 imageWidthA )
{
    if( imageWidthA < 1 )
        ert_raiseError( "egc_FrqKernel: there are no kernels for pictures of width %i", imageWidthA );
    kE = kA;
    sigmaE = sigmaA;
    precisionE = precisionA;
    imageWidthE = imageWidthA;

    const double step = 2 * M_PI / imageWidthA; // from one frequency to the next
    const double square = kA.sqrNorm(), deviation = std::sqrt( square ) / std::fabs( double( sigmaA ) );
    const int32 reach = ebs_toInt32( std::sqrt( 2.0 ) * deviation / step * precisionA );
    const int32 least = std::max( std::min( reach, imageWidthA ) + 1, imageWidthA / 8 );
    int32 width = 1;
    while( width < least )
        width *= 2;
    width = std::min( width, imageWidthA );
    widthExpE = egc_log2( width );

    const int32 half = imageWidthA / 2;
    const int32 x = sectionBegin( half + ebs_toInt32( kA.x / step ), width, imageWidthA );
    const int32 y = sectionBegin( half - ebs_toInt32( kA.y / step ), width, imageWidthA );
    sectionE.set( x, y, x + width, y + width );
    kOffsetE = ets_Float2DVec( float( step * ( x + width / 2 - half ) ), float( step * ( half - y - width / 2 ) ) );

    kernelE.size( width, width );
    if( !( deviation > 0 && std::isfinite( deviation ) ) ) // no waves
    {
        kernelE.fill( 0 );
        return;
    }

    // The second bell takes away what the first one has at frequency 0.
    const auto bell = [=]( double sqrDistanceA ) { return std::exp( -sqrDistanceA / ( 2 * deviation * deviation ) ); };
    float* value = kernelE.data();
    for( int32 row = y; row < y + width; ++row )
        for( int32 column = x; column < x + width; ++column, ++value )
        {
            const ets_Double2DVec frequency( step * ( column - half ), step * ( half - row ) );
            const ets_Double2DVec distance( frequency.x - kA.x, frequency.y - kA.y );
            *value = float( 2 * M_PI * ( bell( distance.sqrNorm() ) - bell( square + frequency.sqrNorm() ) ) );
        }
}

void egc_FrqKernel::free()
{
    kernelE.free();
    *this = egc_FrqKernel();
}

void egc_FrqKernel::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "kernel =      ", kernelE );
    f( "k =           ", kE );
    f( "sigma =       ", sigmaE );
    f( "precision =   ", precisionE );
    f( "k offset =    ", kOffsetE );
    f( "width exp =   ", widthExpE );
    f( "section =     ", sectionE );
    f( "image width = ", imageWidthE );
    f.check( kernelE.width() == sectionE.width() && kernelE.height() == sectionE.height(),
             "the kernel does not fit its section" );
}
