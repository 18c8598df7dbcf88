#pragma once

#include "egc_GaborTrf.h"
#include "egc_JetCue.h"
#include "eim_AbsPhaseImage.h"

// Keeps the responses as small as they come from the spectrum and interpolates when a jet is asked for; all calls give
// the same jet object. Pictures are square and continue on their opposite side.
template<class Image, class Cue>
class egc_PyrCueImg : public evc_CueImage
{
public:
    using evc_CueImage::operator=;

    void init( int32 widthA, int32 heightA, const egc_GaborParam& gaborParamA ); // the parameters must be sorted
    void create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA, const eim_ComplexImage& spectrumA );

    int32 width() const override { return widthE; }
    int32 height() const override { return heightE; }
    bool acceptsCueClass( const ebs_ClassId& classIdA ) const override { return classIdA.isKindOf( Cue::record() ); }

protected:
    // The jet at a position in 256ths of a pixel. The function gives an element of it from what surrounds the place in
    // the response of a wavelet.
    template<class Blend>
    const Cue& assemble( int32 xA, int32 yA, const Blend& blendA ) const;
    void imageFields( ebs_Fields& f );

    int32 widthE = 0;
    int32 heightE = 0;
    egc_GaborParam gaborParamE;
    std::vector<Image> imagesE; // the response of each wavelet

private:
    ebs_Cache<Cue> cueE;
};

class egc_APhPyrCueImg : public egc_PyrCueImg<eim_AbsPhaseImage, egc_APhCue>
{
    K_OBJECT( egc_APhPyrCueImg, evc_CueImage )
    void fields( ebs_Fields& f ) override;
    void create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA, const eim_ComplexImage& spectrumA );
    const ebs_ClassId& collectionClassId() const override;
    const egc_APhCue& cue( float xA, float yA ) const override; // at the nearest pixel
    evc_CueCollection& extractCues( const ege_Cluster2D& clusterA,
                                    evc_CueCollection& outCueCollectionA ) const override; // not implemented

private:
    ets_Float2DVecArr kOffsetArrE; // the waves that the responses came without
};

class egc_AbsPyrCueImg : public egc_PyrCueImg<eim_FloatImage, egc_AbsCue>
{
    K_OBJECT( egc_AbsPyrCueImg, evc_CueImage )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& collectionClassId() const override;
    bool subPixelPrecision() const override { return subPixelPrecisionE; }
    void setSubPixelPrecision( bool subPixelPrecisionA ) { subPixelPrecisionE = subPixelPrecisionA; }
    const egc_AbsCue& cue( float xA, float yA ) const override;
    const egc_AbsCue& cue( const ets_Float2DVec& vecA ) const { return cue( vecA.x, vecA.y ); }
    evc_CueCollection& extractCues( const ege_Cluster2D& clusterA,
                                    evc_CueCollection& outCueCollectionA ) const override;

private:
    bool subPixelPrecisionE = false;
};

class egc_APhPyrTrf : public egc_SpectralTrf<egc_APhPyrCueImg>
{
    K_OBJECT( egc_APhPyrTrf, evc_Trafo )
    void fields( ebs_Fields& f ) override;
};

class egc_AbsPyrTrf : public egc_SpectralTrf<egc_AbsPyrCueImg>
{
    K_OBJECT( egc_AbsPyrTrf, evc_Trafo )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void setSubPixelPrecision( bool subPixelPrecisionA ) { subPixelPrecisionE = subPixelPrecisionA; }
    evc_CueImage& transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const override;

private:
    bool subPixelPrecisionE = false; // of the cue images
};
