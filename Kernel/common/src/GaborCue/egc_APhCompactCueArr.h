#pragma once

#include "ebs_ShortArr.h"
#include "egc_TemplateInfo.h"
#include "evc_CueCollection.h"

class egc_APhHomCueArr;
class egc_APhReducedCueArr;

// The jets of a face as integers, to be kept and compared as words. Each is as long as 1 and has for every wavelet its
// magnitude, 16384 being 1, and its phase, as in ebs_Phase. There are no single jets to show.
class egc_APhCompactCueArr : public evc_CueCollection
{
    K_OBJECT( egc_APhCompactCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    void init( int32 countA, const egc_GaborParam& gaborParamA ); // the jets are not set
    void setCue( int32 indexA, const evc_Cue& cueA );             // an egc_APhCue of that bank
    void import( const egc_APhHomCueArr& arrA );
    void import( const egc_APhReducedCueArr& arrA );

    const egc_TemplateInfo& info() const { return infoE; }
    const ebs_ShortArr& data() const { return dataE; }
    const int16* jet( int32 indexA ) const { return dataE.data() + int64( 2 * indexA ) * infoE.jetSize(); }
    int32 count() const override { return infoE.cues; }
    const evc_Cue& cue( int32 indexA ) const override; // not implemented

    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override; // also an egc_APhReducedCueArr

protected:
    bool convert( const ebs_Object& objectA );

private:
    egc_TemplateInfo infoE;
    ebs_ShortArr dataE;
};
