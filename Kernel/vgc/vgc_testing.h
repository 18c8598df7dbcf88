/*
 * Supplies a patch feature, a gender feature and a binary classifier so simple that a test can
 * work out their results by hand. They form a small library of their own, which has to be
 * registered before tests can create them by class.
 */
#pragma once

#include "ebs_Fields.h"
#include "ebs_testLibrary.h"
#include "eim_SegmLCByteImage.h"
#include "vcl_BinClassifier.h"
#include "vfr_faceTesting.h"
#include "vgc_GenderFeature.h"
#include "vgc_lib.h"
#include "vpf_Feature.h"

// Parts of classifiers for tests; exb_initLib() starts their library.

// How much brighter the upper half of the patch is.
class exb_Contrast : public vpf_Feature
{
    K_OBJECT( exb_Contrast, vpf_Feature )
    void fields( ebs_Fields& ) override {}
    int32 patchWidth() const override { return 24; }
    int32 patchHeight() const override { return 24; }
    using vpf_Feature::activity;
    float activity( const uint8* patchA, int32 imageWidthA, float, float ) const override
    {
        // At most 255 * 288 = 73440 in size, far within 32 bits.
        int32 sum = 0;
        // Rows lie imageWidthA apart, so the patch can be part of a wider image.
        for( int32 y = 0; y < 24; ++y )
            for( int32 x = 0; x < 24; ++x )
                sum += ( y < 12 ? 1 : -1 ) * patchA[y * imageWidthA + x];
        // Each half has 12 * 24 pixels, so this is the difference of their means: 200 above and 50
        // below give 150.
        return float( sum ) / ( 12 * 24 );
    }
};

// Always of the same opinion.
class exb_Opinion : public vgc_GenderFeature
{
    K_OBJECT( exb_Opinion )
    void fields( ebs_Fields& f ) override { f( "value = ", valueE ); }
    float evaluate( const eim_ByteImage&, const egp_SpatialGraph& ) const override { return valueE; }

private:
    float valueE = 0;
};

// Finds 0.8 of its attribute, or of a colour picture 0.9.
class exb_Attribute : public vcl_BinClassifier
{
    K_OBJECT( exb_Attribute, vcl_BinClassifier )
    void fields( ebs_Fields& ) override {}
    const char* classTag() const override { return ""; }
    float process( const eim_Image& imageA, const egp_SpatialGraph& ) const override
    {
        // The two values let a test see which kind of image was passed on.
        return ebs_as<eim_SegmLCByteImage>( &imageA ) ? 0.9f : 0.8f;
    }
};

#define EXB_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exb_Contrast, vpf_Feature )                                                                            \
    K_CLASS( 2, exb_Opinion, ebs_Object )                                                                              \
    K_CLASS( 3, exb_Attribute, vcl_BinClassifier )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

inline void exb_initLib()
{
    // Comes first, since the classes registered next derive from those of other libraries.
    vgc_initLib();
    exb_registerLib();
}
