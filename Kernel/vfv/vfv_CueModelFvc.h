#pragma once

#include "ege_RBFMap.h"
#include "eim_ByteImage.h"
#include "vfr_FeatureVectorCreator.h"
#include "vfv_CueModel.h"

float vfv_eyeDistance( const egp_SpatialGraph& graphA ); // in space; -1 when an eye is missing

// Describes a face by what is found at the points of a cue model.
class vfv_CueModelFvc : public vfr_FeatureVectorCreator
{
    K_OBJECT( vfv_CueModelFvc, vfr_FeatureVectorCreator )
    virtual const ebs_Object* cueModel() const { return cueModelE.get(); } // none when there is none
    virtual void setCueModel( const ebs_Object& objectA ) { cueModelE = objectA; }

protected:
    ebs_String processSignature() const; // of the class's own process()

    // The points of the cue model, or each followed by its mirror image at the plane x = xCenterA.
    ert_TmplPtr<const vfv_CueModel> points( bool isSymmetricA, float xCenterA, const ebs_String& signatureA ) const;

    ebs_ObjectRef cueModelE;  // a vfv_CueModel
    ebs_ObjectRef vectorMapE; // an ets_VectorMap for the whole vector
};

// How a model of a head lies in an image.
struct vfv_HeadFit
{
    vfv_HeadFit( const egp_SpatialGraph& headA, const egp_SpatialGraph& landmarksA );
    ets_Float2DVec place( const ets_Float3DVec& positionA ) const
    {
        return map.map( ets_xy( pose.apply( positionA ) ) );
    }
    float depth( const ets_Float3DVec& surfaceA ) const { return pose.mat.apply( surfaceA ).normalize().z; }

    ets_Float3DAlt pose;
    ege_RBFMap2D map; // brings what the pose gives to the landmarks
};

// The base of creators that fit a model of a head to the landmarks. They bring the face into a picture of its own and
// look there. The points of the cue model are told in the frame of the head: its origin is the centroid, and the eyes
// are as far apart as the eye distance says.
class vfv_HeadFvc : public vfv_CueModelFvc
{
public:
    using vfv_CueModelFvc::operator=;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;
    int32 vectorSize( int32 indexA ) const; // of the jets that a point of the cue model gives

protected:
    virtual bool isSymmetric() const { return true; }
    // Takes the face out of an image; the landmarks go with it.
    virtual void normalize( const eim_ByteImage& imageA, const egp_SpatialGraph& headA, const vfv_CueModel& pointsA,
                            egp_SpatialGraph& landmarksA, eim_ByteImage& faceA ) const = 0;
    virtual void describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                           ets_FloatVec& vecA ) const = 0; // appends to the vector

    ebs_ObjectRef refGraphE; // an egp_SpatialGraph of the head in space, with the eyes as nodes 0 and 1
    float eyeDistanceE = 50;
    bool equalizeHistogramE = true;

private:
    egp_SpatialGraph head( const ebs_String& signatureA ) const;

    ebs_Cache<eim_ByteImage> faceE;
};
