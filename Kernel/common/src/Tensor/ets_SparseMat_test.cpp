#include "ets_SparseMat.h"

#include "ets_lib.h"
#include "ets_testing.h"

using ebs_testing::raised;
using ebs_testing::written;
using ets_testing::vecOf;

using ets_SparseMatTest = ebs_testing::Library<ets_initLibrary>;

TEST_F( ets_SparseMatTest, KeepsTheRunOfEachRow )
{
    ets_FloatMat dense;
    for( const ets_FloatVec& row : { vecOf( { 0, 0, 3, 0, 5, 0 } ), vecOf( { 0, 0, 0, 0, 0, 0 } ),
                                     vecOf( { 1, 1e-7f, 1, 0, 0, 0 } ), vecOf( { 1e-7f, 0, 0, 0, 0, 2 } ) } )
        dense.append( row );
    ets_SparseMat sparse;
    sparse = static_cast<const ebs_Object&>( dense );
    EXPECT_NE( written( sparse ).find( "offs arr = ebs_IntArr size = 4 ( 2, 6, 0, 5 )" ), std::string::npos );
    EXPECT_TRUE( sparse.row( 0 ).isEqual( dense[0] ) );
    const ets_FloatVec in = vecOf( { 1, 2, 3, 4, 5, 6 } );
    EXPECT_TRUE( sparse.ets_VectorMap::map( in ).nearlyEqual( dense.ets_VectorMap::map( in ) ) );
    EXPECT_NE( raised( [&] { sparse.row( 4, in ); } ).find( "indexA is out of range" ), std::string::npos );
    EXPECT_NE( raised( [&] { sparse.row( 0, vecOf( { 1 } ) ); } ).find( "vecA has wrong size" ), std::string::npos );
}

TEST_F( ets_SparseMatTest, AffineMapsConvert )
{
    ets_FloatAlt dense, back;
    dense.mat.setIdentity( 2 );
    dense.vec = vecOf( { 1, 2 } );
    ets_SparseAlt sparse;
    sparse = static_cast<const ebs_Object&>( dense );
    EXPECT_TRUE( sparse.ets_VectorMap::map( vecOf( { 3, 4 } ) ).isEqual( vecOf( { 4, 6 } ) ) );
    back = static_cast<const ebs_Object&>( sparse );
    EXPECT_TRUE( back == static_cast<const ebs_Object&>( dense ) );
}
