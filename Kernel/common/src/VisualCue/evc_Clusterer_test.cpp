#include "ebs_FloatArr.h"
#include "evc_Clusterer.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_ClustererTest = Library<evc_initLib>;

namespace
{

class Clusterer : public evc_Clusterer
{
public:
    using evc_Clusterer::operator=;
    int32 createClusterSubSet( const ebs_ObjectCollection&, const evc_Relator&, int32, ebs_IntArr& ) const override
    {
        return 0;
    }
};

// Puts every cue that has no cluster into the first one.
class IntoTheFirst : public Clusterer
{
public:
    using Clusterer::operator=;
    using Clusterer::assignClusters;
    using Clusterer::createClusters;
    int32 createClusters( const evc_Relator&, float thrA, evc_CueInfoArr& cueInfoArrA ) const override
    {
        EXPECT_EQ( thrA, -1 );
        return place( cueInfoArrA, 1 );
    }
    int32 assignClusters( const evc_Relator&, float thrA, evc_CueInfoArr& cueInfoArrA ) const override
    {
        EXPECT_EQ( thrA, 0.5f );
        return place( cueInfoArrA, 0 );
    }

private:
    static int32 place( evc_CueInfoArr& infosA, int64 idA )
    {
        EXPECT_TRUE( infosA[1].cue );
        for( evc_CueInfo& info : infosA )
            info.outClusterId = info.inClusterId ? info.inClusterId : idA;
        EXPECT_EQ( infosA.countUnassigned(), idA ? 2 : 0 );
        return 7;
    }
};

} // namespace

TEST_F( evc_ClustererTest, WorksOnRecords )
{
    const evc_FloatCue cue;
    const evc_CueArr cues = arrOfCues( { &cue, &cue, &cue } );
    const evc_Relator relator;
    const IntoTheFirst clusterer;
    ebs_IntArr ids = arrOf<ebs_IntArr>( { -1, 2, -1 } );
    EXPECT_EQ( clusterer.assignClusters( cues.arr(), relator, ids, 0.5f ), 7 );
    EXPECT_TRUE( ids.isEqual( arrOf<ebs_IntArr>( { -1, 2, -1 } ) ) );
    EXPECT_EQ( clusterer.createClusters( cues.arr(), relator, ids, -1, -5 ), 7 );
    EXPECT_TRUE( ids.isEqual( arrOf<ebs_IntArr>( { 0, 2, 0 } ) ) );

    EXPECT_THAT( raised( [&] { clusterer.createClusters( cues.arr(), relator, ids, -1, 0 ); } ),
                 HasSubstr( "maxClusterSizeA >= 0 is not supported" ) );
    ids.append( 1 );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( cues.arr(), relator, ids ); } ),
                 HasSubstr( "size mismatch" ) );
    ebs_ObjectArr objects;
    objects.size( 4 );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( objects, relator, ids ); } ), HasSubstr( "and no cue" ) );
}

TEST_F( evc_ClustererTest, RefusesWhatItDoesNotKnow )
{
    Clusterer clusterer;
    const evc_Relator relator;
    evc_CueInfoArr infos;
    clusterer.setThreads( 1 );
    clusterer.setThreads( 0 );
    clusterer.setMemoryLimit( -1 );
    EXPECT_THAT( raised( [&] { clusterer.setThreads( 2 ); } ), HasSubstr( "only supports one thread" ) );
    EXPECT_THAT( raised( [&] { clusterer.setMemoryLimit( 0 ); } ), HasSubstr( "memory limit is not supported" ) );
    EXPECT_THAT( raised( [&] { clusterer.setMinEfficiency( 0 ); } ), HasSubstr( "Function is not supported in" ) );
    EXPECT_THAT( raised( [&] { clusterer.setProcessor( nullptr ); } ), HasSubstr( "external processing" ) );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( relator, 0, infos ); } ), HasSubstr( "::createClusters(" ) );
    EXPECT_THAT( raised( [&] { clusterer.assignClusters( relator, 0, infos ); } ), HasSubstr( "::assignClusters(" ) );
    EXPECT_THAT( raised( [&] { clusterer.mergeClusters( relator, 0, infos ); } ), HasSubstr( "::mergeClusters(" ) );

    class Searcher : public evc_Searcher
    {
    public:
        using evc_Searcher::operator=;
    } searcher;
    float fraction = 0;
    EXPECT_EQ( searcher.progress( nullptr ), 0 );
    EXPECT_EQ( searcher.progress( &fraction ), 0 );
    EXPECT_EQ( fraction, 1 );
    ebs_IntArr indexes;
    ebs_FloatArr sims;
    EXPECT_THAT( raised( [&] { searcher.assign( ebs_ObjectArr(), relator ); } ), HasSubstr( "::assign(" ) );
    EXPECT_THAT( raised( [&] { searcher.search( evc_FloatCue(), 1, indexes, sims ); } ), HasSubstr( "::search(" ) );
}
