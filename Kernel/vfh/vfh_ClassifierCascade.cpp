/*
 * Rates a vector by a row of classifiers, each with a lower and an upper threshold. map asks
 * response for one value after the other and returns at the first that lies outside its band; if
 * none does, the mean position within the bands decides.
 */
#include "vfh_ClassifierCascade.h"

#include "ebs_DotProduct.h"
#include "ebs_Fields.h"
#include "ets_FloatVec.h"

void vfh_ClassifierCascade::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "cl arr = ", classifiersE );
    f( "ut arr = ", upperThrE );
    f( "lt arr = ", lowerThrE );
    f.check( upperThrE.size() == classifiersE.size() && lowerThrE.size() == classifiersE.size(),
             "each classifier must have two thresholds" );
}

float vfh_ClassifierCascade::response( int32 stageA, const ets_FloatVec& inVecA ) const
{
    const auto* const weights = classifiersE[stageA].as<ets_FloatVec>();
    if( !weights )
        return classifiersE[stageA].object<ets_ScalarMap>().map( inVecA );
    // A longer input is fine, its further values are ignored.
    if( weights->size() > inVecA.size() )
        ert_raiseError( "%s:\nclassifier %i needs %i values in place of %i",
                        "float vfh_ClassifierCascade::map( const ets_FloatVec& inVecA ) const", stageA, weights->size(),
                        inVecA.size() );
    return ebs_dotProduct( weights->data(), inVecA.data(), weights->size() );
}

float vfh_ClassifierCascade::map( const ets_FloatVec& inVecA ) const
{
    const int32 count = classifiersE.size();
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
    {
        const float value = response( i, inVecA ), lower = lowerThrE[i], upper = upperThrE[i];
        // With a lower threshold of 0, a value of -1 gives -0.75.
        if( value < lower )
            return -0.5f + ( value - lower ) * 0.25f;
        if( value > upper )
            return 0.5f + ( value - upper ) * 0.25f;
        // Equal thresholds leave no width to divide by, so the value counts as the middle.
        sum += upper > lower ? ( value - lower ) / ( upper - lower ) : 0.5f;
    }
    return count > 0 ? sum / float( count ) - 0.5f : 0;
}
