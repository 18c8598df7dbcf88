/*
 * Resamples a face into a square picture where its landmarks fall on a reference graph, and gives
 * out the pixels as floats. The graph is scaled to the eye distance and then centred, and only
 * then can the face be brought onto it. The mean is taken off before the shared ending normalizes
 * and maps the vector.
 */
#include "vfr_DirectFeatureVectorCreator.h"

#include "ebs_Fields.h"
#include "vfr_Image.h"
#include "vfr_NormalizedFace.h"

// Errors begin with this text, and a test compares it word for word, so a change here must be made
// there too.
static const char* const signature =
    "void vfr_DirectFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
    "ets_FloatVec& vecA ) const";

void vfr_DirectFeatureVectorCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "ref graph =           ", refGraphE );
    f( "eye distance =        ", eyeDistanceE );
    f( "image width =         ", imageWidthE );
    f( "normalize landmarks = ", normalizeLandmarksE );
    // Records of version 100 lack this field and keep the halves together.
    if( version > 100 )
        f( "separate symmetric halves = ", separateSymmetricHalvesE );
    f( "normalize vector = ", normalizeVectorE );
    f( "vector map =      ", vectorMapE );
}

// The row 1 2 3 4 gives 1 2 to the first block and 4 3 to the second, so mirrored pixels have the
// same place in both. The output needs room for every pixel.
static void copyHalves( const eim_ByteImage& imageA, float* outA )
{
    const int32 width = imageA.width();
    for( int32 y = 0; y < imageA.height(); ++y )
        outA = std::copy_n( imageA.row( y ), width / 2, outA );
    for( int32 y = 0; y < imageA.height(); ++y )
        outA = std::reverse_copy( imageA.row( y ) + width / 2, imageA.row( y ) + width, outA );
}

float vfr_DirectFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                               ets_FloatVec& outVecA ) const
{
    const eim_ByteImage& image = vfr_byteImage( imageA, signature );
    // A copy, because scaling and centring change the graph and the next call must start from the
    // stored one.
    egp_SpatialGraph refGraph = refGraphE.object<egp_SpatialGraph>();
    vfr_scaleToEyes( refGraph, eyeDistanceE, signature );
    vfr_centerGraph( refGraph, imageWidthE, imageWidthE );
    if( separateSymmetricHalvesE && imageWidthE % 2 )
        ert_raiseError( "%s:\nwidth of working image (imageWidthE) must be even", signature );
    eim_ByteImage face;
    vfr_normalizeFace( image, graphA, normalizeLandmarksE, imageWidthE, imageWidthE, refGraph, face );

    outVecA.size( face.size() );
    if( separateSymmetricHalvesE )
        copyHalves( face, outVecA.data() );
    else
        std::copy_n( face.data(), face.size(), outVecA.data() );
    // Must come before the normalization, or the length would depend on the brightness too.
    vfr_subtractMean( outVecA );
    finish( outVecA, normalizeVectorE, vectorMapE );
    return 1;
}
