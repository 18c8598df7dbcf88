/*
 * Packs jet elements, each a magnitude and a phase, into 32-bit words without gaps, and unpacks
 * them again. import() rounds the number pairs of an egc_APhCompactCueArr into dataE; an
 * egc_APhHomCueArr is first turned into such an array. exportArr() puts a header before the words,
 * which infoOf() reads back for importArr() and for the static expand(). Nothing in the words
 * marks where an element begins, so the bit sizes and the number of elements in infoE must agree
 * with dataE.
 */
#include "egc_APhReducedCueArr.h"

#include "ebs_Fields.h"
#include "egc_APhCompactCueArr.h"
#include "egc_HomCueArr.h"

// An element takes at most 14 + 16 = 30 bits and so fits into one word; the loops that pack and
// unpack rely on this.
static constexpr int32 mostAbsBits = 14, mostPhsBits = 16;
static constexpr int32 headerSize = 11;

static int64 wordCount( int64 elementsA, int32 bitsA )
{
    // Rounds up to whole words: 40 elements of 10 bits are 400 bits, and ( 400 + 31 ) / 32 gives
    // 13.
    return ( elementsA * bitsA + 31 ) / 32;
}

bool egc_ReducedInfo::isSound( int64 wordCountA ) const
{
    // Within these bounds the shifts by mostAbsBits - absBits and mostPhsBits - phsBits cannot
    // become negative.
    const bool isCode = absBits >= 1 && absBits <= mostAbsBits && phsBits >= 1 && phsBits <= mostPhsBits;
    return isCode && egc_TemplateInfo::isSound() && wordCountA == wordCount( elements(), absBits + phsBits );
}

void egc_APhReducedCueArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    int16 levels = int16( infoE.levels ), directions = int16( infoE.directions );
    f( "abs bits =   ", infoE.absBits );
    f( "phs bits =   ", infoE.phsBits );
    f( "levels =     ", levels );
    f( "directions = ", directions );
    f( "maximum =    ", infoE.maximum );
    f( "factor =     ", infoE.factor );
    f( "sigma =      ", infoE.sigma );
    f( "cues =       ", infoE.cues );
    f( "precision =  ", infoE.precision );
    f( "data =       ", dataE );
    if( f.reading() )
    {
        infoE.levels = levels;
        infoE.directions = directions;
    }
    f.check( infoE.isSound( dataE.size() ), "the data are not those of so many cues, or codes have no such sizes" );
}

// The value without its lowest bits, to the nearest, halves upwards.
static int32 rounded( int32 valueA, int32 bitsA )
{
    // Keeps one of the dropped bits, adds one and halves: 6 without 2 bits gives ( 3 + 1 ) >> 1 =
    // 2, and 5 gives ( 2 + 1 ) >> 1 = 1. Zero bits need their own case, as the first shift would
    // be by -1.
    return bitsA > 0 ? ( ( valueA >> ( bitsA - 1 ) ) + 1 ) >> 1 : valueA;
}

void egc_APhReducedCueArr::import( const egc_APhCompactCueArr& arrA )
{
    // Assigns the base part only, so that absBits and phsBits keep the values this array was set
    // up with.
    static_cast<egc_TemplateInfo&>( infoE ) = arrA.info();
    const int32 absBits = infoE.absBits, phsBits = infoE.phsBits;
    const int32 largest = ( 1 << absBits ) - 1, turn = 1 << phsBits;
    dataE.size( int32( wordCount( infoE.elements(), absBits + phsBits ) ) );

    int32* word = dataE.data();
    uint64 codes = 0; // that are not stored yet
    int32 bits = 0;
    for( int32 i = 0; i < arrA.data().size(); i += 2 )
    {
        // Rounding can reach one more than the code holds: at 8 bits 16383 becomes 256, which the
        // mask below would turn into 0, so it is cut to 255.
        const int32 magnitude = std::min( rounded( arrA.data()[i], mostAbsBits - absBits ), largest );
        // The phase needs no such limit because it is cyclic: at 8 bits 32767 becomes 128, which
        // is decoded as -32768, its neighbour on the circle.
        const int32 phase = rounded( arrA.data()[i + 1], mostPhsBits - phsBits );
        codes |= uint64( ( magnitude & largest ) | ( phase & ( turn - 1 ) ) << absBits ) << bits;
        bits += absBits + phsBits;
        // At most 31 + 30 = 61 bits are waiting here, so one word at a time is enough.
        if( bits < 32 )
            continue;
        *word++ = int32( codes );
        codes >>= 32;
        bits -= 32;
    }
    // The last word is filled up with zero bits. If the codes end at a word boundary, word already
    // points behind the data and must not be written.
    if( bits > 0 )
        *word = int32( codes );
}

void egc_APhReducedCueArr::import( const egc_APhHomCueArr& arrA )
{
    egc_APhCompactCueArr compact;
    compact.import( arrA );
    import( compact );
}

bool egc_APhReducedCueArr::convert( const ebs_Object& objectA )
{
    return ebs_import<egc_APhHomCueArr, egc_APhCompactCueArr>( *this, objectA );
}

const evc_Cue& egc_APhReducedCueArr::cue( int32 ) const
{
    ert_raiseError( "const evc_Cue& egc_APhReducedCueArr::cue( int32 indexA ) const:\nFunction is not implemented" );
}

