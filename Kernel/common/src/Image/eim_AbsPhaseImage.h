#pragma once

#include "ebs_Complex.h"
#include "eim_TypedImage.h"

// Complex values as magnitude and phase. Other numbers count by their magnitude, with phase 0.
class eim_AbsPhaseImage : public eim_TypedImage<ebs_AbsPhase>
{
    K_OBJECT( eim_AbsPhaseImage, eim_Image )
    void fields( ebs_Fields& f ) override;

    eim_Image& operator*=( const eim_Image& imageA ) override;
    void mirrorX() override { mirrorColumns(); }
    void mirrorY() override { mirrorRows(); }

protected:
    bool convert( const ebs_Object& objectA ) { return convertImage( objectA ); }
};
