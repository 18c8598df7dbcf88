#pragma once

#include "ebs_ObjectStack.h"
#include "vin_Stack.h"

// A network of 8-bit numbers: one layer or a stack of them. As a vin_Net it keeps nothing between calls. Its scratch
// objects come from a stack of the caller, who saves allocations by keeping that.
class vin_Int8Net : public ebs_Object
{
    K_OBJECT( vin_Int8Net )
    using Image = vin_Int8Image;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vin_Int8Net>( &objectA ); }

    virtual const vin_ImageSize& fArea() const = 0; // what it reads
    virtual const vin_ImageSize& rArea() const = 0; // what it writes

    // As that of vin_Net. It also sets the exponent of the result.
    virtual void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                         vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const;
    void fwdMap( const vin_Int8Image& fImgA, vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const
    {
        fwdMap( {}, {}, fImgA, rImgA, stackA );
    }
    virtual float activity( const vin_Int8Image& fImgA ) const; // the first result
};

class vin_Int8NetStack : public vin_Stack<vin_Int8Net>
{
    K_OBJECT( vin_Int8NetStack, vin_Int8Net )
    vin_Int8NetStack() = default;
    explicit vin_Int8NetStack( const ebs_ObjectArr& layerArrA ) { layerArrE = layerArrA; }
    void fields( ebs_Fields& f ) override;
    using vin_Int8Net::fwdMap;
    void fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA, vin_Int8Image& rImgA,
                 ebs_ObjectStack& stackA ) const override;
};
