#include "evc_Clusterer.h"

void evc_Clusterer::setThreads( int32 threadsA )
{
    if( threadsA > 1 )
        ert_raiseError( "%s:\nClusterer %s only supports one thread.\n",
                        "void evc_Clusterer::setThreads( int32 threadsA )", classId().name() );
}

void evc_Clusterer::setMemoryLimit( int64 bytesA )
{
    if( bytesA != -1 )
        ert_raiseError( "%s:\nSpecifying a memory limit is not supported in %s.\n",
                        "void evc_Clusterer::setMemoryLimit( int64 bytesA )", classId().name() );
}

void evc_Clusterer::setMinEfficiency( float )
{
    ert_raiseError( "%s:\nFunction is not supported in %s\n",
                    "void evc_Clusterer::setMinEfficiency( float efficiencyA )", classId().name() );
}

void evc_Clusterer::setProcessor( ebs_Processor* )
{
    ert_raiseError( "%s:\nThe current clusterer module (%s) does not support external processing.\nYou might want to "
                    "check for a newer module version.\n",
                    "virtual void evc_Clusterer::setProcessor( ebs_Processor* processorPtrA )", classId().name() );
}

int32 evc_Clusterer::createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                     ebs_IntArr& idArrA, float thrA, int32 maxClusterSizeA ) const
{
    if( maxClusterSizeA >= 0 )
        ert_raiseError( "%s: maxClusterSizeA >= 0 is not supported in %s\n",
                        "int32 evc_Clusterer::createClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& "
                        "relatorA, ebs_IntArr& idArrA, float thrA = -1, int32 maxClusterSizeA = -1 ) const",
                        classId().name() );
    evc_CueInfoArr infos( cueArrA, idArrA );
    const int32 count = createClusters( relatorA, thrA, infos );
    infos.convertOutClusterIdTo( idArrA );
    return count;
}

int32 evc_Clusterer::assignClusters( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA,
                                     ebs_IntArr& idArrA, float thrA ) const
{
    evc_CueInfoArr infos( cueArrA, idArrA );
    const int32 count = assignClusters( relatorA, thrA, infos );
    infos.convertOutClusterIdTo( idArrA );
    return count;
}

[[noreturn]] static void refuseInfos( const evc_Clusterer& clustererA, const char* functionA )
{
    ert_raiseError( "%s:\nThis function is not supported by the current clusterer module (%s).\nYou might want to "
                    "check for a newer module version.\n",
                    functionA, clustererA.classId().name() );
}

int32 evc_Clusterer::createClusters( const evc_Relator&, float, evc_CueInfoArr& ) const
{
    refuseInfos( *this, "int32 evc_Clusterer::createClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& "
                        "cueInfoArrA ) const" );
}

int32 evc_Clusterer::assignClusters( const evc_Relator&, float, evc_CueInfoArr& ) const
{
    refuseInfos( *this, "int32 evc_Clusterer::assignClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& "
                        "cueInfoArrA ) const" );
}

int32 evc_Clusterer::mergeClusters( const evc_Relator&, float, evc_CueInfoArr& ) const
{
    refuseInfos( *this, "int32 evc_Clusterer::mergeClusters( const evc_Relator& relatorA, float thrA, evc_CueInfoArr& "
                        "cueInfoArrA ) const" );
}

void evc_Searcher::assign( const ebs_ObjectCollection&, const evc_Relator& )
{
    ert_raiseError( "%s:\nfunction is not implemented in %s",
                    "void evc_Searcher::assign( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA )",
                    classId().name() );
}

int32 evc_Searcher::progress( float* fractionPtrA ) const
{
    if( fractionPtrA )
        *fractionPtrA = 1;
    return 0;
}

int32 evc_Searcher::search( const evc_Cue&, int32, ebs_IntArr&, ebs_FloatArr& ) const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s",
                    "int32 evc_Searcher::search( const evc_Cue& probeA, int32 sizeA,\tebs_IntArr& idxArrA, "
                    "ebs_FloatArr& simArrA ) const",
                    classId().name() );
}
