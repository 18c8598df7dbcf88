/*
 * Declares an array of doubles that is an object as well, so that it can be stored through
 * fields() and filled from other typed arrays.
 */
#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

// Declarations are enough here, since the imports take references; the .cpp file includes the
// headers.
class ebs_AbsPhaseArr;
class ebs_ByteArr;
class ebs_ComplexArr;
class ebs_FloatArr;
class ebs_IntArr;

class ebs_DoubleArr : public ebs_NumberArr<double>, public ebs_Object
{
    K_OBJECT( ebs_DoubleArr )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void import( const ebs_IntArr& arrA );
    void import( const ebs_ByteArr& arrA );
    void import( const ebs_FloatArr& arrA );
    void import( const ebs_ComplexArr& arrA ); // the magnitudes
    void import( const ebs_AbsPhaseArr& arrA );

    double sum() const;
    bool nearlyEqual( const ebs_DoubleArr& otherA ) const; // ebs_doubleEqual() for each element

protected:
    bool convert( const ebs_Object& objectA );
};
