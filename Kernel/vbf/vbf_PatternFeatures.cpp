/*
 * Computes the activity of a patch of bits: blocks of it are compared with stored patterns, and
 * weights, masks or tables turn the resulting bits into a sum. A patch has one word per column and
 * one bit per row, so that word operations treat many rows at once. For dense features, whose
 * blocks overlap, setBlocks() rearranges the data in blocksE on first use, and eachBlock()
 * compares eight groups at a time. The tiled, reduced and compact ones read dataArr directly. The
 * activity methods rely on the sizes that the fields methods check.
 */
#include "vbf_PatternFeatures.h"

#include "ebs_Fields.h"

#include <array>
#include <cstring>

using Words = vbf_Words;
static constexpr int32 lanes = vbf_lanes;

static uint32 rowMask( int32 rowsA )
{
    // A shift by 32 would be undefined, hence the first case. Height 24 and blocks of 4 rows leave
    // 21 rows to begin at: 0x1FFFFF.
    return rowsA >= 32 ? ~0u : rowsA <= 0 ? 0 : ( 1u << rowsA ) - 1;
}

// Fires where all bits of 2 x 2 differ.
struct Match
{
    static constexpr int32 columns = 2, rows = 2, patterns = 4, thresholds = 0;
    static void compare( const Words* columnsA, const Words* storedA, uint32 maskA, Words& firesA )
    {
        // Bit r stands for the block that begins at row r; the shift by 1 brings its second row
        // there. Patterns go down the first column, then down the second. A stored 0 asks for a
        // set bit.
        firesA = ( columnsA[0] ^ storedA[0] ) & ( ( columnsA[0] >> 1 ) ^ storedA[1] ) & ( columnsA[1] ^ storedA[2] ) &
                 ( ( columnsA[1] >> 1 ) ^ storedA[3] ) & maskA;
    }
};

// Passes where the number of bits that differ, plus a threshold, stays below 8 or, for more than 8 bits, 16. Numbers
// stand upright: bit i of all rows is one word, so that all rows are added at once.
template<int32 columnCount, int32 rowCount>
struct Count
{
    static constexpr int32 columns = columnCount, rows = rowCount, patterns = columns * rows, thresholds = 4;
    static void compare( const Words* columnsA, const Words* storedA, uint32 maskA, Words& passesA )
    {
        Words sum[5] = {};
        for( int32 i = 0; i < patterns; ++i )
        {
            // Starts as a number of one bit for each row. Rows outside maskA count 0 and pass
            // whenever their threshold alone stays below the limit.
            Words carry = ( ( columnsA[i / rows] >> ( i % rows ) ) ^ storedA[i] ) & maskA;
            // Up to 16 differing bits need five words, while 8 or 9 need four: the loop stops
            // where patterns has no more bits.
            for( int32 bit = 0; patterns >> bit; ++bit )
            {
                const Words next = sum[bit] & carry;
                sum[bit] ^= carry;
                carry = next;
            }
        }
        // Adds the threshold bit by bit as a full adder does; what carry holds at the end is worth
        // 16.
        Words carry = {};
        for( int32 bit = 0; bit < 4; ++bit )
        {
            const Words threshold = storedA[patterns + bit], either = sum[bit] ^ threshold;
            const Words next = ( sum[bit] & threshold ) | ( either & carry );
            sum[bit] = either ^ carry;
            carry = next;
        }
        // For 8 patterns a bit worth 8 or more fails the row, otherwise one worth 16. In 3 x 3, 6
        // differing bits pass with threshold 9, as 15 is below 16, and fail with 10.
        passesA = ~( patterns == 8 ? sum[3] | sum[4] | carry : sum[4] | carry );
    }
};

// What dense groups hold: patterns, thresholds, and as many words as weigh the result.
template<class CompareA, int32 planesA = 0>
struct DenseGroups
{
    using Compare = CompareA;
    static constexpr int32 planes = planesA, words = Compare::patterns + Compare::thresholds + planes;
    static constexpr vbf_PatternFeature::Groups groups = { Compare::columns, true, words };
};

