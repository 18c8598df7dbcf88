/*
 * Builds features from pseudo-random words and checks that their activity equals a sum worked out
 * pixel by pixel. Patch supplies the pixels, differences and threshold read the stored words, and
 * Dense joins them into the verdict on one block, which the helper templates and the table test
 * add up. The tiled, reduced and majority features have small models inside their own tests. The
 * last two tests use hand-made words and fixed results instead. Sums of the random tests are
 * compared exactly, which works because they are small whole numbers and the factors are powers of
 * two.
 */
#include "ebs_testing.h"
#include "vbf_Cascade.h"
#include "vbf_CoverFeatures.h"
#include "vbf_lib.h"
#include "vbf_PatternFeatures.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using vbf_PatternFeaturesTest = Library<vbf_initLib>;

// Everything is computed here bit by bit, as slowly as it can be told.

static uint32 randomState = 1;
static uint32 random32()
{
    // Unsigned arithmetic wraps at 32 bits, which is the modulus of this generator. The state is
    // shared, so the numbers a test gets depend on the draws made before it.
    return randomState = randomState * 1664525 + 1013904223;
}
static ebs_IntArr randomWords( int32 countA )
{
    ebs_IntArr words;
    // The low bits of such a generator repeat quickly, bit 0 merely alternates, so the upper half
    // of another draw is mixed into the lower half.
    for( int32 i = 0; i < countA; ++i )
        words.append( int32( random32() ^ random32() >> 16 ) );
    return words;
}
static ebs_ShortArr randomNumbers( int32 countA )
{
    ebs_ShortArr numbers;
    // The upper twelve bits give 0 to 4095, moved to -2048 to 2047 so that both signs occur.
    for( int32 i = 0; i < countA; ++i )
        numbers.append( int16( random32() >> 20 ) - 2048 );
    return numbers;
}

// 26 columns leave two over after groups of four or eight, and 30 rows leave bits 30 and 31 of
// each word below the patch.
static constexpr int32 width = 26, height = 30;
struct Patch
{
    Patch()
    {
        for( uint32& word : words )
            word = random32() ^ random32() >> 16;
    }
    // Rows from 32 on read as 0, which blocks reaching past the word depend on. The column is not
    // checked and must be below width.
    int32 bit( int32 xA, int32 yA ) const { return yA < 32 ? words[xA] >> yA & 1 : 0; }
    uint32 words[width];
};
static int32 bitOf( int32 wordA, int32 indexA )
{
    return uint32( wordA ) >> indexA & 1;
}

// How many bits of a block differ from the stored ones, of which a word holds a column shifted by a row.
static int32 differences( const Patch& patchA, const int32* storedA, int32 xA, int32 yA, int32 columnsA, int32 rowsA )
{
    // The word for column c and row r of the block is number c * rowsA + r, and its bit yA belongs
    // to the pixel in row yA + r. For a 2 x 4 block at row 10, the pixel in column 1 and row 12
    // meets bit 10 of word 6.
    int32 count = 0;
    for( int32 column = 0; column < columnsA; ++column )
        for( int32 row = 0; row < rowsA; ++row )
            count += patchA.bit( xA + column, yA + row ) != bitOf( storedA[column * rowsA + row], yA );
    // A block that reaches below the patch counts as having no difference. With three rows the
    // last full place is 27, so from 28 on the threshold alone decides.
    return yA < height - rowsA + 1 ? count : 0;
}
static int32 threshold( const int32* thresholdsA, int32 yA )
{
    // Four words hold 32 fields of four bits, neighbouring rows in different words: row 13 is in
    // word 1, shifted by 12.
    return uint32( thresholdsA[yA % 4] ) >> ( yA / 4 * 4 ) & 15;
}

struct Dense
{
    int32 columns, rows;
    int32 patterns() const { return columns * rows; }
    bool passes( const Patch& patchA, const int32* storedA, const int32* thresholdsA, int32 xA, int32 yA ) const
    {
        const int32 count = differences( patchA, storedA, xA, yA, columns, rows );
        // The stored number is added to the count, so a larger one allows fewer differences. In a
        // block of eight a 5 lets two bits differ and an 8 lets nothing pass; in the larger blocks
        // even a 15 passes an exact match.
        return count + threshold( thresholdsA, yA ) < ( patterns() == 8 ? 8 : 16 );
    }
    // Four rows from row 29 would need a row 32, so the 2 x 4 features stop there. The others
    // count all 32 rows, and places below the patch pass because 0 + 15 is still less than 16.
    int32 end() const { return patterns() == 8 ? 29 : 32; } // of the rows that count
};

