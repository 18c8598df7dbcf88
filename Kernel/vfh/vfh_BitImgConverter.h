#pragma once

#include "ebs_ObjectRef.h"
#include "epi_Module.h"

class egp_SpatialGraph;

// Cuts a face out between two landmarks and makes a bit image of it.
class vfh_BitImgConverter : public epi_Module
{
    K_OBJECT( vfh_BitImgConverter, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef lmRefE;    // an epi_Module that finds the landmarks first
    ebs_ObjectRef refGraphE; // an egp_SpatialGraph; where the landmarks of the face belong
    float eyeDistanceE = 0;  // in pixels
    bool warpImageE = false; // onto the reference graph, or else turned and scaled
    bool warpGraphE = true;  // onto the landmarks, if the image is not
    int32 ulcIdE = 0;        // of the landmark at the upper left corner
    int32 llcIdE = 0;        // at the opposite one
    int32 filterRadiusE = 0; // of the surroundings that pixels are compared with
    bool storeGraphE = true;
    float minEyeDistanceE = -1; // what a face must have to get a cue; -1 asks for nothing
    float minConfidenceE = -1;
};
