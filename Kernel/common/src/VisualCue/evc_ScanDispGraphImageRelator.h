#pragma once

#include "ets_Float2DVec.h"
#include "evc_GraphImageRelator.h"

#include <vector>

// Seeks each node's cue in a square window around its position. Of equal cues the one at the position itself counts,
// then the first of the window's rows.
//
// With the held graph and image it can remember the similarities of each window: where the next window covers the same
// pixels, they are not computed again.
class evc_ScanDispGraphImageRelator : public evc_GraphImageRelator
{
    K_OBJECT( evc_ScanDispGraphImageRelator, evc_GraphImageRelator )
    void fields( ebs_Fields& f ) override;

    using evc_GraphImageRelator::disp;
    float disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA, const evc_CueImage& imageA,
                ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const override;
    void assign( const evc_CueGraphPtr& cueGraphPtrA ) const override;
    void assign( const evc_CueImagePtr& cueImagePtrA ) const override;
    float disp( const ege_Cluster2D& clusterA, ets_Float2DVecArr& vecArrA, ebs_FloatArr& simArrA ) const override;
    float disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const override;

private:
    struct Window // of a node, as it was scanned last
    {
        ets_Int2DVec origin;
        ets_Float2DVec disp;
        float sim = 0; // the best one; 0 when there is none
        std::vector<float> sims;
    };
    float scan( const evc_Cue& cueA, const evc_CueImage& imageA, const ets_Float2DVec& posA,
                ets_Float2DVec& vecA ) const;
    void rescan( const evc_Cue& cueA, const ets_Float2DVec& posA, Window& windowA ) const;

    float scanWidthE = 0;
    float scanStepE = 0;
    bool useCacheE = false;
    ebs_Cache<std::vector<Window>> windowsE;
};
