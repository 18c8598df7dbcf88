#include "vqc_Cue.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "vqc_Words.h"

static void checkRoom( int32 sizeA, int32 roomA, const char* signatureA )
{
    if( roomA < sizeA )
        ert_raiseError( "%s:\ninsufficient external cue-memory allocated\n%i bytes required\n%i bytes allocated\n",
                        signatureA, sizeA * 4, roomA * 4 );
}

// Whether values of so many bits fill so many words.
static bool isWhole( int32 sizeA, int32 bitsA, int32 packSizeA, int32 wordCountA )
{
    if( bitsA == 0 )
        return sizeA == 0 && packSizeA == 0 && wordCountA == 0;
    return sizeA >= 0 && bitsA > 0 && bitsA < 32 && packSizeA == 32 / bitsA &&
           wordCountA == sizeA / packSizeA + ( sizeA % packSizeA > 0 );
}

void vqc_Cue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size =      ", sizeE );
    f( "bits =      ", bitsE );
    f( "pack size = ", packSizeE );
    f( "data =      ", dataE );
    f( "format id = ", formatIdE );
    f( "inv norm =  ", invNormE );
    f( "image stamp = ", imageStampE );
    f.check( isWhole( sizeE, bitsE, packSizeE, dataE.size() ), "the words do not hold so many values" );
}

void vqc_Cue::alloc( int32 sizeA, int32 bitsA )
{
    sizeE = sizeA;
    bitsE = bitsA;
    packSizeE = 32 / bitsA;
    dataE.size( ( sizeA + packSizeE - 1 ) / packSizeE );
    dataE.fill( 0 );
}

void vqc_Cue::setValue( int32 indexA, int32 valueA )
{
    dataE[indexA / packSizeE] |= valueA << indexA % packSizeE * bitsE;
}

int32 vqc_Cue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    checkRoom( size, arrSizeA, "int32 vqc_Cue::exportArr( uint32* arrA, int32 arrSizeA ) const" );
    const uint32 header[vqc_headerSize] = { uint32( size ) * 4,
                                            record().id(),
                                            0,
                                            uint32( formatIdE ),
                                            uint32( sizeE ),
                                            uint32( bitsE ),
                                            uint32( packSizeE ),
                                            vqc_toWord( invNormE ),
                                            imageStampE,
                                            uint32( dataE.size() ),
                                            0 };
    std::copy( dataE.begin(), dataE.end(), std::copy( std::begin( header ), std::end( header ), arrA ) );
    arrA[10] = evc_sumWord( arrA, size );
    return size;
}

int32 vqc_Cue::importArr( const uint32* arrA, int32 arrSizeA )
{
    const evc_Words words = evc_Words{ arrA, arrSizeA }.own();
    const auto isSound = [&]
    {
        return words.size >= vqc_headerSize && words[9] == uint32( words.size - vqc_headerSize ) &&
               isWhole( int32( words[4] ), int32( words[5] ), int32( words[6] ), int32( words[9] ) );
    };
    const char* fault = words.fault( 3, record().id() );
    if( !fault && !isSound() )
        fault = "Corrupt data";
    if( fault )
        ert_raiseError( "%s:\n%s", "int32 vqc_Cue::importArr( const uint32* arrA, int32 arrSizeA )", fault );

    formatIdE = int32( words[vqc_formatWord] );
    sizeE = int32( words[4] );
    bitsE = int32( words[5] );
    packSizeE = int32( words[6] );
    invNormE = vqc_toFloat( words[7] );
    imageStampE = words[8];
    const evc_Words data = words.from( vqc_headerSize );
    dataE.size( data.size );
    std::copy_n( data.data, data.size, dataE.begin() );
    return words.size;
}

// The header of an advanced cue.
static constexpr int32 checksumWord = 2, scoreWord = 6, sizeWord = 7, normWord = 8;
static constexpr double scoreUnit = 1.0 / ( 1 << 28 );

void vqc_AdvancedCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "data = ", dataE ); } );
}

void vqc_AdvancedCue::alloc( int32 cueSizeA )
{
    if( cueSizeA < 0 || cueSizeA % 8 )
        ert_raiseError( "%s:\ncueSizeA (%i) must be mutiple of 8", "void vqc_AdvancedCue::alloc( int32 cueSizeA )",
                        cueSizeA );
    dataE.size( cueSizeA / 8 + vqc_headerSize );
    dataE.fill( 0 );
    dataE[0] = dataE.size() * 4;
    dataE[1] = int32( record().id() );
    dataE[sizeWord] = cueSizeA;
    score( -1 );
}

