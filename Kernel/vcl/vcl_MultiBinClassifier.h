#pragma once

#include "ebs_ObjectArr.h"
#include "vcl_BinClassifier.h"

// Makes one value of those of several classifiers.
class vcl_MultiBinClassifier : public vcl_BinClassifier
{
    K_OBJECT( vcl_MultiBinClassifier, vcl_BinClassifier )
    void fields( ebs_Fields& f ) override;
    const char* classTag() const override { return classTagE.text(); }
    float process( const eim_Image& imageA, const egp_SpatialGraph& graphA ) const override;

private:
    ebs_ObjectArr classifierArrE; // data may hold modules around them
    ebs_ObjectRef scalarMapE;
    ebs_String classTagE;
};
