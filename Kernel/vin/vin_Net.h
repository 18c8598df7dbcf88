#pragma once

#include "ebs_ObjectRef.h"
#include "ets_VectorMap.h"
#include "vin_Stack.h"

// A network of floats: one layer or a stack of them. Networks keep nothing between calls, so threads may share them.
class vin_Net : public ets_VectorMap
{
    K_OBJECT( vin_Net, ets_VectorMap )
    using Image = vin_Image;

    virtual const vin_ImageSize& fArea() const = 0; // what it reads
    virtual const vin_ImageSize& rArea() const = 0; // what it writes

    // Reads the front area at an offset of one image and writes the result area at an offset of the other, which must
    // be large enough.
    virtual void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                         vin_Image& rImgA ) const = 0;
    void fwdMap( const vin_Image& fImgA, vin_Image& rImgA ) const { fwdMap( {}, {}, fImgA, rImgA ); }
    virtual float activity( const vin_Image& fImgA ) const; // the first result
    using ets_VectorMap::map;
    void map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const override;

    // Of the parameters; 0 and false when it has none.
    virtual float minWeight() const { return 0; }
    virtual float maxWeight() const { return 0; }
    virtual bool hasNaN() const { return false; }

    virtual ebs_ObjectRef convertToInt8() const; // a vin_Int8Net that does the same
};

class vin_NetStack : public vin_Stack<vin_Net>
{
    K_OBJECT( vin_NetStack, vin_Net )
    void fields( ebs_Fields& f ) override;
    using vin_Net::fwdMap;
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                 vin_Image& rImgA ) const override;
    float minWeight() const override;
    float maxWeight() const override;
    bool hasNaN() const override;
    ebs_ObjectRef convertToInt8() const override;
};
