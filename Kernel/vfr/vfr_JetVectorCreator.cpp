#include "vfr_JetVectorCreator.h"

vfr_FaceJets& vfr_JetVectorCreator::normalizedFace( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                                    const char* signatureA ) const
{
    const eim_ByteImage& image = vfr_byteImage( imageA, signatureA );
    vfr_FaceJets& face = *faceE;
    face.refGraph = refGraphE.object<egp_SpatialGraph>();
    vfr_scaleToEyes( face.refGraph, eyeDistanceE, signatureA );
    vfr_centerGraph( face.refGraph, workWidthE, workWidthE );
    vfr_normalizeFace( image, graphA, false, workWidthE, workWidthE, face.refGraph, face.image );
    if( suppressBackgroundE )
        vfr_toneDownBackground( face.image, face.refGraph );
    if( equalizeHistogramE )
        vfr_equalizeFace( face.image, face.refGraph );
    return face;
}