// The thresholds come as one number of four bits for each row: row 4 * k + i is number k of word i.
static void setUpright( uint32* thresholdsA )
{
    uint32 upright[4] = {};
    // Number 2 of word 1 belongs to row 9: a 5 there sets bit 9 of upright[0] and upright[2].
    for( int32 bit = 0; bit < 4; ++bit )
        for( int32 i = 0; i < 4; ++i )
            upright[bit] |= ( thresholdsA[i] >> bit & 0x11111111 ) << i;
    std::copy_n( upright, 4, thresholdsA );
}

int32 vbf_PatternFeature::groupCount( const Groups& groupsA ) const
{
    // Dense blocks of 4 columns begin at 21 places of 24 columns; tiled groups of 8 fit 3 times,
    // and columns left over are not used. A patch narrower than a dense block has no groups.
    return groupsA.isDense ? std::max( patchWidthE - groupsA.columns + 1, 0 ) : patchWidthE / groupsA.columns;
}

void vbf_PatternFeature::check( ebs_Fields& f, int64 wordsA ) const
{
    f.check( patchHeightE >= 0, "a patch is smaller than nothing" );
    f.check( dataArr.size() >= wordsA, "the feature lacks words" );
}
void vbf_PatternFeature::dataFields( ebs_Fields& f, const Groups& groupsA, bool isNarrowA )
{
    f.version( classId(), 100 );
    patchFields( f, isNarrowA );
    f( "data arr =        ", dataArr );
    f( "activity factor = ", activityFactor );
    // Comes after the fields are read, as groupCount() needs the patch width and check() the data.
    check( f, int64( groupCount( groupsA ) ) * groupsA.words );
}

// Thresholds may stand behind other words of a group: they are moved to the patterns.
template<class Dense>
void vbf_PatternFeature::setBlocks( const ebs_IntArr& dataA, int32 thresholdsA, int32 layersA ) const
{
    using Compare = typename Dense::Compare;
    constexpr int32 words = Dense::words;
    // Rounded up, so that 21 groups take three blocks; the lanes behind the last group stay 0.
    const int32 groups = groupCount( Dense::groups ), blocks = ( groups + lanes - 1 ) / lanes;
    blocksE->words.assign( size_t( layersA ) * blocks * words, Words{} );
    // The zeros behind the patch let the last block load eight columns for each column of a group.
    blocksE->patch.assign( size_t( blocks ) * lanes + Compare::columns, 0 );
    std::array<uint32, words> group;
    for( int32 layer = 0; layer < layersA; ++layer )
        for( int32 i = 0; i < groups; ++i )
        {
            std::copy_n( dataA.data() + int64( layer * groups + i ) * words, words, group.begin() );
            const auto thresholds = group.begin() + thresholdsA;
            // With 8 patterns, one weight word and thresholdsA 9, words 9 to 12 move to 8 to 11
            // and the weight word to 12.
            std::rotate( group.begin() + Compare::patterns, thresholds, thresholds + Compare::thresholds );
            if constexpr( Compare::thresholds > 0 )
                setUpright( &group[Compare::patterns] );
            Words* const block = &blocksE->words[size_t( layer * blocks + i / lanes ) * words];
            for( int32 k = 0; k < words; ++k )
                block[k][i % lanes] = group[k];
        }
}

// Calls scoreA( result, words, group ) for eight groups at a time, of which the first is told; the words are those
// behind the thresholds. Behind the last group all words are 0.
template<class Dense, class Score>
void vbf_PatternFeature::eachBlock( const uint32* patchA, int32 layersA, const Score& scoreA ) const
{
    using Compare = typename Dense::Compare;
    const int32 groups = groupCount( Dense::groups );
    const uint32 mask = rowMask( patchHeightE - Compare::rows + 1 );
    std::copy_n( patchA, patchWidthE, blocksE->patch.begin() );
    const Words* stored = blocksE->words.data();
    // stored runs on through blocks and layers in the order in which setBlocks() wrote them.
    for( int32 layer = 0; layer < layersA; ++layer )
        for( int32 group = 0; group < groups; group += lanes, stored += Dense::words )
        {
            Words columns[Compare::columns], result;
            // Lane j of columns[i] is patch column group + j + i, so neighbouring lanes overlap.
            // memcpy serves because the address need not be aligned for a vector.
            for( int32 i = 0; i < Compare::columns; ++i )
                std::memcpy( &columns[i], &blocksE->patch[group + i], sizeof( Words ) );
            Compare::compare( columns, stored, mask, result );
            scoreA( result, stored + Compare::patterns + Compare::thresholds, group );
        }
}

