#pragma once

#include "evc_Words.h"

class egc_GaborParam;
class evc_Cue;

// What a template tells of its jets: how many there are, and the values that generate their bank of wavelets.
struct egc_TemplateInfo
{
    egc_TemplateInfo() = default;
    egc_TemplateInfo( int32 cuesA, const egc_GaborParam& gaborParamA ); // fails when there are too many jets

    int32 jetSize() const { return levels * directions; }
    int64 elements() const { return int64( cues ) * jetSize(); } // of all jets; each is a magnitude and a phase
    bool isSound() const; // the numbers are such that elements() is right and an array can hold them

    // The maximum and the values below it, as they stand in templates.
    static constexpr int32 bankSize = 4;
    void exportBank( uint32* wordsA ) const;
    void importBank( const evc_Words& wordsA );

    int32 cues = 0;
    int32 levels = 0;
    int32 directions = 0;
    float maximum = 0;
    float factor = 0;
    float sigma = 0;
    float precision = 0;
};

// The first words of a template, which must fit in. Returns how many there are to be.
constexpr uint32 egc_templateVersion = 100;
int32 egc_beginTemplate( const evc_Cue& cueA, uint32* arrA, int32 arrSizeA );

// The template that begins there and must be whole. These fail in the name of a function.
evc_Words egc_template( const uint32* arrA, int32 arrSizeA, const char* functionA );
[[noreturn]] void egc_refuseClass( const evc_Words& templateA, const char* functionA );
