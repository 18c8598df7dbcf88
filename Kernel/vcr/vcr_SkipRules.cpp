#include "vcr_SkipRules.h"

#include "vcr_CueInfo.h"
#include "vcr_IdxSimArr.h"

bool vcr_SkipRules::add( const ebs_String& functionA )
{
    bothClustered |= functionA == "assignClusters";
    unequalClusterId |= functionA == "mergeClusters";
    return functionA == "assignClusters" || functionA == "mergeClusters" || functionA == "createClusters";
}

void vcr_SkipRules::appendSimilar( const vcr_CueInfoBase& baseA, int32 indexA, int32 beginA, int32 endA, float thrA,
                                   vcr_IdxSimArr& rowA ) const
{
    const vcr_CueInfo& info = baseA[indexA];
    for( int32 i = beginA; i < endA; ++i )
    {
        const vcr_CueInfo& other = baseA[i];
        if( info.id == other.id ? equalClusterId : unequalClusterId )
            continue;
        if( bothClustered && info.id != -1 && other.id != -1 )
            continue;
        const float sim = info.sim( other, *baseA.relator );
        if( sim > thrA )
            rowA.append( { i, sim } );
    }
}
