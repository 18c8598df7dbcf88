#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ets_Float2DVec.h"
#include "ets_IntRect.h"
#include "vbf_BitImage.h"
#include "vbf_Feature.h"
#include "vde_PatchWalk.h"

// Gives bit features the patches in small regions of an image. With a scale exponent, the image is halved so often, and
// once for each of the ways in which its pixels can be paired: the phases.
class vbf_LocalScanner : public ebs_Object
{
    K_OBJECT( vbf_LocalScanner )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vbf_LocalScanner>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void assign( const eim_ByteImage& imageA, const vbf_BitParam& bitParamA ) const; // starts with the first phase
    bool nextPhase() const;
    void setBitParam( const vbf_BitParam& bitParamA ) const;
    void setRegion( const ets_IntRect& regionA ) const; // in the image, as all positions; goes to its first place

    int32 places() const { return columns() * rows(); } // of a patch in the region; they have numbers, row by row
    bool next() const { return workE->walk.next( 1 ); } // false at the last one
    void goTo( int32 xA, int32 yA ) const;              // a place in the image of bits; fails outside the region
    void goToIndex( int32 placeA ) const;
    const uint32* patch() const { return workE->bits.patch( workE->walk ); }
    ets_Float2DVec position( int32 placeA ) const; // of the patch's upper left corner
    ets_Float2DVec halfPatch() const;              // from there to its middle

    int32 patchWidth = 24; // of bits
    int32 patchHeight = 24;
    int32 scaleExp = 0;

private:
    struct Work
    {
        eim_ByteImage image;
        eim_ByteImage halved;
        vbf_BitImage bits;
        vbf_BitParam bitParam;
        ets_Int2DVec phase;
        ets_IntRect asked;
        vde_PatchWalk walk; // over the bits
    };
    int32 columns() const;
    int32 rows() const;
    ets_Int2DVec place( int32 placeA ) const; // in the image of bits
    void createBitImage() const;
    void startPhase() const;

    ebs_State<Work> workE;
};

// What a search for a landmark has found so far. Features judge one after the other, and only what the first ones
// accept is left for the next.
class vbf_LocalScanInfo : public ebs_Object
{
    K_OBJECT( vbf_LocalScanInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vbf_LocalScanInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void reset() override;

    void add( int32 placeA, float activityA );               // by the first feature
    void set( int32 levelA, int32 indexA, float activityA ); // by a later one, for a place that is left
    void finish( int32 levelA, const vbf_LocalScanner& scannerA );
    float score() const; // above 0 when all accept it; otherwise the higher the later it was rejected

    ebs_IntArr idxArr; // the places that are left
    ebs_FloatArr actArr;
    int32 bestIdx = 0;
    float bestAct = -1;
    int32 bestLvl = 0; // of the feature that gave the best activity
    int32 levels = 0;
    ets_Float2DVec bestPos;            // the middle of the patch
    bool weightedBestPosition = false; // the mean of all that is left
};
