#pragma once

#include "ebs_Names.h"
#include "eim_Image.h"

class ets_IntPolygon;

// Where the grey level that a background fades to is taken from.
enum eim_PixelAvgType : int32
{
    PixelAvgBackground, // behind the corners of the polygon
    PixelAvgNodes       // at its corners
};
const ebs_Names& ebs_names( eim_PixelAvgType );
ebs_String eim_string( eim_PixelAvgType typeA );

// Fades what lies outside a region of an image, so that it tells recognisers less. The region is a polygon, the image
// without a margin, or a rectangle without one.
class eim_BackgrSuppr : public ebs_Object
{
    K_OBJECT( eim_BackgrSuppr )
    virtual int32 backgrSupprType() const = 0;
    virtual double toneDecFactor() const;
    virtual void toneDecFactor( double factorA );

    virtual void suppress( eim_Image& imageA, const ets_IntPolygon& polygonA ) const = 0;
    virtual void suppress( eim_Image& imageA, int32 widthA ) const = 0;
    virtual void suppress( eim_Image& imageA, const ets_IntRect& rectA, int32 widthA ) const = 0;

    // The same into another image, or into the source itself.
    void suppress( const eim_Image& srcImageA, const ets_IntPolygon& polygonA, eim_Image& dstImageA ) const;
    void suppress( const eim_Image& srcImageA, int32 widthA, eim_Image& dstImageA ) const;
    void suppress( const eim_Image& srcImageA, const ets_IntRect& rectA, int32 widthA, eim_Image& dstImageA ) const;
};