int32 egc_APhReducedCueArr::exportSize() const
{
    return headerSize + dataE.size();
}

int32 egc_APhReducedCueArr::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = egc_beginTemplate( *this, arrA, arrSizeA );
    // Two sizes share a word, the first in the lower half; infoOf() takes them apart in the same
    // way.
    arrA[3] = uint32( infoE.absBits | infoE.phsBits << 16 );
    arrA[4] = uint32( infoE.levels | infoE.directions << 16 );
    infoE.exportBank( arrA + 5 );
    arrA[9] = uint32( infoE.cues );
    arrA[10] = uint32( dataE.size() );
    std::copy( dataE.begin(), dataE.end(), arrA + headerSize );
    return size;
}

// What a template of this class says, if it holds all of it.
static egc_ReducedInfo infoOf( const evc_Words& templateA, const char* functionA )
{
    const ert_Check check{ functionA };
    // Has to come first, since the header is read up to word 10 below.
    check( templateA.size >= headerSize, "Data corrupt\n" );
    check( templateA[2] <= egc_templateVersion, "Version mismatch\n" );
    egc_ReducedInfo info;
    info.absBits = int16( templateA[3] );
    info.phsBits = int16( templateA[3] >> 16 );
    info.levels = int16( templateA[4] );
    info.directions = int16( templateA[4] >> 16 );
    info.importBank( templateA.from( 5 ) );
    info.cues = int32( templateA[9] );
    const uint32 size = templateA[10];
    // Further words may follow the codes, but the size in the header must be exactly what the cues
    // and bit sizes need.
    check( size <= uint32( templateA.size - headerSize ) && info.isSound( size ), "Data corrupt\n" );
    return info;
}

int32 egc_APhReducedCueArr::importArr( const uint32* arrA, int32 arrSizeA )
{
    constexpr char function[] = "int32 egc_APhReducedCueArr::importArr( const uint32* arrA, int32 arrSizeA )";
    const evc_Words words = egc_template( arrA, arrSizeA, function );
    if( words[1] != record().id() )
        egc_refuseClass( words, function );
    infoE = infoOf( words, function );
    dataE.size( int32( words[10] ) );
    std::copy_n( words.data + headerSize, dataE.size(), dataE.data() );
    return words.size;
}

// Only the destination is measured here; the caller must see to it that codesA holds all countA
// elements.
void egc_APhReducedCueArr_extractCues( const evc_Words& codesA, int32 countA, int32 absBitsA, int32 phsBitsA,
                                       int16* dstArrA, int32 dstArrSizeA )
{
    if( dstArrSizeA < 2 * countA )
        ert_raiseError( "void egc_APhReducedCueArr_extractCues():\ndstArrSizeA %i is too small (%i required)\n",
                        dstArrSizeA, 2 * countA );
    const int32 magnitudes = ( 1 << absBitsA ) - 1;
    const uint32* word = codesA.data;
    uint64 codes = 0; // that were taken from the words but not decoded yet
    int32 bits = 0;
    for( int32 i = 0; i < countA; ++i )
    {
        if( bits < absBitsA + phsBitsA )
        {
            codes |= uint64( *word++ ) << bits;
            bits += 32;
        }
        const auto code = int32( codes );
        dstArrA[2 * i] = int16( ( code & magnitudes ) << ( mostAbsBits - absBitsA ) );
        // The phase is moved to the top of 16 bits, so that its highest bit becomes the sign: at 8
        // bits 128 becomes -32768.
        dstArrA[2 * i + 1] = int16( code >> absBitsA << ( mostPhsBits - phsBitsA ) ); // what lies above falls out
        codes >>= absBitsA + phsBitsA;
        bits -= absBitsA + phsBitsA;
    }
}

static void expand( const egc_ReducedInfo& infoA, const evc_Words& codesA, ebs_ShortArr& arrA )
{
    const auto count = int32( infoA.elements() );
    arrA.size( 2 * count );
    egc_APhReducedCueArr_extractCues( codesA, count, infoA.absBits, infoA.phsBits, arrA.data(), arrA.size() );
}

egc_TemplateInfo egc_APhReducedCueArr::expand( const evc_Words& templateA, const char* functionA, ebs_ShortArr& arrA )
{
    const egc_ReducedInfo info = infoOf( templateA, functionA );
    ::expand( info, templateA.from( headerSize ), arrA );
    // The caller gets the base part only; the bit sizes mean nothing for elements that are already
    // expanded.
    return info;
}

evc_Words egc_APhReducedCueArr::codes() const
{
    return { reinterpret_cast<const uint32*>( dataE.data() ), dataE.size() };
}

void egc_APhReducedCueArr::expand( ebs_ShortArr& arrA ) const
{
    ::expand( infoE, codes(), arrA );
}

void egc_APhReducedCueArr::extractCues( int16* arrA, int32 arrSizeA ) const
{
    const auto count = int32( infoE.elements() );
    if( arrSizeA < 2 * count )
        ert_raiseError( "void egc_APhReducedCueArr::extractCues( int16* arrA, int32 arrSizrA ) const:\narrSizeA %i is "
                        "too small (%i required)\n",
                        arrSizeA, 2 * count );
    egc_APhReducedCueArr_extractCues( codes(), count, infoE.absBits, infoE.phsBits, arrA, arrSizeA );
}
