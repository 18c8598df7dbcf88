/*
 * Packs a staged rectangle feature into one array of 16-bit words and evaluates it with integer
 * sums. compile() writes the stream, activity() reads it word by word, and eachRect() walks it for
 * the check of the fields and for turns; all three must agree on the layout. The stream, the table
 * size, the patch size and actAdjustE belong together. vpf_compactFeatures() swaps staged features
 * behind a reference for compact ones, alone or in a collection.
 */
#include "vpf_CompactRectFeature.h"

#include "ebs_Fields.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "vpf_RectFeature.h"

void vpf_CompactRectFeature::fields( ebs_Fields& f )
{
    f.version( record(), 101 );
    patchFields( f );
    f( "tbl size =     ", tblSizeE );
    f( "data =         ", dataE );
    f( "act adjust =   ", actAdjustE );
    // Comes last, as it needs the patch size, the table size and the stream. activity() tests no
    // bounds of its own and depends on a sound stream.
    f.check( isSound(), "the data of the feature do not fit together" );
}

// Calls visitA( words ) for the five words of each rectangle, until it says false. Returns whether all went well and
// ended with the last word.
template<class Word, class Visit>
static bool eachRect( Word* wordsA, int32 sizeA, int32 tblSizeA, const Visit& visitA )
{
    // Word 0 is the factor for the deviation, so the counts begin at 1.
    int64 position = 1;
    // Past the end it gives -1, which is taken for a broken count.
    const auto next = [&] { return position < sizeA ? int32( wordsA[position++] ) : -1; };
    const int32 stages = next();
    for( int32 stage = 0; stage < stages; ++stage )
    {
        const int32 weaks = next();
        if( weaks < 0 )
            return false;
        for( int32 weak = 0; weak < weaks; ++weak )
        {
            const int32 rects = next();
            // Rectangles, threshold and table must all lie in the stream before visitA sees a
            // word. For 2 rectangles and a table of 8 that is 10 + 1 + 8 = 19 words.
            if( rects < 0 || position + 5 * rects + 1 + tblSizeA > sizeA )
                return false;
            for( int32 i = 0; i < rects; ++i, position += 5 )
                if( !visitA( wordsA + position ) )
                    return false;
            position += 1 + tblSizeA;
        }
    }
    return stages >= 0 && position == sizeA;
}

static vde_PatchRect rectOf( const int16* wordsA )
{
    return { wordsA[0], wordsA[1], wordsA[2], wordsA[3] };
}

bool vpf_CompactRectFeature::isSound() const
{
    if( dataE.size() == 0 )
        return true;
    const auto isWithin = [this]( const int16* wordsA )
    { return rectOf( wordsA ).isWithin( patchWidthE, patchHeightE ); };
    return tblSizeE > 0 && eachRect( dataE.data(), dataE.size(), tblSizeE, isWithin );
}

void vpf_CompactRectFeature::turn( vde_Turn turnA, const char* functionA )
{
    if( dataE.size() == 0 )
        ert_raiseError( "%s:\nFeature is empty", functionA );
    const auto turnRect = [&]( int16* wordsA )
    {
        const vde_PatchRect rect = rectOf( wordsA ).turned( turnA, patchWidthE, patchHeightE );
        wordsA[0] = int16( rect.x );
        wordsA[1] = int16( rect.y );
        wordsA[2] = int16( rect.width );
        wordsA[3] = int16( rect.height );
        return true;
    };
    eachRect( dataE.data(), dataE.size(), tblSizeE, turnRect );
    // Only now, since turned() needs the sides from before the turn for each rectangle.
    if( vde_isQuarter( turnA ) )
        std::swap( patchWidthE, patchHeightE );
}

float vpf_CompactRectFeature::activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const
{
    // Without stages the mean at the end would divide by 0.
    if( dataE.size() == 0 || dataE[1] == 0 )
        return -1;
    const int16* word = dataE.data();
    const int32 norm = int16( ebs_round( float( *word++ ) * invDevA ) );
    const int32 stages = *word++;
    int32 sum = 0, margin = 0;
    for( int32 stage = 0; stage < stages; ++stage )
    {
        for( int32 weaks = *word++; weaks > 0; --weaks )
        {
            int32 value = 0;
            for( int32 rects = *word++; rects > 0; --rects, word += 5 )
            {
                // In a table of sums four corners give the sum over a rectangle of any size. The
                // unsigned differences may wrap and still come out right if the sum itself fits.
                const uint32* const top = iPatchA + word[0] + int64( word[1] ) * iWidthA;
                const uint32* const bottom = top + int64( word[3] ) * iWidthA;
                value += word[4] * int32( top[0] - top[word[2]] - bottom[0] + bottom[word[2]] );
            }
            const int32 threshold = *word++;
            // Weights carry a factor of 1024 and norm one of 16384, together 1 << 24, which the
            // shift removes. With weight 1, pixel sum 5, invDevA 1 and threshold 2 this is ( 5120
            // - 1536 ) * 16384 >> 24 = 3, cut from 3.5.
            const int32 bin = ( value * norm - threshold * ( 1 << 14 ) ) >> 24;
            sum += word[std::clamp( bin, 0, tblSizeE - 1 )];
            word += tblSizeE;
        }
        // sum runs on from stage to stage, and compile() allows for that in the tables. Rejection
        // in the first stage gives -1, in the second -0.5.
        if( sum < 0 )
            return float( -1.0 / ( stage + 1 ) );
        margin += sum;
    }
    return float( margin / stages ) * actAdjustE;
}

