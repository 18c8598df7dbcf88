#include "egp_RawGraph.h"

#include "ebs_Fields.h"
#include "ets_IntRect.h"

void egp_Graph::paint( const egr_Graphics&, int32, int32 ) const
{
    ert_raiseError( "egp_Graph::paint( const egr_Graphics&, int32, int32 ): '%s' cannot be displayed",
                    classId().name() );
}
void egp_Graph::paint( const egr_Graphics&, int32, int32, int32, int32 ) const
{
    ert_raiseError( "egp_Graph::paint( const egr_Graphics&, int32, int32, int32, int32 ): '%s' cannot be displayed",
                    classId().name() );
}
void egp_Graph::paint( const egr_Graphics& graphicsA, const ets_Int2DVec& vecA ) const
{
    paint( graphicsA, vecA.x, vecA.y );
}
void egp_Graph::paint( const egr_Graphics& graphicsA, const ets_IntRect& rectA ) const
{
    paint( graphicsA, rectA.vecMin.x, rectA.vecMin.y, rectA.width(), rectA.height() );
}

egp_GraphPtr& egp_GraphPtr::operator=( const ebs_ObjectPtr& objectPtrA )
{
    egp_Graph* const graph = ebs_as<egp_Graph>( static_cast<ebs_Object*>( objectPtrA ) );
    if( objectPtrA && !graph )
        ert_raiseError( "egp_GraphPtr& egp_GraphPtr::operator=( const ebs_ObjectPtr& objectPtrA ): cannot convert "
                        "'%s&' into '%s&'",
                        objectPtrA->classId().name(), egp_Graph::record().name() );
    *this = graph;
    return *this;
}

void egp_GraphPtr::fields( ebs_Fields& f )
{
    bool isThere = *this;
    if( f.text() && f.reading() )
        isThere = egp_Graph::record().isNext( f.in() );
    else if( !f.text() )
        f.value( isThere );
    if( f.reading() )
    {
        ebs_ObjectPtr object;
        if( isThere )
            object.load( f.in() );
        *this = object;
    }
    else if( isThere )
        f.value( **this );
}

bool egp_RawNode::operator==( const ebs_Object& objectA ) const
{
    const auto* const node = ebs_as<egp_RawNode>( &objectA );
    return node && node->id == id && node->groupBits == groupBits;
}

esm_InStream& egp_RawNode::read( esm_InStream& inA )
{
    if( egp_RawNode::record().isNext( inA ) )
        return ebs_Object::read( inA );
    ebs_Fields f( inA );
    fields( f );
    return inA;
}

void egp_RawNode::fields( ebs_Fields& f )
{
    f( "id = ", id );
    f.word( "group bit field = " );
    if( f.reading() && f.text() && f.in().accept( "no groups" ) )
        groupBits = 0;
    else
        f.value( groupBits );
    f.line( "" );
    if( f.reading() )
        groupBits.flag( 31, true );
}

egp_NodePtr& egp_NodePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( egp_RawNode::record() ) )
        ert_raiseError(
            "egp_NodePtr::create( const ebs_ClassId& classIdA ): request to create a class '%s' that is not "
            "derived from egp_RawNode",
            classIdA.name() );
    adopt( static_cast<egp_RawNode*>( classIdA.create() ) );
    return *this;
}

egp_Edge& egp_Edge::operator=( const egp_Edge& edgeA )
{
    index1 = edgeA.index1;
    index2 = edgeA.index2;
    node1.release();
    node2.release();
    return *this;
}

const ebs_ClassId& egp_Edge::classId() const
{
    return ebs_classIdRecord( 0x7003 );
}

bool egp_Edge::joins( int32 index1A, int32 index2A ) const
{
    return ( index1 == index1A && index2 == index2A ) || ( index1 == index2A && index2 == index1A );
}

void egp_Edge::fields( ebs_Fields& f )
{
    f.word( "connection " );
    f.value( index1 );
    f.word( ", " );
    f.value( index2 );
}

egp_RawGraph::Nodes& egp_RawGraph::Nodes::operator=( const Nodes& otherA )
{
    if( otherA.size() != size() )
        init( otherA.size() );
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i] = otherA[i];
    return *this;
}

void egp_RawGraph::Nodes::init( int32 sizeA )
{
    nodesE.clear();
    nodesE.size( sizeA );
    for( egp_NodePtr& node : nodesE )
        node.create( *classIdE );
}

void egp_RawGraph::Nodes::insert( int32 indexA )
{
    nodesE.append();
    std::rotate( nodesE.begin() + indexA, nodesE.end() - 1, nodesE.end() );
    nodesE[indexA].create( *classIdE );
}

