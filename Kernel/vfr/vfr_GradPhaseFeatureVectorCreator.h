#pragma once

#include "vfr_JetVectorCreator.h"

// The structure around each landmark: how far the phases of the wavelets, from the landmark to points on a circle
// around it, depart from those of plain waves.
class vfr_GradPhaseFeatureVectorCreator : public vfr_JetVectorCreator
{
    K_OBJECT( vfr_GradPhaseFeatureVectorCreator, vfr_FeatureVectorCreator )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const override;

private:
    struct Level
    {
        egc_GaborParam gaborParam;
        egc_APhSpcCueImg cueImage; // keeps its wavelets from face to face
    };
    struct Work
    {
        std::vector<Level> levels;
        ege_Cluster2D points; // a landmark and the circle around it
        egc_APhHomCueArr jets;
    };
    void prepareLevels( const eim_ByteImage& faceA ) const;
    void placePoints( const ets_Float2DVec& centerA, float radiusA, bool isMirroredA ) const;
    void appendDepartures( const egc_GaborParam& gaborParamA, int32 pointA, int32 otherA, bool isMirroredA,
                           ets_FloatVec& outVecA ) const;

    float radiusE = 0;        // in wavelengths
    int32 displacementsE = 0; // points on the circle
    bool trianglesE = false;  // also from each of them to the next one
    ebs_Cache<Work> workE;
};