// Tables, separate thresholds and layers are left for the caller to fill.
template<class Feature>
static Feature featureWith( int32 wordsA )
{
    Feature feature;
    feature.patchSize( width, height );
    feature.dataArr = randomWords( wordsA );
    feature.activityFactor = 0.5f;
    return feature;
}

template<class Feature>
static void expectWeighs( const Dense& denseA, int32 planesA, int32 layersA = 1 )
{
    // A group has its patterns, four threshold words and the weight planes. A block of two columns
    // has 25 places in 26 columns.
    const int32 words = denseA.patterns() + 4 + planesA, groups = width - denseA.columns + 1;
    auto feature = featureWith<Feature>( words * groups * layersA );
    // The other classes have no member of this name, so the line must not be compiled for them.
    if constexpr( std::is_same_v<Feature, vbf_L06DnsNx4x4Ftr> )
        feature.layers = layersA;
    // The stored words stay the same for three patches, so whatever the feature keeps from its
    // first call has to serve the later ones too.
    for( int32 repeat = 0; repeat < 3; ++repeat )
    {
        const Patch patch;
        int32 sum = 0;
        // The layers follow one another, each with all its groups, so the remainder is the column:
        // with 23 groups, i = 25 is column 2 of the second layer.
        for( int32 i = 0; i < groups * layersA; ++i )
        {
            const int32* const stored = feature.dataArr.data() + i * words;
            const bool isMaskFirst = planesA == 1; // it stands before the thresholds
            const int32* const thresholds = stored + denseA.patterns() + isMaskFirst;
            const int32* const planes = stored + denseA.patterns() + ( isMaskFirst ? 0 : 4 );
            // Plane 0 is the most significant bit: of six planes it is worth 32 and the last is
            // worth 1.
            for( int32 y = 0; y < denseA.end(); ++y )
                for( int32 plane = 0; plane < planesA; ++plane )
                    sum += denseA.passes( patch, stored, thresholds, i % groups, y ) * bitOf( planes[plane], y )
                           << ( planesA - 1 - plane );
        }
        EXPECT_EQ( feature.activity( patch.words ), float( sum ) * 0.5f ) << feature.classId().name();
    }
}

TEST_F( vbf_PatternFeaturesTest, DenseBlocksAreCountedAndWeighed )
{
    expectWeighs<vbf_L01Dns2x4Ftr>( { 2, 4 }, 1 );
    expectWeighs<vbf_L04Dns2x4Ftr>( { 2, 4 }, 4 );
    expectWeighs<vbf_L04Dns3x3Ftr>( { 3, 3 }, 4 );
    expectWeighs<vbf_L06Dns3x3Ftr>( { 3, 3 }, 6 );
    expectWeighs<vbf_L06Dns4x4Ftr>( { 4, 4 }, 6 );
    expectWeighs<vbf_L06DnsNx4x4Ftr>( { 4, 4 }, 6, 3 );

    const std::string high = " 1.00 patch width = 2 patch height = 40 ";
    vbf_L04Dns2x2Ftr feature;
    read( feature, "vbf_L04Dns2x2Ftr" + high +
                       "data arr = ebs_IntArr size = 8 ( 0, 0, 0, 0, 0, 0, 0, 0 ) w shift = 1 activity factor = 0" );
    // The patterns are 0 and all pixels are set, so all four bits differ at rows 0 to 30; row 31
    // would need a row 32. With a factor of 0 the result is w shift alone, which the factor does
    // not touch.
    const uint32 patch[] = { ~0u, ~0u };
    EXPECT_EQ( feature.activity( patch ), 31 ) << "of a higher patch the first 32 rows are there";
    vbf_I04Dns2x2Ftr tabulated;
    EXPECT_THAT( raised(
                     [&]
                     {
                         read( tabulated, "vbf_I04Dns2x2Ftr" + high +
                                              "ptn arr = ebs_IntArr size = 4 ( 0, 0, 0, 0 ) table = ebs_ShortArr "
                                              "size = 0 ( ) activity factor = 0" );
                     } ),
                 testing::HasSubstr( "a patch has 32 rows" ) );
}

