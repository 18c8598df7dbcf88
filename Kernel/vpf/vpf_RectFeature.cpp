/*
 * Judges patches by a cascade of weighted rectangle sums, each read from four entries of a table
 * of sums. Corners are kept as places in a table one column wider than the patch; layout() turns
 * them into offsets for the table at hand and groups the weak features into stages, and addStage()
 * works out one stage for one window or for eight. Rows of windows go through blockActivities()
 * until at most one of eight is left, and finish() takes over there. Whatever changes rectangles
 * or weak features has to clear the cached layout, as the evaluation finds its corners nowhere
 * else.
 */
#include "vpf_RectFeature.h"

#include "ebs_Fields.h"
#include "eim_Scaling.h"
#include "ert_Clones.h"

#include <cstring>
#include <numeric>

#if defined( __aarch64__ )
#include <arm_neon.h>
#endif

void vpf_RectFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    patchFields( f );
    f( "tbl size =     ", tblSizeE );
    f( "idx arr =      ", idxArrE );
    f( "cnt arr =      ", cntArrE );
    f( "wgt arr =      ", wgtArrE );
    f( "thr arr =      ", thrArrE );
    f( "act arr =      ", actArrE );
    f( "rej arr =      ", rejArrE );
    // Version 100 has no such rates; they keep the values they hold.
    if( version > 100 )
    {
        f( "prp trn fpr = ", prpTrnFpr );
        f( "prp trn fnr = ", prpTrnFnr );
        f( "prp tst fpr = ", prpTstFpr );
        f( "prp tst fnr = ", prpTstFnr );
    }
    // This has to wait until all arrays are in, since it compares them with each other. The
    // evaluation checks no index and relies on it.
    f.check( isSound(), "the arrays of the feature do not fit together" );
}

bool vpf_RectFeature::isSound() const
{
    // The sizes are compared before anything is indexed, which keeps the loop over the rectangles
    // within idxArrE. The sum is 64 bits wide so that 4 * rects can't overflow.
    const int64 rects = std::accumulate( cntArrE.begin(), cntArrE.end(), int64( 0 ) );
    const int32 weaks = cntArrE.size();
    const bool hasSizes = wgtArrE.size() == rects && idxArrE.size() == 4 * rects && thrArrE.size() == weaks &&
                          actArrE.size() == int64( weaks ) * tblSizeE;
    if( !hasSizes || ( weaks && tblSizeE < 1 ) )
        return false;
    // layout() would drop weak features behind the last end of a stage, so the last one must be
    // such an end. Without weak features the sizes differ already, and index -1 is not read.
    if( hasStages() && ( rejArrE.size() != weaks || !endsStage( rejArrE[weaks - 1] ) ) )
        return false;
    if( std::any_of( cntArrE.begin(), cntArrE.end(), []( int16 countA ) { return countA < 0; } ) )
        return false;
    for( int32 i = 0; i < rects; ++i )
    {
        const int16* const corners = idxArrE.data() + 4 * i;
        // rect() looks at three corners only, so the fourth is checked here: both horizontal edges
        // must be equally long, and the left corners whole rows apart.
        const bool isRect = *std::min_element( corners, corners + 4 ) >= 0 &&
                            corners[3] - corners[2] == corners[1] - corners[0] &&
                            ( corners[2] - corners[0] ) % ( int64( patchWidthE ) + 1 ) == 0;
        if( !isRect || !rect( i ).isWithin( patchWidthE, patchHeightE ) )
            return false;
    }
    return true;
}

// Reverses setRect(). In a patch 4 wide a row has 5 places, so the corners 2, 4, 17, 19 give x =
// 2, y = 0, width = 4 - 2 = 2 and height = (17 - 2) / 5 = 3. The additional column lets a right
// edge at x = 4 stay in its own row.
vde_PatchRect vpf_RectFeature::rect( int32 indexA ) const
{
    const int64 rowLength = int64( patchWidthE ) + 1;
    const int16* const corners = idxArrE.data() + 4 * indexA;
    return { int32( corners[0] % rowLength ), int32( corners[0] / rowLength ), corners[1] - corners[0],
             int32( ( corners[2] - corners[0] ) / rowLength ) };
}
// Uses the current patch width, so this must be set before. The places fit into 16 bits because
// add() admits at most 32768 of them; a quarter turn exchanges the sides and leaves their product
// as it is.
void vpf_RectFeature::setRect( int32 indexA, const vde_PatchRect& rectA )
{
    const int32 rowLength = patchWidthE + 1;
    const int32 topLeft = rectA.x + rectA.y * rowLength, bottomLeft = topLeft + rectA.height * rowLength;
    int16* const corners = idxArrE.data() + 4 * indexA;
    corners[0] = int16( topLeft );
    corners[1] = int16( topLeft + rectA.width );
    corners[2] = int16( bottomLeft );
    corners[3] = int16( bottomLeft + rectA.width );
}

