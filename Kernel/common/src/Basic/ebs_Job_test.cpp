#include "ebs_Job.h"

#include "ebs_testing.h"

using namespace ebs_testing;

using ebs_JobTest = Library<ebs_initLibrary>;

namespace
{

struct Sum : public ebs_JobResult
{
    using ebs_JobResult::operator=;
    void reset() override { value = 0; }
    void mergeTo( ebs_JobResult& resultA ) const override { dynamic_cast<Sum&>( resultA ).value += value; }
    int64 value = 0;
};

struct AddParts : public ebs_Job
{
    using ebs_Job::operator=;
    using ebs_Job::run;
    const ebs_ClassId& resultClassId() const override { return ebs_JobResult::record(); }
    void run( int64 partA, int64 partsA, ebs_JobResult& resultA ) const override
    {
        dynamic_cast<Sum&>( resultA ).value += 100 * partA + partsA;
    }
};

struct Hello : public ebs_Test
{
    using ebs_Test::operator=;
    void run() const override { report( "hello %i\n", 7 ); }
};

} // namespace

TEST_F( ebs_JobTest, RunsWholeOrThroughACallback )
{
    AddParts job;
    Sum sum, total;
    EXPECT_TRUE( ebs_Processor().process( job, sum ) );
    EXPECT_EQ( sum.value, 1 );
    sum.moveTo( total );
    EXPECT_EQ( total.value * 10 + sum.value, 10 );
    EXPECT_NE( raised( [&] { job.createPartialJob( 0, 2, job ); } ).find( "not available in 'ebs_Job'" ),
               std::string::npos );

    ebs_CallbackProcessor processor;
    EXPECT_NE( raised( [&] { processor.process( job, sum ); } ).find( "No callback defined." ), std::string::npos );
    int32 calls = 0;
    processor.setCallback(
        []( void* dataA, const ebs_Job& jobA, ebs_JobResult& resultA )
        {
            jobA.run( 3, 4, resultA );
            return ++*static_cast<int32*>( dataA ) > 1;
        },
        &calls );
    EXPECT_FALSE( processor.process( job, sum ) );
    EXPECT_TRUE( processor.process( job, sum ) );
    EXPECT_EQ( sum.value, 608 );
    EXPECT_TRUE( processor == ebs_CallbackProcessor() );
    EXPECT_FALSE( processor == ebs_Processor() );
    EXPECT_NE( raised( [&] { processor.fromString( "ebs_CallbackProcessor 1.00 { x }" ); } ).find( "'}' expected" ),
               std::string::npos );
}

TEST_F( ebs_JobTest, ReportsWhereItIsTold )
{
    esm_OutMemStream out( esm_IO_ASCII );
    Hello test;
    test.setReport( &out );
    test.run();
    EXPECT_EQ( std::string( out.data(), out.data() + out.length() ), "hello 7\n" );
    test.setReport( nullptr );
    test.run();
}
