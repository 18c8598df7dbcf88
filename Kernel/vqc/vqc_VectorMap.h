#pragma once

#include "vop_VectorMap.h"

// What a quantiser can make of feature vectors first: the maps of vop under names of their own. Two differ.

class vqc_VecMapArrChnVecMap : public vop_VecMapArrChnVecMap
{
    K_OBJECT( vqc_VecMapArrChnVecMap, vop_VecMapArrChnVecMap )
    void fields( ebs_Fields& f ) override { vop_VecMapArrChnVecMap::fields( f ); }
};

class vqc_VecMapPrlArrVecMap : public vop_VecMapPrlArrVecMap
{
    K_OBJECT( vqc_VecMapPrlArrVecMap, vop_VecMapPrlArrVecMap )
    void fields( ebs_Fields& f ) override { vop_VecMapPrlArrVecMap::fields( f ); }
};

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

class vqc_L2NormVecMap : public vop_L2NormVecMap
{
    K_OBJECT( vqc_L2NormVecMap, vop_L2NormVecMap )
    void fields( ebs_Fields& f ) override { vop_L2NormVecMap::fields( f ); }
};

class vqc_PairAvgVecMap : public vop_PairAvgVecMap
{
    K_OBJECT( vqc_PairAvgVecMap, vop_PairAvgVecMap )
    void fields( ebs_Fields& f ) override { vop_PairAvgVecMap::fields( f ); }
};

class vqc_AddVecMap : public vop_AddVecMap
{
    K_OBJECT( vqc_AddVecMap, vop_AddVecMap )
    void fields( ebs_Fields& f ) override { vop_AddVecMap::fields( f ); }
};

class vqc_ScaleVecMap : public vop_ScaleVecMap
{
    K_OBJECT( vqc_ScaleVecMap, vop_ScaleVecMap )
    void fields( ebs_Fields& f ) override { vop_ScaleVecMap::fields( f ); }
};

class vqc_IdentityVecMap : public vop_IdentityVecMap
{
    K_OBJECT( vqc_IdentityVecMap, vop_IdentityVecMap )
    void fields( ebs_Fields& f ) override { vop_IdentityVecMap::fields( f ); }
};

class vqc_Fd2AbsVecMap : public vop_Fd2AbsVecMap
{
    K_OBJECT( vqc_Fd2AbsVecMap, vop_Fd2AbsVecMap )
    void fields( ebs_Fields& f ) override { vop_Fd2AbsVecMap::fields( f ); }
};