void egp_RawGraph::Nodes::select( const Nodes& otherA, const ebs_IntArr& indexArrA )
{
    Nodes selected( *classIdE );
    selected.init( indexArrA.size() );
    for( int32 i = 0; i < selected.size(); ++i )
        selected[i] = otherA[indexArrA[i]];
    nodesE = selected.nodesE;
}

egp_RawGraph::Edges& egp_RawGraph::Edges::operator=( const Edges& otherA )
{
    edgesE.size( otherA.size() );
    for( int32 i = 0; i < size(); ++i )
        set( i, otherA[i] );
    return *this;
}

bool egp_RawGraph::Edges::operator==( const Edges& otherA ) const
{
    return std::equal( edgesE.begin(), edgesE.end(), otherA.edgesE.begin(), otherA.edgesE.end(),
                       []( const egp_EdgePtr& edge1A, const egp_EdgePtr& edge2A ) { return *edge1A == *edge2A; } );
}

void egp_RawGraph::Edges::append( const egp_Edge& edgeA )
{
    edgesE.append();
    set( size() - 1, edgeA );
}

void egp_RawGraph::Edges::set( int32 indexA, const egp_Edge& edgeA )
{
    egp_Edge& edge = *edgesE[indexA];
    edge = edgeA;
    edge.node1 = nodesE.pointers()[edge.index1];
    edge.node2 = nodesE.pointers()[edge.index2];
}

void egp_RawGraph::free()
{
    rawTag.clear();
    init( 0 );
}

void egp_RawGraph::init( int32 sizeA )
{
    nodesE.init( sizeA );
    edgesE.clear();
}

void egp_RawGraph::checkIndex( int32 indexA, int32 endA, const char* functionA ) const
{
    if( indexA < 0 || indexA >= endA )
        ert_raiseRangeError( "egp_RawGraph::%s: there is no node '%i' among '%i'", functionA, indexA, nodeCount() );
}

egp_RawNode& egp_RawGraph::insertNode( int32 indexA )
{
    checkIndex( indexA, nodeCount() + 1, "insertNode( int32 indexA )" );
    nodesE.insert( indexA );
    for( const egp_EdgePtr& edge : edgesE.pointers() )
    {
        edge->index1 += edge->index1 >= indexA;
        edge->index2 += edge->index2 >= indexA;
    }
    return nodesE[indexA];
}

int32 egp_RawGraph::addEdge( int32 index1A, int32 index2A )
{
    for( const int32 index : { index1A, index2A } )
        checkIndex( index, nodeCount(), "addEdge( int32 index1A, int32 index2A )" );
    int32 index = 0;
    while( index < edgeCount() && !edge( index ).joins( index1A, index2A ) )
        ++index;
    if( index == edgeCount() )
        edgesE.append( { index1A, index2A } );
    return index;
}

int32 egp_RawGraph::nodeIndex( int32 idA ) const
{
    for( int32 i = 0; i < nodeCount(); ++i )
        if( node( i ).id == idA )
            return i;
    return -1;
}

ebs_IntArr egp_RawGraph::nodeIndexArr( const ebs_Flags& maskA ) const
{
    ebs_IntArr indices;
    for( int32 i = 0; i < nodeCount(); ++i )
        if( node( i ).isIn( maskA ) )
            indices.append( i );
    return indices;
}

ebs_IntArr egp_RawGraph::nodeIdArr( const ebs_Flags& maskA ) const
{
    ebs_IntArr ids = nodeIndexArr( maskA );
    for( int32& id : ids )
        id = node( id ).id;
    return ids;
}

ebs_IntArr egp_RawGraph::idsToIndices( const ebs_IntArr& idsA ) const
{
    ebs_IntArr indices = idsA;
    for( int32& index : indices )
        index = nodeIndex( index );
    return indices;
}

const ebs_Names& ebs_names( egp_EqualType )
{
    static const ebs_Names names(
        "ebs_String& operator<<( ebs_String& stringA, egp_EqualType equalTypeA ): undefined equality type",
        "egp_EqualType: could not parse '%s'", { { EqualTopology, "EqualTopology" } } );
    return names;
}

bool egp_RawGraph::equal( const egp_Graph& graphA, egp_EqualType equalTypeA ) const
{
    ebs_names( equalTypeA ).name( equalTypeA ); // refuses others
    const auto* const graph = ebs_as<egp_RawGraph>( &graphA );
    return graph && graph->nodeCount() == nodeCount() && graph->edgesE == edgesE;
}

