#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_AbsPhaseArr;
class ebs_ComplexArr;
class ebs_DoubleArr;
class ebs_FloatArr;
class ebs_Int64Arr;

// Orders are those of ebs_SortOrder: 0 ascending, 1 descending; any other leaves the array unsorted. An array may be
// its own source.
class ebs_IntArr : public ebs_NumberArr<int32>, public ebs_Object
{
    K_OBJECT( ebs_IntArr )
    ebs_IntArr() = default;
    explicit ebs_IntArr( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void import( const ebs_Int64Arr& arrA ); // the low 32 bits
    void import( const ebs_FloatArr& arrA ); // toward zero
    void import( const ebs_DoubleArr& arrA );
    void import( const ebs_ByteArr& arrA );
    void import( const ebs_ComplexArr& arrA ); // the magnitudes
    void import( const ebs_AbsPhaseArr& arrA );

    int32 sum() const;

    void fillIndex( int32 orderA = 0 );            // the indexes of the elements
    void range( int32 firstA, int32 lastA );       // all numbers from the one to the other, up or down
    ebs_IntArr indexGreater( int32 valueA ) const; // where those elements are
    ebs_IntArr indexLess( int32 valueA ) const;
    ebs_IntArr indexGreaterEqual( int32 valueA ) const;
    void select( const ebs_IntArr& srcA, const ebs_IntArr& indexArrA );
    void subArr( const ebs_IntArr& srcA, int32 startA, int32 sizeA ); // as far as the source goes
    ebs_IntArr intersection( const ebs_IntArr& otherA ) const;        // the elements that the other one has too

    void sort() { sort( *this, 0 ); }
    void sort( const ebs_IntArr& srcA, int32 orderA );
    ebs_IntArr sortIndex( const ebs_IntArr& srcA, int32 orderA ); // sorts and tells where the elements were

    // The position in a sorted array: of the last such element, or where it would belong. The second form reads the
    // array in the order of the indexes.
    int32 sortedIndex( int32 valueA ) const;
    int32 sortedIndex( int32 valueA, const ebs_IntArr& indexArrA ) const;

protected:
    bool convert( const ebs_Object& objectA );
};
