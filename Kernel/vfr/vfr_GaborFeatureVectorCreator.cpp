/*
 * Makes a feature vector from the wavelet responses at the landmarks of a face. process() gets the
 * normalized face, extracts a jet for each used node, mirrors the jets of the marked ones, lays
 * out magnitudes and phases as the data type asks, and leaves the rest to finish(). Mirroring
 * changes the jets in place, so it must come after the extraction and before the layout.
 */
#include "vfr_GaborFeatureVectorCreator.h"

#include "ebs_Fields.h"
#include "egc_Math.h"

static const char* const signature =
    "void vfr_GaborFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
    "ets_FloatVec& vecA ) const";

void vfr_GaborFeatureVectorCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 104 );
    f( "gabor param =           ", gaborParamE );
    f( "ref graph =             ", refGraphE );
    if( version > 101 )
        f( "filter bit =            ", filterBitE );
    if( version > 102 )
        f( "mirror bit =            ", mirrorBitE );
    f( "eye distance =          ", eyeDistanceE );
    f( "work width =            ", workWidthE );
    if( version > 103 )
        f( "background suppression = ", suppressBackgroundE );
    f( "hist equalization =     ", equalizeHistogramE );
    if( version > 100 )
        f( "cmpl vec data type =    ", dataTypeE );
    f( "normalize vector =      ", normalizeVectorE );
    f( "vector map =            ", vectorMapE );
}

// Directions are mirrored at the vertical axis; waves along the horizontal one keep theirs and run backwards.
void vfr_GaborFeatureVectorCreator::mirrorJets( vfr_FaceJets& faceA ) const
{
    const int32 directions = gaborParamE.directions();
    int32 index = 0;
    for( const int32 node : faceA.refGraph.nodeIndexArr( usedNodes() ) )
    {
        // The jets stand in the order of the used nodes, not by their number in the graph, so
        // index must advance for nodes that are not mirrored too.
        ebs_AbsPhase* const jet = faceA.jets.jet( index++ );
        if( !faceA.refGraph.node( node ).isIn( mirroredNodes() ) )
            continue;
        // Each round handles one level. With 8 directions, entry 0 has its phase negated, entries
        // 1 and 7, 2 and 6, and 3 and 5 change places, and 4 stays.
        for( int32 i = 0; i < gaborParamE.size(); i += directions )
        {
            jet[i].phase = ebs_Phase( 0 ) - jet[i].phase;
            std::reverse( jet + i + 1, jet + i + directions );
        }
    }
}

static void takeParts( const ebs_AbsPhaseArr& valuesA, vfr_CmplVecDataType typeA, ets_FloatVec& outVecA )
{
    // Magnitudes 5 and 6 with phases 0.1 and 0.2 become 5 0.1 6 0.2 when interlaced and 5 6 0.1
    // 0.2 when concatenated.
    outVecA.size( 0 );
    for( const ebs_AbsPhase& value : valuesA )
    {
        if( typeA != vfr_PHS_ONLY )
            outVecA.append( value.magnitude );
        if( typeA == vfr_PHS_ONLY || typeA == vfr_ABS_PHS_INTERL )
            outVecA.append( egc_radians( value.phase ) );
    }
    if( typeA == vfr_ABS_PHS_CONCAT )
        for( const ebs_AbsPhase& value : valuesA )
            outVecA.append( egc_radians( value.phase ) );
}

float vfr_GaborFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                              ets_FloatVec& outVecA ) const
{
    vfr_FaceJets& face = normalizedFace( imageA, graphA, signature );
    face.extract( gaborParamE, usedNodes() );
    // A bit of -1 turns mirroring off. Otherwise the wavelets must come in whole levels of ordered
    // directions, as mirrorJets() steps through them by that number.
    if( mirrorBitE != -1 && !gaborParamE.isGenerated() )
        ert_raiseError( "%s:\nif cue mirroring is enabled, gabor param need to be compact", signature );
    if( mirrorBitE != -1 )
        mirrorJets( face );
    takeParts( face.jets.elements(), dataTypeE, outVecA );
    finish( outVecA, normalizeVectorE, vectorMapE );
    return 1;
}
