#pragma once

// How recognition brings a face into a picture of its own. A reference graph tells where the landmarks belong there: it
// is scaled and moved first, and then the face goes to it.

#include "ege_RBFMap.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"

const eim_ByteImage& vfr_byteImage( const eim_Image& imageA, const char* signatureA ); // refuses any other kind

// Selects the nodes with a group bit, which is 0 to 31; -1 selects them all.
uint32 vfr_groupMask( int32 bitA );

// About its centroid: by a factor, or until the eyes are that far apart. Without two of them, signatureA fails.
void vfr_scaleGraph( egp_SpatialGraph& refGraphA, float factorA );
void vfr_scaleToEyes( egp_SpatialGraph& refGraphA, float eyeDistanceA, const char* signatureA );
void vfr_centerGraph( egp_SpatialGraph& refGraphA, int64 widthA, int64 heightA ); // in a picture of that size

// Moves the reference graph onto the landmarks of a face, as the map that is returned brings them near it: turned and
// scaled, not bent.
ets_Float2DAlt vfr_fitGraph( egp_SpatialGraph& refGraphA, const egp_SpatialGraph& graphA,
                             ege_RBFType rbfTypeA = ege_RBF_LINEAR );

// Takes a face out of a picture, at a size of 1 to 32768 a side. Either each landmark is warped to its place in the
// reference graph, or the face keeps its shape and the reference graph goes to the landmarks as above.
void vfr_normalizeFace( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA, bool isWarpedA, int64 widthA,
                        int64 heightA, egp_SpatialGraph& refGraphA, eim_ByteImage& faceA,
                        ege_RBFType rbfTypeA = ege_RBF_LINEAR );

void vfr_toneDownBackground( eim_ByteImage& faceA, const egp_SpatialGraph& refGraphA ); // outside of the landmarks
void vfr_equalizeFace( eim_ByteImage& faceA, const egp_SpatialGraph& refGraphA ); // as the greys are found among them
