#pragma once

#include "ert_TmplArr.h"
#include "ets_Float2DVec.h"

// The points start + t * direction.
struct ets_Line
{
    ets_Line() = default;
    ets_Line( const ets_Double2DVec& startA, const ets_Double2DVec& directionA )
        : start( startA ), direction( directionA )
    {
    }
    void set( const ets_Double2DVec& startA, const ets_Double2DVec& directionA ) { *this = { startA, directionA }; }
    double intersectParam( const ets_Line& otherA ) const; // t where they meet; the largest float when parallel
    void fields( ebs_Fields& f );

    ets_Double2DVec start;
    ets_Double2DVec direction;
};

using ets_LineArr = ert_TmplArr<ets_Line>;
