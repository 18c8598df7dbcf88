#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ShortArr.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vde_Turn.h"
#include "vpf_Feature.h"

#include <vector>

// A rectangle within a patch, with the weight of its pixels.
struct vpf_Rect
{
    vde_PatchRect place() const { return { x, y, width, height }; }

    int32 x, y, width, height;
    float weight;
};

// A cascade of weak features, each of which is a weighted sum over rectangles. The sum picks a number from a table,
// and these add up: a stage rejects a patch whose sum is still below the stage's threshold. The activity of what passes
// is how far it was above the thresholds, on average; that of the rest is -1 / the stage's number.
class vpf_RectFeature : public vpf_PatchFeature
{
    K_OBJECT( vpf_RectFeature, vpf_Feature )
    vpf_RectFeature() = default;
    vpf_RectFeature( int32 patchWidthA, int32 patchHeightA, int32 tblSizeA ) : tblSizeE( tblSizeA )
    {
        patchSize( patchWidthA, patchHeightA );
    }
    void fields( ebs_Fields& f ) override;

    // Adds a weak feature. With the window's pixels scaled to a standard deviation of 1, the weighted sum minus thrA,
    // rounded, is the index into actsA. A stage ends here if it has a threshold; the last weak feature needs one,
    // unless there are no stages at all.
    static constexpr float NO_STAGE_END = -1e30f;
    void add( const std::vector<vpf_Rect>& rectsA, float thrA, const std::vector<float>& actsA,
              float stageThrA = NO_STAGE_END );

    bool hasStages() const { return rejArrE.size() > 0; }

    using vpf_Feature::activity;
    float activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const override;
    void activities( const uint32* iPatchA, int32 iWidthA, const float* invDevsA, int32 countA,
                     float* activitiesA ) const override;
    // On pixels, each threshold counts as soon as its weak feature is added, and the mean is taken over these.
    float activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const override;

    void rotateRight90() override { turn( vde_RIGHT ); }
    void rotateLeft90() override { turn( vde_LEFT ); }
    void mirrorX() override { turn( vde_MIRROR_X ); }
    void mirrorY() override { turn( vde_MIRROR_Y ); }

    // What its training told: false positives and false negatives among training and test samples.
    float prpTrnFpr = 1;
    float prpTrnFnr = 0;
    float prpTstFpr = 1;
    float prpTstFnr = 0;

private:
    friend class vpf_CompactRectFeature;

    // A run of weak features with a threshold at its end. The first rectangle is told for speed.
    struct Stage
    {
        int32 weakBegin, weakEnd, rectBegin;
        float thr;
    };
    // The cascade as it lies in a table of that width.
    struct Layout
    {
        int32 iWidth = -1;
        std::vector<int16> rows;    // of the corners in the patch, whatever the width
        std::vector<int32> corners; // four for each rectangle, as offsets
        std::vector<Stage> stages;
    };
    struct Patch
    {
        eim_ByteImage pixels;
        eim_IntImage sums;
    };

    bool isSound() const;
    static bool endsStage( float rejA ) { return rejA > -1e20; }
    vde_PatchRect rect( int32 indexA ) const;
    void setRect( int32 indexA, const vde_PatchRect& rectA );
    void turn( vde_Turn turnA );
    const Layout& layout( int32 iWidthA ) const;

    template<int32 count>
    void addStage( const Layout& layoutA, const Stage& stageA, const uint32* iPatchA, const float* invDevsA,
                   float* sumsA ) const;
    int32 blockActivities( const Layout& layoutA, const uint32* iPatchA, const float* invDevsA, int32 countA,
                           float* activitiesA ) const;
    float finish( const Layout& layoutA, size_t stageA, const uint32* iPatchA, float invDevA, float sumA,
                  float marginA ) const;

    int32 tblSizeE = 0;
    ebs_ShortArr idxArrE; // the corners of the rectangles: their places in the patch's own table of sums
    ebs_ShortArr cntArrE; // how many rectangles each weak feature has
    ebs_FloatArr wgtArrE; // one for each rectangle
    ebs_FloatArr thrArrE; // one for each weak feature
    ebs_FloatArr actArrE; // tblSizeE for each weak feature
    ebs_FloatArr rejArrE; // one for each weak feature, or none at all
    ebs_Cache<Layout> layoutE;
    ebs_Cache<Patch> patchE;
};
