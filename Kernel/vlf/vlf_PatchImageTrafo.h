#pragma once

#include "ebs_ByteArr.h"
#include "ebs_Cache.h"
#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "ets_Float2DVec.h"
#include "vde_ImageTrafo.h"
#include "vde_RefDistance.h"

// Cuts a face out of an image so that its landmarks come to lie where a model has them, in a patch of fixed size.
class vlf_PatchImageTrafo : public vde_ImageTrafo
{
    K_OBJECT( vlf_PatchImageTrafo, vde_ImageTrafo )
    vlf_PatchImageTrafo() = default;
    vlf_PatchImageTrafo( const ebs_ObjectRef& refGraphA, bool fullWarpA, int32 widthA, int32 heightA,
                         const vde_RefDistance& refDistanceA, const ets_Float2DVec& offsetA )
        : refGraphE( refGraphA ), fullWarpE( fullWarpA ), widthE( widthA ), heightE( heightA ),
          refDistanceE( refDistanceA ), offsetE( offsetA )
    {
    }
    void fields( ebs_Fields& f ) override;
    bool handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA,
                  egp_SpatialGraph& outGraphA ) const override;
    void flipGraph( egp_SpatialGraph& graphA ) const; // exchanges left and right: the names and the pose

private:
    struct Work
    {
        ebs_ByteArr filterBuffer;
        eim_ByteImage preWarp;
    };
    egp_SpatialGraph reference() const;
    // Moves the graph with the image.
    void cut( const eim_Image& inImageA, egp_SpatialGraph& graphA, eim_Image& outImageA ) const;
    void warpFully( const eim_ByteImage& inImageA, egp_SpatialGraph& graphA, eim_ByteImage& outImageA,
                    const egp_SpatialGraph& refA, const ets_Float3DMat& turnA, float scaleA, const ets_Int2DVec& sizeA,
                    const ets_Float3DVec& centerA ) const;

    ebs_ObjectRef refGraphE;
    ets_Float3DVec poseVecE;          // by which the reference is turned
    ebs_ObjectRef nodeIdMapE;         // an ebs_IntArr: a left node, its right one, the next left one
    bool enforcePositivePanE = false; // all faces look to the same side
    bool depthFitE = true;            // turns the reference as the head is turned
    bool fullWarpE = false;           // carries each landmark to its place, which bends the face
    int32 widthE = -1;                // -1: as large as the output image is already
    int32 heightE = -1;
    vde_RefDistance refDistanceE; // in the patch
    ets_Float2DVec offsetE;       // of the reference from the middle of the patch
    bool histEqualizationE = false;
    ebs_State<Work> workE;
};
