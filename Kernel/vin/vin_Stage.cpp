/*
 * Holds what tracers share when they judge the results of a network, and the errors they raise
 * about their model. Messages carry the class of the tracer, as the code raising them serves
 * several.
 */
#include "vin_Stage.h"

#include "egp_SpatialGraph.h"
#include "ets_VectorMap.h"

ebs_String vin_evaluateSignature( const ebs_ClassId& tracerA )
{
    return { "int32 %s::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const", tracerA.name() };
}

float vin_output( const ets_FloatVec& outA, int32 indexA, const ebs_ClassId& tracerA )
{
    if( indexA < 0 || indexA >= outA.size() )
        ert_raiseError( "%s:\nthe network has %i results, but no result %i", vin_evaluateSignature( tracerA ).text(),
                        outA.size(), indexA );
    return outA[indexA];
}

bool vin_ActivityStage::evaluate( ets_FloatVec& outA, vlf_WayPoint& wayPointA, const ebs_ClassId& tracerA ) const
{
    // Mapping comes first: actIndex counts mapped results, and the check below also catches what
    // the map makes infinite.
    if( vecMap )
        outA = vecMap.object<ets_VectorMap>().map( outA );
    if( !vin_isFinite( outA ) )
    {
        // Leaves before vin_judge(), so activity and confidence stay as they were.
        wayPointA.status = -1;
        return false;
    }
    // Confidence adds up over stages: activity 2 at threshold 0.5 adds 2.5.
    if( actIndex != -1 )
        wayPointA.confidence += vin_confidence( vin_judge( vin_output( outA, actIndex, tracerA ), rejThr, wayPointA ) );
    return true;
}

void vin_ModelTracer::getRefGraph( egp_SpatialGraph& graphA ) const
{
    if( !refGraphE )
        ert_raiseError( "void %s::getRefGraph( egp_SpatialGraph& graphA ) const:\nno ref graph specified",
                        classId().name() );
    graphA = *refGraphE.get();
}

void vin_ModelTracer::getSpecs( vlf_Specs& specsA ) const
{
    if( !specsE )
        ert_raiseError( "void %s::getSpecs( vlf_Specs& specsA ) const:\nno specs specified", classId().name() );
    specsA = *specsE.get();
}
