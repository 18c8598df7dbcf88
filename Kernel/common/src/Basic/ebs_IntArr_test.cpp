/*
 * Tests the typed arrays together: reading text, converting between classes, comparing and
 * summing, selecting, and sorting. Most cases build small arrays with ints() or floats() and
 * compare whole results. The last test holds the sort against std::sort on a thousand elements.
 */
#include "ebs_IntArr.h"

#include "ebs_ComplexArr.h"
#include "ebs_DoubleArr.h"
#include "ebs_FloatArr.h"
#include "ebs_FloatArrArr.h"
#include "ebs_Int64Arr.h"
#include "ebs_ShortArr.h"
#include "ebs_Sort.h"
#include "ebs_testing.h"

#include <numeric>

using namespace ebs_testing;

// The typed arrays and what ranks and selects their elements.
using ebs_Arr = Library<ebs_initLibrary>;

static ebs_IntArr ints( std::initializer_list<int32> elementsA )
{
    return arrOf<ebs_IntArr>( elementsA );
}
static ebs_FloatArr floats( std::initializer_list<float> elementsA )
{
    return arrOf<ebs_FloatArr>( elementsA );
}

TEST_F( ebs_Arr, ReadsOlderAndHandwrittenText )
{
    ebs_IntArr numbers;
    // An ebs_IntArr is read without a size and with commas or blanks between the numbers; an
    // ebs_DoubleArr insists on the size.
    numbers.fromString( "ebs_IntArr ( 1, 2 3 )" );
    EXPECT_TRUE( numbers == ints( { 1, 2, 3 } ) );
    EXPECT_NE( raised( [] { ebs_DoubleArr().fromString( "ebs_DoubleArr ( 1, 2 3 )" ); } ).find( "expected 'size ='" ),
               std::string::npos );

    ebs_ByteArr bytes;
    // 300 does not fit a byte and becomes 300 - 256 = 44.
    bytes.fromString( "ebs_ByteArr size = 2 ( 300, # and a comment\n 200 )" );
    EXPECT_TRUE( bytes.isEqual( arrOf<ebs_ByteArr>( { 44, 200 } ) ) );

    ebs_FloatArrArr rows;
    // The blanks around signs may be missing, and each row brings its own size.
    rows.fromString( "ebs_FloatArrArr size =2(ebs_FloatArr size =2(1,2),ebs_FloatArr size =1(3))" );
    EXPECT_EQ( rows[0].size(), 2 );
    EXPECT_EQ( rows[1][0], 3 );
    EXPECT_EQ( written( ebs_FloatArr() ), "ebs_FloatArr size = 0 (  )" );
}

TEST_F( ebs_Arr, ConvertsOtherNumbers )
{
    // Each source is loaded as an object and assigned to both array classes. 1e300 ends at the
    // largest int32, while 4294967295 keeps its low 32 bits, which are -1. A null in doubles marks
    // a conversion that must raise an error.
    const struct
    {
        const char* source;
        const char* ints;
        const char* doubles;
    } rows[] = { { "ebs_FloatArr size = 2 ( 1.9, -1.9 )", "1, -1", "1.9, -1.9" },
                 { "ebs_DoubleArr size = 2 ( 1e300, -2.5 )", "2147483647, -2", "1e+300, -2.5" },
                 { "ebs_ByteArr size = 1 ( 200 )", "200", "200" },
                 { "ebs_Int64Arr size = 1 ( 4294967295 )", "-1", nullptr },
                 { "ebs_ComplexArr size = 1 ( ( 3 + i4 ) )", "5", "5" },
                 { "ebs_AbsPhaseArr size = 1 ( 2.5 exp( 1PI i ) )", "2", "2.5" } };
    for( const auto& row : rows )
    {
        ebs_ObjectPtr source;
        esm_InMemStream in( row.source, int64( strlen( row.source ) ), esm_IO_ASCII );
        source.load( in );
        const std::string inInts = written( ebs_IntArr( *source ) );
        EXPECT_NE( inInts.find( std::string( "( " ) + row.ints + " )" ), std::string::npos ) << inInts;

        ebs_DoubleArr doubles;
        if( !row.doubles )
            EXPECT_NE( raised( [&] { doubles = *source; } ).find( "cannot convert class 'ebs_Int64Arr&'" ),
                       std::string::npos );
        else
        {
            doubles = *source;
            const std::string inDoubles = written( doubles );
            EXPECT_NE( inDoubles.find( std::string( "( " ) + row.doubles + " )" ), std::string::npos ) << inDoubles;
        }
    }
    ebs_Int64Arr longs;
    // Widening keeps the sign.
    longs = ints( { -1 } );
    EXPECT_EQ( longs[0], -1 );
    ebs_FloatArr magnitudes;
    // The magnitude of 3 - 4i is the root of 9 + 16, which is 5.
    magnitudes.import( arrOf<ebs_ComplexArr>( { { 3, -4 } } ) );
    EXPECT_EQ( magnitudes[0], 5 );
}