void vpf_RectFeature::add( const std::vector<vpf_Rect>& rectsA, float thrA, const std::vector<float>& actsA,
                           float stageThrA )
{
    const char* const signature = "void vpf_RectFeature::add( const std::vector<vpf_Rect>& rectsA, float thrA, const "
                                  "std::vector<float>& actsA, float stageThrA )";
    // The last corner has the index (width + 1) * (height + 1) - 1, which may be 32767 at most to
    // fit into an int16.
    if( int64( patchWidthE + 1 ) * ( patchHeightE + 1 ) > 32768 )
        ert_raiseError( "%s:\nthe patch is too large", signature );
    if( int64( actsA.size() ) != tblSizeE )
        ert_raiseError( "%s:\n%i activities instead of %i", signature, int32( actsA.size() ), tblSizeE );
    for( const vpf_Rect& rect : rectsA )
    {
        if( !rect.place().isWithin( patchWidthE, patchHeightE ) )
            ert_raiseError( "%s:\na rectangle is outside the patch", signature );
        wgtArrE.append( rect.weight );
        idxArrE.size( 4 * wgtArrE.size(), true );
        setRect( wgtArrE.size() - 1, rect.place() );
    }
    cntArrE.append( int16( rectsA.size() ) );
    thrArrE.append( thrA );
    for( const float act : actsA )
        actArrE.append( act );
    // rejArrE stays empty until the first stage ends. Then the weak features before it get their
    // entries too: if the fourth is the first with a threshold, three NO_STAGE_END precede it.
    // From then on each new one gets an entry, with or without a threshold.
    if( hasStages() || endsStage( stageThrA ) )
    {
        while( rejArrE.size() < cntArrE.size() - 1 )
            rejArrE.append( NO_STAGE_END );
        rejArrE.append( stageThrA );
    }
    layoutE.clear();
}

// All rectangles are read before the sides are exchanged and written afterwards, since the same
// corner numbers mean other places when the width changes. Weights, thresholds and activities
// stay, as they don't depend on the direction.
void vpf_RectFeature::turn( vde_Turn turnA )
{
    const int32 width = patchWidthE, height = patchHeightE;
    std::vector<vde_PatchRect> rects;
    for( int32 i = 0; i < wgtArrE.size(); ++i )
        rects.push_back( rect( i ).turned( turnA, width, height ) );
    if( vde_isQuarter( turnA ) )
        std::swap( patchWidthE, patchHeightE );
    for( int32 i = 0; i < wgtArrE.size(); ++i )
        setRect( i, rects[i] );
    layoutE.clear();
}

// Fits the cascade to a table with rows of iWidthA entries and keeps the result until another
// width is asked for or the cache is cleared. The reference leads to the cached object itself, so
// a call with another width changes what an earlier caller holds.
const vpf_RectFeature::Layout& vpf_RectFeature::layout( int32 iWidthA ) const
{
    Layout& layout = *layoutE;
    if( layout.iWidth == iWidthA )
        return layout;
    const int32 rowLength = patchWidthE + 1;
    // The row of a corner depends on the patch alone, so these divisions are done once and serve
    // all later widths.
    if( layout.rows.empty() )
        for( const int16 corner : idxArrE )
            layout.rows.push_back( int16( corner / rowLength ) );
    layout.corners.resize( idxArrE.size() );
    // A corner x + y * rowLength has to become x + y * iWidthA. Corner 17 of a patch 4 wide is x =
    // 2 in row 3; with 61 entries in a row it becomes 17 + (61 - 5) * 3 = 185 = 2 + 3 * 61.
    for( int32 i = 0; i < idxArrE.size(); ++i )
        layout.corners[i] = idxArrE[i] + ( iWidthA - rowLength ) * layout.rows[i];

    layout.stages.clear();
    const int32 weaks = cntArrE.size();
    // Without stages, all weak features form a single one that ends at the last. Its threshold of
    // minus infinity rejects no finite sum.
    Stage stage = { 0, 0, 0, -std::numeric_limits<float>::infinity() };
    int32 rects = 0;
    for( int32 i = 0; i < weaks; ++i )
    {
        rects += cntArrE[i];
        if( hasStages() ? !endsStage( rejArrE[i] ) : i + 1 < weaks )
            continue;
        stage.weakEnd = i + 1;
        if( hasStages() )
            stage.thr = rejArrE[i];
        layout.stages.push_back( stage );
        // The next stage starts where this one ended. Its first rectangle is the number of those
        // counted so far, which spares addStage() from adding up the counts before it.
        stage.weakBegin = i + 1;
        stage.rectBegin = rects;
    }
    layout.iWidth = iWidthA;
    return layout;
}

