#include "vqc_Quantizer.h"

#include "ets_VectorMap.h"
#include "vqc_testing.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vqc_QuantizerTest = Library<vqc_initLib>;

// The thresholds of each value are 1, 2, 3 and so on.
static vqc_Quantizer quantizer( int32 bitsA, const vqc_testing::Values& indexesA, int32 missingA = 0,
                                const char* mapA = "NULL" )
{
    std::string indexes;
    for( const int32 index : indexesA )
        indexes += ( indexes.empty() ? "" : ", " ) + std::to_string( index );
    std::vector<float> thresholds;
    for( size_t i = 0; i < indexesA.size(); ++i )
        for( int32 k = 1; k < 1 << bitsA; ++k )
            thresholds.push_back( float( k ) );
    thresholds.resize( thresholds.size() - size_t( missingA ) );
    vqc_Quantizer quantizer;
    quantizer.fromString( ( "vqc_Quantizer 1.00 vec map = " + std::string( mapA ) +
                            " qtm exp = " + std::to_string( bitsA ) +
                            " idx arr = ebs_IntArr size = " + std::to_string( indexesA.size() ) + " ( " + indexes +
                            " ) thr arr = " + vqc_testing::listOf( thresholds ) )
                              .c_str() );
    return quantizer;
}

static std::vector<uint32> wordsOf( const vqc_Quantizer& quantizerA, std::initializer_list<float> vecA )
{
    vqc_Cue cue;
    quantizerA.map( arrOf<ets_FloatVec>( vecA ), cue );
    return { cue.data().data, cue.data().data + cue.data().size };
}

TEST_F( vqc_QuantizerTest, CountsTheThresholdsThatAreReached )
{
    EXPECT_THAT( wordsOf( quantizer( 4, { 0, 1, 2, 3, 4, 5, 6, 0, 2 } ), { 0.5f, 1, 7.9f, 15, 100, NAN, -1 } ),
                 ElementsAre( 0x00fff710, 7 ) );
    EXPECT_THAT( wordsOf( quantizer( 3, { 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1 } ), { 7, 2 } ),
                 ElementsAre( 0x3fffffff, 2 ) );
    EXPECT_THAT( wordsOf( quantizer( 1, { 1, 0 } ), { 0, 1 } ), ElementsAre( 1 ) );
    EXPECT_THAT( wordsOf( quantizer( 4, { 0 }, 0, "vqc_ScaleVecMap 1.00 factor = 2" ), { 3 } ), ElementsAre( 6 ) );
    EXPECT_THAT( wordsOf( quantizer( 4, { 0, 9 }, 5 ), {} ), ElementsAre( 0 ) );
}

TEST_F( vqc_QuantizerTest, RefusesWhatDoesNotFitTogether )
{
    EXPECT_THAT( raised( [] { wordsOf( vqc_Quantizer(), { 1 } ); } ), HasSubstr( "qtmExpE (0) must be 1 to 31" ) );
    EXPECT_THAT( raised( [] { wordsOf( quantizer( 4, { 0 }, 1 ), { 1 } ); } ),
                 HasSubstr( "thrArrE has incorrect size" ) );
    for( const int32 index : { -1, 1 } )
        EXPECT_THAT( raised( [&] { wordsOf( quantizer( 4, { index } ), { 1 } ); } ), HasSubstr( "of a vector of 1" ) );
    EXPECT_THAT( raised( [] { wordsOf( quantizer( 4, { 0 }, 0, "ebs_IntObj 5" ), { 1 } ); } ),
                 HasSubstr( "ets_VectorMap" ) );
}