// Adds the weight of each bit that is set, told by words for its highest bit, the next one and so on.
template<int32 planes, class Bits>
static void addWeights( const Bits& bitsA, const Bits* planesA, Bits& sumA )
{
    for( int32 i = 0; i < planes; ++i )
    {
        // With four planes, a bit set in the first and the last plane weighs 8 + 1 = 9.
        Bits count = bitsA & planesA[i];
        vbf_countBits( count );
        sumA += count << ( planes - 1 - i );
    }
}

static int32 total( const Words& wordsA )
{
    uint32 sum = 0;
    for( int32 i = 0; i < lanes; ++i )
        sum += wordsA[i];
    return int32( sum );
}

template<class Dense>
float vbf_PatternFeature::weighted( const uint32* patchA, int32 thresholdsA, int32 layersA ) const
{
    // A block of 4 rows can begin at 29 rows, so the top three bits are dropped for 8 patterns.
    // For 9 and 16 patterns they stay: there the masked rows pass, since a threshold of four bits
    // is below 16, and their weights add a constant.
    constexpr uint32 used = Dense::Compare::patterns == 8 ? 0x1FFFFFFF : ~0u;
    // Built on the first call and then kept: a change of dataArr has no effect here until
    // blocksE->words is emptied.
    if( blocksE->words.empty() )
        setBlocks<Dense>( dataArr, thresholdsA, layersA );
    Words sum = {};
    eachBlock<Dense>( patchA, layersA,
                      [&]( const Words& resultA, const Words* planesA, int32 )
                      { addWeights<Dense::planes>( Words( resultA & used ), planesA, sum ); } );
    return float( total( sum ) ) * activityFactor;
}

using L01Dns2x4 = DenseGroups<Count<2, 4>, 1>;
void vbf_L01Dns2x4Ftr::fields( ebs_Fields& f )
{
    dataFields( f, L01Dns2x4::groups );
}
float vbf_L01Dns2x4Ftr::activity( const uint32* patchA ) const
{
    return weighted<L01Dns2x4>( patchA, 9 );
}

// The arguments behind the class go to DenseGroups: the block and the number of weight words. They
// are variadic because the comma in Count<2, 4> splits them for the preprocessor.
#define VBF_WEIGHTED( C, ... )                                                                                         \
    void C::fields( ebs_Fields& f )                                                                                    \
    {                                                                                                                  \
        dataFields( f, DenseGroups<__VA_ARGS__>::groups, true );                                                       \
    }                                                                                                                  \
    float C::activity( const uint32* patchA ) const                                                                    \
    {                                                                                                                  \
        return weighted<DenseGroups<__VA_ARGS__>>( patchA );                                                           \
    }
VBF_WEIGHTED( vbf_L04Dns2x4Ftr, Count<2, 4>, 4 )
VBF_WEIGHTED( vbf_L04Dns3x3Ftr, Count<3, 3>, 4 )
VBF_WEIGHTED( vbf_L06Dns3x3Ftr, Count<3, 3>, 6 )
VBF_WEIGHTED( vbf_L06Dns4x4Ftr, Count<4, 4>, 6 )

using L06DnsNx4x4 = DenseGroups<Count<4, 4>, 6>;
void vbf_L06DnsNx4x4Ftr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    patchFields( f, true );
    f( "layers =          ", layers );
    f( "data arr =        ", dataArr );
    f( "activity factor = ", activityFactor );
    // layers is read before this and goes into the next check, because dataArr has to hold that
    // many sets of groups one after the other.
    f.check( layers >= 0, "there are less layers than none" );
    check( f, int64( layers ) * groupCount( L06DnsNx4x4::groups ) * L06DnsNx4x4::words );
}
float vbf_L06DnsNx4x4Ftr::activity( const uint32* patchA ) const
{
    return weighted<L06DnsNx4x4>( patchA, L06DnsNx4x4::Compare::patterns, layers );
}

