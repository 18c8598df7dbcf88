/*
 * Multiplies and stores images whose pixels are a magnitude and a phase, on top of the typed image
 * template instantiated here.
 */
#include "eim_AbsPhaseImage.h"

#include "eim_TypedImage.hpp"

template class eim_TypedImage<ebs_AbsPhase>;

void eim_AbsPhaseImage::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    pixels( f, true );
}

eim_Image& eim_AbsPhaseImage::operator*=( const eim_Image& imageA )
{
    const auto product = []( const ebs_AbsPhase& a, const auto& pixel )
    {
        const auto b = eim_pixel<ebs_AbsPhase>( pixel );
        // Magnitudes multiply and phases add: (2, 0.5) times (3, 0.25) gives (6, 0.75). The sum is
        // not wrapped here.
        return ebs_AbsPhase( a.magnitude * b.magnitude, a.phase + b.phase );
    };
    if( !eim_combine( *this, imageA, "operator*=", product ) )
        eim_refuseOperand<ebs_AbsPhase>( "operator*=", "multiply with" );
    return *this;
}
