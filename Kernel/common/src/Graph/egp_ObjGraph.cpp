#include "egp_ObjGraph.h"

#include "ebs_Fields.h"
#include "ebs_ObjectCopies.h"

bool egp_ObjNode::operator==( const ebs_Object& objectA ) const
{
    const auto* const node = ebs_as<egp_ObjNode>( &objectA );
    return egp_SpatialNode::operator==( objectA ) && ( !node || node->object == object );
}

bool egp_ObjNode::convert( const ebs_Object& objectA )
{
    egp_SpatialNode::operator=( objectA );
    return true;
}

void egp_ObjNode::fields( ebs_Fields& f )
{
    egp_SpatialNode::fields( f );
    f.value( object );
}

bool egp_ObjGraph::operator==( const ebs_Object& objectA ) const
{
    const auto* const graph = ebs_as<egp_ObjGraph>( &objectA );
    if( !egp_SpatialGraph::operator==( objectA ) || ( graph && graph->objTag != objTag ) )
        return false;
    for( int32 i = 0; graph && i < nodeCount(); ++i )
        if( graph->node( i ).object != node( i ).object )
            return false;
    return true;
}

bool egp_ObjGraph::convert( const ebs_Object& objectA )
{
    const auto* const graph = ebs_as<egp_RawGraph>( &objectA );
    if( graph && !equal( *graph, EqualTopology ) )
        init( 0 );
    egp_SpatialGraph::operator=( objectA );
    return true;
}

ebs_Object& egp_ObjGraph::copy( const ebs_Object& objectA )
{
    const auto* const graph = ebs_as<egp_ObjGraph>( &objectA );
    if( !graph )
        ert_raiseError( "ebs_Object& egp_ObjGraph::copy( const ebs_Object& objectA ): cannot convert class '%s&' into "
                        "'%s&'",
                        objectA.classId().name(), record().name() );
    *this = *graph;
    for( int32 i = 0; i < nodeCount(); ++i )
        node( i ).object.share( ebs_deepCopy( graph->node( i ).object.get() ) );
    return *this;
}

void egp_ObjGraph::collectivate()
{
    for( int32 i = 0; i < nodeCount(); ++i )
        if( ebs_Object* const object = node( i ).object.get() )
            object->collectivate();
}

void egp_ObjGraph::free()
{
    egp_SpatialGraph::free();
    objTag.clear();
}

egp_RawNode& egp_ObjGraph::insertNode( int32 indexA )
{
    egp_SpatialGraph::insertNode( indexA );
    node( indexA ).object = genericObjectRef;
    return node( indexA );
}

void egp_ObjGraph::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102, ebs_INLINE );
    tagLine( f, "raw tag = ", rawTag );
    tagLine( f, "spatial tag = ", spatialTag );
    tagLine( f, "obj tag = ", objTag );
    f( "principal matrix = ", principalMat );
    numberedNodes( f, true );
    numberedEdges( f );
    if( version > 100 )
        f( "generic object ref = ", genericObjectRef );
    if( version > 101 )
        f( "global object ref = ", globalObjectRef );
}
