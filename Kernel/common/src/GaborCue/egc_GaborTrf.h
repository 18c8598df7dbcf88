#pragma once

#include "egc_FrqTrafo.h"
#include "egc_GaborParam.h"
#include "evc_CueImage.h"

// What the transforms into cue images of Gabor wavelets have in common.
class egc_GaborTrf : public evc_Trafo
{
public:
    using evc_Trafo::operator=;
    bool operator==( const ebs_Object& objectA ) const override;
    bool isEquivalent( const evc_Trafo& trafoA ) const override { return *this == trafoA; }

    const egc_GaborParam& gaborParam() const { return gaborParamE; }
    void setGaborParam( const egc_GaborParam& gaborParamA );

protected:
    virtual int32 preparedWidth() const { return 0; } // of the pictures that it is ready for; 0 if there were none
    void trfFields( ebs_Fields& f );

    // The cue image as one of the class that is filled. The text is that of the first parameter of transform().
    template<class CueImage>
    CueImage& checked( evc_CueImage& cueImageA, const char* imageParameterA ) const
    {
        auto* const cueImage = ebs_as<CueImage>( &cueImageA );
        if( !cueImage )
            refuse( cueImageA, imageParameterA );
        return *cueImage;
    }

private:
    [[noreturn]] void refuse( const evc_CueImage& cueImageA, const char* imageParameterA ) const;

    egc_GaborParam gaborParamE;
};

// Those that go by the spectrum. They build their kernels for the first picture of a width.
template<class CueImage>
class egc_SpectralTrf : public egc_GaborTrf
{
public:
    using egc_GaborTrf::operator=;
    const ebs_ClassId& cueImageClassId() const override { return CueImage::record(); }
    evc_CueImage& transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const override
    {
        auto& cueImage = checked<CueImage>( outCueImageA, "const eim_Image& imageA" );
        auto& [trafo, spectrum] = *workE;
        if( trafo.width() != imageA.width() )
            trafo.init( gaborParam(), imageA.width() );
        trafo.createFrqImage( imageA, spectrum );
        cueImage.create( gaborParam(), trafo, spectrum );
        return outCueImageA;
    }

protected:
    int32 preparedWidth() const override { return workE->trafo.width(); }

private:
    struct Work
    {
        egc_FrqTrafo trafo;
        eim_ComplexImage spectrum;
    };
    ebs_Cache<Work> workE;
};
