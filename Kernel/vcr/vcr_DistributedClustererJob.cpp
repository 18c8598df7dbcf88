#include "vcr_DistributedClustererJob.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "evc_ExtCue.h"
#include "vcv_SdkCue.h"

void vcr_DistributedClustererJobResult::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "job id = ", jobIdE );
            f( "function name = ", functionNameE );
            f( "cache = ", cacheE );
        } );
}

void vcr_DistributedClustererJobResult::setJob( int64 jobIdA, const ebs_String& functionNameA )
{
    jobIdE = jobIdA;
    functionNameE = functionNameA;
}

void vcr_DistributedClustererJobResult::checkJob( int64 jobIdA, const ebs_String& functionNameA,
                                                  const char* functionA ) const
{
    if( jobIdE != jobIdA )
        ert_raiseError( "%s:\njob ids differ (%lli vs. %lli)\n", functionA, jobIdE, jobIdA );
    if( !( functionNameE == functionNameA ) )
        ert_raiseError( "%s:\nfunction names differ (%s vs. %s)\n", functionA, functionNameE.text(),
                        functionNameA.text() );
}

void vcr_DistributedClustererJobResult::reset()
{
    cacheE.clear();
    setJob( 0, "" );
}

void vcr_DistributedClustererJobResult::mergeTo( ebs_JobResult& resultA ) const
{
    vcr_DistributedClustererJobResult( *this ).moveTo( resultA );
}

void vcr_DistributedClustererJobResult::moveTo( ebs_JobResult& resultA )
{
    constexpr char function[] = "void vcr_DistributedClustererJobResult::mergeTo( ebs_JobResult& resultA ) const";
    auto* const target = ebs_as<vcr_DistributedClustererJobResult>( &resultA );
    if( !target )
        ert_raiseError( "%s:\nresultA (%s) must be %s.\n", function, resultA.classId().name(), record().name() );
    if( target->jobIdE == 0 )
        target->setJob( jobIdE, functionNameE );
    target->checkJob( jobIdE, functionNameE, function );
    target->cacheE.mergeFrom( cacheE );
    reset();
}

// What only points at templates and relators of outside code is stored as a copy of them.
template<class Stored, class External>
static ebs_ObjectRef stored( const ebs_Object* objectA )
{
    if( !objectA )
        return {};
    return ebs_as<External>( objectA ) ? ebs_ObjectRef( Stored( *objectA ) ) : ebs_ObjectRef( *objectA );
}

vcr_JobCues& vcr_JobCues::operator=( const vcr_JobCues& otherA )
{
    if( &otherA == this )
        return *this;
    cuesE = otherA.cuesE;
    relatorE = otherA.relatorE;
    baseE = nullptr;
    if( otherA.baseE )
    {
        ownBaseE = *otherA.baseE;
        baseE = &ownBaseE;
        connect();
    }
    return *this;
}

// Lets the records point at the cues and the relator that came with them.
void vcr_JobCues::connect()
{
    for( int32 i = 0; i < cuesE.size(); ++i )
        if( cuesE[i] )
            ownBaseE[i].cue = &cuesE[i].object<evc_Cue>();
    if( relatorE )
        ownBaseE.relator = &relatorE.object<evc_Relator>();
}

void vcr_JobCues::fields( ebs_Fields& f )
{
    if( f.reading() )
    {
        relatorE.release(); // it does not belong to what follows, and may be none
        ownBaseE = vcr_CueInfoBase();
        f.value( ownBaseE );
        cuesE.size( ownBaseE.size() );
        for( ebs_ObjectRef& cue : cuesE )
            f.value( cue );
        baseE = &ownBaseE;
        connect();
        return;
    }
    vcr_CueInfoBase base;
    if( baseE )
        base = *baseE;
    f.value( base );
    for( const vcr_CueInfo& info : base )
    {
        ebs_ObjectRef cue = stored<vcv_SdkCue, evc_ExtCue>( info.cue );
        f.value( cue );
    }
}

ebs_ObjectRef vcr_JobCues::storedRelator() const
{
    return baseE ? stored<vcv_SdkCueRelator, evc_ExtRelator>( baseE->relator ) : ebs_ObjectRef();
}

void vcr_JobCues::relator( const ebs_ObjectRef& relatorA )
{
    ownBaseE.relator = nullptr; // it may be the former one
    relatorE = relatorA;
    connect();
}