// Limits each number to leastA..mostA, for a single number as well as for a vector, where the
// comparison chooses lane by lane.
template<class Numbers, class Number>
__attribute__( ( always_inline ) ) inline static void clamp( Numbers& numbersA, Number leastA, Number mostA )
{
#if defined( __ARM_NEON ) && !defined( __clang__ )
    // The processor's vectors have four numbers. Where there are eight, GCC would compare one after the other.
    if constexpr( sizeof( Numbers ) == 32 )
    {
        // Each half has 16 bytes, so the inner calls pass over this branch and do the comparison
        // itself.
        Number __attribute__( ( vector_size( 16 ) ) ) halves[2];
        std::memcpy( halves, &numbersA, sizeof halves );
        for( auto& half : halves )
            clamp( half, leastA, mostA );
        std::memcpy( &numbersA, halves, sizeof halves );
        return;
    }
#endif
    // A NaN fails this comparison and becomes leastA, so it can't reach the conversion to a bin.
    numbersA = numbersA > leastA ? numbersA : Numbers{} + leastA;
    numbersA = numbersA < mostA ? numbersA : Numbers{} + mostA;
}

// Numbers of one window, or of several side by side, in one register. The same formulas work on both.
template<int32 count>
struct Lanes;
template<>
struct Lanes<1>
{
    using Floats = float;
    using Ints = int32;
    static void convert( Ints intsA, Floats& floatsA ) { floatsA = float( intsA ); }
    static void addFrom( const float* tableA, int32, Ints indexesA, Floats& sumsA ) { sumsA += tableA[indexesA]; }
};
template<>
struct Lanes<8>
{
    using Floats = float __attribute__( ( vector_size( 32 ) ) );
    using Ints = int32 __attribute__( ( vector_size( 32 ) ) );
    __attribute__( ( always_inline ) ) static void convert( const Ints& intsA, Floats& floatsA )
    {
        floatsA = __builtin_convertvector( intsA, Floats );
    }
    __attribute__( ( always_inline ) ) static void addFrom( const float* tableA, [[maybe_unused]] int32 sizeA,
                                                            const Ints& indexesA, Floats& sumsA )
    {
        // Registers hold a table of the usual size, and give all eight numbers at once.
#if defined( __aarch64__ )
        if( sizeA == 16 )
        {
            // The table of 16 floats fills 64 bytes, which are four registers.
            const uint8x16x4_t table = vld1q_u8_x4( reinterpret_cast<const uint8*>( tableA ) );
            // The product puts 4 * index into each of the four bytes, and the sum adds 0 to 3:
            // index 2 asks for the bytes 8, 9, 10, 11. With indexes up to 15 the highest is 63, so
            // no byte carries into the next.
            const Ints bytes = indexesA * 0x04040404 + 0x03020100; // where the four of each number are
            uint8x16_t halves[2];
            std::memcpy( halves, &bytes, sizeof halves );
            for( uint8x16_t& half : halves )
                half = vqtbl4q_u8( table, half );
            Floats numbers;
            std::memcpy( &numbers, halves, sizeof numbers );
            sumsA += numbers;
            return;
        }
#elif defined( __x86_64__ ) && !defined( __clang__ )
        if( sizeA == 16 && __builtin_cpu_supports( "avx2" ) ) // others would take longer than one by one
        {
            Floats first, last;
            std::memcpy( &first, tableA, sizeof first );
            std::memcpy( &last, tableA + 8, sizeof last );
            // Indexes 0 to 7 choose from the first half, 8 to 15 from the last: 10 gives last[2],
            // which is tableA[10].
            sumsA += __builtin_shuffle( first, last, indexesA );
            return;
        }
#endif
        sumsA += Floats{ tableA[indexesA[0]], tableA[indexesA[1]], tableA[indexesA[2]], tableA[indexesA[3]],
                         tableA[indexesA[4]], tableA[indexesA[5]], tableA[indexesA[6]], tableA[indexesA[7]] };
    }
};

