#pragma once

#include "ert_Types.h"

class ebs_String;
class vcr_CueInfoBase;
class vcr_IdxSimArr;

// Which pairs of cues need not be compared.
struct vcr_SkipRules
{
    // Adds the rule of an operation of the clusterers. False when none has that name.
    bool add( const ebs_String& functionA );

    // Appends those cues from beginA to endA that are compared with the one at indexA and more similar to it than thrA.
    void appendSimilar( const vcr_CueInfoBase& baseA, int32 indexA, int32 beginA, int32 endA, float thrA,
                        vcr_IdxSimArr& rowA ) const;

    bool bothClustered = false;
    bool equalClusterId = false;
    bool unequalClusterId = false;
};
