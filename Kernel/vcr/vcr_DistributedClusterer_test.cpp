#include "vcr_DistributedClusterer.h"

#include "evc_ExtCue.h"
#include "evc_testing.h"
#include "vcr_DistributedClustererJob.h"
#include "vcr_lib.h"
#include "vcv_RelatorPluginRelator.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using vcr_DistributedClustererTest = Library<vcr_initLib>;

namespace
{

using Result = vcr_DistributedClustererJobResult;

// Sends the parts of a job away, cut once more there, and gathers what comes back.
bool sendAround( void* partsA, const ebs_Job& jobA, ebs_JobResult& resultA )
{
    const int64 parts = *static_cast<int64*>( partsA );
    for( int64 i = 0; i < parts; ++i )
    {
        vcr_DistributedClustererJob part, sent;
        jobA.createPartialJob( i, parts, part );
        read( sent, written( part, esm_IO_BINARY ) );
        part = vcr_DistributedClustererJob();
        const vcr_DistributedClustererJob copy = sent;
        sent = vcr_DistributedClustererJob(); // its cues go
        for( const int64 half : { 1, 0 } )
        {
            Result result, answer;
            vcr_DistributedClustererJob halfJob;
            copy.createPartialJob( half, 2, halfJob );
            if( i == 0 )
                halfJob.run( result );
            else
                copy.run( half, 2, result );
            read( answer, written( result, esm_IO_BINARY ) );
            answer.mergeTo( resultA );
            answer.moveTo( resultA ); // once more does no harm
            EXPECT_EQ( answer.cache().rows(), 0 );
        }
    }
    return parts > 0;
}

// Three people whose pictures take turns, as templates of outside code.
struct People
{
    People()
    {
        infos.size( 9 );
        for( int32 i = 0; i < infos.size(); ++i )
        {
            evc_FloatCue cue = floatCue( { 0.02f * float( i ), 0, 0, 0 } );
            cue.floatVec[1 + i % 3] = 1;
            cue.floatVec.normalize();
            cue.fermi.center = 0.5f;
            templates.push_back( exported( compactCue( cue ) ) );
            cues[size_t( i )].data( templates.back().data() );
            infos[i].cue = &cues[size_t( i )];
        }
        relator.simRelator = &ownRelator;
    }

    std::vector<Words> templates;
    std::vector<evc_ExtCue> cues = std::vector<evc_ExtCue>( 9 );
    evc_CueInfoArr infos;
    evc_Relator ownRelator;
    evc_ExtRelator relator;
};

} // namespace

TEST_F( vcr_DistributedClustererTest, LetsOthersCompare )
{
    People people;
    vcr_DistributedClusterer clusterer;
    for( int64 parts : { -1, 1, 3, 20, 0 } )
    {
        ebs_CallbackProcessor processor;
        processor.setCallback( sendAround, &parts );
        clusterer.setProcessor( parts < 0 ? nullptr : &processor );
        EXPECT_EQ( clusterer.createClusters( people.relator, -1, people.infos ), parts ? 3 : -1 );
        for( int32 i = 0; i < 9; ++i )
            EXPECT_EQ( people.infos[i].outClusterId, parts ? people.infos[i % 3].outClusterId : 0 );
        EXPECT_EQ( clusterer.memoryUsage(), 8 * 2 * 9 );
    }
}

TEST_F( vcr_DistributedClustererTest, RefusesWhatComesFromAnotherJob )
{
    People people;
    vcr_CueInfoBase base;
    base.relator = &people.relator;
    base.create( people.infos, vcr_ALL );
    const vcr_DistributedClustererJob job( 0.5f, base, "createClusters", 0 );
    const vcr_DistributedClustererJob others[] = { { 0.6f, base, "createClusters", 0 },
                                                   { 0.5f, base, "assignClusters", 0 } };
    for( const vcr_DistributedClustererJob& other : others )
    {
        Result result, otherResult;
        job.run( result );
        other.run( otherResult );
        EXPECT_THAT( raised( [&] { result.mergeTo( otherResult ); } ), HasSubstr( "job ids differ" ) );
    }

    // A processor that forgets some rows.
    vcr_DistributedClusterer clusterer;
    ebs_CallbackProcessor processor;
    processor.setCallback(
        []( void*, const ebs_Job& jobA, ebs_JobResult& resultA )
        {
            jobA.run( 1, 2, resultA );
            return true;
        },
        nullptr );
    clusterer.setProcessor( &processor );
    EXPECT_THAT( raised( [&] { clusterer.createClusters( people.relator, -1, people.infos ); } ),
                 HasSubstr( "cache is incomplete" ) );
}

