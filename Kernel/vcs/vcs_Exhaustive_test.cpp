#include "vcs_Exhaustive.h"

#include "evc_Relator.h"
#include "evc_testing.h"
#include "vcs_lib.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vcs_ExhaustiveTest = Library<vcs_initLib>;

TEST_F( vcs_ExhaustiveTest, FindsTheMostSimilarCues )
{
    const ebs_ObjectArr gallery = valuesOf( { 0.3f, 0.9f, 0.9f, 0.5f } );
    ebs_IntArr indexes;
    ebs_FloatArr sims;
    vcs_Exhaustive searcher;
    const auto search = [&]( const vcs_Exhaustive& searcherA, int32 sizeA )
    { return searcherA.search( Value( 1 ), sizeA, indexes, sims ); };
    EXPECT_THAT( raised( [&] { search( searcher, 1 ); } ), HasSubstr( ":\nRelator missing. Call function 'assign'" ) );

    searcher.assign( gallery, evc_Relator() );
    EXPECT_EQ( search( searcher, 2 ), 2 );
    EXPECT_THAT( indexes, ElementsAre( 1, 2 ) );
    EXPECT_THAT( sims, ElementsAre( 0.9f, 0.9f ) );
    EXPECT_EQ( search( searcher, 9 ), 4 );
    EXPECT_THAT( indexes, ElementsAre( 1, 2, 3, 0 ) );
    for( const int32 size : { 0, -1 } )
    {
        EXPECT_EQ( search( searcher, size ), 0 );
        EXPECT_EQ( indexes.size() + sims.size(), 0 );
    }

    const vcs_Exhaustive copy( searcher );
    EXPECT_THAT( raised( [&] { search( copy, 1 ); } ), HasSubstr( "Relator missing" ) );
    ebs_ObjectArr noCue;
    noCue.append() = ebs_IntArr();
    EXPECT_THAT( raised( [&] { searcher.assign( noCue, evc_Relator() ); } ), HasSubstr( "and no cue" ) );
    searcher.assign( ebs_ObjectArr(), evc_Relator() );
    EXPECT_EQ( search( searcher, 2 ), 0 );
}
