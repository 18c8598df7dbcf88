#pragma once

#include "ebs_FloatArr.h"
#include "evc_CueGraph.h"
#include "evc_CueImage.h"
#include "evc_Relator.h"

#include <functional>

// Compares a graph with a cue image, each node's cue with that of the image at the node's position. The similarity is
// what the graph's integrator makes of the nodes', or else their mean.
class evc_GraphImageRelator : public evc_Relator
{
    K_OBJECT( evc_GraphImageRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override { return ebs_as<evc_CueGraph>( &cueA ); }
    bool acceptsCue2( const evc_Cue& cueA ) const override { return ebs_as<evc_CueImage>( &cueA ); }

    using evc_Relator::disp;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override; // where the graph's own nodes are
    virtual float sim( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const evc_CueImage& imageA ) const;
    // Also tells for each node how similar it is and where it would fit better. Returns the mean.
    virtual float disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const evc_CueImage& imageA,
                        ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const;

    // The same with a graph and an image that the relator holds, both shared. Copies begin without them.
    virtual void assign( const evc_CueGraphPtr& cueGraphPtrA ) const { *graphE = cueGraphPtrA; }
    virtual void assign( const evc_CueImagePtr& cueImagePtrA ) const { *imageE = cueImagePtrA; }
    virtual float sim( const ege_Cluster2D& clusterA ) const { return sim( graph(), clusterA, image() ); }
    virtual float disp( const ege_Cluster2D& clusterA, ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const
    {
        return disp( graph(), clusterA, image(), vecArrA, simArrA );
    }
    virtual float disp( ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const;
    virtual float sim( int32 nodeA, const ets_Float2DVec& posA ) const;
    virtual float disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const;

protected:
    const evc_CueGraph& graph() const; // both must be there
    const evc_CueImage& image() const;
    const evc_Cue& nodeCue( int32 nodeA ) const;

    // Fills the lists with what dispA gives for each point. Returns the mean, 0 without points.
    using NodeDisp = std::function<float( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA )>;
    static float eachNode( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const NodeDisp& dispA,
                           ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA );

    ebs_State<evc_CueGraphPtr> graphE;
    ebs_State<evc_CueImagePtr> imageE;

private:
    ebs_Cache<ebs_FloatArr> simArrE;
};
