#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ets_Float2DVecArr.h"

// A bank of Gabor wavelets. Each has a wave vector k in radians per pixel, in a frame whose y axis points up, and an
// envelope whose standard deviation is sigma / |k| pixels; the kernel ends where precision tells. Jets have an element
// for each wavelet, in the order of the bank.
class egc_GaborParam : public ebs_Object
{
    K_OBJECT( egc_GaborParam )
    bool operator==( const ebs_Object& objectA ) const override;     // to a ten-thousandth
    virtual bool isCompatible( const egc_GaborParam& paramA ) const; // the same, whatever the precision
    void fields( ebs_Fields& f ) override;
    void free() override;

    // On each level so many directions over half a turn. Wave vectors are as long as maximumA on the first level, and
    // from level to level factorA times as long.
    void init( int32 levelsA, int32 directionsA, double maximumA, double factorA, double sigmaA, double precisionA );

    // Any wave vectors.
    void size( int32 sizeA );
    void set( int32 indexA, const ets_Float2DVec& kA, float sigmaA, float precisionA );

    int32 size() const { return kArrE.size(); }
    const ets_Float2DVecArr& kArr() const { return kArrE; }
    const ebs_FloatArr& sigmaArr() const { return sigmaArrE; }
    const ebs_FloatArr& precisionArr() const { return precisionArrE; }
    const ebs_FloatArr& kAbsArr() const { return kAbsArrE; } // the lengths of the wave vectors

    bool isGenerated() const { return isGeneratedE; } // by the six values, which are 0 otherwise
    int32 levels() const { return levelsE; }
    int32 directions() const { return directionsE; }
    float maximum() const { return maximumE; }
    float factor() const { return factorE; }
    float sigma() const { return sigmaE; }
    float precision() const { return precisionE; }

    // What is left of the bank without its finest levels, and without its coarsest ones. It must be sorted: the wave
    // vectors never grow.
    bool isSorted() const { return isSortedE; }
    int32 highLevelBeginIndex( int32 skipHighLevelsA ) const;
    int32 lowLevelEndIndex( int32 skipHighLevelsA ) const;
    int32 levelBegin( int32 indexA ) const { return levelBeginArrE[indexA]; } // where the level of a wavelet begins

private:
    void forgetValues();
    void measure( int32 firstA );
    bool neverGrows() const;

    ets_Float2DVecArr kArrE;
    ebs_FloatArr sigmaArrE;
    ebs_FloatArr precisionArrE;
    bool isGeneratedE = false;
    bool isSortedE = false;
    int32 levelsE = 0;
    int32 directionsE = 0;
    float maximumE = 0;
    float factorE = 0;
    float sigmaE = 0;
    float precisionE = 0;
    ebs_FloatArr kAbsArrE;
    ebs_IntArr levelBeginArrE;
};