template<class Feature>
static void expectWeighsRows( const Dense& denseA, int32 rowsA )
{
    const int32 groups = width - denseA.columns + 1;
    auto feature = featureWith<Feature>( denseA.patterns() * groups );
    feature.thrArr = randomWords( 4 * groups );
    feature.ffcArr = randomNumbers( rowsA * groups );
    feature.sumOffs = 77;
    const Patch patch;
    // The offset is taken off before the factor is applied.
    int32 sum = -77;
    // Here a block that fails adds its number, the reverse of the features above. Places that
    // reach below the patch pass with any threshold, so their numbers never come in.
    for( int32 x = 0; x < groups; ++x )
        for( int32 y = 0; y < rowsA; ++y )
            if( !denseA.passes( patch, feature.dataArr.data() + x * denseA.patterns(), feature.thrArr.data() + 4 * x, x,
                                y ) )
                sum += feature.ffcArr[x * rowsA + y];
    EXPECT_EQ( feature.activity( patch.words ), float( sum ) * 0.5f );
}

TEST_F( vbf_PatternFeaturesTest, RowsAndTablesHaveTheirNumbers )
{
    expectWeighsRows<vbf_W16Dns3x3Ftr>( { 3, 3 }, 30 );
    expectWeighsRows<vbf_W16Dns4x4Ftr>( { 4, 4 }, 29 );

    const Patch patch;
    // Only whole fours of rows have numbers: 30 / 4 gives 7, which leaves out rows 28 and 29.
    const int32 pairs = width - 1, numbers = height / 4;
    auto counted = featureWith<vbf_I04Dns2x4Ftr>( 12 * pairs );
    auto matched = featureWith<vbf_I04Dns2x2Ftr>( 4 * pairs );
    auto weighed = featureWith<vbf_L04Dns2x2Ftr>( 8 * pairs );
    counted.table = matched.table = randomNumbers( pairs * numbers * 16 );
    weighed.wShift = 0.25f;
    int32 countedSum = 0, matchedSum = 0, weighedSum = 0, fired = 0;
    for( int32 x = 0; x < pairs; ++x )
    {
        const int32* const stored = counted.dataArr.data() + 12 * x;
        for( int32 number = 0; number < numbers; ++number )
        {
            // The verdicts of four rows form the index, the first row in bit 0. If rows 4 and 6
            // pass, entry 5 of the sixteen for number 1 is taken. One table is indexed by blocks
            // with few enough differences, the other by blocks where all four bits differ.
            int32 passes = 0, fires = 0;
            for( int32 y = 4 * number; y < 4 * number + 4; ++y )
            {
                passes |= ( y < 29 && Dense{ 2, 4 }.passes( patch, stored, stored + 8, x, y ) ) << y % 4;
                fires |= ( differences( patch, matched.dataArr.data() + 4 * x, x, y, 2, 2 ) == 4 ) << y % 4;
            }
            countedSum += counted.table[( x * numbers + number ) * 16 + passes];
            matchedSum += matched.table[( x * numbers + number ) * 16 + fires];
        }
        for( int32 y = 0; y < height; ++y )
            if( differences( patch, weighed.dataArr.data() + 8 * x, x, y, 2, 2 ) == 4 )
            {
                ++fired;
                for( int32 plane = 0; plane < 4; ++plane )
                    weighedSum += bitOf( weighed.dataArr[8 * x + 4 + plane], y ) << ( 3 - plane );
            }
    }
    EXPECT_EQ( counted.activity( patch.words ), float( countedSum ) * 0.5f );
    EXPECT_EQ( matched.activity( patch.words ), float( matchedSum ) * 0.5f );
    // If no block fired, the next check would hold with any wShift.
    EXPECT_GT( fired, 0 );
    EXPECT_EQ( weighed.activity( patch.words ), float( weighedSum ) * 0.5f + float( fired ) * 0.25f );
}

