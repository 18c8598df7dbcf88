#pragma once

#include "egc_JetCue.h"
#include "egc_SpcKernel.h"

#include <vector>

class eim_PyramidalImage;

// Jets at single points of a grey picture, which continues on its opposite side. There is one jet: the next call
// replaces it.
//
// Whoever asks again for the same points may give each a slot, numbered from 0. There the responses are kept as long as
// the point stays nearly where it was; init() forgets them, which is needed when the picture changes.
class egc_SpcTrafo : public ebs_Object
{
    K_OBJECT( egc_SpcTrafo )
    bool operator==( const ebs_Object& objectA ) const override; // for the same width
    void fields( ebs_Fields& f ) override;                       // there is no stored form
    void free() override;

    // For pyramids whose first image has that width, with maxShrinkA images behind it.
    void init( const egc_GaborParam& gaborParamA, int32 widthA, int32 maxShrinkA );
    const egc_GaborParam& gaborParam() const { return gaborParamE; }

    // At a whole pixel by some of the wavelets; the other elements are 0.
    const egc_APhCue& jet( int32 xA, int32 yA, const eim_PyramidalImage& imageA, int32 firstA, int32 countA,
                           int32 slotA = -1 ) const;
    // Between pixels the phases of the nearest one are moved on. Only the whole jet has length 1.
    const egc_APhCue& jetAt( float xA, float yA, const eim_PyramidalImage& imageA, int32 slotA = -1 ) const;
    const egc_APhCue& jetAt( float xA, float yA, const eim_PyramidalImage& imageA, int32 firstA, int32 countA,
                             int32 slotA = -1 ) const;

private:
    struct Response
    {
        ets_Int2DVec corner{ -1, -1 }; // of the pixels under the kernel; there are none yet
        ebs_Complex value;
    };
    struct Work
    {
        egc_APhCue jet;
        eim_ShortImage window;                    // the pixels under a kernel
        std::vector<std::vector<Response>> slots; // with a response for each wavelet
    };

    egc_APhCue& emptyJet() const;
    Response* responses( int32 slotA ) const; // that are kept there; nothing without a slot
    egc_APhCue& compute( int32 xA, int32 yA, const ets_Float2DVec& restA, const eim_PyramidalImage& imageA,
                         int32 firstA, int32 countA, int32 slotA ) const;

    int32 widthE = 0;
    egc_GaborParam gaborParamE;
    std::vector<egc_SpcKernel> kernelsE;
    ebs_Cache<Work> workE;
};
