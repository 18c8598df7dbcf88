#pragma once

#include "ert_TmplArr.h"

#include <algorithm>

// What the arrays of numbers have in common. Among equal elements the first one counts, and only an array that is not
// empty has a smallest and a largest one.
template<class Type>
class ebs_NumberArr : public ert_TmplArr<Type>
{
public:
    void fill( Type valueA ) { std::fill( this->begin(), this->end(), valueA ); }
    void replace( Type oldA, Type newA ) { std::replace( this->begin(), this->end(), oldA, newA ); }

    int32 count( Type valueA ) const { return int32( std::count( this->begin(), this->end(), valueA ) ); }
    int32 countGreater( Type valueA ) const
    {
        return int32( std::count_if( this->begin(), this->end(), [=]( Type other ) { return other > valueA; } ) );
    }
    int32 countLess( Type valueA ) const
    {
        return int32( std::count_if( this->begin(), this->end(), [=]( Type other ) { return other < valueA; } ) );
    }

    int32 index( Type valueA ) const // the size when there is none
    {
        return int32( std::find( this->begin(), this->end(), valueA ) - this->begin() );
    }
    bool contains( Type valueA ) const { return index( valueA ) < this->size(); }

    int32 minIndex() const { return int32( std::min_element( this->begin(), this->end() ) - this->begin() ); }
    int32 maxIndex() const { return int32( std::max_element( this->begin(), this->end() ) - this->begin() ); }
    Type min() const { return ( *this )[minIndex()]; }
    Type max() const { return ( *this )[maxIndex()]; }

    bool isEqual( const ebs_NumberArr& otherA ) const
    {
        return std::equal( this->begin(), this->end(), otherA.begin(), otherA.end() );
    }

protected:
    // Takes the elements of another array, each as convertA() gives it.
    template<class Source, class Convert>
    void convertEach( const Source& sourceA, const Convert& convertA )
    {
        this->size( sourceA.size() );
        std::transform( sourceA.begin(), sourceA.end(), this->begin(), convertA );
    }
};