using L04Dns2x2 = DenseGroups<Match, 4>;
void vbf_L04Dns2x2Ftr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    patchFields( f );
    f( "data arr = ", dataArr );
    f( "w shift =  ", wShift );
    f( "activity factor = ", activityFactor );
    check( f, int64( groupCount( L04Dns2x2::groups ) ) * L04Dns2x2::words );
}
float vbf_L04Dns2x2Ftr::activity( const uint32* patchA ) const
{
    if( blocksE->words.empty() )
        setBlocks<L04Dns2x2>( dataArr );
    const int32 groups = groupCount( L04Dns2x2::groups );
    Words sum = {};
    int32 fired = 0;
    eachBlock<L04Dns2x2>( patchA, 1,
                          [&]( const Words& firesA, const Words* planesA, int32 groupA )
                          {
                              addWeights<L04Dns2x2::planes>( firesA, planesA, sum );
                              for( int32 i = 0; i < lanes && groupA + i < groups; ++i )
                                  fired += vbf_bitCount( firesA[i] );
                          } );
    // A block that fires adds wShift and, on top, its weight times activityFactor: with weight 9
    // it is wShift + 9 * activityFactor.
    return float( fired ) * wShift + float( total( sum ) ) * activityFactor;
}

// The sum of what the table says to the lowest four bits, the next four and so on.
static int32 lookUp( uint32 bitsA, const int16* tableA, int32 countA )
{
    int32 sum = 0;
    // Each four bits have their own 16 entries: with countA 2, 0x21 adds table[1] and table[16 +
    // 2].
    for( int32 i = 0; i < countA; ++i )
        sum += tableA[16 * i + ( bitsA >> ( 4 * i ) & 15 )];
    return sum;
}

void vbf_TableFeature::tableFields( ebs_Fields& f, const char* dataTagA )
{
    patchFields( f );
    f( dataTagA, dataArr );
    f( "table =           ", table );
    f( "activity factor = ", activityFactor );
}
void vbf_TableFeature::checkTable( ebs_Fields& f, const Groups& groupsA, int32 numbersA ) const
{
    const int64 groups = groupCount( groupsA );
    // lookUp() shifts by 4 * i, which has to stay below 32.
    f.check( numbersA <= 8, "a patch has 32 rows" );
    check( f, groups * groupsA.words );
    // A patch of 24 x 24 with dense blocks of two columns needs 23 * 6 * 16 = 2208 entries.
    f.check( table.size() >= groups * numbersA * 16, "the table is too short" );
}
template<class Dense>
float vbf_TableFeature::tabulated( const uint32* patchA ) const
{
    constexpr uint32 used = Dense::Compare::patterns == 8 ? 0x1FFFFFFF : ~0u;
    if( blocksE->words.empty() )
        setBlocks<Dense>( dataArr );
    // numbers has to be the count given to checkTable(). Rows beyond the last full four are not
    // looked up: height 26 gives 6 numbers for rows 0 to 23.
    const int32 groups = groupCount( Dense::groups ), numbers = patchHeightE / 4;
    int32 sum = 0;
    eachBlock<Dense>( patchA, 1,
                      [&]( const Words& resultA, const Words*, int32 groupA )
                      {
                          // The bound matters here, since a lane without a group would index
                          // beyond the entries that checkTable() asks for.
                          for( int32 i = 0; i < lanes && groupA + i < groups; ++i )
                              sum += lookUp( resultA[i] & used, table.data() + ( groupA + i ) * numbers * 16, numbers );
                      } );
    return float( sum ) * activityFactor;
}

using I04Dns2x2 = DenseGroups<Match>;
void vbf_I04Dns2x2Ftr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    tableFields( f, "ptn arr =         " );
    checkTable( f, I04Dns2x2::groups, patchHeightE / 4 );
}
float vbf_I04Dns2x2Ftr::activity( const uint32* patchA ) const
{
    return tabulated<I04Dns2x2>( patchA );
}

