#include "vfr_NormalizedFace.h"

#include "egp_GraphFit.h"
#include "eim_checkSide.h"
#include "eim_HistEqualization.h"
#include "eim_ToneDownBckSpp.h"
#include "vfr_Image.h"

const eim_ByteImage& vfr_byteImage( const eim_Image& imageA, const char* signatureA )
{
    const auto* const image = ebs_as<eim_ByteImage>( &imageA );
    if( !image )
        ert_raiseError( "%s:\nimageA must be eim_ByteImage", signatureA );
    return *image;
}

uint32 vfr_groupMask( int32 bitA )
{
    return bitA == -1 ? egp_ALL : bitA >= 0 && bitA < 32 ? 1u << bitA : 0;
}

void vfr_scaleGraph( egp_SpatialGraph& refGraphA, float factorA )
{
    refGraphA.scale( factorA, refGraphA.centroid(), refGraphA );
}

void vfr_scaleToEyes( egp_SpatialGraph& refGraphA, float eyeDistanceA, const char* signatureA )
{
    const float distance = vfr_eyeDistance( refGraphA );
    if( !( distance > 0 ) )
        ert_raiseError( "%s:\nreference graph has no eye nodes", signatureA );
    vfr_scaleGraph( refGraphA, eyeDistanceA / distance );
}

void vfr_centerGraph( egp_SpatialGraph& refGraphA, int64 widthA, int64 heightA )
{
    const ets_Float3DVec center( float( widthA / 2 ), float( heightA / 2 ), 0 );
    refGraphA.translate( ets_float3DVecDiff( center, refGraphA.centroid() ) );
}

ets_Float2DAlt vfr_fitGraph( egp_SpatialGraph& refGraphA, const egp_SpatialGraph& graphA, ege_RBFType rbfTypeA )
{
    const ets_Float2DAlt alt = egp_alt2D( graphA, refGraphA, ets_RIGID_MIRROR );
    egp_SpatialGraph mapped = graphA;
    mapped.map( alt );
    refGraphA.map( egp_rbfMap2D( refGraphA, mapped, ets_RIGID_MIRROR, rbfTypeA ) );
    return alt;
}

void vfr_normalizeFace( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA, bool isWarpedA, int64 widthA,
                        int64 heightA, egp_SpatialGraph& refGraphA, eim_ByteImage& faceA, ege_RBFType rbfTypeA )
{
    eim_checkSize( "vfr_normalizeFace", widthA, heightA );
    const int32 width = int32( widthA ), height = int32( heightA );
    if( isWarpedA )
        faceA.warp( imageA, egp_rbfMap2D( refGraphA, graphA, ets_RIGID_MIRROR, ege_RBF_LINEAR ), width, height );
    else
        faceA.warp( imageA, vfr_fitGraph( refGraphA, graphA, rbfTypeA ), width, height );
}

void vfr_toneDownBackground( eim_ByteImage& faceA, const egp_SpatialGraph& refGraphA )
{
    eim_ToneDownBckSpp().suppress( faceA, ets_IntPolygon( refGraphA.convexHull() ) );
}

void vfr_equalizeFace( eim_ByteImage& faceA, const egp_SpatialGraph& refGraphA )
{
    eim_HistEqualization().process( faceA, ets_IntRect( refGraphA.boundingBox() ), faceA );
}
