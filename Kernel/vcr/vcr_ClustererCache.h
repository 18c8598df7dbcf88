#pragma once

#include "ebs_ObjectArr.h"
#include "vcr_Callback.h"
#include "vcr_IdxSimArr.h"
#include "vcr_SkipRules.h"

class vcr_CueInfoBase;
class vcr_ThreadPool;

// All similarities above a threshold, which may be computed in parts. To begin with, the row of a cue tells those that
// stand before it.
class vcr_ClustererCache : public ebs_Object, public vcr_Callback
{
    K_OBJECT( vcr_ClustererCache )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_ClustererCache>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { *this = vcr_ClustererCache(); }
    void callback() override {}
    virtual void clear(); // the rules stay

    vcr_SkipRules skip;

    void createPartialCache( float thrA, const vcr_CueInfoBase& baseA, int64 partIndexA, int64 partsA );
    void createPartialCache( float thrA, const vcr_CueInfoBase& baseA, int64 partIndexA, int64 partsA,
                             const vcr_ThreadPool&, int32 )
    {
        createPartialCache( thrA, baseA, partIndexA, partsA );
    }
    int64 createRawCache( float thrA, const vcr_CueInfoBase& baseA, int32 rowOffsA, int32 rowsA ); // counts the pairs
    void mergeFrom( vcr_ClustererCache& partialCacheA ); // takes its rows away
    virtual bool isComplete() const;
    void symmetrize(); // lets each row of a complete cache also tell the cues that stand behind

    int32 rows() const { return rowsE; }                 // as many as there are cues
    int64 cachedValues() const { return cachedValuesE; } // once it is symmetric
    const vcr_IdxSimArr& row( int32 indexA ) const { return dataE[indexA - cachedOffsetE].object<vcr_IdxSimArr>(); }

private:
    bool isSound() const;
    void spread( int32 rowsA );

    int32 rowsE = 0;
    int32 cachedOffsetE = 0; // the first row that is held
    int32 cachedRowsE = 0;
    int64 cachedValuesE = 0;
    bool mergingE = false; // there is a place for every row
    bool symmetricE = false;
    ebs_ObjectArr dataE;
};