float vpf_CompactRectFeature::activity( const uint8*, int32, float, float ) const
{
    ert_raiseError( "%s:\nfunction is not available",
                    "float vpf_CompactRectFeature::activity( const uint8* patchA,\tint32 imageWidthA, float avgA, "
                    "float invDevA ) const" );
}

bool vpf_CompactRectFeature::convert( const ebs_Object& objectA )
{
    const auto* const feature = ebs_as<vpf_RectFeature>( &objectA );
    if( feature )
        compile( *feature );
    return feature;
}

static float largest( const ebs_FloatArr& arrA )
{
    float value = 0;
    for( const float element : arrA )
        value = std::max( value, std::abs( element ) );
    return value;
}

void vpf_CompactRectFeature::compile( const vpf_RectFeature& featureA )
{
    patchWidthE = featureA.patchWidthE;
    patchHeightE = featureA.patchHeightE;
    tblSizeE = featureA.tblSizeE;
    const int32 weaks = featureA.cntArrE.size();

    // The thresholds go into the tables, so that a stage passes when the sum is not negative.
    ebs_FloatArr acts = featureA.actArrE;
    ebs_IntArr stageSizes;
    float threshold = 0;
    int32 stageBegin = 0;
    for( int32 i = 0; i < weaks && featureA.hasStages(); ++i )
    {
        const float rejection = featureA.rejArrE[i];
        if( !vpf_RectFeature::endsStage( rejection ) )
            continue;
        // Only the last table of a stage is shifted. With rejections 2 and 5 the tables get -2 and
        // -3, so the running sum is 5 lower after the second stage.
        for( int32 bin = 0; bin < tblSizeE; ++bin )
            acts[i * tblSizeE + bin] += threshold - rejection;
        threshold = rejection;
        // Weak features after the last stage end are counted in no stage and so are not written.
        stageSizes.append( i + 1 - stageBegin );
        stageBegin = i + 1;
    }

    const float maxWeight = largest( featureA.wgtArrE ), maxAct = largest( acts );
    // A weight of 31 times 1024 is 31744 and fits 16 bits; 32 would not. Larger weights are scaled
    // down and normScale makes up for it, but only below 62, where 16384 * 2 = 32768 is refused by
    // put().
    const bool isHeavy = maxWeight > 31;
    const float weightScale = isHeavy ? 31 / maxWeight : 1, normScale = isHeavy ? float( maxWeight * ( 1.0 / 31 ) ) : 1;
    // The largest entry becomes 32000, and actAdjustE undoes the scale in activity().
    const float actScale = maxAct > 0 ? 32000 / maxAct : 1;
    actAdjustE = 1 / actScale;

    dataE.size( 0 );
    const auto put = [this]( float valueA, const char* nameA )
    {
        const int32 word = ebs_round( valueA );
        if( std::abs( double( word ) ) > 32767 )
            ert_raiseError( "%s:%s (%f) out of range",
                            "vpf_CompactRectFeature& vpf_CompactRectFeature::operator=( const vpf_RectFeature& "
                            "rectFeatureA )",
                            nameA, double( valueA ) );
        dataE.append( int16( word ) );
    };
    put( 16384 * normScale, "weight" );
    put( float( stageSizes.size() ), "weight" );
    int32 weak = 0, rect = 0;
    for( const int32 stageSize : stageSizes )
    {
        dataE.append( int16( stageSize ) );
        for( const int32 end = weak + stageSize; weak < end; ++weak )
        {
            dataE.append( featureA.cntArrE[weak] );
            for( const int32 rectEnd = rect + featureA.cntArrE[weak]; rect < rectEnd; ++rect )
            {
                const vde_PatchRect place = featureA.rect( rect );
                for( const int32 side : { place.x, place.y, place.width, place.height } )
                    dataE.append( int16( side ) );
                put( featureA.wgtArrE[rect] * weightScale * 1024, "weight" );
            }
            // The 512 is half a table step, so that the shift in activity() rounds to the nearest
            // bin.
            put( featureA.thrArrE[weak] * 1024 - 512, "threshold" );
            for( int32 bin = 0; bin < tblSizeE; ++bin )
                put( acts[weak * tblSizeE + bin] * actScale, "activity" );
        }
    }
}

static void compact( ebs_ObjectRef& refA )
{
    const auto* const feature = refA.as<vpf_RectFeature>();
    // The compact feature is complete before refA lets go of the one it is made from.
    if( feature && feature->hasStages() )
        refA = vpf_CompactRectFeature( *feature );
}

void vpf_compactFeatures( ebs_ObjectRef& refA )
{
    if( !refA || refA.as<vpf_Feature>() )
        return compact( refA );
    ebs_ObjectArr features( *refA.get() );
    for( ebs_ObjectRef& feature : features )
        compact( feature );
    // Whatever collection it was, refA now gets an ebs_ObjectArr.
    refA = features;
}