TEST_F( ebs_Arr, ComparesAndSumsUp )
{
    EXPECT_FALSE( ints( { 1 } ) == ints( { 2 } ) );
    EXPECT_TRUE( floats( { 1 } ) == floats( { 2 } ) ); // of one class
    // The tolerance at 1 lies between 0.00009 and 0.0002. It does not hold as a fixed distance:
    // beside 0, even 1e-30 counts as different.
    EXPECT_TRUE( floats( { 1, 0 } ).nearlyEqual( floats( { 1.00009f, 0 } ) ) );
    EXPECT_FALSE( floats( { 1 } ).nearlyEqual( floats( { 1.0002f } ) ) );
    EXPECT_FALSE( floats( { 0 } ).nearlyEqual( floats( { 1e-30f } ) ) );
    EXPECT_FALSE( floats( { 1 } ).nearlyEqual( floats( { 1, 1 } ) ) );

    const ebs_IntArr numbers = ints( { 3, 7, 1, 7, 1 } );
    // Of equal elements the first is reported, and a value that does not occur gives the size,
    // here 5.
    EXPECT_EQ( numbers.maxIndex(), 1 );
    EXPECT_EQ( numbers.minIndex(), 2 );
    EXPECT_EQ( numbers.index( 7 ), 1 );
    EXPECT_EQ( numbers.index( 5 ), 5 );
    // Three counts in one number: 7 occurs 2 times, 3 elements are greater than 1 and 3 are less
    // than 7.
    EXPECT_EQ( numbers.count( 7 ) * 100 + numbers.countGreater( 1 ) * 10 + numbers.countLess( 7 ), 233 );
    EXPECT_EQ( ints( { 2147483647, 1 } ).sum(), -2147483648 );
    // The sum of 16-bit elements is wider than they are.
    EXPECT_EQ( arrOf<ebs_ShortArr>( { 32767, 32767 } ).sum(), 65534 );

    ebs_FloatArr values = floats( { 1e8f, 1, -1e8f } ); // single precision would lose the 1
    EXPECT_EQ( values.sum(), 1 );
    // Appending an array to itself must double it once and then stop; element 4 is the second copy
    // of the 1.
    values.append( values );
    EXPECT_EQ( values.size(), 6 );
    EXPECT_EQ( values[4], 1 );
    EXPECT_EQ( values.mean(), 2.0f / 6 );
}

