#pragma once

#include "ebs_ByteArr.h"
#include "ebs_ObjectRef.h"
#include "egc_APhSpcCueImg.h"
#include "egc_HomCueArr.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_RefDistance.h"
#include "vtr_Flow.h"

// Follows points of a face by their jets. All work is done in a small image that shows the face upright and at a fixed
// size.
class vtr_GaborFlow : public vtr_Flow
{
    K_OBJECT( vtr_GaborFlow, vtr_Flow )
    void fields( ebs_Fields& f ) override;
    void init( const eim_Image& imageA, const egp_SpatialGraph& inGraphA ) const override;
    float process( const eim_Image& imageA, egp_SpatialGraph& outGraphA ) const override;

private:
    struct State
    {
        eim_ByteImage workImage;
        ebs_ByteArr warpBuffer;
        egc_APhSpcCueImg cueImage;
        ets_Float2DAlt initAlt; // from the image to the work image
        ets_Float2DAlt alt;     // the same by now
        egp_SpatialGraph initGraph;
        egc_APhHomCueArr initJets;
        egc_APhHomCueArr jets;
        ege_Cluster2D points; // in the work image
    };
    egp_SpatialGraph workGraph( const egp_SpatialGraph& graphA ) const;
    void setWorkImage( const eim_Image& imageA, const char* signatureA ) const;
    void movePoints() const;
    float updateJets() const;

    egc_GaborParam gaborParamE;
    ebs_ObjectRef refGraphE;
    vde_RefDistance refDistanceE; // in the work image
    int32 workWidthE = 0;         // of the work image, which is square
    int32 yOffsE = 0;             // by which the face is below its middle
    ege_Cluster2D initClusterE;   // the points, in the work image
    int32 dispIterationsE = 0;
    float simThrE = 0; // that a point needs to be found again
    float confOffsetE = 0;
    ets_AltType trackTypeE = ets_RIGID;
    ebs_Cache<State> stateE;
};
