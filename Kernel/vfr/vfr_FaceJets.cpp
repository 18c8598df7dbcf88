/*
 * Brings the face of a carrier into a square picture of its own and takes Gabor jets there. The
 * settings fill the graph and the image of a vfr_FaceJets and then call its extract. Later calls
 * of that extract can take jets at other points of the same picture, but need both to be filled.
 */
#include "vfr_FaceJets.h"

#include "ebs_Fields.h"
#include "epi_CommonDCR.h"

void vfr_FaceJets::extract( const egc_GaborParam& gaborParamA, const ebs_Flags& maskA )
{
    extract( gaborParamA, refGraph.cluster2D( maskA ) );
}

void vfr_FaceJets::extract( const egc_GaborParam& gaborParamA, const ege_Cluster2D& pointsA )
{
    cueImageE.create( image, gaborParamA );
    cueImageE.extractCues( pointsA, jets );
}

void vfr_JetSettings::fields( ebs_Fields& f )
{
    f( "ref graph =         ", refGraph );
    f( "scale factor =      ", scaleFactor );
    f( "work width =        ", workWidth );
    f( "hist equalization = ", equalizeHistogram );
    f( "gabor param =       ", gaborParam );
}

void vfr_JetSettings::extract( const epi_CommonDCR& carrierA, vfr_FaceJets& faceA ) const
{
    // Overwrites the graph of the last face, so the scale factor never applies twice.
    faceA.refGraph = refGraph.object<egp_SpatialGraph>();
    vfr_scaleGraph( faceA.refGraph, scaleFactor );
    if( centerGraph )
        vfr_centerGraph( faceA.refGraph, workWidth, workWidth );
    // The false stands where vfr_DirectFeatureVectorCreator passes normalizeLandmarksE.
    vfr_normalizeFace( carrierA.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ),
                       carrierA.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), false, workWidth, workWidth,
                       faceA.refGraph, faceA.image );
    if( equalizeHistogram )
        vfr_equalizeFace( faceA.image, faceA.refGraph );
    faceA.extract( gaborParam );
}
