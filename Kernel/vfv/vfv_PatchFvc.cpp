/*
 * Reads a patch of the normalised face at each cue point and turns it into a vector. describe()
 * checks the patch sizes and leaves the pairing and weighting to vfv_PairFvc::describe(), which
 * calls back into sample() for each point.
 */
#include "vfv_PatchFvc.h"

#include "ebs_Fields.h"

void vfv_PatchFvc::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ref graph =         ", refGraphE );
    f( "eye distance =      ", eyeDistanceE );
    f( "border =            ", borderE );
    f( "cue model =         ", cueModelE );
    f( "hist equalization = ", equalizeHistogramE );
    f( "max depth angle =   ", maxDepthAngleE );
    f( "weight exp =        ", weightExpE );
    f( "vector map =        ", vectorMapE );
}

void vfv_PatchFvc::describe( const eim_ByteImage& faceA, const vfv_HeadFit& fitA, const vfv_CueModel& pointsA,
                             ets_FloatVec& vecA ) const
{
    // The radius determines the side of a patch, so equal radii give patches of equal size. An
    // empty model passes this loop.
    for( int32 i = 1; i < pointsA.size(); ++i )
        if( pointsA.cueInfo( i ).radius != pointsA.cueInfo( 0 ).radius )
            ert_raiseError( "%s:\nradius mismatch", processSignature().text() );
    vfv_PairFvc::describe( faceA, fitA, pointsA, vecA );
}

void vfv_PatchFvc::sample( const vfv_CueInfo& infoA, const eim_ByteImage& faceA, const vfv_HeadFit& fitA,
                           ets_FloatVec& vecA ) const
{
    const char* const signature = "void vfv_PatchFvc::getData(....)";
    // The frame follows the fitted pose of the head, but is not tilted beyond maxDepthAngleE.
    patchE->take( fitA.place( infoA.position ), vfv_frame( infoA.surface, fitA.pose.mat, maxDepthAngleE ), infoA, faceA,
                  signature );
    // The empty reference selects the normalised grey values. The vector map of the point, if
    // there is one, still applies.
    patchE->toVec( {}, infoA, vecA, signature );
}