using I04Dns2x4 = DenseGroups<Count<2, 4>>;
void vbf_I04Dns2x4Ftr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    tableFields( f, "data arr =        " );
    checkTable( f, I04Dns2x4::groups, patchHeightE / 4 );
}
float vbf_I04Dns2x4Ftr::activity( const uint32* patchA ) const
{
    return tabulated<I04Dns2x4>( patchA );
}

// In how many rows a block of a patch of 32 can begin.
template<class Dense>
constexpr int32 rowPlaces = 32 - Dense::Compare::rows + 1;

template<class Dense>
void vbf_RowFeature::rowFields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    patchFields( f, true );
    f( "ptn arr =         ", dataArr );
    f( "thr arr =         ", thrArr );
    f( "ffc arr =         ", ffcArr );
    f( "activity factor = ", activityFactor );
    f( "sum offs = ", sumOffs );
    const int64 groups = groupCount( Dense::groups );
    check( f, groups * Dense::Compare::patterns );
    // Weights are stored for 30 rows of 3 x 3 blocks and 29 of 4 x 4 ones, whatever the height of
    // the patch.
    f.check( thrArr.size() >= 4 * groups && ffcArr.size() >= rowPlaces<Dense> * groups,
             "the feature lacks thresholds or weights" );
}
template<class Dense>
float vbf_RowFeature::weightedRows( const uint32* patchA ) const
{
    constexpr int32 patterns = Dense::Compare::patterns, rows = rowPlaces<Dense>;
    const int32 groups = groupCount( Dense::groups );
    if( blocksE->words.empty() )
    {
        // Patterns and thresholds are stored apart; setBlocks() wants them joined group by group.
        ebs_IntArr joined;
        for( int32 i = 0; i < groups; ++i )
        {
            for( int32 k = 0; k < patterns; ++k )
                joined.append( dataArr[i * patterns + k] );
            for( int32 k = 0; k < 4; ++k )
                joined.append( thrArr[i * 4 + k] );
        }
        setBlocks<Dense>( joined );
    }
    int32 sum = -sumOffs;
    // Here the rows that fail count: those where differing bits and threshold reach 16. Rows
    // masked in a lower patch pass and so add nothing.
    eachBlock<Dense>( patchA, 1,
                      [&]( const Words& passesA, const Words*, int32 groupA )
                      {
                          for( int32 i = 0; i < lanes && groupA + i < groups; ++i )
                              for( int32 row = 0; row < rows; ++row )
                                  if( !( passesA[i] >> row & 1 ) )
                                      sum += ffcArr[( groupA + i ) * rows + row];
                      } );
    return float( sum ) * activityFactor;
}

using W16Dns3x3 = DenseGroups<Count<3, 3>>;
void vbf_W16Dns3x3Ftr::fields( ebs_Fields& f )
{
    rowFields<W16Dns3x3>( f );
}
float vbf_W16Dns3x3Ftr::activity( const uint32* patchA ) const
{
    return weightedRows<W16Dns3x3>( patchA );
}

using W16Dns4x4 = DenseGroups<Count<4, 4>>;
void vbf_W16Dns4x4Ftr::fields( ebs_Fields& f )
{
    rowFields<W16Dns4x4>( f );
}
float vbf_W16Dns4x4Ftr::activity( const uint32* patchA ) const
{
    return weightedRows<W16Dns4x4>( patchA );
}

