#pragma once

#include "ebs_String.h"
#include "ets_ScalarMap.h"

// A function of x as text, such as "max( 0, 2*x - 1 )": + - * / ( ) PI abs sin cos tan asin acos atan exp log sqrt pow
// min max. Products group from the right: a / b / c is a / ( b / c ).
class vop_ScriptSclOp : public ets_ScalarOperator
{
    K_OBJECT( vop_ScriptSclOp, ets_ScalarOperator )
    vop_ScriptSclOp() = default;
    explicit vop_ScriptSclOp( const ebs_String& stringA ) : stringE( stringA ) {}
    void fields( ebs_Fields& f ) override;
    void free() override { stringE.clear(); }
    float map( float valA ) const override;

private:
    ebs_String stringE;
};
