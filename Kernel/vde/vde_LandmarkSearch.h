#pragma once

#include "ebs_BoolArr.h"
#include "ebs_ByteArr.h"
#include "ebs_ObjectRef.h"
#include "ebs_StringList.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "ets_IntRect.h"

// What all landmark detectors have in common. They know the landmarks of an upright face, get a rough graph of a face
// in an image, and look for each landmark around the place where that graph suggests it:
//
//     search.open( model, image, inGraph, reach );
//     ... look in search.window around each of search.predicted; set search.found, activities and isFound
//     search.close( model, inGraph, outGraph, signature );

struct vde_LandmarkModel
{
    ebs_ObjectRef refGraph;      // an egp_SpatialGraph
    ege_Cluster2D scanPositions; // the landmarks to look for, where they are in it
    bool interpolatedWarping = true;
    float warpScaleThreshold = 2; // see eim_filterWarp()
    bool resetUndetectedPositions = false;
    bool keepInputNodes = false;
    ebs_ObjectRef shapeMap; // an egp_SpatialMap, or none
};

// A parse error unless it is a size for the places around a landmark that are tried: models take a dozen pixels a side,
// and each of them costs time.
void vde_checkScan( ebs_Fields& f, int32 widthA, int32 heightA );

class vde_LandmarkSearch
{
public:
    // Cuts out of the image a window that is upright as the model is. Around each predicted place it holds all patches
    // that the search looks at, which reach so far from there.
    void open( const vde_LandmarkModel& modelA, const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
               const ets_Float2DVec& reachA );
    ets_IntRect region( int32 indexA ) const; // of these patches

    // The landmarks that moved in another way than the rest, by more than the distance; none if that is not above 0.
    ebs_IntArr outliers( float distanceA ) const;

    // Sets isFound where the activity alone tells it: from 0 on. Outliers get the activity -1.
    void findByActivity( float outlierDistanceA );

    // Moves the model by the landmarks found, at least by the better half of all, and back into the image.
    void close( const vde_LandmarkModel& modelA, const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA,
                const char* signatureA );

    // The pose of the heads that the model knows, rolled as the face in the image is. After close().
    ets_Float3DMat pose( const vde_LandmarkModel& modelA, const ets_Float3DVec& modelPoseA ) const;

    eim_ByteImage window;
    ege_Cluster2D predicted; // in the window, as found
    ege_Cluster2D found;
    ebs_FloatArr activities;
    ebs_BoolArr isFound;

private:
    ets_Float2DVec reachE;
    egp_SpatialGraph graphE; // the model, as moved so far
    ets_Float2DAlt altE;     // from the image into the window
    ege_RBFMap2D mapE;
    ebs_ByteArr warpBufferE;
};

// The share of landmarks with an activity of 0 and more, a little less the weaker they are; 0 without landmarks.
float vde_foundRatio( const ebs_FloatArr& activitiesA );

// The landmarks in text: a line for each, with its words in the lists and its position.
void vde_landmarkLines( ebs_Fields& f, ege_Cluster2D& positionsA, std::initializer_list<ebs_StringList*> listsA );

// Drops the landmarks that models mark by the tag "-", with their features, of which there may be several levels.
void vde_pruneLandmarks( const ebs_StringList& featureTagsA, ege_Cluster2D& positionsA, ebs_ObjectRef& featureArrA,
                         std::initializer_list<ebs_StringList*> listsA );
