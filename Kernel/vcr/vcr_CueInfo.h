#pragma once

#include "ebs_Int64Arr.h"
#include "ebs_ObjectSSet.h"
#include "evc_CueInfo.h"

class evc_Relator;

uint32 vcr_combine( uint32 hashA, uint32 valueA ); // the hash of one more value

// The state of a cue while cues are grouped. Ids count from 0 here, and -1 is none.
class vcr_CueInfo : public ebs_Object
{
    K_OBJECT( vcr_CueInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_CueInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void reset() override; // before it is grouped

    float sim( const vcr_CueInfo& otherA, const evc_Relator& relatorA ) const; // above 1 for those that attract
    bool areRepelled( const vcr_CueInfo& otherA ) const;                       // they must not come together
    bool isPlaced() const { return poolToClusterSim < -0.5f; }
    uint32 tmplHash() const; // of the cue as exported
    uint32 hash() const;

    int32 id = -1;                // of its cluster
    float density = 0;            // how much is similar to it
    float poolToClusterSim = 0;   // to the nearest member of its cluster, until -1 tells that it is placed there
    float bestSim = 0;            // to any cue
    int32 bestIdx = -1;           // and which that is
    int32 repelId = -1;           // cues of one such id must not come together
    int32 attractId = -1;         // those of one such id belong together, also if they repel
    int32 sourceIndex = -1;       // in the array of the caller
    float confidence = 0;         // that it belongs to its cluster
    const evc_Cue* cue = nullptr; // somebody else's; never stored
};

// Which cues take part: those without a cluster, those in one, or both.
enum vcr_IdInclusionMode : int32
{
    vcr_ALL,
    vcr_UNCLUSTERED,
    vcr_CLUSTERED
};

// The cues that are grouped. Those that repel each other stand one behind another, and those that repel none stand
// last.
class vcr_CueInfoBase : public ebs_Object, public ert_TmplArr<vcr_CueInfo>
{
    K_OBJECT( vcr_CueInfoBase )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_CueInfoBase>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    const evc_Relator* relator = nullptr; // somebody else's; never stored

    void create( const evc_CueInfoArr& cueInfoArrA, vcr_IdInclusionMode modeA ); // needs the relator
    void checkConsistency() const;
    uint32 hash() const;

    // The ids here stand for those of the caller, which are any numbers but 0.
    int32 maxId() const;
    int32 clusterCount() const;
    void idMap( ebs_Int64Arr& idMapA ) const; // in the place of each id that of the caller
    void testIdMap( const ebs_Int64Arr& idMapA ) const;
    int64 newIdOffset( int64 countA ) const; // where so many new ids are free

    bool hasRepelIds() const;
    bool repelGroup( int32 indexA, int32& startA, int32& countA ) const; // of that cue; false when it repels none
    bool isRepelled( int32 clusterIdA, int32 indexA ) const;             // by a cue that is placed in the cluster

private:
    ebs_ObjectISet srcIdFrqE; // the caller's clusters, and how many cues each has
};
