#pragma once

#include "ebs_IntArr.h"
#include "egc_TemplateInfo.h"
#include "evc_CueCollection.h"

class ebs_ShortArr;
class egc_APhCompactCueArr;
class egc_APhHomCueArr;

// The same for jets that are kept as codes of so many bits.
struct egc_ReducedInfo : egc_TemplateInfo
{
    bool isSound( int64 wordCountA ) const; // all codes are in so many words

    int16 absBits = 14; // 1 to 14
    int16 phsBits = 16; // 1 to 16
};

// The smallest form in which the jets of a face are kept: as codes without gaps, one for each element, whose magnitude
// and phase are rounded to as few bits as the array is set up for. It cannot show single jets; egc_APhCompactCueArr can
// take them over.
class egc_APhReducedCueArr : public evc_CueCollection
{
    K_OBJECT( egc_APhReducedCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    void import( const egc_APhCompactCueArr& arrA ); // the sizes of the codes stay
    void import( const egc_APhHomCueArr& arrA );

    const egc_TemplateInfo& info() const { return infoE; }
    int32 count() const override { return infoE.cues; }
    const evc_Cue& cue( int32 indexA ) const override; // not implemented

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override;

    // The elements as egc_APhCompactCueArr has them.
    void extractCues( int16* arrA, int32 arrSizeA ) const;
    void expand( ebs_ShortArr& arrA ) const;
    // Those of a template, which must be sound: else functionA has failed.
    static egc_TemplateInfo expand( const evc_Words& templateA, const char* functionA, ebs_ShortArr& arrA );

protected:
    bool convert( const ebs_Object& objectA );

private:
    evc_Words codes() const;

    egc_ReducedInfo infoE;
    ebs_IntArr dataE;
};

// Decodes so many elements. The codes begin in the lowest bit of the first word; the phase stands above the magnitude.
void egc_APhReducedCueArr_extractCues( const evc_Words& codesA, int32 countA, int32 absBitsA, int32 phsBitsA,
                                       int16* dstArrA, int32 dstArrSizeA );
