#pragma once

#include "ebs_ClassId.h"
#include "ert_Error.h"
#include "ets_IntRect.h"

#include <algorithm>

// Moves a patch over a region of an image, row by row. It leaves out the last column and the last row where the patch
// would fit.
class vde_PatchWalk
{
public:
    void start( const ets_IntRect& imageA, int32 patchWidthA, int32 patchHeightA ) // the region is all of it
    {
        imageE = imageA;
        patchE = { patchWidthA, patchHeightA };
        setRegion( imageA );
    }
    void setRegion( const ets_IntRect& regionA ) // and goes to its start
    {
        regionE = regionA.intersect( imageE );
        goToStart();
    }

    void goToStart() { placeE = regionE.vecMin; }
    void goRight() { ++placeE.x; } // to the end of the row and beyond
    void setPlace( const ets_Int2DVec& placeA ) { placeE = placeA; }
    bool next( int32 stepA ) // false at the end
    {
        if( placeE.x + stepA < regionE.vecMax.x - patchE.x )
        {
            placeE.x += stepA;
            return true;
        }
        if( placeE.y + stepA >= regionE.vecMax.y - patchE.y )
            return false;
        placeE = { regionE.vecMin.x, placeE.y + stepA };
        return true;
    }
    // False where there is no place, which here may be in the last column. Messages name the class that asks.
    bool goTo( int32 xA, int32 yA, const ebs_ClassId& classIdA )
    {
        if( regionE.width() != imageE.width() || regionE.height() != imageE.height() )
            ert_raiseError( "void %s::goTo( int32 xA, int32 yA ) const:\nThis function may not be used when a (sub-) "
                            "scan region was specified",
                            classIdA.name() );
        if( xA < 0 || yA < 0 || xA > imageE.vecMax.x - patchE.x || yA >= imageE.vecMax.y - patchE.y )
            return false;
        placeE = { xA, yA };
        return true;
    }

    int32 columns() const { return std::max( regionE.width() - patchE.x, 0 ); } // of places
    int32 rows() const { return std::max( regionE.height() - patchE.y, 0 ); }
    int32 patchWidth() const { return patchE.x; }
    const ets_IntRect& region() const { return regionE; }
    const ets_Int2DVec& place() const { return placeE; } // of the patch's upper left corner

private:
    ets_IntRect imageE;
    ets_IntRect regionE;
    ets_Int2DVec patchE;
    ets_Int2DVec placeE;
};
