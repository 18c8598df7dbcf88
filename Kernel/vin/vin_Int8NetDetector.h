#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "ets_Float2DVec.h"
#include "vde_RefDistance.h"
#include "vtp_Detector.h"

class eim_ByteImage;
class ege_Cluster2D;
class ets_Float2DAlt;
class ets_Float2DMat;
class vin_Int8Image;
class vin_ImageSize;

// Measures several landmarks with one look at the face: the network gives a heat map for each, as the channels of its
// result. It sees the face upright, as large as the reference graph is.
class vin_Int8NetDetector : public vtp_Detector
{
    K_OBJECT( vin_Int8NetDetector, vtp_Detector )
    void fields( ebs_Fields& f ) override;
    bool allowMirroring() const override { return allowMirroringE; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, vtp_Detection& detectionA ) const override;

    int32 nodeCount() const { return idArrE.size(); } // the landmarks that it measures
    int32 nodeId( int32 indexA ) const { return idArrE[indexA]; }

    // Cuts out the face as the network knows it, but for another map in the plane. The cluster gets the places in the
    // sample where the landmarks are expected. The result is the map from the image.
    ets_Float2DAlt createSample( const eim_Image& imageA, const egp_SpatialGraph& graphA, const vin_ImageSize& sizeA,
                                 const ets_Float2DMat& matA, eim_ByteImage& sampleA, ege_Cluster2D& clusterA ) const;
    // A window of the sample, as the network reads it.
    static vin_Int8Image& createFImage( const eim_ByteImage& sampleA, int32 xOffsA, int32 yOffsA,
                                        const vin_ImageSize& sizeA, vin_Int8Image& fImageA );

protected:
    bool convert( const ebs_Object& objectA ); // settings under their names: an ebs_ObjectSSet

private:
    struct Measurement;
    Measurement measure( const vin_Int8Image& mapsA, int32 channelA, const ets_Float2DVec& expectedA ) const;

    ebs_String nameE;
    ebs_ObjectRef poseEstimatorE; // a vde_PoseEstimator, or none if the graph has a pose
    ebs_ObjectRef refGraphE;      // with depths
    vde_RefDistance refDistanceE; // the size of the reference graph in the sample
    ebs_ObjectRef netE;
    float oneActE = 0.6f; // what the network says where it sees a landmark, and where it does not
    float zeroActE = -0.6f;
    ebs_IntArr idArrE;        // the landmark of each channel
    ebs_ObjectArr altArrE;    // for each channel an ets_Float2DAlt from the sample to its heat map
    float inputStdDevE = 1;   // of the place where the graph has a landmark, in the heat map
    float inputActivityE = 1; // what that place counts beside what the network sees
    float precisionE = 1;     // multiplies the certainty of the measurements
    bool allowMirroringE = false;
};
