#pragma once

#include "ebs_Number.h"
#include "ets_FloatVec.h"
#include "evc_Cue.h"

// How the product of two feature vectors becomes their similarity, which steps from 0 to 1 at the center, the more
// steeply the greater the factor. Each cue brings its own, and they meet half-way.
struct evc_Fermi
{
    float center = 0;
    float factor = 20;

    void fields( ebs_Fields& f );
    evc_Fermi mean( const evc_Fermi& otherA ) const
    {
        return { ( center + otherA.center ) * 0.5f, ( factor + otherA.factor ) * 0.5f };
    }
    template<class Real>
    float sim( Real productA ) const
    {
        return fastFermi( float( ( productA - center ) * factor ) );
    }
};

// A feature vector.
class evc_FloatCue : public evc_Cue
{
    K_OBJECT( evc_FloatCue, evc_Cue )
    void fields( ebs_Fields& f ) override;
    void free() override { floatVec.free(); }

    int32 formatId() const override { return formatIdE; }
    void formatId( int32 idA ) { formatIdE = idA; }
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override; // a longer vector counts with its beginning, brought to length 1
    void vec( const evc_Cue& cueA, ets_FloatVec& vecA ) const override;

    ets_FloatVec floatVec;
    evc_Fermi fermi;

private:
    const evc_FloatCue& comparable( const evc_Cue& cueA, const char* functionA ) const;

    int32 formatIdE = 0;
};
