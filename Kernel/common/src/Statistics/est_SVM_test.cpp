/*
 * Checks the kernels at the points where their calculation changes course, and the machine that
 * uses them. The machine is read from text, so the checks made while reading are tested along with
 * the map.
 */
#include "est_lib.h"
#include "est_SVM.h"
#include "ets_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ets_testing::vecOf;

using est_SVMTest = ebs_testing::Library<est_initLibrary>;

TEST_F( est_SVMTest, GaussianKernelReadsItsTable )
{
    const est_GaussianKernel kernel;
    const double t2 = 0.778801, t3 = 0.687289;
    // At sigma 1 the table index is 8 times the squared distance. So 0.25 hits entry 2 exactly,
    // 0.325 lies at 2.6 between entries 2 and 3, and 9.87 at 78.96 is still inside. At 9.875 the
    // index is 79 and the result drops to 0.
    const struct
    {
        double sqrDistance, value;
    } rows[] = {
        { 0, 1 },     { 0.25, t2 }, { 0.3, 0.6 * t2 + 0.4 * t3 }, { 0.325, 0.4 * t2 + 0.6 * t3 }, { 3.0 / 8, t3 },
        { 9.875, 0 }, { 1e30, 0 },  { 9.87, std::exp( -9.87 ) },  { std::nan( "" ), 0 } };
    // The 5 in both vectors cancels out, so only the first element makes the distance.
    for( const auto& row : rows )
        EXPECT_NEAR( kernel.relation( vecOf( { float( std::sqrt( row.sqrDistance ) ), 5 } ), vecOf( { 0, 5 } ) ),
                     row.value, 2e-6 )
            << row.sqrDistance;
    EXPECT_EQ( kernel.selfRelation( vecOf( { 1, 2 } ) ), 1 );
}

TEST_F( est_SVMTest, FermiKernelIsHalfAtItsThreshold )
{
    const est_FermiKernel kernel;
    // The product is 0, which is the default threshold.
    EXPECT_EQ( kernel.relation( vecOf( { 1, 0 } ), vecOf( { 0, 1 } ) ), 0.5f );
    EXPECT_NEAR( kernel.relation( vecOf( { 2 } ), vecOf( { 1 } ) ), 1 / ( 1 + std::exp( -2.0 ) ), 1e-6 );
}

TEST_F( est_SVMTest, TrainingDataKeepTheirParameters )
{
    est_SVMTrainData data;
    data.trainParam.tol = 5;
    data.vecArr.append( vecOf( { 1 } ) );
    data.free();
    EXPECT_EQ( data.trainParam.tol, 5 );
    EXPECT_EQ( data.vecArr.size(), 0 );
}

TEST_F( est_SVMTest, WeighsItsSupportVectors )
{
    est_SVM machine;
    const std::string text = "est_SVM 1.00 vec arr = ets_FloatVecArr ets_FloatVecArr version = 1.00 size = 1 ( "
                             "ets_FloatVec size = 2 ( 1, 2 ) ) cff arr = ebs_FloatArr size = 1 ( 0.5 ) thr = 1 "
                             "kernel ref = ";
    read( machine, text + "NULL " );
    EXPECT_EQ( machine.map( vecOf( { 2, 2 } ) ), 2 );
    read( machine, text + "est_GaussianKernel 1.00 sigma = 2" );
    // The squared distance from ( 1, 1 ) to ( 1, 2 ) is 1, and divided by sigma squared it is
    // 0.25.
    EXPECT_NEAR( machine.map( vecOf( { 1, 1 } ) ), 0.5 * std::exp( -0.25 ) - 1, 1e-5 );
    EXPECT_NE( raised( [&] { machine.map( vecOf( { 1 } ) ); } ).find( "wrong size 1 - it should be 2" ),
               std::string::npos );
    // An ebs_IntObj can be read as an object but is no relation, so the check in fields refuses
    // it.
    EXPECT_NE( raised( [&] { read( machine, text + "ebs_IntObj 5" ); } ).find( "the kernel is no relation" ),
               std::string::npos );
}
