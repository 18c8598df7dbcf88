/*
 * Holds the common ending of feature vectors and the creator that joins the vectors of several
 * others. The joined vector gets its own normalization and map after the parts have had theirs.
 */
#include "vfr_FeatureVectorCreator.h"

#include "ebs_Fields.h"
#include "ets_VectorMap.h"

// The map sees the normalized vector, and its result is not normalized again. It reads and writes
// the same vector.
void vfr_FeatureVectorCreator::finish( ets_FloatVec& vecA, bool normalizeA, const ebs_ObjectRef& vectorMapA )
{
    if( normalizeA )
        vecA.normalize();
    if( vectorMapA )
        vectorMapA.object<ets_VectorMap>().map( vecA, vecA );
}

void vfr_FeatureVectorCreatorArr::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "arr = ", creatorsE );
    if( version > 100 )
        f( "weight by confidence = ", weightByConfidenceE );
    f( "normalize vector = ", normalizeVectorE );
    f( "vector map =       ", vectorMapE );
}

float vfr_FeatureVectorCreatorArr::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                            ets_FloatVec& outVecA ) const
{
    ets_FloatVec& part = workE->part;
    float weightedSum = 0;
    // Sizing to the last length and then to 0 reserves the memory while append still starts from
    // an empty vector.
    outVecA.exactSize( false );
    outVecA.size( workE->size );
    outVecA.size( 0 );
    for( const ebs_ObjectRef& creator : creatorsE )
    {
        const float confidence = creator.object<vcv_FeatureVectorCreator>().process( imageA, graphA, part );
        // Long parts count for more: lengths 16 and 48 with confidences 1 and 0.5 give ( 16 + 24 )
        // / 64 = 0.625.
        weightedSum += confidence * float( part.size() );
        if( weightByConfidenceE )
            part *= confidence;
        outVecA.append( part );
    }
    // Taken before finish, since the map may change the length, and the weights belong to the
    // unmapped parts.
    const int32 size = workE->size = outVecA.size();
    finish( outVecA, normalizeVectorE, vectorMapE );
    return size ? weightedSum / float( size ) : 0;
}
