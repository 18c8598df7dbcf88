#pragma once

#include "ert_TmplArr.h"

// The pixels of an image, row by row from the top, without gaps.
template<class Type>
class eim_TmplImage : public ert_TmplArr<Type>
{
public:
    int32 width() const { return widthE; }
    int32 height() const { return heightE; }
    int32 size() const { return ert_TmplArr<Type>::size(); }

    // Values are neither kept nor set. A negative side leaves no pixels.
    void size( int32 widthA, int32 heightA )
    {
        const bool isValid = widthA >= 0 && heightA >= 0;
        const int32 count = this->checkedSize( isValid ? int64( widthA ) * heightA : 0 );
        widthE = heightE = 0; // so it stays when memory is short: the old pixels are gone then
        ert_TmplArr<Type>::size( count );
        widthE = isValid ? widthA : 0;
        heightE = isValid ? heightA : 0;
    }
    // Makes the image a view of pixels, as the array's borrow() does.
    void borrow( const Type* dataA, int32 widthA, int32 heightA )
    {
        ert_TmplArr<Type>::borrow( dataA, widthA * heightA );
        widthE = widthA;
        heightE = heightA;
    }
    void clear()
    {
        ert_TmplArr<Type>::clear();
        widthE = heightE = 0;
    }

    Type* row( int32 yA ) { return this->data() + int64( yA ) * widthE; }
    const Type* row( int32 yA ) const { return this->data() + int64( yA ) * widthE; }

    void mirrorColumns() { mirrorColumns( widthE ); }
    void mirrorColumns( int32 countA ) // the first ones; others stay
    {
        for( int32 y = 0; y < heightE; ++y )
            std::reverse( row( y ), row( y ) + countA );
    }
    void mirrorRows() { mirrorRows( heightE ); }
    void mirrorRows( int32 countA )
    {
        for( int32 y = 0; y < countA / 2; ++y )
            std::swap_ranges( row( y ), row( y ) + widthE, row( countA - 1 - y ) );
    }

private:
    int32 widthE = 0;
    int32 heightE = 0;
};