TEST_F( vbf_PatternFeaturesTest, TilesAreCounted )
{
    const Patch patch;
    const int32 groups = width / 8;
    // A tile of eight columns has four pairs of three words each: two patterns and a threshold.
    // The masked feature has one more word before them, the weighed one four planes after them.
    auto masked = featureWith<vbf_L01Tld2x4Ftr>( 13 * groups );
    auto weighed = featureWith<vbf_L04Tld2x4Ftr>( 16 * groups );
    auto tabulated = featureWith<vbf_I04Tld2x4Ftr>( 12 * groups );
    tabulated.table = randomNumbers( 128 * groups );
    // These patterns are not shifted, so a stored bit has the same row as its pixel. The count
    // starts with the threshold: with a 6, one difference passes and two do not.
    const auto passes = [&]( const int32* storedA, int32 groupA, int32 pairA, int32 quadA )
    {
        int32 count = uint32( storedA[3 * pairA + 2] ) >> 4 * quadA & 15;
        for( int32 i = 0; i < 8; ++i )
            count += patch.bit( 8 * groupA + 2 * pairA + i / 4, 4 * quadA + i % 4 ) !=
                     bitOf( storedA[3 * pairA + i / 4], 4 * quadA + i % 4 );
        return count < 8;
    };
    int32 maskedSum = 0, weighedSum = 0, tabulatedSum = 0;
    for( int32 group = 0; group < groups; ++group )
        for( int32 quad = 0; quad < 8; ++quad )
        {
            int32 number = 0;
            // The pairs share the four bits of their rows: pair 2 of quad 3 has bit 14 in the mask
            // and in the planes.
            for( int32 pair = 0; pair < 4; ++pair )
            {
                const int32* const words = masked.dataArr.data() + 13 * group;
                maskedSum += passes( words + 1, group, pair, quad ) * bitOf( words[0], 4 * quad + pair );
                const int32* const planes = weighed.dataArr.data() + 16 * group;
                for( int32 plane = 0; plane < 4 && passes( planes, group, pair, quad ); ++plane )
                    weighedSum += bitOf( planes[12 + plane], 4 * quad + pair ) << ( 3 - plane );
                number |= passes( tabulated.dataArr.data() + 12 * group, group, pair, quad ) << pair;
            }
            tabulatedSum += tabulated.table[( 8 * group + quad ) * 16 + number];
        }
    EXPECT_EQ( masked.activity( patch.words ), float( maskedSum ) * 0.5f );
    EXPECT_EQ( weighed.activity( patch.words ), float( weighedSum ) * 0.5f );
    EXPECT_EQ( tabulated.activity( patch.words ), float( tabulatedSum ) * 0.5f );

    // Patterns and thresholds are read as two arrays but kept as one, each threshold behind its
    // two columns, in the order the activity needs.
    read( tabulated,
          "vbf_I04Tld2x4Ftr 1.00\npatch width = 4\npatch height = 8\nptn arr = ebs_IntArr size = 4 ( 1, 2, 3, 4 "
          ")\nthr arr = ebs_IntArr size = 2 ( 5, 6 )\ntable = ebs_ShortArr size = 0 ( )\nactivity factor = 1" );
    EXPECT_THAT( tabulated.dataArr, testing::ElementsAre( 1, 2, 5, 3, 4, 6 ) );
}

TEST_F( vbf_PatternFeaturesTest, SmallBlocksBecomeSingleBits )
{
    const Patch patch;
    const int32 groups = width / 4;
    const auto expect =
        [&]( const vbf_PatternFeature& featureA, bool ( *reduceA )( int32 aA, int32 bA, int32 cA, int32 dA ) )
    {
        int32 sum = 0;
        for( int32 group = 0; group < groups; ++group )
            for( int32 bit = 0; bit < 32; ++bit )
            {
                // Two blocks lie side by side in four columns, so the bit number gives both
                // coordinates: bit 5 is the block at column 2 and row 4. Rows 30 and 31 count too,
                // although they are below the patch height.
                const int32 x = 4 * group + bit % 2 * 2, y = bit / 2 * 2;
                const bool reduced = reduceA( patch.bit( x, y ), patch.bit( x + 1, y ), patch.bit( x, y + 1 ),
                                              patch.bit( x + 1, y + 1 ) );
                sum += ( reduced != bitOf( featureA.dataArr[2 * group], bit ) ) &&
                       bitOf( featureA.dataArr[2 * group + 1], bit );
            }
        EXPECT_EQ( featureA.activity( patch.words ), float( sum ) * 0.5f ) << featureA.classId().name();
    };
    expect( featureWith<vbf_L01Raa2x2Ftr>( 2 * groups ),
            []( int32 aA, int32 bA, int32 cA, int32 dA ) { return aA + bA + cA + dA == 4; } );
    // A full row is enough, a full column is not: the AND runs along a row, the OR joins the two
    // rows.
    expect( featureWith<vbf_L01Rao2x2Ftr>( 2 * groups ),
            []( int32 aA, int32 bA, int32 cA, int32 dA ) { return aA + bA == 2 || cA + dA == 2; } );
    expect( featureWith<vbf_L01Roo2x2Ftr>( 2 * groups ),
            []( int32 aA, int32 bA, int32 cA, int32 dA ) { return aA + bA + cA + dA > 0; } );
    expect( featureWith<vbf_L01Sum2x2Ftr>( 2 * groups ),
            []( int32 aA, int32 bA, int32 cA, int32 dA ) { return aA + bA + cA + dA > 1; } );

    auto all = featureWith<vbf_L00Tld1x1Ftr>( width );
    auto masked = featureWith<vbf_L01Tld1x1Ftr>( 2 * width );
    int32 allSum = 0, maskedSum = 0;
    // Words are stored for all 26 columns, but the last two, which fill no group of four, are not
    // counted.
    for( int32 x = 0; x < 24; ++x )
        for( int32 y = 0; y < 32; ++y )
        {
            allSum += patch.bit( x, y ) != bitOf( all.dataArr[x], y );
            maskedSum +=
                patch.bit( x, y ) != bitOf( masked.dataArr[2 * x], y ) && bitOf( masked.dataArr[2 * x + 1], y );
        }
    EXPECT_EQ( all.activity( patch.words ), float( allSum ) * 0.5f );
    EXPECT_EQ( masked.activity( patch.words ), float( maskedSum ) * 0.5f );
}

