/*
 * Takes a picture to its spectrum and back to one small response for each wavelet. init() builds a
 * kernel per wavelet for one picture width; createFrqImage() then transforms a picture of that
 * width, and filter() cuts a kernel's section out of the spectrum, weights it and transforms it
 * back. The section lives in workE, so each call of filter() overwrites that of the call before.
 */
#include "egc_FrqTrafo.h"

#include "egc_GaborParam.h"
#include "egc_Math.h"
#include "egc_notStored.h"

void egc_FrqTrafo::init( const egc_GaborParam& gaborParamA, int32 widthA )
{
    // If a step below raises, width() stays 0, so egc_SpectralTrf::transform() finds a different
    // width and calls init() again.
    widthE = 0; // until there are all kernels
    kernelsE.resize( gaborParamA.size() );
    int64 bytes = 0;
    for( int32 i = 0; i < gaborParamA.size(); ++i )
    {
        kernelsE[i].init( gaborParamA.kArr()[i], gaborParamA.sigmaArr()[i], gaborParamA.precisionArr()[i], widthA );
        egc_checkTrafo( bytes += int64( sizeof( ebs_AbsPhase ) ) * kernelsE[i].kernel().size() ); // with its response
    }
    widthE = widthA;
}

void egc_FrqTrafo::createFrqImage( const eim_Image& inImageA, eim_ComplexImage& frqImageA ) const
{
    if( inImageA.width() != widthE )
        ert_raiseError( "void egc_FrqTrafo::createFrqImage( const eim_Image& inImageA, eim_ComplexImage& frqImageA ) "
                        "const: inImageA.width() %i differs from initilaized width %i",
                        inImageA.width(), widthE );
    workE->ffts[widthE > 0 ? egc_log2( widthE ) : 0].forward( inImageA, frqImageA );
}

void egc_FrqTrafo::filter( int32 kernelIndexA, const eim_ComplexImage& frqImageA, eim_Image& outImageA ) const
{
    const egc_FrqKernel& kernel = kernelsE[kernelIndexA];
    eim_ComplexImage& section = workE->section;
    section.copy( frqImageA, kernel.section() );
    std::transform( section.begin(), section.end(), kernel.kernel().begin(), section.begin(),
                    []( const ebs_Complex& valueA, float factorA )
                    { return ebs_Complex( valueA.re * factorA, valueA.im * factorA ); } );
    // The inverse has the width of the section, so a section of 8 gives a response of 8 by 8
    // pixels.
    workE->ffts[kernel.widthExp()].inverse( section, outImageA );
}

void egc_FrqTrafo::fields( ebs_Fields& f )
{
    egc_notStored( f, record(), true );
}
