#pragma once

#include "egc_JetCue.h"
#include "evc_CueCollection.h"

// Jets of one bank of wavelets, say those at the landmarks of a face, in one block of memory.
template<class Cue>
class egc_HomCueArr : public evc_CueCollection
{
public:
    using evc_CueCollection::operator=;
    using Member = Cue;
    using Elements = typename Cue::Elements;
    using Element = typename Elements::value_type;

    void init( int64 countA, const egc_GaborParam& gaborParamA ); // the elements are not set
    void setCue( int32 indexA, const Cue& cueA );

    const egc_GaborParam& gaborParam() const { return gaborParamE; }
    int32 count() const override { return countE; }
    const Cue& cue( int32 indexA ) const override; // one object shows all jets in turn
    ebs_ObjectPtr createTrafo( int32 precisionA ) const override;

    const Elements& elements() const { return elementsE; } // of all jets, one behind the other
    const Element* jet( int32 indexA ) const { return elementsE.data() + int64( indexA ) * gaborParamE.size(); }
    Element* jet( int32 indexA ) { return elementsE.data() + int64( indexA ) * gaborParamE.size(); }

protected:
    void arrFields( ebs_Fields& f );
    void checkJet( int32 sizeA ) const; // that it may join the others

    egc_GaborParam gaborParamE;
    int32 countE = 0;
    Elements elementsE;

private:
    ebs_Cache<Cue> viewE;
};

class egc_APhHomCueArr : public egc_HomCueArr<egc_APhCue>
{
    K_OBJECT( egc_APhHomCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    void free() override;
    void attach( int32 countA, const ebs_AbsPhase* blockA ); // shows so many jets of the bank that somebody else keeps
};

class egc_AbsHomCueArr : public egc_HomCueArr<egc_AbsCue>
{
    K_OBJECT( egc_AbsHomCueArr, evc_CueCollection )
    void fields( ebs_Fields& f ) override;
    using egc_HomCueArr<egc_AbsCue>::setCue;
    void setCue( int32 indexA, const egc_APhCue& cueA ); // its magnitudes

protected:
    bool convert( const ebs_Object& objectA );
};