TEST_F( vbf_PatternFeaturesTest, LargeBlocksHaveTheirMajority )
{
    const Patch patch;
    auto masked = featureWith<vbf_L01Cpt4x4Ftr>( 2 );
    auto weighed = featureWith<vbf_L04Cpt4x4Ftr>( 5 );
    auto large = featureWith<vbf_L04Cpt6x6Ftr>( 5 );
    // From column 22 the blocks wrap round to column 0, and from row 3 the last ones reach past
    // row 31, where bit gives 0.
    masked.xOff = weighed.xOff = large.xOff = 22;
    masked.yOff = weighed.yOff = large.yOff = 3;
    const auto count = [&]( int32 blockA, int32 rowA, int32 sideA )
    {
        int32 bits = 0;
        for( int32 i = 0; i < sideA * sideA; ++i )
            bits += patch.bit( ( 22 + blockA * sideA + i / sideA ) % width, 3 + rowA + i % sideA );
        return bits;
    };
    const auto weight = []( const vbf_PatternFeature& featureA, bool flagA, int32 bitA )
    {
        int32 sum = 0;
        for( int32 plane = 0; plane < 4 && flagA != bitOf( featureA.dataArr[0], bitA ); ++plane )
            sum += bitOf( featureA.dataArr[1 + plane], bitA ) << ( 3 - plane );
        return sum;
    };
    int32 maskedSum = 0, weighedSum = 0, largeSum = 0;
    for( int32 block = 0; block < 4; ++block )
        for( int32 quad = 0; quad < 8; ++quad )
        {
            // A tie of 8 in 16 counts as set. Block 0 has the highest of the four bits, for quad 2
            // that is bit 11.
            const bool flag = count( block, 4 * quad, 4 ) >= 8;
            const int32 bit = 4 * quad + 3 - block;
            maskedSum += flag != bitOf( masked.dataArr[0], bit ) && bitOf( masked.dataArr[1], bit );
            weighedSum += weight( weighed, flag, bit );
        }
    // Each field of six bits has its blocks in bits 5 to 2. Its two lowest bits, and bits 30 and
    // 31, stay unset but are still compared and weighed below.
    bool flags[32] = {};
    for( int32 block = 0; block < 4; ++block )
        for( int32 field = 0; field < 5; ++field )
            flags[6 * field + 5 - block] = count( block, 6 * field, 6 ) >= ( field % 2 ? 18 : 19 );
    for( int32 bit = 0; bit < 32; ++bit )
        largeSum += weight( large, flags[bit], bit );
    EXPECT_EQ( masked.activity( patch.words ), float( maskedSum ) * 0.5f );
    EXPECT_EQ( weighed.activity( patch.words ), float( weighedSum ) * 0.5f );
    EXPECT_EQ( large.activity( patch.words ), float( largeSum ) * 0.5f );
}

