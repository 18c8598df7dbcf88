#include "vpf_LocalScanner.h"

#include "ebs_Fields.h"
#include "eim_Scaling.h"
#include "vpf_Feature.h"
#include "vpf_Window.h"

void vpf_LocalScanner::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =   ", patchWidthE );
    f( "patch height =  ", patchHeightE );
    f.check( patchWidthE > 0 && patchHeightE > 0, "a patch has pixels" );
}

void vpf_LocalScanner::setPatchSize( int32 widthA, int32 heightA )
{
    patchWidthE = widthA;
    patchHeightE = heightA;
}

void vpf_LocalScanner::setImage( const eim_ByteImage& imageA )
{
    eim_integrate( imageA, workE->sums, workE->squares );
    workE->walk.start( imageA.rect(), patchWidthE, patchHeightE );
}

float vpf_LocalScanner::evaluate( const vpf_Feature& featureA, float limitA ) const
{
    const ets_Int2DVec& place = position();
    const int32 width = workE->sums.width(), height = workE->sums.height(); // one more than the image has
    if( place.x >= width - patchWidthE || place.y >= height - patchHeightE )
        return -1;
    const vpf_Window window( workE->sums, workE->squares, place.x, place.y, patchWidthE, patchHeightE );
    return window.variance > limitA ? featureA.activity( window.corner, width, window.invDev() ) : -1;
}
