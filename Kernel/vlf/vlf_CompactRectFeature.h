#pragma once

#include "vlf_Cascade.h"

// A pattern of light and dark rectangles. How strongly it shows, in 16 steps, tells its activity from a table.
struct vlf_CompactRectData
{
    static constexpr int64 leastBytes = 28;
    void fields( ebs_Fields& f );
    bool inside( int32 patchWidthA, int32 patchHeightA ) const;
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const;
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    void negate(); // for the negative of the pattern
    int32 value( const vlf_Patch& patchA, int32 normaliserA ) const;

    vde_CellGrid grid;
    uint8 type = 0; // see vde_CellPattern
    uint8 actShift = 0;
    uint16 argWeight = 0;
    int8 actArr[16] = {};
    int32 argOffset = 0;
};

// The cascade of the detectors and classifiers: integers but for one normalisation a patch and one sum a stage.
class vlf_CompactRectFeature : public vlf_Cascade<vlf_CompactRectData>
{
    K_OBJECT( vlf_CompactRectFeature, vlf_Cascade )
    void fields( ebs_Fields& f ) override;
    float activity( const vlf_Patch& patchA ) const override;
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override;
    int32 evaluate( const vlf_Patch& patchA, float invDevA, vlf_Opinion& opinionA ) const override;

private:
    float variance( const vlf_Patch& patchA ) const;
    int32 evaluateNormalised( const vlf_Patch& patchA, int32 normaliserA, vlf_Opinion& opinionA ) const;

    float invAreaE = 0;
    float groundVarianceE = 0;
};
