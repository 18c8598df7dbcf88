/*
 * Checks the order of generated banks, the search for levels, the sorted flag after reading, and
 * comparison. The banks are made by init() or changed by set(), so both the generated and the
 * listed form are covered.
 */
#include "egc_GaborParam.h"

#include "egc_lib.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_GaborParamTest = Library<egc_initLib>;

TEST_F( egc_GaborParamTest, BanksGoFromFineToCoarse )
{
    const egc_GaborParam gaborParam = egc_testing::bank();
    ASSERT_EQ( gaborParam.size(), 40 );
    EXPECT_NEAR( gaborParam.kArr()[8].x, M_PI / 2 * std::sqrt( 0.5 ), 1e-6 );
    EXPECT_EQ( gaborParam.kArr()[8].y, 0 );
    EXPECT_NEAR( gaborParam.kArr()[4].y, M_PI / 2, 1e-6 );
    EXPECT_NEAR( gaborParam.kAbsArr()[39], M_PI / 8, 1e-6 );

    // The bank has 5 levels of 8. One skip drops 8 wavelets from either end; five or more leave
    // nothing, so begin reaches 40 and end reaches 0.
    const struct
    {
        int32 skipped, begin, end;
    } cases[] = { { 0, 0, 40 }, { 1, 8, 32 }, { 4, 32, 8 }, { 5, 40, 0 }, { 9, 40, 0 } };
    for( const auto& c : cases )
    {
        EXPECT_EQ( gaborParam.highLevelBeginIndex( c.skipped ), c.begin );
        EXPECT_EQ( gaborParam.lowLevelEndIndex( c.skipped ), c.end );
    }
    egc_GaborParam unsorted = gaborParam;
    // set() clears the sorted flag whatever it stores, so even a skip of 0 raises.
    unsorted.set( 3, { 9, 9 }, 6, 2 );
    EXPECT_EQ( raised( [&] { unsorted.highLevelBeginIndex( 0 ); } ),
               "ert_Error int32 egc_GaborParam::highLevelBeginIndex( int32 skipHighLevelsA ) const: parameters are not "
               "sorted" );
}

TEST_F( egc_GaborParamTest, StoredBanksAreSortedOnlyIfTheyAre )
{
    egc_GaborParam gaborParam, other;
    // init() goes by the factor alone: 1.0001 is above 1, although neverGrows() would let so small
    // a growth pass.
    gaborParam.init( 2, 1, 1, 1.0001, 6, 2 );
    EXPECT_FALSE( gaborParam.isSorted() );

    gaborParam.size( 2 );
    for( const float length : { 0.9995f, 1.1f } )
        for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
        {
            gaborParam.set( 0, { 1, 0 }, 6, 2 );
            gaborParam.set( 1, { length, 0 }, 6, 2 );
            // set() has left the bank itself unsorted, so a true flag in the other one can come
            // only from the check on reading.
            read( other, written( gaborParam, ioType ) );
            EXPECT_EQ( other.isSorted(), length < 1 );
        }
    EXPECT_THAT( raised(
                     [&]
                     {
                         read( other, "egc_GaborParam 1.00 k arr = ets_Float2DVecArr size = 1 ( ( 1, 1 ) ) "
                                      "sigma arr = ebs_FloatArr size = 0 ( ) precision arr = ebs_FloatArr size = "
                                      "0 ( )" );
                     } ),
                 testing::HasSubstr( "the arrays differ in size" ) );
}

TEST_F( egc_GaborParamTest, BanksAreEqualOrDifferInPrecisionOnly )
{
    egc_GaborParam gaborParam, precise, shorter;
    gaborParam.init( 1, 2, 1, 0.5, 6, 2 );
    // A maximum that is 0.00005 off is still compatible, while 0.9 in the next bank is not. The
    // precision of 3 against 2 makes the banks unequal but leaves them compatible.
    precise.init( 1, 2, 1.00005, 0.5, 6, 3 );
    shorter.init( 1, 2, 0.9, 0.5, 6, 2 );
    EXPECT_TRUE( gaborParam.isCompatible( precise ) );
    EXPECT_FALSE( gaborParam == precise );
    EXPECT_FALSE( gaborParam.isCompatible( shorter ) );
    // Setting a wavelet to its own values turns a generated bank into a listed one, so the same
    // checks now go through the arrays.
    for( egc_GaborParam* param : { &gaborParam, &precise, &shorter } )
        param->set( 0, param->kArr()[0], param->sigmaArr()[0], param->precisionArr()[0] );
    EXPECT_TRUE( gaborParam.isCompatible( precise ) );
    EXPECT_FALSE( gaborParam == precise );
    EXPECT_FALSE( gaborParam.isCompatible( shorter ) );
}
