#include "ets_FloatVecArr.h"
#include "ets_lib.h"
#include "ets_testing.h"

using ebs_testing::raised;
using ets_testing::vecOf;

using ets_FloatVecTest = ebs_testing::Library<ets_initLibrary>;

TEST_F( ets_FloatVecTest, AddsWithEmptyAsZero )
{
    ets_FloatVec sum = vecOf( { 1, 2 } );
    sum += ets_FloatVec();
    sum += vecOf( { 10, 20 } );
    EXPECT_TRUE( sum.isEqual( vecOf( { 11, 22 } ) ) );
    sum = ets_FloatVec();
    sum -= vecOf( { 3, -4 } );
    EXPECT_TRUE( sum.isEqual( vecOf( { -3, 4 } ) ) );
    sum += sum;
    EXPECT_TRUE( sum.isEqual( vecOf( { -6, 8 } ) ) );
    EXPECT_EQ( raised(
                   [] {
                       vecOf( { 1, 2, 3 } ) += vecOf( { 1, 2, 3, 4 } );
                   } ),
               "ert_Error ets_FloatVec& ets_FloatVec::operator+=( const ets_FloatVec& floatVecA ):\n"
               "floatVecA.sizeE (4) != sizeE (3)" );
}

TEST_F( ets_FloatVecTest, CutsWhatExists )
{
    ets_FloatVec whole;
    for( int32 i = 0; i < 10; ++i )
        whole.append( float( i ) );
    EXPECT_TRUE( whole.subVec( 5, 8 ).isEqual( vecOf( { 8, 9 } ) ) );
    EXPECT_TRUE( whole.subVec( 3, -2 ).isEqual( vecOf( { 0, 1, 2 } ) ) );
    EXPECT_EQ( whole.subVec( -1, 4 ).size(), 0 );
}

TEST_F( ets_FloatVecTest, NormalizesAllButZero )
{
    EXPECT_TRUE( ets_floatVecNormalized( vecOf( { 3, 4 } ) ).nearlyEqual( vecOf( { 0.6f, 0.8f } ) ) );
    EXPECT_TRUE( ets_floatVecNormalized( vecOf( { 0, 0 } ) ).isEqual( vecOf( { 0, 0 } ) ) );
}

TEST_F( ets_FloatVecTest, TakesMagnitudes )
{
    ets_ComplexVec complexVec;
    complexVec.append( ebs_Complex( 3, 4 ) );
    EXPECT_EQ( ets_FloatVec( complexVec )[0], 5 );
    ets_DoubleVec doubleVec;
    doubleVec = static_cast<const ebs_Object&>( complexVec );
    EXPECT_EQ( doubleVec[0], 5 );
    EXPECT_EQ( ets_FloatVec( doubleVec )[0], 5 );
    EXPECT_EQ( raised( [] { ets_FloatVec vec( ( ets_FloatVecArr() ) ); } ),
               "ert_Error ets_FloatVec& ets_FloatVec::operator=( const ebs_Object& objectA ): cannot convert class "
               "'ets_FloatVecArr&' into 'ets_FloatVec&'" );
}

TEST_F( ets_FloatVecTest, ArraysCompareRowByRow )
{
    ets_FloatVecArr arr( 2 ), other( 2 );
    arr[0] = vecOf( { 1 } );
    other[0] = vecOf( { 1.00001f } );
    const ebs_Object& object = other;
    EXPECT_TRUE( arr == object );
    other.append();
    EXPECT_FALSE( arr == object );
    EXPECT_NE( raised( [&] { arr.ets_VectorMap::map( arr[0] ); } ).find( "not available in ets_FloatVecArr" ),
               std::string::npos );
}
