#include "vqc_ModuleParts.h"

#include "eim_ByteImage.h"
#include "ets_FloatVec.h"
#include "vcv_FeatureVectorCreator.h"
#include "vfr_Image.h"
#include "vqc_Quantizer.h"

float vqc_createCue( const vcv_FeatureVectorCreator& creatorA, const vqc_Quantizer& quantizerA, const eim_Image& imageA,
                     const egp_SpatialGraph& graphA, int32 formatIdA, vqc_Cue& cueA )
{
    constexpr int32 stampSamples = 32000;
    ets_FloatVec vec;
    const float quality = creatorA.process( imageA, graphA, vec );
    quantizerA.map( vec, cueA );
    cueA.formatId( formatIdA );
    if( const auto* const image = ebs_as<eim_ByteImage>( &imageA ) )
        cueA.imageStamp( uint32( vfr_imageStamp( *image, stampSamples ) ) );
    return quality;
}
