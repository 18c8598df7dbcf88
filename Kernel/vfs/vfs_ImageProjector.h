#pragma once

#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"
#include "ets_FloatVec.h"

class eim_ByteImage;

// Makes a feature vector of a face: a patch of the image, in which the landmarks have the places of a model graph, goes
// as a normalised vector through a map.
class vfs_ImageProjector : public ebs_Object
{
    K_OBJECT( vfs_ImageProjector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfs_ImageProjector>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void project( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const;

private:
    int32 widthE = 64;
    int32 heightE = 64;
    egp_SpatialGraph graphE;         // in the patch
    ebs_ObjectRef vectorMapE;        // an ets_VectorMap
    bool normalizeLandmarksE = true; // each one comes to its place; else all together as well as they can
};

ets_FloatVec vfs_normalizedImageVec( const eim_ByteImage& imageA ); // mean 0, length 1; zeros when all pixels are equal
