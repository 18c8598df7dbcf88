#pragma once

#include "egc_APhSpcCueImg.h"
#include "egc_HomCueArr.h"
#include "vfr_NormalizedFace.h"

// A face in a picture of its own, and the jets at its landmarks. Used again, it keeps the wavelets.
struct vfr_FaceJets
{
    egp_SpatialGraph refGraph; // the places of the landmarks there
    eim_ByteImage image;
    egc_APhHomCueArr jets; // in the order of the nodes

    void extract( const egc_GaborParam& gaborParamA, const ebs_Flags& maskA = egp_ALL );

private:
    egc_APhSpcCueImg cueImageE;
};
