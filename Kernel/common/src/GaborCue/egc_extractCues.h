/*
 * Copies the jets at the points of a cluster into a collection whose class is known only at run
 * time. The candidate classes are tried in turn, and an error is raised if none fits.
 */
#pragma once

#include "egc_HomCueArr.h"
#include "ege_Cluster2D.h"

// Fills an array of one of these classes with the jets of a cue image at some points.
template<class... CueArrs, class CueImage>
evc_CueCollection& egc_extractCues( const CueImage& imageA, const egc_GaborParam& gaborParamA,
                                    const ege_Cluster2D& clusterA, evc_CueCollection& outCueCollectionA )
{
    const auto fills = [&]( auto* cueArrA )
    {
        if( !cueArrA )
            return false;
        cueArrA->init( clusterA.size(), gaborParamA );
        for( int32 i = 0; i < clusterA.size(); ++i )
            cueArrA->setCue( i, imageA.cue( clusterA[i].x, clusterA[i].y ) );
        // An empty cluster also counts as filled: the array then has size 0 and no error follows.
        return true;
    };
    // The fold stops at the first class that fits, so list a derived class before its base.
    if( !( fills( ebs_as<CueArrs>( &outCueCollectionA ) ) || ... ) )
        ert_raiseError( "evc_CueCollection& extractCues( const ege_Cluster2D& clusterA, evc_CueCollection& "
                        "outCueCollectionA ) const: cannot store cues in '%s'",
                        outCueCollectionA.classId().name() );
    return outCueCollectionA;
}
