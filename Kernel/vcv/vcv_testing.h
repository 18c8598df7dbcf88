#pragma once

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_SegmLCByteImage.h"
#include "epi_testing.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "evc_FloatCue.h"
#include "evc_PreCue.h"
#include "vcv_CueCreator.h"
#include "vcv_FeatureVectorCreator.h"
#include "vcv_lib.h"

// Parts of converters for tests. exb_initLib() starts their library, and that of the modules for tests.

// A cue that tells what it was made from: the width of the image, its planes and the first landmark.
class exb_CueCreator : public vcv_CueCreator
{
    K_OBJECT( exb_CueCreator, vcv_CueCreator )
    void fields( ebs_Fields& ) override {}
    const ebs_ClassId& cueClassId() const override { return evc_FloatCue::record(); }
    const ebs_ClassId& imageClassId() const override { return eim_SegmLCByteImage::record(); }
    int32 templateId() const override { return 7; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, float scoreA, evc_Cue& cueA ) const override
    {
        const float planes = ebs_as<eim_SegmLCByteImage>( &imageA ) ? 2 : 1;
        dynamic_cast<evc_FloatCue&>( cueA ).floatVec =
            ebs_testing::arrOf<ets_FloatVec>( { float( imageA.width() ), planes, graphA.node( 0 ).position.x } );
        return scoreA;
    }
};

// Keeps all as it is.
class exb_PreCue : public evc_PreCue
{
    K_OBJECT( exb_PreCue, evc_PreCue )
    int32 width() const override { return luminance.width(); }
    int32 height() const override { return luminance.height(); }
    int32 binarySize() const override { return 0; }
    int32 id() const override { return idE; }
    bool hasByteImage() const override { return true; }
    void getByteImage( eim_ByteImage& imageA ) const override { imageA = luminance; }
    bool hasUVByteImage() const override { return chrominance.size(); }
    void getUVByteImage( eim_UVByteImage& imageA ) const override { imageA = chrominance; }
    void getGraph( egp_SpatialGraph& graphA ) const override { graphA = graph; }

    eim_ByteImage luminance;
    eim_UVByteImage chrominance;
    egp_SpatialGraph graph;
    int32 idE = 0;
};

class exb_PreCueCreator : public evc_PreCueCreator
{
    K_OBJECT( exb_PreCueCreator, evc_PreCueCreator )
    void fields( ebs_Fields& ) override {}
    const ebs_ClassId& preCueClassId() const override { return exb_PreCue::record(); }
    void createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                       evc_PreCue& preCueA ) const override
    {
        auto& preCue = dynamic_cast<exb_PreCue&>( preCueA );
        preCue.luminance = imageA;
        if( const auto* const planes = ebs_as<eim_SegmLCByteImage>( &imageA ) )
            preCue.chrominance = *planes->uvPlane();
        preCue.graph = graphA;
        preCue.idE = idA;
    }
};

// A vector of one element, which is also its quality.
class exb_Vector : public vcv_FeatureVectorCreator
{
    K_OBJECT( exb_Vector, vcv_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override { f( "value = ", valueE ); }
    float process( const eim_Image&, const egp_SpatialGraph&, ets_FloatVec& outVecA ) const override
    {
        outVecA = ebs_testing::arrOf<ets_FloatVec>( { valueE } );
        return valueE;
    }

private:
    float valueE = 0;
};

class exb_Half : public ets_ScalarOperator
{
    K_OBJECT( exb_Half, ets_ScalarOperator )
    void fields( ebs_Fields& ) override {}
    float map( float valA ) const override { return valA / 2; }
};

#define EXB_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exb_CueCreator, vcv_CueCreator )                                                                       \
    K_CLASS( 2, exb_PreCue, evc_PreCue )                                                                               \
    K_CLASS( 3, exb_PreCueCreator, evc_PreCueCreator )                                                                 \
    K_CLASS( 4, exb_Vector, vcv_FeatureVectorCreator )                                                                 \
    K_CLASS( 5, exb_Half, ets_ScalarOperator )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

inline void exb_initLib()
{
    vcv_initLib();
    exa_initLib();
    exb_registerLib();
}
