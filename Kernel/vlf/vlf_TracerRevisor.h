#pragma once

#include "ebs_ObjectRef.h"
#include "vtr_Revisor.h"

// Follows a face by tracers, which see it upright and in the size that they know. It is lost when the main one rejects
// it; the other one may only correct what that found.
class vlf_TracerRevisor : public vtr_Revisor
{
    K_OBJECT( vlf_TracerRevisor, vtr_Revisor )
    void fields( ebs_Fields& f ) override;
    float process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;
    void setSharedData( ebs_Object* objectA ) override;
    void releaseSharedData( ebs_Object* objectA ) override;

private:
    ebs_ObjectRef mainTracerE;
    ebs_ObjectRef postTracerE; // or none
    int32 minStageE = -1;      // as many passed stages are enough, too; -1: all must accept
};