TEST_F( vbf_PatternFeaturesTest, PatternsVoteByTheirThresholds )
{
    const uint32 patch[] = { 0xF00000FF, 0x0000000F };
    vbf_CoverFeature cover;
    cover.patchSize( 2, 32 );
    // The first pattern equals the patch and the second is empty, so 0 and 16 bits differ. 0 is
    // within its threshold of 0 and adds 5; 16 is above 15 and subtracts 20.
    cover.ptnArr = arrOf<ebs_IntArr>( { int32( 0xF00000FF ), 0xF, 0, 0 } );
    cover.tfcArr = arrOf<ebs_ShortArr>( { 0, 5, 15, 20 } ); // none and 16 differ
    cover.activityFactor = 2;
    EXPECT_EQ( cover.activity( patch ), 2 * ( 5 - 20 ) );

    vbf_FullFeature full;
    full.patchSize( 2, 32 );
    // Each column has its mask before its pattern. In the second group, 0xFF and 0xF0 differ in 4
    // bits and column 1 adds 4 more. A count of 8 is within a threshold of 8 but not within 7.
    full.mpArr = arrOf<ebs_IntArr>( { 0xFF, 0, 0, 0, 0xFF, 0xF0, 0xF, 0 } ); // 8 and 8 differ
    full.thrArr = arrOf<ebs_ShortArr>( { 8, 7 } );
    full.ffcArr = arrOf<ebs_FloatArr>( { 0.5f, 4 } );
    EXPECT_EQ( full.activity( patch ), 0.5f - 4 );

    vbf_Loose1x8Feature strips;
    strips.patchSize( 2, 32 );
    strips.activityFactor = 1;
    // Each strip has three numbers: column + 256 * row, pattern + 256 * threshold, and weight. The
    // strip from row 40 finds none of its four bits, and 4 is above 3, hence the -10. Column 1
    // from row 2 is 0xF >> 2 = 3, an exact match.
    strips.data = arrOf<ebs_ShortArr>( { 28 * 256, 0xF + 0 * 256, 1, // rows 28 to 31 are all there are
                                         40 * 256, 0xF + 3 * 256, 10, 1 + 2 * 256, 0x3 + 0 * 256, 100 } );
    EXPECT_EQ( strips.activity( patch ), 1 - 10 + 100 );

    vbf_Loose2x4Feature squares;
    squares.patchSize( 2, 32 );
    squares.activityFactor = 1;
    // From row 2 on, column 0 gives 0xF and column 1 gives 3, so 0x3F matches. 0x3E differs in one
    // bit, too many for a threshold of 0.
    squares.data = arrOf<ebs_ShortArr>( { 2 * 256, 0x3F, 1, 2 * 256, 0x3E, 10 } );
    EXPECT_EQ( squares.activity( patch ), 1 - 10 );
}

TEST_F( vbf_PatternFeaturesTest, CascadesStopAtTheFirstFailure )
{
    vbf_L00Tld1x1Ftr feature; // gives the number of bits
    feature.patchSize( 4, 32 );
    feature.dataArr = arrOf<ebs_IntArr>( { 0, 0, 0, 0 } );
    feature.activityFactor = 1;
    const uint32 patch[] = { 7, 0, 0, 0 };
    vbf_Sequence sequence;
    EXPECT_EQ( sequence.activity( patch ), 1 );
    sequence.featureArr.size( 3 );
    for( ebs_ObjectRef& stage : sequence.featureArr )
        stage = feature;
    // Three bits are set, so the stages are 2, 0 and 1 above their thresholds, and a margin of 0
    // still passes. The result is half the mean margin; with one stage alone it is 2 * 0.5.
    sequence.thrArr = arrOf<ebs_FloatArr>( { 1, 3, 2 } );
    EXPECT_EQ( sequence.activity( patch ), 3 * 0.5f / 3 );
    EXPECT_EQ( sequence.activity( patch, 1 ), 1 );
    sequence.wgtArr = arrOf<ebs_FloatArr>( { 0.5f, 1, 0 } );
    EXPECT_EQ( sequence.activity( patch ), 1 * 0.5f / 3 );
    // Stage 1 now falls short by 1. A failure gives its index less the number of stages plus its
    // margin, 1 - 3 - 1, so the margin of stage 0 no longer counts.
    sequence.thrArr[1] = 4;
    EXPECT_EQ( sequence.activity( patch ), ( -3 + 1 - 1 ) * 0.5f / 3 );
}