// Damaged data are refused or give other clusters, but do nothing worse.
TEST_F( vcr_DistributedClustererTest, SurvivesDamageOnTheWay )
{
    People people;
    vcr_CueInfoBase base;
    base.relator = &people.relator;
    base.create( people.infos, vcr_UNCLUSTERED );
    const vcr_DistributedClustererJob job( 0.7f, base, "createClusters", 0 );
    Result result;
    job.run( result );

    vcr_DistributedClusterer clusterer;
    ebs_CallbackProcessor processor;
    clusterer.setProcessor( &processor );
    int32 grouped = 0;
    const auto eachDamaged = []( const ebs_Object& objectA, const auto& workA )
    {
        const std::string good = written( objectA, esm_IO_BINARY );
        for( size_t i = 0; i < good.size(); ++i )
            for( const char value : { char( 0 ), char( 1 ), char( 127 ), char( 255 ) } )
            {
                std::string bad = good, text;
                bad[i] = value;
                const auto work = [&]
                {
                    esm_InMemStream in( bad.data(), int64( bad.size() ), esm_IO_AUTO );
                    workA( in );
                };
                ert_attempt( work, text );
            }
    };
    eachDamaged( job,
                 []( esm_InStream& inA )
                 {
                     vcr_DistributedClustererJob damaged;
                     Result answer;
                     damaged.read( inA );
                     damaged.run( answer );
                 } );
    eachDamaged( result,
                 [&]( esm_InStream& inA )
                 {
                     Result damaged;
                     damaged.read( inA );
                     processor.setCallback(
                         []( void* answerA, const ebs_Job&, ebs_JobResult& resultA )
                         {
                             static_cast<Result*>( answerA )->mergeTo( resultA );
                             return true;
                         },
                         &damaged );
                     clusterer.createClusters( people.relator, -1, people.infos );
                     ++grouped;
                 } );
    EXPECT_GT( grouped, 0 );
}

TEST_F( vcr_DistributedClustererTest, JobsTellWhatTheyLack )
{
    const auto run = []( const char* textA, int64 partA = 0, int64 partsA = 1 )
    {
        vcr_DistributedClustererJob job;
        read( job, std::string( "vcr_DistributedClustererJob 1.00 { " ) + textA + " }" );
        Result result;
        return raised( [&] { job.run( partA, partsA, result ); } );
    };
    const std::string name = "function name = \"createClusters\" ";
    const std::string noCue = name + "cue info base = vcr_CueInfoBase 1.00 { size = 1 vcr_CueInfo 1.00 { } } ";
    EXPECT_THAT( run( "" ), HasSubstr( "invalid cluster function ()" ) );
    EXPECT_THAT( run( name.c_str() ), HasSubstr( "the job has no cues" ) );
    EXPECT_THAT( run( name.c_str(), 0, 0 ), HasSubstr( "partsA '0' <= 0" ) );
    EXPECT_THAT( run( name.c_str(), 2, 2 ), HasSubstr( "partA '2' out of range [0, 1]" ) );
    EXPECT_THAT( run( ( noCue + "NULL" ).c_str() ), HasSubstr( "relator not defined" ) );
    EXPECT_THAT( run( ( noCue + "NULL relator = ebs_ObjectRef to evc_Relator" ).c_str() ),
                 HasSubstr( "cue pointer is NULL" ) );
    EXPECT_THAT( raised( [&] { run( ( noCue + "ebs_ObjectRef to ebs_IntObj 5" ).c_str() ); } ),
                 HasSubstr( "ebs_IntObj" ) );
    EXPECT_THAT( raised( [&] { run( "job parts = 0" ); } ), HasSubstr( "there is no such part" ) );
    EXPECT_THAT( raised( [] { vcr_DistributedClustererJob().cueInfoBase(); } ), HasSubstr( "not defined" ) );

    vcr_DistributedClustererJob job;
    const std::string bare = "vcr_DistributedClustererJob 1.00 { cue info base = vcr_CueInfoBase 1.00 { size = 0 } ";
    EXPECT_THAT( raised( [&] { read( job, bare + "relator = ebs_ObjectRef to ebs_IntObj 5 }" ); } ),
                 HasSubstr( "ebs_IntObj" ) );
    EXPECT_EQ( raised( [&] { read( job, bare + "}" ); } ), "nothing" ) << "a wrong relator stays";
    EXPECT_EQ( vcr_DistributedClustererJob().cost(), -1 );
}

// A relator that leaves it to a host needs one again where the job arrives.
TEST_F( vcr_DistributedClustererTest, JobsGetTheirPlugin )
{
    vcr_DistributedClustererJob job;
    read( job, "vcr_DistributedClustererJob 1.00 { function name = \"createClusters\" cue info base = "
               "vcr_CueInfoBase 1.00 { size = 0 } relator = ebs_ObjectRef to vcv_RelatorPluginRelator 1.00 { } }" );
    Result result;
    EXPECT_THAT( raised( [&] { job.run( result ); } ), HasSubstr( "Use function 'setPlugin'." ) );
    vcv_RelatorPluginRelator parent;
    vcv_RelatorHost host;
    host.context = &parent;
    parent.setHost( host );
    job.setPlugin( &parent );
    job.run( result );
    EXPECT_TRUE( result.cache().isComplete() );
}
