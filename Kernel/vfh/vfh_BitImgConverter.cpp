/*
 * Makes a bit cue of the face in the main image. Once the landmarks are found, a copy of the
 * reference graph is fitted or not, scaled to the eye distance and shifted, and two of its nodes
 * bound the section that is warped out of the image. The corners have to be read after the
 * scaling, since they decide the size in pixels.
 */
#include "vfh_BitImgConverter.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_ByteImage.h"
#include "eim_checkSide.h"
#include "vfh_BitImgCue.h"
#include "vfr_ModuleParts.h"
#include "vfr_NormalizedFace.h"

static const char* const signature = "void vfh_BitImgConverter::inProcess() const";

void vfh_BitImgConverter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    // Version 100 has neither of the last two fields and 101 lacks the last one; a converter read
    // from those keeps their default of -1.
    const int32 version = f.version( record(), 102 );
    f( "lm ref =        ", lmRefE );
    f( "ref graph =     ", refGraphE );
    f( "eye distance =  ", eyeDistanceE );
    f( "warp image =    ", warpImageE );
    f( "warp graph =    ", warpGraphE );
    f( "ulc id =        ", ulcIdE );
    f( "llc id =        ", llcIdE );
    f( "filter radius = ", filterRadiusE );
    f( "store graph = ", storeGraphE );
    if( version > 100 )
        f( "min eye distance = ", minEyeDistanceE );
    if( version > 101 )
        f( "min confidence = ", minConfidenceE );
}

static ets_Float3DVec cornerOf( const egp_SpatialGraph& graphA, int32 idA )
{
    const int32 index = graphA.nodeIndex( idA );
    if( index < 0 )
        ert_raiseError( "%s:\nreference graph has no node with id %i", signature, idA );
    return graphA.node( index ).position;
}

void vfh_BitImgConverter::inProcess() const
{
    vfr_findLandmarks( dcr(), lmRefE, signature );
    if( !vfr_isWorthCue( dcr(), minEyeDistanceE, minConfidenceE ) )
        return;
    const auto& image = dcr().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    const auto& landmarks = dcr().record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    // A copy, because it is fitted, scaled and shifted below, while the referenced graph must stay
    // as it is for the next face.
    auto graph = refGraphE.object<egp_SpatialGraph>();
    if( !warpImageE && warpGraphE )
        vfr_fitGraph( graph, landmarks, ege_RBF_THIN_PLATE_SPLINE );
    vfr_scaleToEyes( graph, eyeDistanceE, signature );

    const ets_Float3DVec upper = cornerOf( graph, ulcIdE ), lower = cornerOf( graph, llcIdE );
    // Puts the upper corner at 0, 0, so that a stored graph is in pixels of the face. Both corners
    // were copied before the shift: 88, 70 and 152, 150 still give 64 x 80.
    graph.translate( { -upper.x, -upper.y, 0 } );
    const int32 width = ebs_toInt32( lower.x - upper.x ), height = ebs_toInt32( lower.y - upper.y );
    eim_checkSize( signature, width, height );
    eim_ByteImage face;
    if( warpImageE )
        face.warp( image, egp_rbfMap2D( graph, landmarks, ets_RIGID_MIRROR, ege_RBF_LINEAR ), width, height );
    else
        face.warp( image, egp_alt2D( landmarks, graph, ets_RIGID_MIRROR ), width, height );

    vfh_BitImgCue cue;
    cue.create( face, filterRadiusE );
    if( storeGraphE )
        cue.refGraph = graph;
    vfr_storeCue( dcr(), cue );
}
