#pragma once

#include "ebs_ObjectRef.h"
#include "ets_Float3DVec.h"
#include "vde_ImageTrafo.h"
#include "vde_RefDistance.h"

// Draws the face of an image anew in one pose, size and place. The landmarks of the result are those of the mesh.
class vtp_RenderImageTrafo : public vde_ImageTrafo
{
    K_OBJECT( vtp_RenderImageTrafo, vde_ImageTrafo )
    void fields( ebs_Fields& f ) override;
    bool handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA,
                  egp_SpatialGraph& outGraphA ) const override;

    ebs_ObjectRef refMesh;    // a vtp_Mesh with the landmarks of the graph
    ebs_ObjectRef targetMesh; // what is drawn, if not that one: its vertices are the same
    bool warpTargetMesh = true;
    vde_RefDistance targetDistance;
    ets_Float3DVec targetPose;   // in degrees
    ets_Float2DVec targetOffset; // of the face from the middle of the image
    int32 width = 0;
    int32 height = 0;
    ebs_ObjectRef renderer;
    float mirrorLightLimit = -1; // the light from the side, and the pan in degrees, from which on the renderer mirrors
    float mirrorPanLimit = -1;   // the texture; off when not above 0

private:
    bool isMirrored( const class vtp_Model& faceA, const egp_SpatialGraph& graphA ) const;
};
