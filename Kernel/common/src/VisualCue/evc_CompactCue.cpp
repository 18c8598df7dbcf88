#include "evc_CompactCue.h"

#include "ebs_Fields.h"
#include "ert_Clones.h"
#include "ets_Codes.h"
#include "evc_Words.h"

#include <cstring>

const ebs_Names& ebs_names( evc_SimMapType )
{
    static const ebs_Names names( "const char* evc_name( evc_SimMapType typeA ): unhandled type value '%u'",
                                  "evc_SimMapType evc_simMapType( const char* nameA ): could not parse '%s'",
                                  { { evc_SM_RAW_SIM, "evc_SM_RAW_SIM" },
                                    { evc_SM_STD_FERMI_SIM, "evc_SM_STD_FERMI_SIM" },
                                    { evc_SM_SOFT_FERMI_SIM, "evc_SM_SOFT_FERMI_SIM" } } );
    return names;
}

const char* evc_name( evc_SimMapType typeA )
{
    return ebs_names( typeA ).name( typeA );
}

evc_SimMapType evc_simMapType( const char* nameA )
{
    return evc_SimMapType( ebs_names( evc_SimMapType() ).value( nameA ) );
}

static float similarity( float productA, const evc_Fermi& fermiA, evc_SimMapType typeA )
{
    float sim = 0;
    if( typeA == evc_SM_RAW_SIM )
        sim = 0.5f + 0.5f * productA;
    else if( typeA == evc_SM_STD_FERMI_SIM )
        sim = fermiA.sim( productA );
    else if( typeA == evc_SM_SOFT_FERMI_SIM )
        sim = 0.05f + 0.05f * productA + 0.9f * fermiA.sim( productA );
    return sim > 0 ? std::min( sim, 1.0f ) : 0; // also when it is no number
}

// More values could overflow the sum of their products.
static constexpr int32 largestSize = 4096;
static constexpr int32 headerSize = 10;

static int32 templateSize( int32 sizeA, int32 bitsA )
{
    return headerSize + ( sizeA * bitsA >> 5 ) + 1;
}

static bool isBitCount( uint32 bitsA )
{
    return bitsA >= 2 && bitsA <= 16;
}

// An exported cue with all its codes.
static bool isSound( const evc_Words& templateA )
{
    return templateA.size > headerSize && templateA[7] <= largestSize && isBitCount( templateA[8] ) &&
           templateA.size == templateSize( int32( templateA[7] ), int32( templateA[8] ) );
}

static constexpr double fermiUnit = 1.0 / 65536, normUnit = 1.0 / 4294967296;

static evc_Fermi fermiOf( const evc_Words& templateA )
{
    return { float( int32( templateA[4] ) * fermiUnit ), float( int32( templateA[5] ) * fermiUnit ) };
}

void evc_CompactCue::fields( ebs_Fields& f )
{
    f.version( record(), 102 );
    f( "format id = ", formatIdE );
    f.value( fermiE );
    f( "size =     ", sizeE );
    f( "bits =     ", bitsE );
    f( "inv norm = ", invNormE );
    f( "data arr = ", dataArrE );
    f.check( sizeE >= 0 && sizeE <= largestSize && isBitCount( uint32( bitsE ) ),
             "a compact cue has up to 4096 codes of 2 to 16 bits" );
    const int32 wordCount = ets_Codes::wordCount( sizeE, bitsE );
    const bool isEmpty = sizeE == 0 && dataArrE.size() == 0;
    const bool isWhole = dataArrE.size() == wordCount || dataArrE.size() == wordCount + wordCount % 2; // in templates
    f.check( isEmpty || isWhole, "the codes of a compact cue are incomplete" );
}

void evc_CompactCue::free()
{
    dataArrE.free();
    sizeE = 0;
}

void evc_CompactCue::create( const evc_FloatCue& cueA, int32 bitsA )
{
    constexpr char function[] = "void evc_CompactCue::create( const evc_FloatCue& cueA, int32 bitsA )";
    if( !isBitCount( uint32( bitsA ) ) )
        ert_raiseError( "%s\nbitsA > 16 or bitsA < 2 not supported", function );
    if( cueA.floatVec.size() > largestSize )
        ert_raiseError( "%s\ncueA is too large (possibile overflow in similarity function)", function );
    formatIdE = cueA.formatId();
    fermiE = cueA.fermi;
    sizeE = cueA.floatVec.size();
    bitsE = bitsA;
    invNormE = ets_Codes::pack( cueA.floatVec, bitsA, dataArrE );
}

int32 evc_CompactCue::exportSize() const
{
    return templateSize( sizeE, bitsE );
}

int32 evc_CompactCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    if( size > arrSizeA )
        ert_raiseError( "int32 evc_CompactCue::exportArr( uint32* arrA, int32 arrSizeA ) const:\nbuffer too small" );
    const uint32 header[headerSize] = { uint32( size ) * 4,
                                        record().id(),
                                        0,
                                        uint32( formatIdE ),
                                        uint32( ebs_toInt32( fermiE.center / fermiUnit ) ),
                                        uint32( ebs_toInt32( fermiE.factor / fermiUnit ) ),
                                        ebs_toUInt32( invNormE / normUnit ),
                                        uint32( sizeE ),
                                        uint32( bitsE ),
                                        0 };
    std::fill( std::copy( std::begin( header ), std::end( header ), arrA ), arrA + size, 0 );
    if( dataArrE.size() > 0 )
        std::memcpy( arrA + headerSize, dataArrE.data(), size_t( dataArrE.size() ) * sizeof( int16 ) );
    arrA[9] = evc_sumWord( arrA, size );
    return size;
}

