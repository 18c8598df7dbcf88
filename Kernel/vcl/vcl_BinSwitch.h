#pragma once

#include "ebs_ObjectRef.h"
#include "vcl_Switch.h"

// 1 when a classifier reaches the decision value, or when another switch is in that state; otherwise 0.
class vcl_BinSwitch : public vcl_Switch
{
    K_OBJECT( vcl_BinSwitch, vcl_Switch )
    void fields( ebs_Fields& f ) override;
    int32 stateCount() const override { return 2; }
    using vcl_Switch::process;
    int32 process( const egp_SpatialGraph& graphA ) const override;
    int32 process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    int32 isDecided( int32 stateA ) const;
    [[noreturn]] void refuse( const char* signatureA ) const;

    ebs_ObjectRef processorE; // a vcl_BinClassifier, which needs the image, or a vcl_Switch
    float decisionE = 0;
};
