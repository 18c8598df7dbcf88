#pragma once

#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"

// The kernels of support vector machines. They relate vectors of the same size.

class est_IdentityKernel : public ets_ScalarRelation // the dot product
{
    K_OBJECT( est_IdentityKernel, ets_ScalarRelation )
    void fields( ebs_Fields& f ) override;
    bool isDotProduct() const override { return true; }
    float relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const override;
};

class est_GaussianKernel : public ets_ScalarRelation // exp( -distance^2 / sigma^2 )
{
    K_OBJECT( est_GaussianKernel, ets_ScalarRelation )
    void fields( ebs_Fields& f ) override;
    float relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const override;
    float selfRelation( const ets_FloatVec& ) const override { return 1; }

private:
    float sigmaE = 1;
};

class est_FermiKernel : public ets_ScalarRelation // 1 / ( 1 + exp( ( threshold - product ) * factor ) )
{
    K_OBJECT( est_FermiKernel, ets_ScalarRelation )
    void fields( ebs_Fields& f ) override;
    float relation( const ets_FloatVec& vec1A, const ets_FloatVec& vec2A ) const override;
    float selfRelation( const ets_FloatVec& ) const override { return 1; }

private:
    float thresholdE = 0;
    float factorE = 1;
};
