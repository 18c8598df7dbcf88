#pragma once

#include "vde_RefDistance.h"
#include "vfv_CueModelFvc.h"
#include "vfv_Gabor.h"
#include "vfv_Sampling.h"

// The base of creators that transform the image first and then look at the points of a cue model, without a pose. A
// point tells its place in the transformed image, or in the plane of a reference graph, which is mapped onto the
// landmarks. There it is looked at through Gabor wavelets, or as a patch.
class vfv_ImageTrafoFvc : public vfv_CueModelFvc
{
public:
    using vfv_CueModelFvc::operator=;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

protected:
    virtual bool isMapped() const = 0;
    virtual bool takesPatches() const = 0;
    void blockFields( ebs_Fields& f );

    ebs_ObjectRef imageTrafoE;     // a vde_ImageTrafo, or none
    ebs_ObjectRef refGraphE;       // an egp_SpatialGraph
    vde_RefDistance refDistanceE;  // its size
    int32 originIdE = -1;          // the node that becomes its origin; none below 0
    bool isSymmetricE = false;     // each point is looked at together with its mirror image
    ebs_ObjectRef localImgVecMapE; // an eim_ImageVecMap for patches, or none
    ebs_ObjectRef localVectorMapE; // an ets_VectorMap for the vector of each point, or none
    ebs_ObjectRef confMapE;        // an ets_ScalarMap, or none

private:
    ege_RBFMap2D mapOnto( const egp_SpatialGraph& graphA, const ebs_String& signatureA ) const;
    void sample( const vfv_CueInfo& infoA, const ets_Float2DVec& placeA, const eim_ByteImage& imageA,
                 ets_FloatVec& vecA ) const;

    struct Work
    {
        eim_ByteImage image;
        egp_SpatialGraph graph;
        vfv_Patch patch;
    };
    ebs_Cache<Work> workE;
    vfv_Gabor gaborE;
};

class vfv_ImageTrafoFixedPatchFvc : public vfv_ImageTrafoFvc
{
    K_OBJECT( vfv_ImageTrafoFixedPatchFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override;

protected:
    bool isMapped() const override { return false; }
    bool takesPatches() const override { return true; }
};

class vfv_ImageTrafoFixedGaborFvc : public vfv_ImageTrafoFvc
{
    K_OBJECT( vfv_ImageTrafoFixedGaborFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override { blockFields( f ); }

protected:
    bool isMapped() const override { return false; }
    bool takesPatches() const override { return false; }
};

class vfv_ImageTrafoMappedPatchFvc : public vfv_ImageTrafoFvc
{
    K_OBJECT( vfv_ImageTrafoMappedPatchFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override { blockFields( f ); }

protected:
    bool isMapped() const override { return true; }
    bool takesPatches() const override { return true; }
};

class vfv_ImageTrafoMappedGaborFvc : public vfv_ImageTrafoFvc
{
    K_OBJECT( vfv_ImageTrafoMappedGaborFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override { blockFields( f ); }

protected:
    bool isMapped() const override { return true; }
    bool takesPatches() const override { return false; }
};

// Hands the transformed image and its landmarks to another creator, whose cue model is its own.
class vfv_ImageTrafoCueModelFvc : public vfv_CueModelFvc
{
    K_OBJECT( vfv_ImageTrafoCueModelFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;
    const ebs_Object* cueModel() const override { return cueModelFvc().cueModel(); }
    void setCueModel( const ebs_Object& objectA ) override { cueModelFvc().setCueModel( objectA ); }
    const vfv_CueModelFvc& cueModelFvc() const;
    vfv_CueModelFvc& cueModelFvc();

private:
    ebs_ObjectRef imageTrafoE; // a vde_ImageTrafo, or none
    ebs_ObjectRef fvcE;        // a vcv_FeatureVectorCreator
};
