#include "ebs_Job.h"

#include "ebs_Fields.h"
#include "esm_StreamRef.h"

void ebs_JobResult::moveTo( ebs_JobResult& resultA )
{
    mergeTo( resultA );
    reset();
}

void ebs_Job::createPartialJob( int64, int64, ebs_Job& ) const
{
    ert_raiseError( "%s:\nThis function is not available in '%s'",
                    "void ebs_Job::createPartialJob( int64 partA, int64 partsA, ebs_Job& jobA ) const",
                    classId().name() );
}

bool ebs_Processor::process( const ebs_Job& jobA, ebs_JobResult& resultA ) const
{
    jobA.run( resultA );
    return true;
}

void ebs_CallbackProcessor::setCallback( Callback callbackA, void* dataA )
{
    *targetE = { callbackA, dataA };
}

void ebs_CallbackProcessor::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [] {} );
}

bool ebs_CallbackProcessor::process( const ebs_Job& jobA, ebs_JobResult& resultA ) const
{
    if( !targetE->callback )
        ert_raiseError( "%s:\nNo callback defined.",
                        "void ebs_CallbackProcessor::process( const ebs_Job& jobA, ebs_JobResult& resultA ) const" );
    return targetE->callback( targetE->data, jobA, resultA );
}

ebs_Test::Report::Report() : stream( &esm_cout ) {}

void ebs_Test::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void ebs_Test::report( const char* formatA, ... ) const
{
    if( !reportE->stream )
        return;
    char text[1024];
    va_list arguments;
    va_start( arguments, formatA );
    const bool formatted = std::vsnprintf( text, sizeof text, formatA, arguments ) >= 0;
    va_end( arguments );
    reportE->stream->write( formatted ? text : "" );
    reportE->stream->flush();
}
