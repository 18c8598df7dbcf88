#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Clusterer.h"

#include <vector>

// Compares the probe with every cue. The gallery must last as long as the searches.
class vcs_Exhaustive : public evc_Searcher
{
    K_OBJECT( vcs_Exhaustive, evc_Searcher )
    void fields( ebs_Fields& f ) override;
    void assign( const ebs_ObjectCollection& cueArrA, const evc_Relator& relatorA ) override;
    int32 search( const evc_Cue& probeA, int32 sizeA, ebs_IntArr& idxArrA, ebs_FloatArr& simArrA ) const override;

private:
    struct Gallery
    {
        ebs_ObjectRef relator;
        std::vector<const evc_Cue*> cues;
    };
    ebs_State<Gallery> galleryE;
};
