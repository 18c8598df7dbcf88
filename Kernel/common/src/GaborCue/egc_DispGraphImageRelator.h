#pragma once

#include "egc_APhBunchCue.h"
#include "evc_GraphImageRelator.h"

// Tells how well the bunches of an egc_APhBunchGraph fit a picture at some points, and how far each node should move to
// fit better. It may leave out the finest and the coarsest wavelets and all but the best candidates of each bunch.
//
// For the held graph and image it remembers the last results of each node.
class egc_DispGraphImageRelator : public evc_GraphImageRelator
{
    K_OBJECT( egc_DispGraphImageRelator, evc_GraphImageRelator )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override;

    using evc_GraphImageRelator::disp;
    using evc_GraphImageRelator::sim;
    float sim( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const evc_CueImage& imageA ) const override;
    float disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const evc_CueImage& imageA,
                ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const override;
    void assign( const evc_CueGraphPtr& cueGraphPtrA ) const override;
    void assign( const evc_CueImagePtr& cueImagePtrA ) const override;
    float sim( int32 nodeA, const ets_Float2DVec& posA ) const override;
    float disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const override;

private:
    struct Result
    {
        ets_Float2DVec position;
        ets_Float2DVec vec;
        float sim;
    };
    struct Work
    {
        ets_Float2DVecArr vecArr;
        ebs_FloatArr simArr;
        ebs_FloatArr rankedSimArr; // of the members of a bunch
        ebs_IntArr rankArr;
    };
    float compare( const evc_CueGraph& graphA, int32 nodeA, const evc_CueImage& imageA, const ets_Float2DVec& posA,
                   ets_Float2DVec& vecA ) const;

    float fastDispFractionE = 1; // of the members of a bunch
    int32 ignoreHighLevelsE = 0;
    int32 ignoreLowLevelsE = 0;
    int32 cachedPositionsE = 1; // of each node
    ebs_Cache<std::vector<std::vector<Result>>> resultsE;
    ebs_Cache<Work> workE;
};
