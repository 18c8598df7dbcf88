#pragma once

#include "vfv_Gabor.h"
#include "vfv_PairFvc.h"

// Describes a face by the magnitudes of Gabor wavelets.
class vfv_AdvancedFvc : public vfv_PairFvc
{
    K_OBJECT( vfv_AdvancedFvc, vfv_CueModelFvc )
    void fields( ebs_Fields& f ) override;

protected:
    void sample( const vfv_CueInfo& infoA, const eim_ByteImage& faceA, const vfv_HeadFit& fitA,
                 ets_FloatVec& vecA ) const override;

private:
    vfv_Gabor gaborE;
};
