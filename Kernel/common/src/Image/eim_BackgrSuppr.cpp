/*
 * Gives background suppressors the parts that do not depend on the method of fading. The forms
 * with a target image copy the source and then call the virtual form that works in place, which a
 * derived class supplies. The tone factor raises an error unless a derived class overrides it.
 */
#include "eim_BackgrSuppr.h"

const ebs_Names& ebs_names( eim_PixelAvgType )
{
    // Built once, at the first call. The argument of the function only picks the overload.
    static const ebs_Names names(
        "ebs_String& operator<<( ebs_String& stringA, eim_PixelAvgType pixelAvgTypeA ): undefined pixel average type",
        "const ebs_String& operator>>( const ebs_String& stringA, eim_PixelAvgType& pixelAvgTypeA ): could not parse "
        "'%s'",
        { { PixelAvgBackground, "PixelAvgBackground" }, { PixelAvgNodes, "PixelAvgNodes" } } );
    return names;
}

ebs_String eim_string( eim_PixelAvgType typeA )
{
    return ebs_names( typeA ).name( typeA );
}

double eim_BackgrSuppr::toneDecFactor() const
{
    ert_raiseNotImplementedError( "double eim_BackgrSuppr::toneDecFactor(): not implemented" );
}

void eim_BackgrSuppr::toneDecFactor( double )
{
    ert_raiseNotImplementedError( "void eim_BackgrSuppr::toneDecFactor( double ): not implemented" );
}

void eim_BackgrSuppr::suppress( const eim_Image& srcImageA, const ets_IntPolygon& polygonA, eim_Image& dstImageA ) const
{
    // The copy comes first because the virtual form overwrites what it is given. If both are one
    // image, it is assigned to itself and then faded in place.
    dstImageA = srcImageA;
    suppress( dstImageA, polygonA );
}

void eim_BackgrSuppr::suppress( const eim_Image& srcImageA, int32 widthA, eim_Image& dstImageA ) const
{
    dstImageA = srcImageA;
    suppress( dstImageA, widthA );
}

void eim_BackgrSuppr::suppress( const eim_Image& srcImageA, const ets_IntRect& rectA, int32 widthA,
                                eim_Image& dstImageA ) const
{
    dstImageA = srcImageA;
    suppress( dstImageA, rectA, widthA );
}
