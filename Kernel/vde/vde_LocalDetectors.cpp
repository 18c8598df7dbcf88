#include "vde_LocalDetectors.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "vde_Mirror.h"
#include "vde_Pose.h"

#include <cfloat>

static ets_Float2DVec meanPose( const ebs_ObjectCollection& detectorsA )
{
    ets_Float2DVec sum;
    for( int32 i = 0; i < detectorsA.size(); ++i )
        if( const auto* const detector = ebs_as<vde_LocalDetector>( detectorsA.at( i ) ) )
            sum += detector->refPose();
    return detectorsA.size() > 0 ? sum *= 1 / float( detectorsA.size() ) : sum;
}

static const char* className( const ebs_Object* objectA )
{
    return objectA ? objectA->classId().name() : "ebs_NoClass";
}

void vde_LocalDetectorSequence::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "sequence = ", sequence );
}

ets_Float2DVec vde_LocalDetectorSequence::refPose() const
{
    return meanPose( sequence );
}

float vde_LocalDetectorSequence::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                          egp_SpatialGraph& outGraphA ) const
{
    egp_SpatialGraph graph( inGraphA );
    float sum = 0;
    for( int32 i = 0; i < sequence.size(); ++i )
    {
        const auto* const detector = ebs_as<vde_LocalDetector>( sequence.at( i ) );
        if( !detector )
            ert_raiseError( "%s:\nsequenceE[%i] is %s (must be vde_LocalDetector)",
                            "float vde_LocalDetectorSequence::process( .... )", i, className( sequence.at( i ) ) );
        sum += detector->process( imageA, graph, graph );
    }
    outGraphA = graph;
    return sequence.size() > 0 ? sum / float( sequence.size() ) : 0;
}

void vde_LocalDetectorPrlArr::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "arr = ", arr );
    if( version > 100 )
        f( "fusion method = ", fusionMethod );
}

ets_Float2DVec vde_LocalDetectorPrlArr::refPose() const
{
    const auto* const detectors = arr.as<ebs_ObjectCollection>();
    return detectors ? meanPose( *detectors ) : ets_Float2DVec();
}

// What the detectors of an array found, one after the other.
class GraphFusion
{
public:
    virtual ~GraphFusion() = default;
    virtual void add( const egp_SpatialGraph& graphA, float confA ) = 0;
    virtual float finish() { return confE; }
    const egp_SpatialGraph& graph() const { return graphE; }

protected:
    egp_SpatialGraph graphE;
    float confE = 0;
    int32 countE = 0;
};

class MaxConf : public GraphFusion
{
public:
    MaxConf() { confE = -FLT_MAX; }
    void add( const egp_SpatialGraph& graphA, float confA ) override
    {
        if( !( confA > confE ) )
            return;
        graphE = graphA;
        confE = confA;
    }
};

class AppendNodes : public GraphFusion
{
public:
    void add( const egp_SpatialGraph& graphA, float confA ) override
    {
        if( countE == 0 )
            graphE = graphA;
        else
            for( int32 i = 0; i < graphA.nodeCount(); ++i )
                graphE.addNode() = graphA.node( i );
        ++countE;
        confE += confA;
    }
    float finish() override { return confE / float( countE ); }
};

class FuseGraphs : public GraphFusion
{
public:
    FuseGraphs() { graphE.principalMat = ets_Float3DMat(); }
    void add( const egp_SpatialGraph& graphA, float confA ) override
    {
        if( !( confA > 0 ) )
            return;
        for( int32 i = 0; i < graphA.nodeCount(); ++i )
        {
            int32 index = graphE.nodeIndex( graphA.node( i ).id );
            if( index < 0 )
            {
                index = graphE.nodeCount();
                graphE.addNode().id = graphA.node( i ).id;
                weightsE.append( 0 );
            }
            graphE.node( index ).position += ets_Float3DVec( graphA.node( i ).position ) *= confA;
            weightsE[index] += confA;
        }
        graphE.principalMat += ets_float3DMatScale( graphA.principalMat, confA );
        ++countE;
        confE += confA;
    }
    float finish() override
    {
        if( countE == 0 )
            return 0;
        for( int32 i = 0; i < graphE.nodeCount(); ++i )
            graphE.node( i ).position *= 1 / weightsE[i];
        graphE.principalMat *= 1 / confE;
        return confE / float( countE );
    }

private:
    ebs_FloatArr weightsE; // of the nodes
};

