#pragma once

#include "egc_APhCompactCueArr.h"
#include "evc_Relator.h"

#include <vector>

// Compares the jets of two faces one by one, as objects or as templates, in integers alone. A collection of either
// stands for the best of its members.
class egc_APhCompactCueArrRelator : public evc_Relator
{
    K_OBJECT( egc_APhCompactCueArrRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    bool acceptsCue1( const evc_Cue& cueA ) const override;
    bool acceptsCue2( const evc_Cue& cueA ) const override { return acceptsCue1( cueA ); }

    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;

protected:
    bool convert( const ebs_Object& objectA ); // takes the threshold of an egc_DispCueArrThrRelator

private:
    struct Wave // a wave vector, 4096 being a radian per pixel; the y axis points down
    {
        int32 x;
        int32 y;
    };
    struct Work
    {
        egc_TemplateInfo bank; // of the waves
        std::vector<Wave> waves;
        egc_APhCompactCueArr arr1, arr2;
    };
    const Wave* waves( const egc_TemplateInfo& bankA ) const;
    static int32 dispSim( const int16* jet1A, const int16* jet2A, const egc_TemplateInfo& bankA, const Wave* wavesA );
    float compare( const egc_APhCompactCueArr& arr1A, const egc_APhCompactCueArr& arr2A ) const;
    float compare( const egc_APhCompactCueArr& arr1A, const evc_Words& template2A ) const;

    float thresholdE = 0;    // jets that are less alike count as 0
    bool useDispSimE = true; // compares jets as egc_phaseDisp() does, else by their magnitudes alone
    ebs_Cache<Work> workE;
};