// Adds the weak features of a stage.
template<int32 count>
__attribute__( ( always_inline ) ) inline void vpf_RectFeature::addStage( const Layout& layoutA, const Stage& stageA,
                                                                          const uint32* iPatchA, const float* invDevsA,
                                                                          float* sumsA ) const
{
    using Floats = typename Lanes<count>::Floats;
    using Ints = typename Lanes<count>::Ints;
    // Adding 3 * 2^22 to a value from -2^22 to 2^22 - 1 gives a number from 2^23 up to below 2^24,
    // where neighbouring floats are 1 apart. The addition thus rounds to a whole number, which can
    // be read from the low bits.
    constexpr float range = 1 << 22, roundsOff = 3 * range; // a float of that size has no room for a fraction
    const int32* corners = layoutA.corners.data() + 4 * stageA.rectBegin;
    const float* weight = wgtArrE.data() + stageA.rectBegin;
    const float* acts = actArrE.data() + int64( stageA.weakBegin ) * tblSizeE;
    Floats sums, invDevs;
    std::memcpy( &sums, sumsA, sizeof sums );
    std::memcpy( &invDevs, invDevsA, sizeof invDevs );
    for( int32 weak = stageA.weakBegin; weak < stageA.weakEnd; ++weak, acts += tblSizeE )
    {
        Floats values = {};
        // Weights and corners run on from one weak feature to the next, so the cascade has to be
        // gone through in order.
        for( int32 rects = cntArrE[weak]; rects > 0; --rects, ++weight, corners += 4 )
        {
            Ints topLeft, topRight, bottomLeft, bottomRight;
            // With eight lanes this loads eight neighbouring entries, one for the same corner of
            // each window. The entries needn't be aligned for a vector, hence memcpy.
            std::memcpy( &topLeft, iPatchA + corners[0], sizeof topLeft );
            std::memcpy( &topRight, iPatchA + corners[1], sizeof topRight );
            std::memcpy( &bottomLeft, iPatchA + corners[2], sizeof bottomLeft );
            std::memcpy( &bottomRight, iPatchA + corners[3], sizeof bottomRight );
            Floats pixels;
            Lanes<count>::convert( topLeft - topRight - bottomLeft + bottomRight, pixels );
            values += *weight * pixels;
        }
        // The bin is the value rounded, cut to 16 bits and to a place in the table.
        values = values * invDevs - thrArrE[weak];
        // This must come before the addition; a larger value would leave the range in which the
        // low bits count by 1.
        clamp( values, -range, range - 1 );
        values += roundsOff;
        Ints bins;
        std::memcpy( &bins, &values, sizeof bins );
        // The bits are those of the float. What roundsOff adds to them is a multiple of 2^16, so
        // shifting up and back leaves the rounded value with its sign: 2.4 gives 2, and -1 stays
        // -1 until the clamp makes it 0.
        bins = ( bins << 16 ) >> 16;
        clamp( bins, 0, tblSizeE - 1 );
        Lanes<count>::addFrom( acts, tblSizeE, bins, sums );
    }
    std::memcpy( sumsA, &sums, sizeof sums );
}

// The stages from stageA on, after those before it have given a sum and a margin.
float vpf_RectFeature::finish( const Layout& layoutA, size_t stageA, const uint32* iPatchA, float invDevA, float sumA,
                               float marginA ) const
{
    // The sum runs through all stages and is not reset, so each threshold applies to everything
    // added so far.
    float sum = sumA, margin = marginA;
    for( size_t i = stageA; i < layoutA.stages.size(); ++i )
    {
        const Stage& stage = layoutA.stages[i];
        addStage<1>( layoutA, stage, iPatchA, &invDevA, &sum );
        // The division is done in double and then rounded, just as in blockActivities(), so that
        // both give equal numbers for the same stage.
        if( sum < stage.thr )
            return float( -1.0 / double( i + 1 ) );
        margin += sum - stage.thr;
    }
    // Without stages the margin is infinite or 0 and is not used. An empty cascade returns the sum
    // it was given.
    return hasStages() ? margin / float( layoutA.stages.size() ) : sum;
}

