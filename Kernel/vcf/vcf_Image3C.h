#pragma once

#include "ebs_ByteArr.h"
#include "ebs_IntArr.h"
#include "ets_Float3DVec.h"
#include "ets_IntRect.h"
#include "vcf_Feature.h"

class eim_Image;
class eim_IntImage;

// A picture whose pixels are three bytes side by side, as coloured features look at it.
class vcf_Image3C : public ebs_Object
{
    K_OBJECT( vcf_Image3C )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcf_Image3C>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override;

    // Shows a part of a coloured picture at a scale, that is, in steps of so many of its pixels. Beyond the picture
    // there is a border: see eim_softenBorder(). The source is that picture, halved levelA times, from a place on; all
    // other positions are those of the picture itself. Returns where the first pixel lies, and the scale.
    ets_Float3DVec create( const eim_Image& sourceA, int32 levelA, int32 xA, int32 yA, const ets_IntRect& targetA,
                           float scaleA, int32 colorFormatA, float softeningA, ebs_IntArr& bufferA );
    void buildIntegrals( eim_IntImage& sumsA, eim_IntImage& squaresA ) const; // for a vcf_Patch

    int32 width = 0;
    int32 height = 0;
    ebs_ByteArr data;
    int32 colorFormat = vcf_NO_FORMAT;

protected:
    bool convert( const ebs_Object& objectA );

private:
    void size( int64 widthA, int64 heightA );
};