bool egp_RawGraph::isRawEqual( const egp_RawGraph& graphA ) const
{
    if( graphA.rawTag != rawTag || !equal( graphA, EqualTopology ) )
        return false;
    for( int32 i = 0; i < nodeCount(); ++i )
        if( node( i ).id != graphA.node( i ).id || node( i ).groupBits != graphA.node( i ).groupBits )
            return false;
    return true;
}
bool egp_RawGraph::operator==( const ebs_Object& objectA ) const
{
    const auto* const graph = ebs_as<egp_RawGraph>( &objectA );
    return graph && isRawEqual( *graph );
}

void egp_RawGraph::subGraph( const egp_RawGraph& graphA, const ebs_IntArr& refArrA, egp_NodeRefType nodeRefA,
                             ebs_IntArr* indexArrA )
{
    ebs_IntArr indices;
    if( nodeRefA == egp_NODE_INDEX )
    {
        indices.sort( refArrA, 0 );
        indices.size( int32( std::unique( indices.begin(), indices.end() ) - indices.begin() ) );
        for( const int32 index : indices )
            graphA.checkIndex( index, graphA.nodeCount(), "subGraph( const egp_RawGraph& graphA, ... )" );
    }
    else if( nodeRefA == egp_NODE_ID )
    {
        for( int32 i = 0; i < graphA.nodeCount(); ++i )
            if( refArrA.contains( graphA.node( i ).id ) )
                indices.append( i );
    }
    else
    {
        ert_printMessage( "egp_RawGraph::subGraph( const egp_RawGraph& graphA, const ebs_IntArr& refArrA, "
                          "egp_NodeRefType nodeRefA ): nodeRefA must be egp_NODE_INDEX or egp_NODE_ID" );
        return;
    }

    ert_TmplArr<egp_Edge> edges;
    for( int32 i = 0; i < graphA.edgeCount(); ++i )
    {
        const egp_Edge moved( indices.index( graphA.edge( i ).index1 ), indices.index( graphA.edge( i ).index2 ) );
        if( std::max( moved.index1, moved.index2 ) < indices.size() )
            edges.append( moved );
    }
    nodesE.select( graphA.nodesE, indices );
    edgesE.clear();
    for( const egp_Edge& edge : edges )
        edgesE.append( edge );
    if( indexArrA )
        *indexArrA = indices;
}

void egp_RawGraph::fields( ebs_Fields& f )
{
    f.version( egp_RawGraph::record(), 100, ebs_INLINE );
    tagLine( f, "raw tag = ", rawTag );
    numberedNodes( f );
    numberedEdges( f );
}

// The rest of a line, in binary data as well.
void egp_RawGraph::tagLine( ebs_Fields& f, const char* tagA, ebs_String& textA )
{
    f.word( tagA );
    if( f.reading() )
    {
        if( f.text() )
            f.in().skipBlanks();
        textA.readLine( f.in() );
        return;
    }
    ebs_String line = textA;
    line.replace( '\n', ' ' );
    line.replace( '\r', ' ' );
    line.writeRaw( f.out() );
    f.out().write( "\n" );
}

// "node index 3: ", which must be in order.
static void number( ebs_Fields& f, const char* kindA, int32 indexA, const ebs_ClassId& classIdA )
{
    if( !f.text() )
        return;
    int32 index = indexA;
    f.word( ebs_String( "%s index ", kindA ).text() );
    f.value( index );
    if( index != indexA )
        ert_raiseError( "%s::read( esm_InStream& inA ): wrong %s index '%i' read; '%i' expected", classIdA.name(),
                        kindA, index, indexA );
    f.word( ": " );
}

void egp_RawGraph::numberedNodes( ebs_Fields& f, bool isApartA )
{
    int32 count = nodeCount();
    f( "number of nodes = ", count );
    if( f.reading() )
    {
        f.in().covers( count, 8 ); // nodes may lack their identity
        init( count );
    }
    for( int32 i = 0; i < count; ++i )
    {
        if( isApartA )
            f.line( "" );
        number( f, "node", i, classId() );
        f.value( nodesE[i] );
        f.line( "" );
    }
}

void egp_RawGraph::numberedEdges( ebs_Fields& f )
{
    int32 count = edgeCount();
    f( "number of edges = ", count );
    if( f.reading() )
    {
        f.in().covers( count, 8 );
        edgesE.clear();
    }
    for( int32 i = 0; i < count; ++i )
    {
        number( f, "edge", i, classId() );
        egp_Edge edge = f.reading() ? egp_Edge() : edgesE[i];
        this->edge( f, edge );
        if( f.reading() )
            edgesE.append( edge );
        f.line( "" );
    }
}

void egp_RawGraph::edge( ebs_Fields& f, egp_Edge& edgeA ) const
{
    f.value( edgeA );
    for( const int32 index : { edgeA.index1, edgeA.index2 } )
        f.check( index >= 0 && index < nodeCount(), "an edge joins nodes of its graph" );
}
