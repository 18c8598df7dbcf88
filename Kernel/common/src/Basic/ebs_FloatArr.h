#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_AbsPhaseArr;
class ebs_ComplexArr;
class ebs_DoubleArr;
class ebs_IntArr;

class ebs_FloatArr : public ebs_NumberArr<float>, public ebs_Object
{
    K_OBJECT( ebs_FloatArr )
    ebs_FloatArr() = default;
    explicit ebs_FloatArr( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void import( const ebs_DoubleArr& arrA );
    void import( const ebs_ComplexArr& arrA ); // the magnitudes
    void import( const ebs_AbsPhaseArr& arrA );

    using ebs_NumberArr<float>::append;
    void append( const ebs_FloatArr& arrA );
    bool nearlyEqual( const ebs_FloatArr& otherA ) const; // ebs_floatEqual() for each element

    float sum() const; // added in double precision
    float mean() const { return sum() / float( size() ); }
    float quantile( float qA ) const; // qA from 0, the smallest element, to 1, the largest

    // As those of ebs_IntArr.
    void sort() { sort( *this, 0 ); }
    void sort( const ebs_FloatArr& srcA, int32 orderA );
    ebs_IntArr sortIndex( const ebs_FloatArr& srcA, int32 orderA );
};