TEST_F( ebs_Arr, RanksAndSelects )
{
    const ebs_IntArr up = ints( { 1, 3, 3, 7 } ), down = ints( { 7, 3, 3, 1 } );
    // For 3, both directions give the last of the equal elements. 4 belongs at 3 in the ascending
    // array and at 1 in the descending one; 0 and 9 fall off opposite ends.
    const struct
    {
        int32 value, inUp, inDown;
    } places[] = { { 3, 2, 2 }, { 4, 3, 1 }, { 0, 0, 4 }, { 9, 4, 0 }, { 7, 3, 0 }, { 1, 0, 3 } };
    for( const auto& place : places )
    {
        EXPECT_EQ( up.sortedIndex( place.value ), place.inUp ) << place.value;
        EXPECT_EQ( down.sortedIndex( place.value ), place.inDown ) << place.value;
        // Read through the indexes 3, 2, 1, 0, the descending array ascends, so the positions are
        // those of up.
        EXPECT_EQ( down.sortedIndex( place.value, ints( { 3, 2, 1, 0 } ) ), place.inUp ) << place.value;
    }
    EXPECT_EQ( ebs_IntArr().sortedIndex( 5 ), 0 );

    ebs_IntArr result;
    result.range( 3, 0 );
    EXPECT_TRUE( result == ints( { 3, 2, 1, 0 } ) );
    result.range( -1, 1 );
    EXPECT_TRUE( result == ints( { -1, 0, 1 } ) );
    // Fills the three places left by the range before.
    result.fillIndex( ebs_DESCENDING );
    EXPECT_TRUE( result == ints( { 2, 1, 0 } ) );
    // Here the destination is also the index array.
    result.select( ints( { 10, 20, 30 } ), result );
    EXPECT_TRUE( result == ints( { 30, 20, 10 } ) );
    // Here it is its own source, and the repeated index makes the result longer than the source
    // was.
    result.select( result, ints( { 2, 2, 0, 1 } ) );
    EXPECT_TRUE( result == ints( { 10, 10, 30, 20 } ) );
    result.subArr( result, 1, 2 );
    EXPECT_TRUE( result == ints( { 10, 30 } ) );
    result.subArr( ints( { 1, 2, 3, 4, 5 } ), 1, 10 );
    EXPECT_TRUE( result == ints( { 2, 3, 4, 5 } ) );
    // Starting behind the four elements gives an empty array, not an error.
    result.subArr( up, 5, 1 );
    EXPECT_EQ( result.size(), 0 );
    EXPECT_TRUE( ints( { 5, 1, 5, 2 } ).intersection( ints( { 2, 5 } ) ) == ints( { 5, 5, 2 } ) );
    EXPECT_TRUE( up.indexGreaterEqual( 3 ) == ints( { 1, 2, 3 } ) );

    const ebs_FloatArr values = floats( { 4, 1, 3, 2 } );
    // Position 1.5 of the sorted 1, 2, 3, 4 is rounded up to 2, where the 3 stands.
    EXPECT_EQ( values.quantile( 0.5f ), 3 );
    EXPECT_EQ( values.quantile( 0 ), 1 );
    EXPECT_EQ( values.quantile( 1 ), 4 );
}

TEST_F( ebs_Arr, SortsWithTheStepsOfAHeap )
{
    ebs_IntArr keys;
    EXPECT_TRUE( keys.sortIndex( ints( { 30, 10, 20 } ), ebs_ASCENDING ) == ints( { 1, 2, 0 } ) );
    EXPECT_TRUE( keys == ints( { 10, 20, 30 } ) );
    // The sort is not stable: equal keys do not keep the order 0, 1, 2, 3. Another algorithm could
    // sort correctly and still fail here.
    EXPECT_TRUE( keys.sortIndex( ints( { 5, 5, 5, 5 } ), ebs_ASCENDING ) == ints( { 1, 2, 3, 0 } ) ); // by hand
    // 7 is no known order, so the elements are only copied.
    keys.sort( ints( { 2, 3, 1 } ), 7 );
    EXPECT_TRUE( keys == ints( { 2, 3, 1 } ) );

    ebs_FloatArr source;
    // The shift leaves 8 bits, so at most 256 different values fill the 1000 places and many keys
    // are equal.
    for( int32 i = 0, random = 1; i < 1000; ++i )
        source.append( float( ( random = random * 1664525 + 1013904223 ) >> 24 ) );
    for( const int32 order : { ebs_ASCENDING, ebs_DESCENDING } )
    {
        std::vector<float> expected( source.begin(), source.end() );
        std::sort( expected.begin(), expected.end() );
        if( order == ebs_DESCENDING )
            std::reverse( expected.begin(), expected.end() );
        ebs_FloatArr sorted, sortedAlone;
        ebs_IntArr indexes = sorted.sortIndex( source, order );
        sortedAlone.sort( source, order );
        EXPECT_TRUE( std::equal( sorted.begin(), sorted.end(), expected.begin(), expected.end() ) );
        EXPECT_TRUE( sorted.isEqual( sortedAlone ) );
        // Equal keys leave more than one valid index order, so the test follows each index back to
        // its element instead of expecting fixed indexes.
        for( int32 i = 0; i < indexes.size(); ++i )
            ASSERT_EQ( source[indexes[i]], sorted[i] );
        // Once the indexes are sorted, the largest, 999, must stand last.
        indexes.sort();
        EXPECT_EQ( indexes.sortedIndex( 999 ), 999 );
    }
}
