#pragma once

#include "vlf_Cascade.h"

// A pattern of 4 x 4 cells, each light or dark, which is normalised by itself.
struct vlf_CompactQuadData
{
    static constexpr int64 leastBytes = 46;
    void fields( ebs_Fields& f );
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const;
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    float value( const vlf_Patch& patchA, float minVarianceA ) const;

    vde_CellGrid grid;
    uint16 sig = 0; // a bit for each light cell, row by row
    vde_Quantiser quantiser;

private:
    void findCorners();
    int8 cornerWeightsE[25] = {}; // follow from the cells
};

class vlf_CompactQuadFeature : public vlf_Cascade<vlf_CompactQuadData>
{
    K_OBJECT( vlf_CompactQuadFeature, vlf_Cascade )
    void fields( ebs_Fields& f ) override;
    float activity( const vlf_Patch& patchA ) const override { return sumActive( patchA ); }
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override
    {
        return evaluateActive( patchA, opinionA );
    }
};

// A wave over a grid of cells, in any direction and phase, which is normalised by itself.
struct vlf_CompactWaveData
{
    static constexpr int64 leastBytes = 48;
    void fields( ebs_Fields& f );
    void checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const;
    void turn( vde_Turn turnA, int32 patchWidthA, int32 patchHeightA );
    float value( const vlf_Patch& patchA, float minVarianceA ) const;

    vde_CellGrid grid;
    int8 kx = 0; // steps of the phase from cell to cell, 256 a turn
    int8 ky = 0;
    uint8 gaussStart = 0; // the envelope over the cells; none when its step is 0
    uint8 gaussStep = 0;
    vde_Quantiser quantiser;
    int32 cols = 0; // that of the feature
};

class vlf_CompactWaveFeature : public vlf_Cascade<vlf_CompactWaveData>
{
    K_OBJECT( vlf_CompactWaveFeature, vlf_Cascade )
    void fields( ebs_Fields& f ) override;
    float activity( const vlf_Patch& patchA ) const override { return sumActive( patchA ); }
    using vlf_Feature::evaluate;
    int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const override
    {
        return evaluateActive( patchA, opinionA );
    }

private:
    int32 colsE = 0; // cells in a row and in a column of each record
};
