#pragma once

#include "ebs_Job.h"
#include "vcr_ClustererCache.h"
#include "vcr_CueInfo.h"
#include "vcr_Thread.h"

// The similarities that a job has computed, all or a part of them.
class vcr_DistributedClustererJobResult : public ebs_JobResult
{
    K_OBJECT( vcr_DistributedClustererJobResult, ebs_JobResult )
    void fields( ebs_Fields& f ) override;

    int64 jobId() const override { return jobIdE; }
    void setJob( int64 jobIdA, const ebs_String& functionNameA );
    void checkJob( int64 jobIdA, const ebs_String& functionNameA, const char* functionA ) const; // fails for others
    vcr_ClustererCache& cache() { return cacheE; }

    void reset() override;
    void mergeTo( ebs_JobResult& resultA ) const override;
    void moveTo( ebs_JobResult& resultA ) override;

private:
    int64 jobIdE = 0;
    ebs_String functionNameE;
    vcr_ClustererCache cacheE;
};

// The cues of a job. Those of a caller stay where they are, but what was read or copied has records of its own, and
// cues that were read go with them.
class vcr_JobCues
{
public:
    vcr_JobCues() = default;
    explicit vcr_JobCues( const vcr_CueInfoBase& baseA ) : baseE( &baseA ) {}
    vcr_JobCues( const vcr_JobCues& otherA ) { *this = otherA; }
    vcr_JobCues& operator=( const vcr_JobCues& otherA );
    void fields( ebs_Fields& f ); // all but the relator

    const vcr_CueInfoBase* base() const { return baseE; } // may be none
    vcr_CueInfoBase* ownBase() { return baseE == &ownBaseE ? &ownBaseE : nullptr; }
    ebs_ObjectRef storedRelator() const;
    void relator( const ebs_ObjectRef& relatorA );
    void setPlugin( const ebs_Object* pluginA ); // of a relator of its own that needs one

private:
    void connect();

    const vcr_CueInfoBase* baseE = nullptr;
    vcr_CueInfoBase ownBaseE;
    ebs_ObjectArr cuesE;
    ebs_ObjectRef relatorE;
};

// Computes the similarities for an operation of the clusterer, which is named like its function. It can be cut into
// parts, sent elsewhere and run there.
class vcr_DistributedClustererJob : public ebs_Job
{
    K_OBJECT( vcr_DistributedClustererJob, ebs_Job )
    vcr_DistributedClustererJob( float thrA, const vcr_CueInfoBase& baseA, const ebs_String& functionNameA,
                                 int32 threadsA );
    void fields( ebs_Fields& f ) override;

    int64 jobId() const override { return jobIdE; }
    double cost() const override;
    const ebs_ClassId& resultClassId() const override { return vcr_DistributedClustererJobResult::record(); }
    int64 bytes() const override { return -1; }
    int64 resultBytes() const override { return -1; }
    void createPartialJob( int64 partA, int64 partsA, ebs_Job& jobA ) const override;
    using ebs_Job::run;
    void run( int64 partA, int64 partsA, ebs_JobResult& resultA ) const override;
    void setPlugin( const ebs_Object* pluginA ) override { cuesE.setPlugin( pluginA ); }
    vcr_CueInfoBase& cueInfoBase(); // that of a job that was read or copied

private:
    int64 jobIdE = 0;
    ebs_String functionNameE;
    float thrE = 0;
    int32 threadsE = 0;
    int64 jobPartE = 0;
    int64 jobPartsE = 1;
    vcr_JobCues cuesE;
    vcr_ThreadPool threadPoolE;
};
