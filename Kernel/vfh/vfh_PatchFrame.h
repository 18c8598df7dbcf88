#pragma once

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "epi_Module.h"

// How a face comes to lie before patches are cut around its landmarks. Members are as model data tell them.
struct vfh_PatchFrame
{
    // Takes the face of a carrier out of its picture and tells where its landmarks are then.
    ege_Cluster2D align( const epi_CommonDCR& carrierA, eim_ByteImage& faceA, const char* signatureA ) const;

    ebs_ObjectRef refGraph; // an egp_SpatialGraph; where the landmarks of the face belong
    float eyeDistance = 0;  // in pixels
    int32 patchWidth = 0;
    int32 patchBit = -1;   // the group of the landmarks that get a patch; -1 for all
    bool isWarped = false; // onto the reference graph, or else turned and scaled
};