void vqc_AdvancedCue::finalize()
{
    auto* const words = reinterpret_cast<uint32*>( dataE.data() );
    vqc_checksumSetup( words, dataE.size(), checksumWord );
    vqc_hammingSetup( words, dataE.size(), vqc_parityWord, vqc_parityWord + 1 );
    checkConsistency();
}

static void checkFilled( int32 sizeA, const char* signatureA )
{
    if( sizeA < vqc_headerSize )
        ert_raiseError( "%s:\ncue is empty", signatureA );
}

static void checkWords( const evc_Words& wordsA )
{
    const char* const signature = "void vqc_AdvancedCue::checkConsistency() const";
    checkFilled( wordsA.size, signature );
    const int32 result = vqc_hammingCheck( wordsA.data, wordsA.size, vqc_parityWord, vqc_parityWord + 1 );
    if( result == vqc_ONE_BIT )
        ert_raiseError( "%s:\nCorrectable parity error.", signature );
    if( result == vqc_DAMAGED )
        ert_raiseError( "%s:\nDouble parity error.", signature );
    if( result != vqc_SOUND )
        ert_raiseError( "%s:\nHamming test error code '%i'", signature, result );
    if( wordsA.sum() != ~0u )
        ert_raiseError( "%s:\nChecksum error.", signature );
    if( wordsA[0] != uint32( wordsA.size ) * 4 )
        ert_raiseError( "%s:\nIncorrect total size. (%i vs. %i)", signature, wordsA.size * 4, int32( wordsA[0] ) );
    if( wordsA[sizeWord] + 8 * vqc_headerSize != 2 * wordsA[0] )
        ert_raiseError( "%s:\nInconsistent size values.", signature );
}

void vqc_AdvancedCue::checkConsistency() const
{
    checkWords( words() );
}

evc_Words vqc_AdvancedCue::data() const
{
    return dataE.size() < vqc_headerSize ? evc_Words() : words().from( vqc_headerSize );
}

int32 vqc_AdvancedCue::formatId() const
{
    return dataE.size() < vqc_headerSize ? -1 : std::as_const( dataE )[vqc_formatWord];
}

float vqc_AdvancedCue::score() const
{
    return dataE.size() < vqc_headerSize ? -1 : float( std::as_const( dataE )[scoreWord] * scoreUnit );
}

void vqc_AdvancedCue::score( float scoreA )
{
    checkFilled( dataE.size(), "void vqc_AdvancedCue::score( float scoreA )" );
    dataE[scoreWord] = ebs_round( scoreA / scoreUnit );
}

void vqc_AdvancedCue::invNorm( float invNormA )
{
    checkFilled( dataE.size(), "void vqc_AdvancedCue::invNorm( float invNormA )" );
    dataE[normWord] = int32( vqc_toWord( invNormA ) );
}

int32 vqc_AdvancedCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    checkRoom( dataE.size(), arrSizeA, "int32 vqc_AdvancedCue::exportArr( uint32* arrA, int32 arrSizeA ) const" );
    std::copy( dataE.begin(), dataE.end(), arrA );
    return dataE.size();
}

int32 vqc_AdvancedCue::importArr( const uint32* arrA, int32 arrSizeA )
{
    const evc_Words words = evc_Words{ arrA, arrSizeA }.own();
    if( words.size == 0 )
        ert_raiseError( "%s:\nCorrupt data", "int32 vqc_AdvancedCue::importArr( const uint32* arrA, int32 arrSizeA )" );
    checkWords( words );
    dataE.size( words.size );
    std::copy_n( words.data, words.size, dataE.begin() );
    return words.size;
}

void vqc_AdvancedCue::import( const vqc_Cue& cueA )
{
    if( cueA.bits() != 4 )
        ert_raiseError( "%s:\ncueL.bits() == %i, 4 expected",
                        "ebs_Object& vqc_AdvancedCue::operator=( const ebs_Object& objectA )", cueA.bits() );
    alloc( cueA.size() );
    dataE[vqc_formatWord] = cueA.formatId();
    std::copy_n( cueA.data().data, cueA.data().size, dataE.begin() + vqc_headerSize );
    invNorm( cueA.invNorm() );
    finalize();
}