// Blocks side by side: two columns and four rows, eight blocks of which fill a word: row 4 * k of pair m is bit 4 * k +
// m. Eight columns have twelve words: for each pair two patterns and the thresholds.
static uint32 tiles( const uint32* patchA, const int32* storedA )
{
    const auto countBits = []( uint32 wordA ) // of each four
    {
        // Two bits become their count: 3 - 1 = 2. The next line adds neighbouring pairs, so that
        // four bits hold 0 to 4.
        wordA = wordA - ( wordA >> 1 & 0x55555555 );
        return ( wordA & 0x33333333 ) + ( wordA >> 2 & 0x33333333 );
    };
    uint32 passes = 0;
    for( int32 pair = 0; pair < 4; ++pair, patchA += 2, storedA += 3 )
    {
        const uint32 threshold = storedA[2];
        const uint32 sum = countBits( patchA[0] ^ storedA[0] ) + countBits( patchA[1] ^ storedA[1] );
        // Leaves out bit 3 so that no sum, at most 7 + 7 = 14, carries into the next four.
        const uint32 low = ( sum & 0x77777777 ) + ( threshold & 0x77777777 ); // bit 3 tells 8 or more
        // Passes where count plus threshold is below 8, as in Count: bit 3 must be clear in sum,
        // threshold and low. 5 differing bits pass with threshold 2 and fail with 3.
        passes |= ( ~( sum | threshold | low ) >> 3 & 0x11111111 ) << pair;
    }
    return passes;
}

static constexpr vbf_PatternFeature::Groups L01Tld2x4 = { 8, false, 13 };
void vbf_L01Tld2x4Ftr::fields( ebs_Fields& f )
{
    dataFields( f, L01Tld2x4 );
}
float vbf_L01Tld2x4Ftr::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    const int32* stored = dataArr.data();
    // Word 0 of a group is the mask of the blocks that count; the 12 words for tiles() follow.
    for( int32 x = 0; x + 8 <= patchWidthE; x += 8, stored += L01Tld2x4.words )
        sum += vbf_bitCount( tiles( patchA + x, stored + 1 ) & uint32( stored[0] ) );
    return float( sum ) * activityFactor;
}

static constexpr vbf_PatternFeature::Groups L04Tld2x4 = { 8, false, 16 };
void vbf_L04Tld2x4Ftr::fields( ebs_Fields& f )
{
    dataFields( f, L04Tld2x4 );
}
float vbf_L04Tld2x4Ftr::activity( const uint32* patchA ) const
{
    uint32 sum = 0;
    const int32* stored = dataArr.data();
    // The 12 words for tiles() come first here, then four weight words, highest bit first.
    for( int32 x = 0; x + 8 <= patchWidthE; x += 8, stored += L04Tld2x4.words )
        addWeights<4>( tiles( patchA + x, stored ), reinterpret_cast<const uint32*>( stored + 12 ), sum );
    return float( int32( sum ) ) * activityFactor;
}

static constexpr vbf_PatternFeature::Groups I04Tld2x4 = { 8, false, 12 };
void vbf_I04Tld2x4Ftr::fields( ebs_Fields& f )
{
    if( f.version( record(), 101 ) > 100 )
        tableFields( f, "data arr =        " );
    else
    {
        // Version 100 keeps patterns and thresholds apart; they are joined as two patterns and a
        // threshold, which is the order tiles() reads.
        ebs_IntArr patterns, thresholds;
        patchFields( f );
        f( "ptn arr = ", patterns );
        f( "thr arr = ", thresholds );
        f( "table = ", table );
        f( "activity factor = ", activityFactor );
        f.check( patterns.size() == 2 * int64( thresholds.size() ), "the feature lacks thresholds" );
        dataArr.size( 0 );
        for( int32 i = 0; i < thresholds.size(); ++i )
            for( const int32 word : { patterns[2 * i], patterns[2 * i + 1], thresholds[i] } )
                dataArr.append( word );
    }
    // tiles() fills 32 bits, so eight numbers are looked up whatever the patch height is.
    checkTable( f, I04Tld2x4, 8 );
}
float vbf_I04Tld2x4Ftr::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    for( int32 group = 0; group < groupCount( I04Tld2x4 ); ++group )
        sum += lookUp( tiles( patchA + 8 * group, dataArr.data() + I04Tld2x4.words * group ),
                       table.data() + 8 * 16 * group, 8 );
    return float( sum ) * activityFactor;
}

