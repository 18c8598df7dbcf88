#include "est_Estimates.h"

#include "ebs_Fields.h"

void est_FloatLinEstResult::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "in offset vector =  ", inOffsetVec );
    f( "out offset vector = ", outOffsetVec );
    f( "matrix =            ", mat );
}
void est_FloatLinEstResult::free()
{
    inOffsetVec.free();
    outOffsetVec.free();
    mat.free();
    singularValues.free();
}
bool est_FloatLinEstResult::operator==( const ebs_Object& objectA ) const
{
    const auto* const result = ebs_as<est_FloatLinEstResult>( &objectA );
    return result && result->inOffsetVec.nearlyEqual( inOffsetVec ) &&
           result->outOffsetVec.nearlyEqual( outOffsetVec ) && result->mat == mat;
}
bool est_FloatLinEstResult::convert( const ebs_Object& objectA )
{
    ert_raiseError( "ebs_Object& est_FloatLinEstResult::operator=( const ebs_Object& objectA ): cannot assign class "
                    "'%s'",
                    objectA.classId().name() );
}

void est_LinearEstimator::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
}

void est_LDA::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size arr =        ", sizeArr );
    f( "avg =             ", avg );
    f( "avg arr =         ", avgArr );
    f( "sb mat =          ", sbMat );
    f( "sw mat =          ", swMat );
    f( "eigen value arr = ", eigenValueArr );
    f( "eigen vector mat = ", eigenVectorMat );
}

void est_ICA::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "number of basis retained = ", basisCount );
    f( "number of ICA =            ", icaCount );
    f( "method =                   ", method );
    f( "maximum number of iterations per try = ", maxIterations );
    f( "maximum number of tries =  ", maxTries );
    f( "epsilon =\t\t\t\t\t", epsilon );
}
