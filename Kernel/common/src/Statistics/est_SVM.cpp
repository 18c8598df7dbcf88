/*
 * Evaluates a support vector machine and reads the data its training keeps. The map relates the
 * input to each support vector, weighs the results with the coefficients and takes off the
 * threshold. It relies on the checks made in fields: enough coefficients, support vectors of one
 * length, and a kernel that is either absent or a relation of vectors.
 */
#include "est_SVM.h"

#include "ebs_Fields.h"
#include "ets_FloatMat.h"

void est_SVM::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "vec arr =    ", vecArrE );
    f( "cff arr =    ", cffArrE );
    f( "thr =        ", thrE );
    f( "kernel ref = ", kernelRefE );
    // More coefficients than vectors are allowed; map uses only the first ones.
    f.check( cffArrE.size() >= vecArrE.size(), "each support vector has a coefficient" );
    f.check( !kernelRefE || kernelRefE.as<ets_ScalarRelation>(), "the kernel is no relation of vectors" );
    // With no vectors the loop does not run, so element 0 is not touched.
    for( const ets_FloatVec& vec : vecArrE )
        f.check( vec.size() == vecArrE[0].size(), "the support vectors are equally long" );
}

// Afterwards the machine has no vectors and no threshold, so it maps every vector to 0.
void est_SVM::free()
{
    vecArrE.free();
    cffArrE.free();
    thrE = 0;
    kernelRefE.release();
}

float est_SVM::map( const ets_FloatVec& inVecA ) const
{
    const int32 count = vecArrE.size();
    // Without support vectors any length is accepted, and the result is minus the threshold.
    if( count && inVecA.size() != vecArrE[0].size() )
        ert_raiseError( "float est_SVM::map( const ets_FloatVec& inVecA ) const:\ninVecA has wrong size %i - it should "
                        "be %i",
                        inVecA.size(), vecArrE[0].size() );
    ets_FloatVec relations;
    relations.size( count );
    if( const auto* const kernel = kernelRefE.as<ets_ScalarRelation>() )
        std::transform( vecArrE.begin(), vecArrE.end(), relations.begin(),
                        [&]( const ets_FloatVec& vecA ) { return kernel->relation( inVecA, vecA ); } );
    else
        ets_rowProducts( vecArrE, inVecA.size(), count, inVecA.data(), relations.data() );
    // A support vector ( 1, 2 ) with coefficient 0.5 and threshold 1 maps ( 2, 2 ) to 0.5 * 6 - 1
    // = 2 when there is no kernel.
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        sum += cffArrE[i] * relations[i];
    return sum - thrE;
}

void est_SVMTrainParam::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "smb = ", smb );
    f( "tol = ", tol );
    f( "eps = ", eps );
    f( "cache matrix = ", cacheMatrix );
    f( "max iterations = ", maxIterations );
}

void est_SVMTrainData::free()
{
    // Assigning a fresh object puts every other field back to its default, including fields added
    // later.
    est_SVMTrainData data;
    data.trainParam = trainParam;
    *this = data;
}

void est_SVMTrainData::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "kernel ref =    ", kernelRef );
    f( "train param =   ", trainParam );
    f( "vec arr =       ", vecArr );
    f( "cls arr =       ", clsArr );
    f( "alp arr =       ", alpArr );
    f( "err arr =       ", errArr );
    f( "max err ind =   ", maxErrInd );
    f( "min err ind =   ", minErrInd );
    f( "rnd seed =      ", rndSeed );
    f( "kernel matrix = ", kernelMatrix );
    f( "thr = ", thr );
}