void vbf_L00Tld1x1Ftr::fields( ebs_Fields& f )
{
    dataFields( f, { 4, false, 4 } );
}
float vbf_L00Tld1x1Ftr::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    // Rounded down to full groups of four, for which fields() has checked the words; width 26 uses
    // 24 columns.
    for( int32 x = 0; x < patchWidthE / 4 * 4; ++x )
        sum += vbf_bitCount( patchA[x] ^ uint32( dataArr[x] ) );
    return float( sum ) * activityFactor;
}
void vbf_L01Tld1x1Ftr::fields( ebs_Fields& f )
{
    dataFields( f, { 4, false, 8 } );
}
float vbf_L01Tld1x1Ftr::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    // A column has two words: the pattern and the mask of the bits that count.
    for( int32 x = 0; x < patchWidthE / 4 * 4; ++x )
        sum += vbf_bitCount( ( patchA[x] ^ uint32( dataArr[2 * x] ) ) & uint32( dataArr[2 * x + 1] ) );
    return float( sum ) * activityFactor;
}

static constexpr vbf_PatternFeature::Groups reducedGroups = { 4, false, 2 };

// Four columns become one word: reduceA( a, b ) makes a bit of each two rows of two columns, at the upper one.
template<class Reduce>
float vbf_PatternFeature::reduced( const uint32* patchA, const Reduce& reduceA ) const
{
    int32 sum = 0;
    const int32* stored = dataArr.data();
    for( int32 x = 0; x + 4 <= patchWidthE; x += 4, stored += reducedGroups.words )
    {
        const uint32 left = reduceA( patchA[x], patchA[x + 1] ), right = reduceA( patchA[x + 2], patchA[x + 3] );
        // Row 2 * k of the left pair becomes bit 2 * k, that of the right pair bit 2 * k + 1. The
        // masks drop the odd bits, which belong to blocks that begin between the wanted ones.
        const uint32 word = ( left & 0x55555555 ) | ( right & 0x55555555 ) << 1;
        sum += vbf_bitCount( ( word ^ uint32( stored[0] ) ) & uint32( stored[1] ) );
    }
    return float( sum ) * activityFactor;
}

void vbf_L01Raa2x2Ftr::fields( ebs_Fields& f )
{
    dataFields( f, reducedGroups );
}
float vbf_L01Raa2x2Ftr::activity( const uint32* patchA ) const
{
    return reduced( patchA, []( uint32 aA, uint32 bA ) { return aA & bA & ( aA & bA ) >> 1; } );
}
void vbf_L01Rao2x2Ftr::fields( ebs_Fields& f )
{
    dataFields( f, reducedGroups );
}
float vbf_L01Rao2x2Ftr::activity( const uint32* patchA ) const
{
    return reduced( patchA, []( uint32 aA, uint32 bA ) { return ( aA & bA ) | ( aA & bA ) >> 1; } );
}
void vbf_L01Roo2x2Ftr::fields( ebs_Fields& f )
{
    dataFields( f, reducedGroups );
}
float vbf_L01Roo2x2Ftr::activity( const uint32* patchA ) const
{
    return reduced( patchA, []( uint32 aA, uint32 bA ) { return aA | bA | ( aA | bA ) >> 1; } );
}
void vbf_L01Sum2x2Ftr::fields( ebs_Fields& f )
{
    dataFields( f, reducedGroups );
}
float vbf_L01Sum2x2Ftr::activity( const uint32* patchA ) const
{
    return reduced( patchA,
                    []( uint32 aA, uint32 bA )
                    {
                        // Set where two or more of the four bits are: both in one row, or at least
                        // one in each row.
                        const uint32 both = aA & bA, any = aA | bA;
                        return both | both >> 1 | ( any & any >> 1 );
                    } );
}

void vbf_CompactFeature::compactFields( ebs_Fields& f, int32 ( *wordsA )( int32 patchWidthA ) )
{
    f.version( classId(), 100 );
    // The sizes are stored with 16 bits, so they go through locals, and patchSize() takes them
    // over before check() uses the width.
    int16 width = int16( patchWidthE ), height = int16( patchHeightE );
    f( "patch width =     ", width );
    f( "patch height =    ", height );
    f( "x off =           ", xOff );
    f( "y off =           ", yOff );
    f( "data arr =        ", dataArr );
    f( "activity factor = ", activityFactor );
    if( f.reading() )
        patchSize( width, height );
    check( f, wordsA( patchWidthE ) );
    // column() needs a start inside the patch and a shift below 32; the 1 lets a patch of width 0
    // have xOff 0.
    f.check( xOff >= 0 && xOff < std::max( patchWidthE, 1 ) && yOff >= 0 && yOff < 32, "the circle begins elsewhere" );
}

