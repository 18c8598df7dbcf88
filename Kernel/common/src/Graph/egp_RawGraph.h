#pragma once

#include "ebs_Flags.h"
#include "ebs_IntArr.h"
#include "ebs_Names.h"
#include "ebs_Object.h"
#include "ebs_String.h"

class egr_Graphics;
struct ets_Int2DVec;
class ets_IntRect;

// A graph of any kind.
class egp_Graph : public ebs_Object
{
    K_OBJECT( egp_Graph )
    virtual const ebs_ClassId& nodeClassId() const = 0; // of the nodes that it makes
    virtual int32 graphTypeNumber() const { return 102; }
    virtual int32 nodeCount() const = 0;
    virtual int32 edgeCount() const = 0;
    void free() override = 0;

    // At a place of the surface, or fitted into a rectangle.
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA ) const;
    virtual void paint( const egr_Graphics& graphicsA, int32 xA, int32 yA, int32 widthA, int32 heightA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_Int2DVec& vecA ) const;
    void paint( const egr_Graphics& graphicsA, const ets_IntRect& rectA ) const;

    ebs_ObjectPtr attachment; // shared with the copies
};

// A shared graph of any kind, or none, that can stand among the fields of an object.
class egp_GraphPtr : public ert_TmplPtr<egp_Graph>
{
public:
    using ert_TmplPtr<egp_Graph>::ert_TmplPtr;
    using ert_TmplPtr<egp_Graph>::operator=;
    egp_GraphPtr& operator=( const ebs_ObjectPtr& objectPtrA ); // refuses what is no graph
    void fields( ebs_Fields& f );
};

inline constexpr uint32 egp_ALL = 0xFFFFFFFF; // selects every node that belongs to a group, which bit 31 sees to

// Nodes are known by their ids, which landmarks have in common; those below 0 belong to no landmark.
class egp_RawNode : public ebs_Object
{
    K_OBJECT( egp_RawNode )
    bool operator==( const ebs_Object& objectA ) const override;
    esm_InStream& read( esm_InStream& inA ) override; // with or without an identity
    void fields( ebs_Fields& f ) override;
    bool isIn( const ebs_Flags& maskA ) const { return groupBits & maskA; }

    int32 id = 0;
    ebs_Flags groupBits = 0x80000000;
};

class egp_NodePtr : public ert_TmplPtr<egp_RawNode>
{
public:
    egp_NodePtr& create( const ebs_ClassId& classIdA );
};

using egp_NodePtrArr = ert_TmplArr<egp_NodePtr>;

// Joins two nodes, told by their places in the graph. The graph that holds the edge also points it to them; copies
// leave the pointers out.
class egp_Edge : public ert_RefCounter
{
public:
    egp_Edge() = default;
    egp_Edge( int32 index1A, int32 index2A ) : index1( index1A ), index2( index2A ) {}
    egp_Edge( const egp_Edge& edgeA ) : egp_Edge( edgeA.index1, edgeA.index2 ) {}
    egp_Edge& operator=( const egp_Edge& edgeA );
    bool operator==( const egp_Edge& edgeA ) const { return index1 == edgeA.index1 && index2 == edgeA.index2; }
    bool joins( int32 index1A, int32 index2A ) const;
    const ebs_ClassId& classId() const;
    void fields( ebs_Fields& f );

    egp_NodePtr node1;
    egp_NodePtr node2;
    int32 index1 = 0;
    int32 index2 = 0;
};

class egp_EdgePtr : public ert_TmplPtr<egp_Edge>
{
public:
    egp_EdgePtr() { adopt( new egp_Edge ); }
};
using egp_EdgePtrArr = ert_TmplArr<egp_EdgePtr>;

enum egp_EqualType : int32
{
    EqualTopology = 1
};
const ebs_Names& ebs_names( egp_EqualType );

// By what nodes are named.
enum egp_NodeRefType : int32
{
    egp_NODE_INDEX = 1,
    egp_NODE_ID,
    egp_NODE_GROUP_MASK
};

// Nodes in order and edges between them.
class egp_RawGraph : public egp_Graph
{
    K_COPIED( egp_RawGraph, egp_Graph )
    egp_RawGraph() : egp_RawGraph( egp_RawNode::record() ) {}
    egp_RawGraph( const egp_RawGraph& graphA ) : egp_RawGraph() { *this = graphA; }
    bool operator==( const ebs_Object& objectA ) const override; // tag, nodes and edges
    void fields( ebs_Fields& f ) override;
    void free() override;

