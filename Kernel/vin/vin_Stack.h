#pragma once

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"
#include "vin_Image.h"

// Layers of a kind of network, applied one after the other.
template<class Net>
class vin_Stack : public Net
{
public:
    using Image = typename Net::Image;
    using Net::operator=;

    const vin_ImageSize& fArea() const override
    {
        checkLayers( "fArea" );
        return layer( 0 ).fArea();
    }
    const vin_ImageSize& rArea() const override
    {
        checkLayers( "rArea" );
        return layer( layerArrE.size() - 1 ).rArea();
    }
    void free() override { layerArrE.free(); }

protected:
    const Net& layer( int32 indexA ) const { return layerArrE[indexA].template object<Net>(); }

    // Runs all layers. What one leaves for the next is in either of two images, in turn. Scratch is what the layers
    // take beside their images.
    template<class... Scratch>
    void pass( const vin_Offset& fOffA, const vin_Offset& rOffA, const Image& fImgA, Image& rImgA, Image& evenA,
               Image& oddA, Scratch&... scratchA ) const
    {
        const int32 last = layerArrE.size() - 1;
        const Image* in = &fImgA;
        for( int32 i = 0; i <= last; ++i )
        {
            Image& out = i == last ? rImgA : i % 2 ? oddA : evenA;
            if( i < last )
            {
                out.size( layer( i ).rArea() );
                std::fill( out.begin(), out.end(), 0 ); // a layer may write less than its area
            }
            layer( i ).fwdMap( i ? vin_Offset() : fOffA, i < last ? vin_Offset() : rOffA, *in, out, scratchA... );
            in = &out;
        }
    }

    ebs_ObjectArr layerArrE;

private:
    void checkLayers( const char* functionA ) const
    {
        if( !layerArrE.size() )
            ert_raiseError(
                "%s:\nnetwork is empty",
                ebs_String( "const vin_ImageSize& %s::%s() const", this->classId().name(), functionA ).text() );
    }
};
