#include "vcl_MultiBinClassifier.h"

#include "ebs_Fields.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "vcl_BinClassifierModule.h"

void vcl_MultiBinClassifier::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "classifier arr = ", classifierArrE );
            f( "scalar map =     ", scalarMapE );
            f( "class tag = ", classTagE );
        } );
    if( !f.reading() )
        return;
    for( ebs_ObjectRef& ref : classifierArrE )
        if( const auto* const module = ref.as<vcl_BinClassifierModule>() )
            ref = ebs_ObjectRef( module->classifier() );
}

float vcl_MultiBinClassifier::process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const
{
    ets_FloatVec values;
    for( const ebs_ObjectRef& ref : classifierArrE )
        values.append( ref.object<vcl_BinClassifier>().process( imageA, graphA ) );
    return scalarMapE.object<ets_ScalarMap>().map( values );
}
