/*
 * Turns the landmarks of a face into a cue with one feature for each region used. inProcess finds
 * the landmarks, aligns the face, lets bestRegions choose and has featureOf compute a vector
 * around each chosen landmark; then weights, packed bits and thresholds are put into a vfr_SivCue,
 * which is stored as it is or as a vfh_BitVecArrCue. Regions keep their number from the reference
 * frame throughout, since error rates, maps and thresholds are looked up by it.
 */
#include "vfh_Converter.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "eim_FloatImage.h"
#include "ets_CompactVec.h"
#include "ets_VectorMap.h"
#include "vfh_BitCue.h"
#include "vfh_BitVecArrCue.h"
#include "vfr_Image.h"
#include "vfr_ModuleParts.h"
#include "vfr_SivCue.h"

#include <cmath>

static const char* const signature = "void vfh_Converter::inProcess() const";

void vfh_Converter::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    // A field that the stored version does not have yet is skipped, and its member keeps the value
    // it had. The sub dimension is already there in version 104, the region analyzer only after
    // it.
    const int32 version = f.version( record(), 108 );
    f( "lm ref =          ", lmRefE );
    f( "ref graph =       ", frameE.refGraph );
    f( "eye distance =    ", frameE.eyeDistance );
    f( "patch width =     ", frameE.patchWidth );
    f( "patch bit =       ", frameE.patchBit );
    if( version > 100 )
        f( "warp image =      ", frameE.isWarped );
    f( "f min =           ", fMinE );
    f( "f max =           ", fMaxE );
    if( version > 101 )
        f( "uni map =         ", uniMapE );
    f( "vector map arr =  ", vectorMapArrE );
    f( "eer =             ", eerE );
    f( "thr =             ", thrE );
    if( version > 104 )
        f( "region analyzer = ", regionAnalyzerE );
    if( version >= 104 )
        f( "sub dim =         ", subDimE );
    if( version > 106 )
        f( "cue vectors =     ", cueVectorsE );
    if( version > 102 )
    {
        f( "zero avg =        ", zeroAvgE );
        f( "normalize =       ", normalizeE );
    }
    f( "cue bits =        ", cueBitsE );
    f( "cue format id =   ", cueFormatIdE );
    if( version > 103 )
    {
        f( "fermi center =    ", fermiE.center );
        f( "fermi factor =    ", fermiE.factor );
    }
    if( version > 105 )
        f( "min eye distance = ", minEyeDistanceE );
    if( version > 107 )
    {
        f( "min confidence =         ", minConfidenceE );
        f( "create bit vec arr cue = ", createBitVecArrCueE );
    }
}

// One number for all regions or one for each.
static float valueAt( const ebs_ObjectRef& valuesA, int32 indexA, float defaultA, const char* nameA )
{
    if( !valuesA )
        return defaultA;
    if( const auto* const value = valuesA.as<ebs_FloatObj>() )
        return value->value();
    const auto* const values = valuesA.as<ebs_FloatArr>();
    // An array may have more values than there are regions, but one that is too short is an error
    // and does not fall back to the default.
    if( !values || indexA >= values->size() )
        ert_raiseError( "float vfh_Converter::%s( int32 indexA ) const: %sE is invalid", nameA, nameA );
    return ( *values )[indexA];
}

float vfh_Converter::fMin( int32 indexA ) const
{
    return valueAt( fMinE, indexA, 0, "fMin" );
}
float vfh_Converter::fMax( int32 indexA ) const
{
    return valueAt( fMaxE, indexA, float( 2 * M_PI ), "fMax" );
}
float vfh_Converter::eer( int32 indexA ) const
{
    return valueAt( eerE, indexA, 0, "eer" );
}
float vfh_Converter::thr( int32 indexA ) const
{
    return valueAt( thrE, indexA, 0, "thr" );
}

ebs_IntArr vfh_Converter::bestRegions( int32 countA ) const
{
    ebs_IntArr regions;
    regions.size( countA );
    regions.fillIndex();
    // With -1, or when at least as many are wanted as there are, all regions are used in their own
    // order.
    if( cueVectorsE == -1 || cueVectorsE >= countA )
        return regions;
    ebs_FloatArr errors;
    // The errors are appended in the order of the regions, so a position in them is the number of
    // a region, and the sorted index is itself a list of regions.
    for( const int32 region : regions )
        errors.append( eer( region ) );
    regions = errors.sortIndex( errors, 0 );
    regions.size( cueVectorsE, true );
    return regions;
}

