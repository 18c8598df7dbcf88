#pragma once

#include "eim_FloatImage.h"
#include "eim_ImageTrafo.h"
#include "ets_FloatVec.h"

// Weighs each pixel of a float image with its neighbours, first along the rows, then along the columns. What lies
// beyond the border counts as 0; a kernel longer than the image gives 0 everywhere.
class eim_Sep2DConvolution : public eim_ImageTrafo
{
    K_OBJECT( eim_Sep2DConvolution, eim_ImageTrafo )
    bool operator==( const ebs_Object& objectA ) const override; // not implemented
    void fields( ebs_Fields& f ) override;
    void free() override;
    bool isSupported( const ebs_ClassId& inClassIdA, const ebs_ClassId& outClassIdA ) const override;
    using eim_ImageTrafo::process;
    void process( const eim_Image& inImageA, eim_Image& outImageA ) const override;

private:
    ets_FloatVec xKernelE;
    ets_FloatVec yKernelE;
    ebs_Cache<eim_FloatImage> rowsE; // the first result
};