    const ebs_ClassId& nodeClassId() const override { return nodesE.classId(); }
    int32 nodeCount() const override { return nodesE.size(); }
    int32 edgeCount() const override { return edgesE.size(); }
    egp_RawNode& node( int32 indexA ) { return nodesE[indexA]; }
    const egp_RawNode& node( int32 indexA ) const { return nodesE[indexA]; }
    const egp_Edge& edge( int32 indexA ) const { return edgesE[indexA]; }
    const egp_NodePtrArr& nodePtrArr() const { return nodesE.pointers(); }
    const egp_EdgePtrArr& edgePtrArr() const { return edgesE.pointers(); }

    void init( int32 sizeA ); // so many new nodes without edges
    virtual egp_RawNode& insertNode( int32 indexA );
    egp_RawNode& addNode() { return insertNode( nodeCount() ); }
    int32 addEdge( int32 index1A, int32 index2A ); // returns its index; there is one between two nodes

    int32 nodeIndex( int32 idA ) const; // of the first with that id; -1 when there is none
    ebs_IntArr nodeIdArr( const ebs_Flags& maskA = egp_ALL ) const;
    ebs_IntArr nodeIndexArr( const ebs_Flags& maskA = egp_ALL ) const;
    ebs_IntArr idsToIndices( const ebs_IntArr& idsA ) const; // -1 for those that the graph has not
    bool equal( const egp_Graph& graphA, egp_EqualType equalTypeA ) const;

    // Becomes the named nodes of another graph, in its order, and the edges between them. Tells their indices there.
    void subGraph( const egp_RawGraph& graphA, const ebs_IntArr& refArrA, egp_NodeRefType nodeRefA,
                   ebs_IntArr* indexArrA = nullptr );

    ebs_String rawTag; // any text on one line

protected:
    // Nodes of one class. An assignment copies what that class has in common with the other nodes; as many nodes as
    // before stay the same objects.
    class Nodes
    {
    public:
        explicit Nodes( const ebs_ClassId& classIdA ) : classIdE( &classIdA ) {}
        Nodes( const Nodes& ) = delete;
        Nodes& operator=( const Nodes& otherA );
        const ebs_ClassId& classId() const { return *classIdE; }
        int32 size() const { return nodesE.size(); }
        egp_RawNode& operator[]( int32 indexA ) const { return *nodesE[indexA]; }
        const egp_NodePtrArr& pointers() const { return nodesE; }
        void init( int32 sizeA );
        void insert( int32 indexA );
        void select( const Nodes& otherA, const ebs_IntArr& indexArrA );

    private:
        const ebs_ClassId* classIdE;
        egp_NodePtrArr nodesE;
    };

    // The edges between them. An assignment makes the same ones between the own nodes, which are assigned first.
    class Edges
    {
    public:
        explicit Edges( const Nodes& nodesA ) : nodesE( nodesA ) {}
        Edges( const Edges& ) = delete;
        Edges& operator=( const Edges& otherA );
        bool operator==( const Edges& otherA ) const;
        int32 size() const { return edgesE.size(); }
        egp_Edge& operator[]( int32 indexA ) const { return *edgesE[indexA]; }
        const egp_EdgePtrArr& pointers() const { return edgesE; }
        void append( const egp_Edge& edgeA );
        void clear() { edgesE.clear(); }

    private:
        void set( int32 indexA, const egp_Edge& edgeA );

        const Nodes& nodesE;
        egp_EdgePtrArr edgesE;
    };

    explicit egp_RawGraph( const ebs_ClassId& nodeClassIdA ) : nodesE( nodeClassIdA ), edgesE( nodesE ) {}
    void checkIndex( int32 indexA, int32 endA, const char* functionA ) const;
    bool isRawEqual( const egp_RawGraph& graphA ) const;

    // Parts of the stored forms.
    static void tagLine( ebs_Fields& f, const char* tagA, ebs_String& textA );
    void numberedNodes( ebs_Fields& f, bool isApartA = false );
    void numberedEdges( ebs_Fields& f );
    void edge( ebs_Fields& f, egp_Edge& edgeA ) const;

    Nodes nodesE;
    Edges edgesE;
};
