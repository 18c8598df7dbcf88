#pragma once

#include "ebs_Object.h"

// What a job computes.
class ebs_JobResult : public ebs_Object
{
    K_OBJECT( ebs_JobResult )
    virtual int64 jobId() const { return 0; }
    virtual int64 bytes() const { return 0; } // to be sent; above 0 when it is known
    void reset() override = 0;
    virtual void mergeTo( ebs_JobResult& resultA ) const = 0;
    virtual void moveTo( ebs_JobResult& resultA ); // merges and resets
};

// Work that can be stored, sent elsewhere and, if its class says so, split into parts.
class ebs_Job : public ebs_Object
{
    K_OBJECT( ebs_Job )
    virtual int64 jobId() const { return 0; }
    virtual double cost() const { return -1; } // compared with that of other jobs; below 0 when it is not known
    virtual const ebs_ClassId& resultClassId() const = 0;
    virtual int64 bytes() const { return 0; } // to be sent, and sent back; above 0 when they are known
    virtual int64 resultBytes() const { return 0; }
    virtual void createPartialJob( int64 partA, int64 partsA, ebs_Job& jobA ) const;
    virtual void run( int64 partA, int64 partsA, ebs_JobResult& resultA ) const = 0;
    virtual void run( ebs_JobResult& resultA ) const { run( 0, 1, resultA ); }
    virtual void setPlugin( const ebs_Object* ) {} // for jobs whose work is done by a plug-in
};

// Runs jobs here and now.
class ebs_Processor : public ebs_Object
{
    K_OBJECT( ebs_Processor )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ebs_Processor>( &objectA ); }
    void fields( ebs_Fields& ) override {}
    virtual bool process( const ebs_Job& jobA, ebs_JobResult& resultA ) const;
};

// Hands jobs to a function of the program. Copies and stored forms are without one.
class ebs_CallbackProcessor : public ebs_Processor
{
    K_OBJECT( ebs_CallbackProcessor, ebs_Processor )
    using Callback = bool ( * )( void* dataA, const ebs_Job& jobA, ebs_JobResult& resultA );
    void setCallback( Callback callbackA, void* dataA );
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ebs_CallbackProcessor>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    bool process( const ebs_Job& jobA, ebs_JobResult& resultA ) const override;

private:
    struct Target
    {
        Callback callback;
        void* data;
    };
    ebs_State<Target> targetE;
};

// A test that prints a report.
class ebs_Test : public ebs_Object
{
    K_OBJECT( ebs_Test )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ebs_Test>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    virtual void run() const = 0;
    void setReport( esm_OutStream* streamA ) { reportE->stream = streamA; } // may be none

protected:
    void report( const char* formatA, ... ) const __attribute__( ( format( printf, 2, 3 ) ) );

private:
    struct Report
    {
        Report();
        esm_OutStream* stream; // standard output to begin with
    };
    ebs_State<Report> reportE;
};