// The order of the steps matters: the maps get vectors whose mean and length are already adjusted,
// and the map of the region works on the result of the common one.
ets_FloatVec vfh_Converter::featureOf( const eim_ByteImage& faceA, const ets_Float2DVec& centerA, int32 indexA ) const
{
    eim_FloatImage spectrum;
    vfr_patchSpectrum( faceA, centerA, frameE.patchWidth, fftE, spectrum );
    ets_FloatVec vec;
    egc_appendRing( spectrum, fMin( indexA ), fMax( indexA ), vec );
    if( zeroAvgE )
        vfr_subtractMean( vec );
    if( normalizeE )
        vec.normalize();
    if( uniMapE )
        uniMapE.object<ets_VectorMap>().map( vec, vec );
    if( vectorMapArrE )
    {
        const auto& maps = vectorMapArrE.object<ebs_ObjectCollection>();
        const auto* const map = indexA < maps.size() ? ebs_as<ets_VectorMap>( maps.at( indexA ) ) : nullptr;
        if( !map )
            ert_raiseError( "%s:\nvector map arr has no map for region %i", signature, indexA );
        map->map( vec, vec );
    }
    // A sub dimension of -1 keeps the whole vector.
    if( subDimE != -1 )
        vec = vec.subVec( subDimE, 0 );
    // Once more, because the maps and the cut may have changed the length.
    if( normalizeE )
        vec.normalize();
    return vec;
}

// Regions count by how well they tell people apart.
ebs_FloatArr vfh_Converter::weights( const ebs_IntArr& regionsA ) const
{
    ebs_FloatArr weights;
    for( const int32 region : regionsA )
    {
        // An error of 0.1 gives 0.16 / 0.09, about 1.78, and one of 0.5 gives 0, being no better
        // than chance. The limit of 0.999 keeps the divisor above 0, and an error of 0, the
        // default, gets the weight 1 without a division.
        const double error = std::min( eer( region ), 0.999f ), gain = 0.5 - error;
        weights.append( error <= 0 ? 1 : float( gain * gain / ( ( 1 - error ) * error ) ) );
    }
    const float sum = weights.sum();
    // If all weights are 0, the regions share equally.
    for( float& weight : weights )
        weight = sum > 0 ? weight / sum : 1 / float( weights.size() );
    return weights;
}

ebs_ObjectRef vfh_Converter::packed( const ets_FloatVec& vecA ) const
{
    // 32 bits keep the plain floats. Only 1 bit gives the vfh_BitCue that a vfh_BitVecArrCue
    // accepts, so createBitVecArrCueE needs cueBitsE to be 1.
    if( cueBitsE == 32 )
        return ebs_ObjectRef( vecA );
    if( cueBitsE == 1 )
        return ebs_ObjectRef( vfh_BitCue( vecA ) );
    return ebs_ObjectRef( ets_CompactVec( vecA, cueBitsE ) );
}

void vfh_Converter::inProcess() const
{
    vfr_findLandmarks( dcr(), lmRefE, signature );
    // Needs the landmarks found above. An image not worth a cue ends here without one and without
    // an error.
    if( !vfr_isWorthCue( dcr(), minEyeDistanceE, minConfidenceE ) )
        return;
    if( regionAnalyzerE )
        ert_raiseError( "%s:\nregion analyzer is no int32er supported", signature );

    eim_ByteImage face;
    const ege_Cluster2D landmarks = frameE.align( dcr(), face, signature );
    const ebs_IntArr regions = bestRegions( landmarks.size() );
    std::vector<ets_FloatVec> features;
    float length = 0;
    for( const int32 region : regions )
    {
        features.push_back( featureOf( face, landmarks[region], region ) );
        length += std::sqrt( features.back().sqrNorm() );
    }

    vfr_SivCue cue;
    cue.id = cueFormatIdE;
    cue.fermi = fermiE;
    cue.wgtArr = weights( regions );
    for( ets_FloatVec& feature : features )
    {
        // Lengths of 2 and 4 add up to 6, so both features are multiplied by 2 / 6 and get lengths
        // of 2/3 and 4/3. Their ratio stays, which normalizing each alone would lose.
        if( !normalizeE && length > 0 ) // all together, to a mean length of 1
            feature *= float( features.size() ) / length;
        cue.vecArr.append( packed( feature ) );
    }
    for( const int32 region : regions )
        cue.thrArr.append( thr( region ) );
    // The packed cue takes over the fermi values, weights and bits, but neither the thresholds nor
    // the id.
    if( createBitVecArrCueE )
        vfr_storeCue( dcr(), vfh_BitVecArrCue( cue ) );
    else
        vfr_storeCue( dcr(), cue );
}