static std::unique_ptr<GraphFusion> fusion( const ebs_String& methodA, const char* functionA )
{
    if( methodA == "" || methodA == "max conf" )
        return std::make_unique<MaxConf>();
    if( methodA == "append nodes" )
        return std::make_unique<AppendNodes>();
    if( methodA == "fuse graphs" )
        return std::make_unique<FuseGraphs>();
    ert_raiseError( "%s:\nUnhandled fusion method '%s'", functionA, methodA.text() );
}

float vde_LocalDetectorPrlArr::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                        egp_SpatialGraph& outGraphA ) const
{
    const char* const signature = "float vde_LocalDetectorPrlArr::process( const eim_Image& imageA, const "
                                  "egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const";
    const auto* const detectors = arr.as<ebs_ObjectCollection>();
    if( arr && !detectors )
        ert_raiseError( "%s:\nwrong array object (%s)", signature, className( arr.get() ) );
    if( !arr || detectors->size() == 0 )
        ert_raiseError( "%s:\narray is empty", signature );

    const auto result = fusion( fusionMethod, signature );
    for( int32 i = 0; i < detectors->size(); ++i )
    {
        const auto* const detector = ebs_as<vde_LocalDetector>( detectors->at( i ) );
        if( !detector )
            ert_raiseError( "%s:\narray contains wrong detector object (%s)", signature,
                            className( detectors->at( i ) ) );
        egp_SpatialGraph graph;
        const float conf = detector->process( imageA, inGraphA, graph );
        result->add( graph, conf );
    }
    const float conf = result->finish();
    outGraphA = conf < 0 ? inGraphA : result->graph();
    return std::max( conf, 0.0f );
}

void vde_LocalPoseDetector::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "detector =             ", detector );
    f( "node id map =          ", nodeIdMap );
    f( "enforce pan symmetry = ", enforcePanSymmetry );
    f( "tilt dev =             ", tiltDev );
    f( "pan dev =              ", panDev );
    if( !f.reading() )
        return;
    if( const auto* const assoc = nodeIdMap.as<ebs_IntAssoc>() )
        nodeIdMap = idMap( *assoc );
    const auto* const pairs = nodeIdMap.as<ebs_IntArr>();
    f.check( !pairs || pairs->size() % 2 == 0, "a landmark of the node id map has no partner" );
}

static const vde_LocalDetector& poseDetector( const ebs_ObjectRef& refA )
{
    const auto* const detector = refA.as<vde_LocalDetector>();
    if( !detector )
        ert_raiseError( "%s:\nMissing or incorrect detector object", "float vde_LocalPoseDetector::process( .... )" );
    return *detector;
}

ets_Float2DVec vde_LocalPoseDetector::refPose() const
{
    const ets_Float2DVec pose = poseDetector( detector ).refPose();
    return enforcePanSymmetry ? ets_Float2DVec( pose.x, 0 ) : pose;
}

ebs_IntArr vde_LocalPoseDetector::idMap( const ebs_IntAssoc& assocA ) const
{
    return vde_leftRightIdMap( assocA, "ebs_IntArr vde_LocalPoseDetector::idMap( const ebs_IntAssoc& assocA ) const" );
}

void vde_LocalPoseDetector::mirrorNodeIds( egp_SpatialGraph& graphA ) const
{
    const auto* const pairs = nodeIdMap.as<ebs_IntArr>();
    if( !pairs )
        ert_raiseError( "%s:\ninvalid node id map",
                        "void vde_LocalPoseDetector::mirrorNodeIds( egp_SpatialGraph& graphA ) const" );
    vde_mirrorNodeIds( graphA, *pairs );
}

float vde_LocalPoseDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                      egp_SpatialGraph& outGraphA ) const
{
    const vde_LocalDetector& localDetector = poseDetector( detector );
    const ets_Float3DVec pose = vde_poseVec( inGraphA.principalMat, 0 );
    const ets_Float2DVec madeFor = localDetector.refPose();
    egp_SpatialGraph best( inGraphA );
    float conf = -FLT_MAX;
    if( std::abs( madeFor.x - pose.x ) <= tiltDev )
    {
        if( std::abs( madeFor.y - pose.y ) <= panDev )
            conf = localDetector.process( imageA, inGraphA, best );
        if( enforcePanSymmetry && std::abs( madeFor.y + pose.y ) <= panDev )
        {
            egp_SpatialGraph mirrored( inGraphA );
            mirrorNodeIds( mirrored );
            const float mirroredConf = localDetector.process( imageA, mirrored, mirrored );
            mirrorNodeIds( mirrored );
            if( mirroredConf > conf )
            {
                best = mirrored;
                conf = mirroredConf;
            }
        }
    }
    outGraphA = conf < 0 ? egp_SpatialGraph( inGraphA ) : best;
    return std::max( conf, 0.0f );
}
