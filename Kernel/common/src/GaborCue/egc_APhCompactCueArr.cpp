/*
 * Keeps the jets of several cues as one run of 16-bit numbers, magnitude and phase in turn, and
 * turns them into words and back. infoE tells the number of jets and the shape of their bank, and
 * dataE must hold two numbers for each element of it, so whatever changes one has to change the
 * other. Jets come in from an array of cues through init() and setCue(), or from a reduced array
 * or template that is expanded straight into dataE.
 */
#include "egc_APhCompactCueArr.h"

#include "ebs_Fields.h"
#include "egc_APhReducedCueArr.h"
#include "egc_HomCueArr.h"

#include <cstring>

// Words before the data: 0 to 2 are left to egc_beginTemplate(), 3 to 6 are block size, cues,
// levels and directions, 7 to 10 the bank, and 11 counts the 16-bit numbers.
static constexpr int32 headerSize = 12;

void egc_APhCompactCueArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    int32 blockSize = infoE.jetSize();
    f( "block size = ", blockSize );
    f( "cues =       ", infoE.cues );
    f( "levels =     ", infoE.levels );
    f( "directions = ", infoE.directions );
    f( "maximum =    ", infoE.maximum );
    f( "factor =     ", infoE.factor );
    f( "sigma =      ", infoE.sigma );
    f( "precision =  ", infoE.precision );
    f( "data =       ", dataE );
    // After reading, blockSize holds what the text gave, so it is compared with the size that
    // follows from the levels and directions.
    f.check( infoE.isSound() && blockSize == infoE.jetSize() && 2 * infoE.elements() == dataE.size(),
             "the data are not those of so many cues" );
}

void egc_APhCompactCueArr::init( int32 countA, const egc_GaborParam& gaborParamA )
{
    infoE = egc_TemplateInfo( countA, gaborParamA );
    dataE.size( int32( 2 * infoE.elements() ) );
}

void egc_APhCompactCueArr::setCue( int32 indexA, const evc_Cue& cueA )
{
    constexpr char function[] = "void egc_APhCompactCueArr::cue( int32 indexA, const evc_Cue& cueA ) const";
    const auto* const cue = ebs_as<egc_APhCue>( &cueA );
    if( !cue )
        ert_raiseError( "%s:\ncueA (%s) must be egc_APhCue", function, cueA.classId().name() );
    const int32 size = infoE.jetSize();
    if( cue->gaborParam.size() != size || cue->jet.size() != size )
        ert_raiseError( "%s:\ncueA (%s) has incorrect gabor parameter", function, cueA.classId().name() );
    if( indexA < 0 || indexA >= count() )
        ert_raiseError( "%s:\nindexA (%i) is out of range [ 0, %i ]", function, indexA, count() - 1 );

    // A copy is normalized, so the caller's jet stays as it is. Length 1 keeps the magnitudes
    // within int16: 6 and 8 become 0.6 and 0.8, stored as 9830 and 13107.
    ebs_AbsPhaseArr jet = cue->jet;
    egc_normalize( jet.data(), size );
    int16* value = dataE.data() + int64( 2 * indexA ) * size;
    for( const ebs_AbsPhase& element : jet )
    {
        *value++ = int16( ebs_round( element.magnitude * 16384 ) );
        *value++ = int16( element.phase.angle );
    }
}

void egc_APhCompactCueArr::import( const egc_APhHomCueArr& arrA )
{
    // init() has to come first, as setCue() checks the index and the jet size against infoE.
    init( arrA.count(), arrA.gaborParam() );
    for( int32 i = 0; i < count(); ++i )
        setCue( i, arrA.cue( i ) );
}

void egc_APhCompactCueArr::import( const egc_APhReducedCueArr& arrA )
{
    infoE = arrA.info();
    arrA.expand( dataE );
}

bool egc_APhCompactCueArr::convert( const ebs_Object& objectA )
{
    return ebs_import<egc_APhHomCueArr, egc_APhReducedCueArr>( *this, objectA );
}

const evc_Cue& egc_APhCompactCueArr::cue( int32 ) const
{
    ert_raiseError( "const evc_Cue& egc_APhCompactCueArr::cue( int32 indexA ) const:\nFunction is not implemented" );
}

int32 egc_APhCompactCueArr::exportSize() const
{
    return headerSize + dataE.size() / 2;
}

int32 egc_APhCompactCueArr::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = egc_beginTemplate( *this, arrA, arrSizeA );
    arrA[3] = uint32( infoE.jetSize() );
    arrA[4] = uint32( infoE.cues );
    arrA[5] = uint32( infoE.levels );
    arrA[6] = uint32( infoE.directions );
    infoE.exportBank( arrA + 7 );
    arrA[11] = uint32( dataE.size() );
    // memcpy() must not get a null pointer even for no bytes, so an empty array skips it.
    if( dataE.size() > 0 )
        std::memcpy( arrA + headerSize, dataE.data(), size_t( dataE.size() ) * sizeof( int16 ) );
    return size;
}

int32 egc_APhCompactCueArr::importArr( const uint32* arrA, int32 arrSizeA )
{
    constexpr char function[] = "int32 egc_APhCompactCueArr::importArr( const uint32* arrA, int32 arrSizeA )";
    const evc_Words words = egc_template( arrA, arrSizeA, function );
    if( words[1] == egc_APhReducedCueArr::record().id() )
    {
        infoE = egc_APhReducedCueArr::expand( words, function, dataE );
        return words.size;
    }
    if( words[1] != record().id() )
        egc_refuseClass( words, function );
    const ert_Check check{ function };
    check( words.size >= headerSize, "Data corrupt\n" );
    check( words[2] <= egc_templateVersion, "Version mismatch\n" );
    egc_TemplateInfo info;
    info.cues = int32( words[4] );
    info.levels = int32( words[5] );
    info.directions = int32( words[6] );
    info.importBank( words.from( 7 ) );
    // isSound() goes first, as the sizes after it are worked out from these numbers. An element
    // takes one word, so at least that many must follow the header. infoE and dataE change only
    // when all this holds.
    const bool isSound = info.isSound() && words[3] == uint32( info.jetSize() ) && words[11] == 2 * info.elements() &&
                         info.elements() <= words.size - headerSize;
    check( isSound, "Data corrupt\n" );
    infoE = info;
    dataE.size( int32( words[11] ) );
    if( dataE.size() > 0 )
        std::memcpy( dataE.data(), words.data + headerSize, size_t( dataE.size() ) * sizeof( int16 ) );
    return words.size;
}