float vpf_RectFeature::activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const
{
    return finish( layout( iWidthA ), 0, iPatchA, invDevA, 0, 0 );
}

// Looks at windows side by side as long as several of them are in the race. The last few of the row are left; returns
// how many are done.
ERT_CLONES int32 vpf_RectFeature::blockActivities( const Layout& layoutA, const uint32* iPatchA, const float* invDevsA,
                                                   int32 countA, float* activitiesA ) const
{
    constexpr int32 block = 8;
    const size_t stages = layoutA.stages.size();
    int32 first = 0;
    for( ; first + block <= countA; first += block )
    {
        const float* const invDevs = invDevsA + first;
        float* const activities = activitiesA + first;
        float sums[block] = {}, margins[block] = {};
        int32 left[block], leftCount = 0; // the windows that no stage has rejected
        // A window without a positive factor gets -1, as if the first stage had rejected it. It
        // keeps its lane, but nothing looks at its sum.
        for( int32 i = 0; i < block; ++i )
            if( invDevs[i] > 0 )
                left[leftCount++] = i;
            else
                activities[i] = -1;

        size_t stage = 0;
        // Eight lanes cost the same however many windows are left, so a single survivor is cheaper
        // alone.
        for( ; stage < stages && leftCount > 1; ++stage )
        {
            const float thr = layoutA.stages[stage].thr, rejected = float( -1.0 / double( stage + 1 ) );
            addStage<block>( layoutA, layoutA.stages[stage], iPatchA + first, invDevs, sums );
            int32 passed = 0;
            // The survivors are moved to the front of the same array. passed never exceeds k, so
            // no entry is overwritten before it is read.
            for( int32 k = 0; k < leftCount; ++k )
            {
                const int32 i = left[k];
                margins[i] += sums[i] - thr;
                if( sums[i] < thr )
                    activities[i] = rejected;
                else
                    left[passed++] = i;
            }
            leftCount = passed;
        }
        for( int32 k = 0; k < leftCount; ++k )
        {
            const int32 i = left[k];
            // Goes on at the first stage not yet added, with the sum and margin so far. If none is
            // left, this just works out the mean.
            activities[i] = finish( layoutA, stage, iPatchA + first + i, invDevs[i], sums[i], margins[i] );
        }
    }
    return first;
}

void vpf_RectFeature::activities( const uint32* iPatchA, int32 iWidthA, const float* invDevsA, int32 countA,
                                  float* activitiesA ) const
{
    const Layout& layout = this->layout( iWidthA );
    // Of 45 windows, 40 are done here in blocks of eight. The base class gets the other 5, with
    // each pointer moved on by 40.
    const int32 done = blockActivities( layout, iPatchA, invDevsA, countA, activitiesA );
    vpf_Feature::activities( iPatchA + done, iWidthA, invDevsA + done, countA - done, activitiesA + done );
}

float vpf_RectFeature::activity( const uint8* patchA, int32 imageWidthA, float, float invDevA ) const
{
    const int32 weaks = cntArrE.size();
    if( weaks == 0 )
        return 0;
    auto& [pixels, sums] = *patchE;
    pixels.size( patchWidthE, patchHeightE );
    // Rows of the image are imageWidthA apart, those of the copy only as wide as the patch.
    for( int32 y = 0; y < patchHeightE; ++y )
        std::copy_n( patchA + int64( y ) * imageWidthA, patchWidthE, pixels.row( y ) );
    eim_integrate( pixels, sums );

    const auto* const table = reinterpret_cast<const uint32*>( sums.data() );
    // With this width the offsets equal the corners as they are stored.
    const Layout& layout = this->layout( patchWidthE + 1 );
    float sum = 0;
    for( int32 i = 0, rects = 0; i < weaks; rects += cntArrE[i++] )
    {
        // Each weak feature is passed as a stage of its own. addStage() doesn't read the
        // threshold, so 0 will do; rects counts the rectangles of those before.
        addStage<1>( layout, { i, i + 1, rects, 0 }, table, &invDevA, &sum );
        if( hasStages() && sum < rejArrE[i] )
            return float( -1.0 / ( i + 1 ) );
    }
    // Only the margin over the last threshold counts here, divided by the number of weak features
    // and not of stages.
    return hasStages() ? ( sum - rejArrE[weaks - 1] ) / float( weaks ) : sum;
}
