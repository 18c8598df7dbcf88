#pragma once

#include "ebs_ObjectSSet.h"
#include "vde_LocalDetector.h"
#include "vde_RefDistance.h"
#include "vlf_Feature.h"

#include <map>
#include <vector>

class ebs_IntAssoc;
class ets_Float2DAlt;
class vtp_Detection;
class vtp_Topology;

// A step of the detector below: looks for each landmark by cascades in a small area around the place where the face
// model has it, and fits the model to what they say.
class vlf_LocalTopologyLayer : public ebs_Object
{
    K_OBJECT( vlf_LocalTopologyLayer )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_LocalTopologyLayer>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    // Comes first. With mirrorPanA the features for heads that look to one side also serve for the other.
    void initFeatures( bool mirrorPanA, const ebs_IntAssoc& idAssocA ) const;

    // Moves the graph and the measurements, both in the image. Without a fit the graph stays. Returns how much was seen
    // of the landmarks.
    float process( const eim_ByteImage& imageA, const vtp_Topology& topologyA, egp_SpatialGraph& graphA,
                   vtp_Detection& detectionA ) const;

private:
    using Features = std::vector<ert_TmplPtr<vlf_Feature>>;
    void addFeature( int32 idA, vlf_Feature* featureA ) const;
    const vlf_Feature& firstFeature() const { return *featuresE->begin()->second[0]; }
    egp_SpatialGraph placeModel( const vtp_Topology& topologyA, const egp_SpatialGraph& graphA,
                                 ets_Int2DVec& sizeA ) const;
    float scan( const eim_ByteImage& sampleA, const vtp_Topology& topologyA, const egp_SpatialGraph& modelA,
                vtp_Detection& detectionA ) const;
    float scanArea( const vlf_Patch& patchA, const vlf_Feature& featureA, const ets_Float2DVec& expectedA, int32 indexA,
                    vtp_Detection& detectionA ) const;

    ebs_ObjectRef topologyFitE;
    vde_RefDistance refDistanceE; // the size of the face in the sample, whose pixels are the unit here
    int32 scanWidthE = 12;
    int32 scanHeightE = 12;
    ebs_ObjectISet featureSetE; // under the id of each landmark a feature or several
    float stageBaseE = 0.3f;    // what a place loses for each stage that it lacks
    float maxPanDevE = 360;     // between the head and the one that a feature is made for, in degrees
    float maxTiltDevE = 360;
    float inputStdDevE = 100;        // the landmark is expected where the model has it, with that deviation and
    float inputActivityE = 1;        // that mass
    float precisionE = 200;          // divides the covariances
    bool resetDetectionE = false;    // forgets all earlier measurements
    bool replaceDetectionsE = false; // forgets those of the landmarks that it looks for
    ebs_Cache<std::map<int32, Features>> featuresE;
};

// Moves the landmarks onto the face by layers of a face model, the coarse ones first. The measurements add up.
class vlf_LocalTopologyLayerDetector : public vde_LocalDetector
{
    K_OBJECT( vlf_LocalTopologyLayerDetector, vde_LocalDetector )
    void fields( ebs_Fields& f ) override;
    using vde_LocalDetector::process;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;
    void initFeatures() const; // of all layers; done before the first use

private:
    ebs_ObjectRef topologyE;
    ebs_ObjectRef idAssocE; // the names of the landmarks
    bool mirrorPanE = true;
    ebs_ObjectArr layerArrE;
    ebs_Cache<bool> hasFeaturesE;
};
