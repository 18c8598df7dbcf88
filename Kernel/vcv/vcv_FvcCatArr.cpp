#include "vcv_FvcCatArr.h"

#include "ebs_Fields.h"
#include "ets_FloatVec.h"
#include "ets_VectorMap.h"

void vcv_FvcCatArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "arr =     ", arrE );
    f.optional( "vec map = ", vecMapE );
    if( f.reading() )
        checkConsistency();
}

void vcv_FvcCatArr::checkConsistency() const
{
    const char* const signature = "void vcv_FvcCatArr::checkConsistency() const";
    for( int32 i = 0; i < arrE.size(); ++i )
        if( !arrE[i].as<vcv_FeatureVectorCreator>() )
            ert_raiseError( "%s:\ninvalid fvc object '%s' in arrE[ %i ]\n", signature, arrE.classId( i ).name(), i );
    if( vecMapE && !vecMapE.as<ets_VectorMap>() )
        ert_raiseError( "%s:\ninvalid vecMapE '%s'", signature, vecMapE.get()->classId().name() );
}

float vcv_FvcCatArr::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const
{
    float qualities = 0;
    ets_FloatVec all, part;
    for( const ebs_ObjectRef& creator : arrE )
    {
        qualities += creator.object<vcv_FeatureVectorCreator>().process( imageA, graphA, part );
        all.append( part );
    }
    if( vecMapE )
        vecMapE.object<ets_VectorMap>().map( all, outVecA );
    else
        outVecA = all;
    return arrE.size() ? qualities / float( arrE.size() ) : 0;
}
