#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectRef.h"
#include "ege_Cluster3D.h"
#include "evc_CueCollection.h"

// Makes one score of the similarities of all nodes.
class evc_Integrator : public ebs_Object
{
    K_OBJECT( evc_Integrator )
    virtual float integrate( const ebs_FloatArr& simArrA ) const = 0;
};

// A model of a face: nodes, each with a place and a cue. The lists may be shorter than the graph, but nobody compares
// more nodes than there are cues.
class evc_CueGraph : public evc_Cue
{
    K_OBJECT( evc_CueGraph, evc_Cue )
    bool operator==( const ebs_Object& objectA ) const override; // leaves out tag, integrator and size
    void fields( ebs_Fields& f ) override;
    void collectivate() override;
    void free() override;                                         // keeps tag, integrator and size
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override; // that of the cues, always for precision 0

    const ege_Cluster3D& cluster() const { return clusterE.object<ege_Cluster3D>(); } // both must be there
    const evc_CueCollection& cueCollection() const { return cueCollectionE.object<evc_CueCollection>(); }
    const evc_Integrator* integrator() const { return integratorE.as<evc_Integrator>(); } // may be none
    void setCluster( const ege_Cluster3D& clusterA ) { clusterE = clusterA; }
    void setCueCollection( const evc_CueCollection& collectionA ) { cueCollectionE = collectionA; }
    void setIntegrator( const evc_Integrator& integratorA ) { integratorE = integratorA; }

    ebs_String spatialTag;
    ebs_IntArr idArr;            // of the nodes
    ebs_IntArr groupBitFieldArr; // the groups of each
    ebs_IntArr connectionArr;    // the edges, two nodes each
    int32 cueImageWidth = 0;     // of the cue image that it was made for
    int32 cueImageHeight = 0;

private:
    ebs_ObjectRef clusterE;
    ebs_ObjectRef cueCollectionE;
    ebs_ObjectRef integratorE;
};
using evc_CueGraphPtr = ert_TmplPtr<evc_CueGraph>;

// How a graph is trained.
class evc_GraphTrainParam : public ebs_Object
{
    K_OBJECT( evc_GraphTrainParam )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<evc_GraphTrainParam>( &objectA ); }
    void fields( ebs_Fields& ) override {}
};
