#pragma once

#include "vcr_Callback.h"
#include "vcr_IdxSimArr.h"
#include "vcr_SkipRules.h"

class vcr_CueInfoBase;
class vcr_ThreadPool;

// The similarities above a threshold, for as many cues as the memory allows. A cue's row tells all that is similar to
// it, in rising order. Copies and stored forms hold the settings only.
class vcr_SimCache : public ebs_Object, public vcr_Callback
{
    K_OBJECT( vcr_SimCache )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_SimCache>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { computedE.clear(); }
    void callback() override {}

    int64 maxCacheBytes = -1; // no limit; the row that exceeds it is kept
    vcr_SkipRules skip;

    void compute( float thrA, const vcr_CueInfoBase& baseA );
    void compute( float thrA, const vcr_CueInfoBase& baseA, const vcr_ThreadPool&, int32 ) { compute( thrA, baseA ); }

    int32 rowsCached() const { return computedE->rowsCached; } // those of the first cues
    int64 bytes() const { return computedE->bytes; }
    const vcr_IdxSimArr& row( int32 indexA ) const { return computedE->rows[indexA]; }

private:
    struct Computed
    {
        ert_TmplArr<vcr_IdxSimArr> rows;
        int32 rowsCached = 0;
        int64 bytes = 0;
    };
    ebs_Cache<Computed> computedE;
};