int32 evc_CompactCue::importArr( const uint32* arrA, int32 arrSizeA )
{
    const evc_Words words = evc_Words{ arrA, arrSizeA }.own();
    const char* fault = words.fault( headerSize + 1, record().id() );
    if( !fault && !isSound( words ) )
        fault = "Corrupt data";
    if( fault )
        ert_raiseError( "%s:\n%s", "int32 evc_CompactCue::importArr( const uint32* arrA, int32 arrSizeA )", fault );

    formatIdE = int32( words[3] );
    fermiE = fermiOf( words );
    invNormE = float( words[6] * normUnit );
    sizeE = int32( words[7] );
    bitsE = int32( words[8] );
    const evc_Words codes = words.from( headerSize );
    dataArrE.size( codes.size * 2 );
    std::memcpy( dataArrE.data(), codes.data, size_t( codes.size ) * sizeof( uint32 ) );
    return words.size;
}

ERT_CLONES static int32 roundedProduct( const int16* codesA, const int16* othersA, int32 countA )
{
    int32 sum = 0;
    for( int32 i = 0; i < countA; ++i )
        sum += ( codesA[i] * othersA[i] + 2048 ) >> 12;
    return sum;
}

// The same for codes of up to 8 bits, which fill the upper byte: there is nothing to round.
ERT_CLONES static int32 shortProduct( const int16* codesA, const int16* othersA, int32 countA )
{
    int32 sum = 0;
    for( int32 i = 0; i < countA; ++i )
        sum += int16( codesA[i] >> 8 ) * int16( othersA[i] >> 4 );
    return sum;
}

int32 evc_CompactCue::rawCorrl( const void* data1A, uint32 size1A, uint32 bits1A, const void* data2A, uint32 size2A,
                                uint32 bits2A )
{
    if( size1A != size2A )
        ert_raiseError( "%s:\nComparing cues of different sizes is currently not supported\n",
                        "int32 evc_CompactCue::rawCorrl( const uint16* data1A, uint32 size1A, uint32 bits1A, const "
                        "uint16* data2A, uint32 size2A, uint32 bits2A )" );
    const ets_Codes codes( data1A, int32( size1A ), int32( bits1A ) ),
        others( data2A, int32( size2A ), int32( bits2A ) );
    return codes.sumOf( others, std::max( bits1A, bits2A ) <= 8 ? shortProduct : roundedProduct );
}

static constexpr char simSignature[] = "float evc_CompactCue::sim( const evc_Cue& cueA ) const";
static constexpr char simHint[] = "The templates were probably generated by incompatible converter modules";

static const evc_CompactCue& compactCue( const evc_Cue& cueA )
{
    if( const auto* const cue = ebs_as<evc_CompactCue>( &cueA ) )
        return *cue;
    ert_raiseError( "%s:\ncannot compare with %s\n%s", simSignature, cueA.classId().name(), simHint );
}

float evc_CompactCue::rawSim( const evc_Cue& cueA ) const
{
    const evc_CompactCue& cue = compactCue( cueA );
    if( cue.formatIdE != formatIdE )
        ert_raiseError( "%s:\nCues have incompatible formats\n%s", simSignature, simHint );
    const int32 product = rawCorrl( dataArrE.data(), uint32( sizeE ), uint32( bitsE ), cue.dataArrE.data(),
                                    uint32( cue.sizeE ), uint32( cue.bitsE ) );
    return invNormE * cue.invNormE * 4096 * float( product );
}

float evc_CompactCue::sim( const evc_Cue& cueA ) const
{
    return sim( cueA, evc_SM_STD_FERMI_SIM );
}

float evc_CompactCue::sim( const evc_Cue& cueA, evc_SimMapType typeA ) const
{
    const float product = rawSim( cueA );
    return similarity( product, fermiE.mean( compactCue( cueA ).fermiE ), typeA );
}

float evc_CompactCue::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA,
                           evc_SimMapType typeA )
{
    constexpr char function[] = "float evc_CompactCue::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, "
                                "int32 arr2SizeA )";
    const evc_Words cue1 = evc_Words{ arr1A, arr1SizeA }.own(), cue2 = evc_Words{ arr2A, arr2SizeA }.own();
    if( !isSound( cue1 ) || !isSound( cue2 ) )
        ert_raiseError( "%s:\nCorrupt cue data", function );
    if( cue1[3] != cue2[3] )
        ert_raiseError( "%s:\nCues are not comparable", function );
    const int32 product =
        rawCorrl( cue1.data + headerSize, cue1[7], cue1[8], cue2.data + headerSize, cue2[7], cue2[8] );
    constexpr float unit = float( normUnit * normUnit * 4096 );
    return similarity( float( cue2[6] ) * unit * float( cue1[6] ) * float( product ),
                       fermiOf( cue1 ).mean( fermiOf( cue2 ) ), typeA );
}

void evc_CompactCueRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "sim map = ", simMapE );
}

float evc_CompactCueRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return compactCue( cue1A ).sim( cue2A, simMapE );
}

float evc_CompactCueRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    return evc_CompactCue::sim( arr1A, arr1SizeA, arr2A, arr2SizeA, simMapE );
}