uint32 vbf_CompactFeature::column( const uint32* patchA, int32 indexA ) const
{
    // Columns wrap around: width 24, xOff 20 and indexA 5 give column 1. Rows do not: the shift
    // fills the last ones with zeros. The width must not be 0, which the callers ensure by looping
    // over full blocks.
    return patchA[( xOff + indexA ) % patchWidthE] >> yOff;
}

// The majorities of blocks of 4 x 4 bits in sixteen columns: rows 4 * k of the first block are bit 4 * k + 3.
uint32 vbf_CompactFeature::majorities( const uint32* patchA, int32 columnA ) const
{
    uint32 word = 0;
    for( int32 block = 0; block < 4; ++block )
        for( int32 row = 0; row < 32; row += 4 )
        {
            int32 bits = 0;
            for( int32 i = 0; i < 4; ++i )
                bits += vbf_bitCount( column( patchA, columnA + 4 * block + i ) >> row & 15 );
            // 8 of 16 are enough. Block 1 at row 8 goes to bit 8 + 3 - 1 = 10.
            word |= uint32( bits >= 8 ) << ( row + 3 - block );
        }
    return word;
}

void vbf_L01Cpt4x4Ftr::fields( ebs_Fields& f )
{
    compactFields( f, []( int32 patchWidthA ) { return patchWidthA / 16 * 2; } );
}
float vbf_L01Cpt4x4Ftr::activity( const uint32* patchA ) const
{
    int32 sum = 0;
    const int32* stored = dataArr.data();
    for( int32 x = 0; x + 16 <= patchWidthE; x += 16, stored += 2 )
        sum += vbf_bitCount( ( majorities( patchA, x ) ^ uint32( stored[0] ) ) & uint32( stored[1] ) );
    return float( sum ) * activityFactor;
}

void vbf_L04Cpt4x4Ftr::fields( ebs_Fields& f )
{
    compactFields( f, []( int32 patchWidthA ) { return patchWidthA / 16 * 5; } );
}
float vbf_L04Cpt4x4Ftr::activity( const uint32* patchA ) const
{
    uint32 sum = 0;
    const auto* stored = reinterpret_cast<const uint32*>( dataArr.data() );
    // One pattern and four weight words for each 16 columns.
    for( int32 x = 0; x + 16 <= patchWidthE; x += 16, stored += 5 )
        addWeights<4>( majorities( patchA, x ) ^ stored[0], stored + 1, sum );
    return float( int32( sum ) ) * activityFactor;
}

void vbf_L04Cpt6x6Ftr::fields( ebs_Fields& f )
{
    compactFields( f, []( int32 patchWidthA ) { return patchWidthA < 6 ? 0 : 5; } );
}
float vbf_L04Cpt6x6Ftr::activity( const uint32* patchA ) const
{
    uint32 word = 0, sum = 0;
    for( int32 block = 0; block < patchWidthE / 6; ++block )
        for( int32 i = 0; i < 5; ++i )
        {
            // The start value moves the limit to 32: 13 + 19 for even i, 14 + 18 for odd i.
            int32 bits = i % 2 ? 14 : 13; // 19 and 18 of the 36 are the majority in turn
            for( int32 k = 0; k < 6; ++k )
                bits += vbf_bitCount( column( patchA, 6 * block + k ) >> ( 6 * i ) & 63 );
            const int32 place = 6 * i + 5 - block;
            // From the seventh block on, place is below 0 for i 0, and such a shift would be
            // undefined.
            if( place >= 0 )
                word |= uint32( bits >= 32 ) << place;
        }
    // A patch narrower than 6 may come without data, as fields() asks for none then.
    if( dataArr.size() < 5 )
        return 0;
    const auto* const stored = reinterpret_cast<const uint32*>( dataArr.data() );
    addWeights<4>( word ^ stored[0], stored + 1, sum );
    return float( int32( sum ) ) * activityFactor;
}
