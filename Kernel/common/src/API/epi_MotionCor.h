#pragma once

#include "egp_SpatialGraph.h"
#include "epi_Module.h"

// What is remembered from one picture of a sequence to the next.
class epi_MotionCorState : public ebs_Object
{
    K_OBJECT( epi_MotionCorState )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<epi_MotionCorState>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override;

    int32 seqCount = 0; // pictures so far, at most 3
    double time = 0;    // of this picture and of the two before it
    double timeQ = 0;
    double timeR = 0;
    egp_SpatialGraph inSpatialGraph; // the landmarks as they came in
    ets_Float3DVecArr momentumArr;   // how each is expected to move on
};

// Runs a module that tracks landmarks, and moves them before as they moved in the pictures so far.
class epi_MotionCor : public epi_Module
{
    K_OBJECT( epi_MotionCor, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { processModuleE.pointer().resolve(); }
    void free() override;
    void resetState() override;

protected:
    void inProcess() const override;

private:
    void initDCR() const;
    void predict() const;
    epi_Module& processModule() const;
    void update() const;

    epi_DCRID inImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID inGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    ebs_Flags selectGroupMaskE = 0xFFFFFFFF; // the landmarks that are moved
    float factorE = 0.9f;                    // the share of the motion that is expected to go on
    bool useTimeStampsE = false;
    bool estimateCollectiveMotionE = false; // takes the motion of all landmarks together for that of each
    ebs_ObjectFRef processModuleE;
    ebs_State<epi_MotionCorState> stateE;
};