void vcr_JobCues::setPlugin( const ebs_Object* pluginA )
{
    auto* const relator = relatorE.as<evc_Relator>();
    if( relator && relator->needsParent() )
        relator->setParent( pluginA );
}

vcr_DistributedClustererJob::vcr_DistributedClustererJob( float thrA, const vcr_CueInfoBase& baseA,
                                                          const ebs_String& functionNameA, int32 threadsA )
    : functionNameE( functionNameA ), thrE( thrA ), threadsE( threadsA ), cuesE( baseA )
{
    uint32 hash = vcr_combine( baseA.hash(), uint32( ebs_round( thrA * 65536 ) ) );
    for( const char* byte = functionNameA.text(); *byte; ++byte )
        hash = vcr_combine( hash, uint8( *byte ) );
    jobIdE = hash;
}

void vcr_DistributedClustererJob::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    ebs_ObjectRef relator = cuesE.storedRelator();
    f.block(
        [&]
        {
            f( "job id =        ", jobIdE );
            f( "function name = ", functionNameE );
            f( "cue info base = ", cuesE );
            f( "relator =   ", relator );
            f( "thr =       ", thrE );
            f( "threads =   ", threadsE );
            f( "job part =  ", jobPartE );
            f( "job parts = ", jobPartsE );
        } );
    f.check( jobPartE >= 0 && jobPartE < jobPartsE, "there is no such part of the job" );
    if( f.reading() )
        cuesE.relator( relator );
}

double vcr_DistributedClustererJob::cost() const
{
    const vcr_CueInfoBase* const base = cuesE.base();
    return base ? double( base->size() ) * base->size() / double( jobPartsE ) : -1;
}

static void checkPart( int64 partA, int64 partsA, const char* functionA )
{
    if( partsA <= 0 )
        ert_raiseError( "%s:\npartsA '%lli' <= 0", functionA, partsA );
    if( partA < 0 || partA >= partsA )
        ert_raiseError( "%s:\npartA '%lli' out of range [0, %lli]", functionA, partA, partsA - 1 );
}

void vcr_DistributedClustererJob::createPartialJob( int64 partA, int64 partsA, ebs_Job& jobA ) const
{
    constexpr char function[] =
        "void vcr_DistributedClustererJob::createPartialJob( int64 partA, int64 partsA, ebs_Job& jobA ) const";
    auto* const job = ebs_as<vcr_DistributedClustererJob>( &jobA );
    if( !job )
        ert_raiseError( "%s:\njobA (%s) must be %s\n", function, jobA.classId().name(), record().name() );
    checkPart( partA, partsA, function );
    *job = *this;
    job->jobPartE = job->jobPartE * partsA + partA;
    job->jobPartsE *= partsA;
}

void vcr_DistributedClustererJob::run( int64 partA, int64 partsA, ebs_JobResult& resultA ) const
{
    constexpr char function[] =
        "void vcr_DistributedClustererJob::run( int64 partA, int64 partsA, ebs_JobResult& resultA ) const";
    auto* const result = ebs_as<vcr_DistributedClustererJobResult>( &resultA );
    if( !result )
        ert_raiseError( "%s:\nresultA (%s) must be '%s'", function, resultA.classId().name(),
                        vcr_DistributedClustererJobResult::record().name() );
    checkPart( partA, partsA, function );
    vcr_ClustererCache& cache = result->cache();
    cache.skip = vcr_SkipRules();
    if( !cache.skip.add( functionNameE ) )
        ert_raiseError( "%s:\ninvalid cluster function (%s)", function, functionNameE.text() );
    if( !cuesE.base() )
        ert_raiseError( "%s:\nthe job has no cues", function );
    const vcr_CueInfoBase& base = *cuesE.base();
    base.checkConsistency();
    if( base.relator->needsParent() )
        ert_raiseError( "%s:\nThis job needs re-registration of a plugin to compute the result. Use function "
                        "'setPlugin'.",
                        function );
    result->setJob( jobIdE, functionNameE );
    cache.createPartialCache( thrE, base, jobPartE * partsA + partA, jobPartsE * partsA, threadPoolE, threadsE );
}

vcr_CueInfoBase& vcr_DistributedClustererJob::cueInfoBase()
{
    vcr_CueInfoBase* const base = cuesE.ownBase();
    if( !base )
        ert_raiseError( "%s:\ncueInfoBaseRefE not defined\n",
                        "vcr_CueInfoBase& vcr_DistributedClustererJob::cueInfoBase()" );
    return *base;
}
