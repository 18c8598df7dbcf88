#pragma once

#include "ebs_ObjectRef.h"
#include "egc_APhSpcCueImg.h"
#include "egc_HomCueArr.h"
#include "vfr_NormalizedFace.h"

class epi_CommonDCR;

// A face in a picture of its own, and the jets at its landmarks. Used again, it keeps the wavelets.
struct vfr_FaceJets
{
    egp_SpatialGraph refGraph; // the places of the landmarks there
    eim_ByteImage image;
    egc_APhHomCueArr jets; // in the order of the nodes

    void extract( const egc_GaborParam& gaborParamA, const ebs_Flags& maskA = egp_ALL );
    void extract( const egc_GaborParam& gaborParamA, const ege_Cluster2D& pointsA ); // at other places

private:
    egc_APhSpcCueImg cueImageE;
};

// How modules take the jets at all landmarks of a carrier's face. The size of the face is that of the reference graph.
struct vfr_JetSettings
{
    void fields( ebs_Fields& f );
    void extract( const epi_CommonDCR& carrierA, vfr_FaceJets& faceA ) const;

    ebs_ObjectRef refGraph; // an egp_SpatialGraph
    float scaleFactor = 1;  // for the reference graph
    int32 workWidth = 128;
    bool equalizeHistogram = true;
    egc_GaborParam gaborParam;
    bool centerGraph = false; // not among the fields
};
