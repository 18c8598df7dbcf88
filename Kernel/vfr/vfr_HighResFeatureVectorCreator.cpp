#include "vfr_HighResFeatureVectorCreator.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_FloatImage.h"
#include "vfr_Image.h"
#include "vfr_NormalizedFace.h"

static const char* const signature =
    "void vfr_HighResFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
    "ets_FloatVec& vecA ) const";

void vfr_HighResFeatureVectorCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "ref graph =    ", refGraphE );
    f( "eye distance = ", eyeDistanceE );
    f( "patch width =  ", patchWidthE );
    f( "patch bit =    ", patchBitE );
    if( version > 101 )
        f( "warp image =   ", warpImageE );
    f( "f min =        ", fMinE );
    f( "f max =        ", fMaxE );
    f( "normalize vector = ", normalizeVectorE );
    f( "vector map =       ", vectorMapE );
    if( version < 101 )
        return;
    f( "frq profile vec =   ", frqProfileVecE );
    f( "conf fermi factor = ", confFermiFactorE );
}

// Leaves room for the patches around the outer landmarks.
void vfr_HighResFeatureVectorCreator::normalizeFace( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA,
                                                     egp_SpatialGraph& refGraphA, eim_ByteImage& faceA ) const
{
    const ets_FloatRect box = refGraphA.boundingBox( vfr_groupMask( patchBitE ) );
    int64 width = int64( ebs_toInt32( box.width() ) ) + patchWidthE;
    int64 height = int64( ebs_toInt32( box.height() ) ) + patchWidthE;
    if( warpImageE )
        vfr_centerGraph( refGraphA, width, height );
    else
    {
        const auto margin = float( ( patchWidthE + patchWidthE / 2 ) / 2 );
        refGraphA.translate( { margin - box.vecMin.x, margin - box.vecMin.y, 0 } );
        height = width += patchWidthE / 2;
    }
    vfr_normalizeFace( imageA, graphA, warpImageE, width, height, refGraphA, faceA );
}

float vfr_HighResFeatureVectorCreator::confidence( const std::vector<Mean>& profileA ) const
{
    const int32 size = frqProfileVecE.size();
    if( size == 0 )
        return 1;
    ets_FloatVec profile;
    profile.size( size );
    for( int32 i = 0; i < size; ++i )
        profile[i] = profileA[i].count ? profileA[i].sum / float( profileA[i].count ) : 0;
    profile.normalize();
    const double length = std::sqrt( frqProfileVecE.sqrNorm() );
    const double match = length > 0 ? ebs_dotProduct( profile.data(), frqProfileVecE.data(), size ) / length : 0;
    return float( 1 / ( 1 + std::exp( -match * confFermiFactorE ) ) );
}

float vfr_HighResFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                                ets_FloatVec& outVecA ) const
{
    const eim_ByteImage& image = vfr_byteImage( imageA, signature );
    egp_SpatialGraph refGraph = refGraphE.object<egp_SpatialGraph>();
    vfr_scaleToEyes( refGraph, eyeDistanceE, signature );
    eim_ByteImage face;
    normalizeFace( image, graphA, refGraph, face );

    std::vector<Mean> profile( frqProfileVecE.size() );
    const auto addToProfile = [&]( float distanceA, float magnitudeA )
    {
        const int32 size = int32( profile.size() );
        Mean& mean = profile[std::min( ebs_round( float( size ) * distanceA / float( patchWidthE / 2 ) ), size - 1 )];
        mean.sum += magnitudeA;
        ++mean.count;
    };
    eim_FloatImage spectrum;
    ets_FloatVec patchVec;
    outVecA.size( 0 );
    for( const ets_Float2DVec& center : refGraph.cluster2D( vfr_groupMask( patchBitE ) ) )
    {
        vfr_patchSpectrum( face, center, patchWidthE, fftE, spectrum );
        patchVec.size( 0 );
        egc_appendRing( spectrum, fMinE, fMaxE, patchVec );
        patchVec.normalize();
        outVecA.append( patchVec );
        if( !profile.empty() )
            egc_eachFrequency( spectrum, addToProfile );
    }
    finish( outVecA, normalizeVectorE, vectorMapE );
    return confidence( profile );
}
