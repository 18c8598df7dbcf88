#pragma once

#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "evc_PreCue.h"

// A grey crop of a face as it is, and the landmarks in it.
class vpt_SclPreCue : public evc_PreCue
{
    K_OBJECT( vpt_SclPreCue, evc_PreCue )
    void fields( ebs_Fields& f ) override;
    int32 width() const override { return imageE.width(); }
    int32 height() const override { return imageE.height(); }
    bool hasByteImage() const override { return true; }
    void getByteImage( eim_ByteImage& imageA ) const override { imageA = imageE; }
    int32 binarySize() const override { return binarySizeE; }
    int32 id() const override { return idE; }
    bool isValid() const override { return true; }
    void getGraph( egp_SpatialGraph& graphA ) const override { graphA = graphE; }

private:
    friend class vpt_SclPreCueCreator;
    void measure(); // sets the size and the hash

    int32 idE = 0;
    eim_ByteImage imageE;
    egp_SpatialGraph graphE;
    int32 binarySizeE = 0;
    uint32 hashE = 0;
};

// Cuts the face out by means of a reference graph. A face that is less than sclThr times as large as wanted keeps its
// size. A larger one is resampled or, from a threshold of 2 on, averaged over whole blocks of pixels.
class vpt_SclPreCueCreator : public evc_PreCueCreator
{
    K_OBJECT( vpt_SclPreCueCreator, evc_PreCueCreator )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& preCueClassId() const override { return vpt_SclPreCue::record(); }
    using evc_PreCueCreator::createPreCue;
    void createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                       evc_PreCue& preCueA ) const override;

private:
    ebs_ObjectRef refGraphE;
    float refDistanceE = 0;    // between nodes 0 and 1, in pixels of the crop
    ets_Float3DVec refCenterE; // as the following, in such pixels
    float refWidthE = 0;
    float refHeightE = 0;
    float sclThrE = 0;
};

float vpt_refNodeDistance( const egp_SpatialGraph& graphA ); // between nodes 0 and 1, in space; -1 without them
