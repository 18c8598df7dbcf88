/*
 * Compares a graph's node cues with an image at given points and sums the result up in one number.
 * The calls that take a graph and an image do the work by handing the cue collection and the
 * points to the image. The others fetch the held pair through graph() and image(), which raise an
 * error when nothing is assigned. eachNode is the loop for derived classes that treat the nodes
 * one by one.
 */
#include "evc_GraphImageRelator.h"

#include "ebs_Fields.h"
#include "ege_Cluster2D.h"
#include "ets_Float2DVecArr.h"

void evc_GraphImageRelator::fields( ebs_Fields& f )
{
    // Only the version is stored. The held graph and image are not part of the written form.
    f.version( record(), 100, ebs_NAMED );
}

static float meanOf( const ebs_FloatArr& simArrA )
{
    return simArrA.size() > 0 ? simArrA.mean() : 0;
}

float evc_GraphImageRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const auto* const graph = ebs_as<evc_CueGraph>( &cue1A );
    const auto* const image = ebs_as<evc_CueImage>( &cue2A );
    if( !graph || !image )
        ert_raiseError( "%s:\ncannot compare '%s' with '%s'",
                        "float evc_GraphImageRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const",
                        cue1A.classId().name(), cue2A.classId().name() );
    return sim( *graph, ege_Cluster2D( graph->cluster() ), *image );
}

float evc_GraphImageRelator::sim( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA,
                                  const evc_CueImage& imageA ) const
{
    imageA.simArr( graphA.cueCollection(), clusterA, *simArrE );
    const evc_Integrator* const integrator = graphA.integrator();
    // Similarities of 0.5 and 0.2 give 0.35 without an integrator, but 0.2 with one that takes the
    // minimum.
    return integrator ? integrator->integrate( *simArrE ) : meanOf( *simArrE );
}

float evc_GraphImageRelator::disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA,
                                   const evc_CueImage& imageA, ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const
{
    imageA.dispArr( graphA.cueCollection(), clusterA, simArrA, vecArrA );
    // The integrator is not asked here, so the result can differ from that of sim for the same
    // input.
    return meanOf( simArrA );
}

float evc_GraphImageRelator::disp( ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const
{
    // Goes through the virtual disp for a cluster, so that a derived class can answer from its
    // cache.
    return disp( ege_Cluster2D( graph().cluster() ), vecArrA, simArrA );
}

float evc_GraphImageRelator::sim( int32 nodeA, const ets_Float2DVec& posA ) const
{
    return image().sim( nodeCue( nodeA ), posA.x, posA.y );
}

float evc_GraphImageRelator::disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const
{
    return image().disp( nodeCue( nodeA ), posA.x, posA.y, vecA );
}

// T must be named by the caller, since it cannot be deduced from the smart pointers that are
// passed.
template<class T>
static const T& held( const T* objectA )
{
    if( !objectA )
        ert_raiseError( "evc_GraphImageRelator: no %s is assigned", T::record().name() );
    return *objectA;
}

const evc_CueGraph& evc_GraphImageRelator::graph() const
{
    return held<evc_CueGraph>( *graphE );
}

const evc_CueImage& evc_GraphImageRelator::image() const
{
    return held<evc_CueImage>( *imageE );
}

const evc_Cue& evc_GraphImageRelator::nodeCue( int32 nodeA ) const
{
    const evc_CueCollection& cues = graph().cueCollection();
    // The index becomes a count: node 2 needs 3 cues and is refused when there are 2.
    cues.checkCount( nodeA + 1 );
    return cues.cue( nodeA );
}

float evc_GraphImageRelator::eachNode( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const NodeDisp& dispA,
                                       ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA )
{
    // Checked before the lists are resized and before dispA uses node numbers as cue indices.
    graphA.cueCollection().checkCount( clusterA.size() );
    vecArrA.size( clusterA.size() );
    simArrA.size( clusterA.size() );
    for( int32 i = 0; i < clusterA.size(); ++i )
        simArrA[i] = dispA( i, clusterA[i], vecArrA[i] );
    return meanOf( simArrA );
}
