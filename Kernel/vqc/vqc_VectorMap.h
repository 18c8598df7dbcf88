#pragma once

#include "vop_VectorMap.h"

// What a quantiser can make of feature vectors first: the maps of vop under names of their own. Two differ.

// Gives what there is of the range.
class vqc_SubVecMap : public vop_SubVecMap
{
    K_OBJECT( vqc_SubVecMap, vop_SubVecMap )
    void fields( ebs_Fields& f ) override { vop_SubVecMap::fields( f ); }
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

// Into its sub space it leaves vectors as they are, or 0 without one.
class vqc_PrjVecMap : public vop_PrjVecMap
{
    K_OBJECT( vqc_PrjVecMap, vop_PrjVecMap )
    void fields( ebs_Fields& f ) override { vop_PrjVecMap::fields( f ); }
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;
};

#define VQC_MAP( C, B )                                                                                                \
    class C : public B                                                                                                 \
    {                                                                                                                  \
        K_OBJECT( C, B )                                                                                               \
        void fields( ebs_Fields& f ) override { B::fields( f ); }                                                      \
    };
VQC_MAP( vqc_VecMapArrChnVecMap, vop_VecMapArrChnVecMap )
VQC_MAP( vqc_VecMapPrlArrVecMap, vop_VecMapPrlArrVecMap )
VQC_MAP( vqc_L2NormVecMap, vop_L2NormVecMap )
VQC_MAP( vqc_PairAvgVecMap, vop_PairAvgVecMap )
VQC_MAP( vqc_AddVecMap, vop_AddVecMap )
VQC_MAP( vqc_ScaleVecMap, vop_ScaleVecMap )
VQC_MAP( vqc_IdentityVecMap, vop_IdentityVecMap )
VQC_MAP( vqc_Fd2AbsVecMap, vop_Fd2AbsVecMap )
#undef VQC_MAP
