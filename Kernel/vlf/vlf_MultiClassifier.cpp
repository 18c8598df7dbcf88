/*
 * Scores a face patch with a row of features and turns the scores into a best class, a confidence
 * and, on request, a number. process() has to cut the patch before patchE can judge it, then runs
 * the scores through the optional vector map, bends them and hands them to the scalar maps.
 * vlf_MclRegSclMap is such a scalar map: map() wraps the sum from fPrd() in offsets, an optional
 * exponential and limits.
 */
#include "vlf_MultiClassifier.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "ebs_ObjectArr.h"
#include "ets_VectorMap.h"

#include <algorithm>

void vlf_MultiClassifier::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch size =    ", patchE.size );
    f( "border =        ", patchE.border );
    f( "patch trafo =   ", patchE.trafo );
    f( "stage base =    ", patchE.stageBase );
    f( "feature arr =   ", featureArrE );
    f( "vector map =    ", vectorMapE );
    f( "conf factor =   ", confFactorE );
    f( "conf offset =   ", confOffsetE );
    f( "tag list = ", tagListE );
    f( "class val map = ", classValMapE );
    f( "conf map =      ", confMapE );
    patchE.check( f );
}

float vlf_MultiClassifier::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& valuesA,
                                    int32* bestIndexA, float* bestValueA ) const
{
    const char* const signature = "float vlf_MultiClassifier::process( .... ) const";
    patchE.cut( imageA, graphA, signature );
    const auto* const features = featureArrE.as<ebs_ObjectCollection>();
    if( !features || features->size() == 0 )
        ert_raiseError( "%s:\n%s", signature,
                        !featureArrE ? "positive feature missing"
                        : !features  ? "invalid feature array"
                                     : "no features available" );
    ets_FloatVec values;
    for( int32 i = 0; i < features->size(); ++i )
    {
        const auto* const feature = ebs_as<vlf_Feature>( features->at( i ) );
        if( !feature )
            ert_raiseError( "%s:\ninvalid feature", signature );
        values.append( patchE.confidence( *feature ) );
    }
    if( vectorMapE )
        values = vectorMapE.object<ets_VectorMap>().map( values );
    if( values.size() == 0 )
        ert_raiseError( "%s:\nvector map gives no values", signature );
    // Compared after the vector map, which may change the count: five features go with two tags if
    // the map gives two values.
    if( values.size() != tagListE.size() )
        ert_raiseError( "%s:\nnumber of tags mismatch", signature );

    for( float& value : values )
        value = float( ebs_tanhHalf( confOffsetE + value * confFactorE ) );
    // The caller and both scalar maps get the bent values, not the raw scores.
    valuesA = values;
    const float* const best = std::max_element( values.begin(), values.end() );
    if( bestIndexA )
        *bestIndexA = int32( best - values.begin() );
    // Without classValMapE *bestValueA keeps what the caller put there.
    if( bestValueA && classValMapE )
        *bestValueA = classValMapE.object<ets_ScalarMap>().map( values );
    // confMapE has a say only if the caller asks for the value; otherwise the highest bent value
    // is the confidence.
    return bestValueA && confMapE ? confMapE.object<ets_ScalarMap>().map( values ) : *best;
}

void vlf_MclRegSclMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "pre map =  ", preMapE );
    f( "order =    ", orderE );
    f( "vec =      ", vecE );
    f( "map offs = ", mapOffsE );
    f( "use exp =  ", useExpE );
    f( "fix offs = ", fixOffsE );
    f( "min out =  ", minOutE );
    f( "max out =  ", maxOutE );
}

float vlf_MclRegSclMap::fPrd( const ets_FloatVec& inVecA, const ets_FloatVec& refVecA ) const
{
    const ets_FloatVec values = preMapE ? preMapE.object<ets_VectorMap>().map( inVecA ) : inVecA;
    if( int64( values.size() ) * orderE != refVecA.size() )
        ert_raiseError(
            "%s:\nrefVecA has incorrect size",
            "float vlf_MclRegSclMap::fPrd( const ets_FloatVec& inVecA, const ets_FloatVec& refVecA ) const" );
    double sum = 0;
    const float* factor = refVecA.begin();
    for( const float value : values )
    {
        // power is multiplied before it is used, so there is no constant term: a value of 3 with
        // factors 1 and 2 adds 3 * 1 + 9 * 2 = 21.
        float power = 1;
        for( int32 i = 0; i < orderE; ++i )
            sum += ( power *= value ) * *factor++;
    }
    return float( sum );
}

float vlf_MclRegSclMap::map( const ets_FloatVec& inVecA ) const
{
    const float sum = fPrd( inVecA, vecE ) + mapOffsE;
    // The lower limit is applied first, so maxOutE wins if the two cross.
    return std::min( std::max( ( useExpE ? std::exp( sum ) : sum ) - fixOffsE, minOutE ), maxOutE );
}
