#pragma once

#include "ebs_ObjectRef.h"
#include "ets_Float2DAlt.h"
#include "evc_PreCue.h"
#include "vde_RefDistance.h"
#include "vpi_CodedImage.h"
#include "vpt_Jpv.h"

// A face in a few kilobytes: a crop of always the same scale, and the landmarks in it.
class vpt_JpvPreCue : public vpi_CodedImage<evc_PreCue, vpt_JpvParam>
{
    K_OBJECT( vpt_JpvPreCue, evc_PreCue )
    void fields( ebs_Fields& f ) override;
    int32 binarySize() const override { return binarySizeE; }
    int32 id() const override { return idE; }
    bool isValid() const override { return true; }
    void getGraph( egp_SpatialGraph& graphA ) const override;

private:
    friend class vpt_JpvPreCueCreator;
    int32 idE = 0;
    ebs_ByteArr graphDataE;
};

// Cuts the face out by means of a reference graph, whose size the distance of two nodes tells in pixels of the crop.
class vpt_JpvPreCueCreator : public evc_PreCueCreator
{
    K_OBJECT( vpt_JpvPreCueCreator, evc_PreCueCreator )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& preCueClassId() const override { return vpt_JpvPreCue::record(); }
    using evc_PreCueCreator::createPreCue;
    void createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                       evc_PreCue& preCueA ) const override;

private:
    ets_Float3DAlt fit( const egp_SpatialGraph& graphA, const char* signatureA ) const;

    ebs_ObjectRef refGraphE;
    bool uprightE = false; // turns the face upright
    bool allowColorE = true;
    vde_RefDistance refDistanceE{ 0, 1, 60 };
    ets_Float3DVec refCenterE{ 0, -24, 12 }; // of the crop, from the centroid of the graph
    float refWidthE = 200;                   // of an upright face
    float refHeightE = 240;
    vpi_CodingParam<vpt_JpvParam> codingE;
};
