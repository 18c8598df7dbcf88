#pragma once

#include "ebs_Object.h"
#include "ert_TmplArr.h"

// A cue, by its position, and how similar it is.
struct vcr_IdxSim
{
    void fields( ebs_Fields& f );

    int32 index = -1;
    float sim = 0;
};

// What is similar to a cue; or, through the bounded operations, the best candidates, of which the last is the best.
class vcr_IdxSimArr : public ebs_Object, public ert_TmplArr<vcr_IdxSim>
{
    K_OBJECT( vcr_IdxSimArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vcr_IdxSimArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void reserve( int32 countA );
    int32 find( int32 indexA ) const; // the size when there is none
    vcr_IdxSim popLast();

    void insertBounded( const vcr_IdxSim& pairA, int32 limitA ); // which may drop the worst
    void updateBounded( const vcr_IdxSim& pairA, int32 limitA ); // only what is better than the worst

private:
    void rise( int32 positionA );
};
