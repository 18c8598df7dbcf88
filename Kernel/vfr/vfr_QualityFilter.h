#pragma once

#include "egc_FFT2D.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "epi_Module.h"

// Measures how fit a face is to be recognised: sharp, and not overexposed. The carrier stays as it is; the results are
// asked for here, and are those of the last run.
class vfr_QualityFilter : public epi_Module
{
    K_OBJECT( vfr_QualityFilter, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { refGraphE.collectivate(); }
    void resetState() override { bandMaskE.clear(); }

    float quality() const { return resultE->quality; }               // the frequency ratio for its contrast
    float frequencyRatio() const { return resultE->frequencyRatio; } // middle frequencies to all others

    // Within the face in the picture.
    const ebs_IntArr& histogram() const { return resultE->histogram; }
    int32 minimum() const { return resultE->minimum; }
    int32 maximum() const { return resultE->maximum; }
    int32 rangeBits() const { return resultE->rangeBits; }         // of the difference between them
    int32 greyLevelBits() const { return resultE->greyLevelBits; } // of the number of grey levels that are no noise

    // Within the face as the reference graph normalises it.
    const eim_ByteImage& workImage() const { return resultE->workImage; }
    float featureMean() const { return resultE->featureMean; } // of the pixels around the selected nodes
    float featureVariance() const { return resultE->featureVariance; }
    int32 saturatedPixels() const { return resultE->saturatedPixels; }

    bool saturated() const { return resultE->saturated; }
    const ebs_IntArr& nodeFlags() const { return resultE->nodeFlags; } // 1 where the face is not saturated

    // Only on request: the reference graph fitted to the normalised face, and the usable pixels of the picture as 1.
    const egp_SpatialGraph& outputGraph() const { return resultE->outputGraph; }
    const eim_ByteImage& mask() const { return resultE->mask; }

protected:
    void inProcess() const override;

private:
    struct Result
    {
        eim_ByteImage workImage;
        ebs_IntArr histogram;
        int32 minimum = 255;
        int32 maximum = 0;
        int32 greyLevelBits = 0;
        float featureMean = 0;
        float featureVariance = 0;
        int32 rangeBits = 0;
        int32 saturatedPixels = 0;
        bool saturated = false;
        float frequencyRatio = 0;
        float quality = 0;
        ebs_IntArr nodeFlags;
        egp_SpatialGraph outputGraph;
        eim_ByteImage mask;
    };
    const eim_ByteImage& bandMask() const;
    void measureRange( const eim_ByteImage& imageA, const ets_FloatPolygon& faceA ) const;
    void measureContrast( const egp_SpatialGraph& refGraphA ) const;
    void measureSpectrum( const ets_FloatPolygon& faceA ) const;
    void findSaturation( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA, int32 nodeCountA ) const;
    void fillMask( const eim_ByteImage& imageA, const ets_FloatPolygon& faceA ) const;
    int32 brightestUsable() const { return resultE->maximum - saturationRangeE; }

    ebs_ObjectRef refGraphE;
    float scaleFactorE = 1.3f;
    int32 workWidthE = 128;
    int32 lowFrequencyBandE = 0;
    int32 middleFrequencyBandE = 20;
    int32 highFrequencyBandE = 60;
    int32 saturationRangeE = 10;
    ebs_IntArr featureNodesE; // 1 for those that the contrast is measured at
    int32 saturationIntensityThresholdE = 200;
    int32 saturationAreaThresholdE = 20;
    bool outputsFurtherInfoE = false;

    ebs_Cache<eim_ByteImage> bandMaskE;
    egc_FFT2D fftE;
    ebs_State<Result> resultE;
};
