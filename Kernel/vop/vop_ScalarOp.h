#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectRef.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"

// What models make of a raw score: a confidence or a decision.

// From min out to max out, bent like an S about the place where factor * x + offset is 0.
class vop_LogitSclOp : public ets_ScalarOperator
{
    K_OBJECT( vop_LogitSclOp, ets_ScalarOperator )
    vop_LogitSclOp( float factorA = 1, float offsetA = 0, float minOutA = 0, float maxOutA = 1 )
        : factorE( factorA ), offsetE( offsetA ), minOutE( minOutA ), maxOutE( maxOutA )
    {
    }
    void fields( ebs_Fields& f ) override;
    float map( float valA ) const override;

private:
    float factorE;
    float offsetE;
    float minOutE;
    float maxOutE;
};

// Straight lines between points; constant beyond the first and the last one.
class vop_LinInterpSclOp : public ets_ScalarOperator
{
    K_OBJECT( vop_LinInterpSclOp, ets_ScalarOperator )
    void fields( ebs_Fields& f ) override;
    float map( float valA ) const override;

private:
    void readPairs( esm_InStream& inA );
    void checkConsistency() const;

    ebs_FloatArr keysE; // ascending
    ebs_FloatArr valuesE;
};

// Whether a value lies from min up to, but without, max; or whether it doesn't.
class vop_RangeFlagOp : public ets_FlagOperator
{
    K_OBJECT( vop_RangeFlagOp, ets_FlagOperator )
    void fields( ebs_Fields& f ) override;
    bool map( float valA ) const override { return ( minE <= valA && valA < maxE ) == insideE; }

private:
    float minE = 0;
    float maxE = 0;
    bool insideE = true;
};

// Whether a value lies above a threshold; or whether it doesn't.
class vop_ThrFlagOp : public ets_FlagOperator
{
    K_OBJECT( vop_ThrFlagOp, ets_FlagOperator )
    void fields( ebs_Fields& f ) override;
    bool map( float valA ) const override { return ( valA > thrE ) == aboveE; }

private:
    float thrE = 0;
    bool aboveE = true;
};

// A weighted sum.
class vop_LinSclMap : public ets_ScalarMap
{
    K_OBJECT( vop_LinSclMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& vecA ) const override;

private:
    ets_FloatVec vecE;
    float offsE = 0;
};

// A map whose result an operator changes, if there is one.
class vop_SclMapSclOpChnSclMap : public ets_ScalarMap
{
    K_OBJECT( vop_SclMapSclOpChnSclMap, ets_ScalarMap )
    void fields( ebs_Fields& f ) override;
    float map( const ets_FloatVec& vecA ) const override;

private:
    ebs_ObjectRef sclMapE;
    ebs_ObjectRef sclOpE;
};
