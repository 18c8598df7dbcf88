#pragma once

#include "vin_Int8Net.h"
#include "vin_Net.h"
#include "vlf_Feature.h"

// A network in place of a cascade. It counts as one stage. Without a network every patch passes. Net is the kind that
// the class works with.
template<class Net>
class vin_NetFeature : public vlf_Feature
{
public:
    using vlf_Feature::operator=;
    void free() override { netE.release(); }
    int32 stages() const override { return 1; }
    int32 activeStages() const override { return 1; }
    using vlf_Feature::activeStages;
    const vlf_Specs& specs() const override { return specsE; }
    void specs( const vlf_Specs& specsA ) override { specsE = specsA; }
    int32 patchWidth() const override { return patchWidthE; }
    int32 patchHeight() const override { return patchHeightE; }
    void checkIntegrity() const override;
    float activity( const vlf_Patch& patchA ) const override;
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override;
    void roll( float angleA ) override;
    void mirror( float angleA ) override;

protected:
    void netFields( ebs_Fields& f );

    ebs_ObjectRef netE;

private:
    float netActivity( const vlf_Patch& patchA, const char* functionA ) const;
    void normalize( const vlf_Patch& patchA, vin_Image& sampleA ) const;
    void normalize( const vlf_Patch& patchA, vin_Int8Image& sampleA ) const;

    int32 patchWidthE = 0;
    int32 patchHeightE = 0;
    float groundVarianceE = 0;
    float minVarianceE = 0; // 8-bit networks have none
    vlf_Specs specsE;
    float factorE = 1;
    float rejThrE = 0;
    bool normalizeVarianceE = false;
    bool classicConfidenceE = true; // how far the activity is above the threshold; else see vin_confidence()
};

class vin_Feature : public vin_NetFeature<vin_Net>
{
    K_OBJECT( vin_Feature, vlf_Feature )
    void fields( ebs_Fields& f ) override { netFields( f ); }
};

// Data may hold a network of floats, which it converts.
class vin_Int8Feature : public vin_NetFeature<vin_Int8Net>
{
    K_OBJECT( vin_Int8Feature, vlf_Feature )
    void fields( ebs_Fields& f ) override;
};
