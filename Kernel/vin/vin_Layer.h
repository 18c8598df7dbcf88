#pragma once

#include "ebs_Fields.h"
#include "vin_Int8Net.h"
#include "vin_Net.h"

// Whether there are so many weight images with so many pixels at least.
template<class Image>
bool vin_hold( const ert_TmplArr<Image>& weightsA, int64 countA, double pixelsA )
{
    const auto isLarge = [=]( const Image& imageA ) { return imageA.size() >= pixelsA; };
    return weightsA.size() >= countA && std::all_of( weightsA.begin(), weightsA.begin() + countA, isLarge );
}

// A layer of either kind of network. What both kinds have in common is in its settings, a struct with fields() and
//
//     const vin_ImageSize& fArea() const;    // as stored: larger, perhaps, than what the layer goes over
//     const vin_ImageSize& rArea() const;
//     vin_ImageSize reads() const;           // that
//     vin_ImageSize writes() const;
template<class NetT, class SettingsT>
class vin_Layer : public NetT
{
public:
    using Net = NetT;
    using Image = typename Net::Image;
    using Settings = SettingsT;
    using Net::operator=;
    using Net::fwdMap;

    vin_Layer() = default;
    explicit vin_Layer( const Settings& settingsA ) : settingsE( settingsA ) {}
    const vin_ImageSize& fArea() const override { return settingsE.fArea(); }
    const vin_ImageSize& rArea() const override { return settingsE.rArea(); }

protected:
    // The stored form of a layer that has nothing but its settings.
    void settingsFields( ebs_Fields& f )
    {
        f.version( this->classId(), 100 );
        f.block( [&] { settingsE.fields( f ); } );
    }

    // Errors unless the images, and the weights, hold what the layer goes over.
    void checkAreas( const vin_Offset& fOffA, const vin_Offset& rOffA, const Image& fImgA, const Image& rImgA ) const
    {
        checkContains( fImgA, fOffA, settingsE.reads() );
        checkContains( rImgA, rOffA, settingsE.writes() );
    }
    void checkContains( const Image& imageA, const vin_Offset& offsetA, const vin_ImageSize& areaA ) const
    {
        if( !imageA.fits( offsetA, areaA ) )
            imageA.checkContains( offsetA, areaA, signature().text() );
    }
    void checkWeights( const ert_TmplArr<Image>& weightsA, int64 countA, double pixelsA ) const
    {
        if( !vin_hold( weightsA, countA, pixelsA ) )
            refuseWeights( countA, pixelsA );
    }
    [[noreturn]] void refuseWeights( int64 countA, double pixelsA ) const
    {
        ert_raiseError( "%s:\n%lli weight images of %.0f pixels required", signature().text(), countA, pixelsA );
    }

    Settings settingsE;

private:
    ebs_String signature() const
    {
        const char* const image = Image::record().name();
        const bool hasStack = std::is_base_of_v<vin_Int8Net, Net>;
        return ebs_String( "void %s::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const %s& fImgA, %s& "
                           "rImgA%s ) const",
                           this->classId().name(), image, image, hasStack ? ", ebs_ObjectStack& stackA" : "" );
    }
};

// An area that is computed from stored numbers; what is too large for any image stays so.
inline vin_ImageSize vin_area( double wA, double hA )
{
    return { ebs_toInt32( std::max( wA, 0.0 ) ), ebs_toInt32( std::max( hA, 0.0 ) ) };
}

// A sum of products as an 8-bit number whose exponent is larger by the shift. Halves are rounded up.
inline int8 vin_requantize( int32 sumA, int64 shiftA )
{
    if( shiftA > 31 )
        return 0;
    const int64 result = shiftA > 0 ? ( sumA >> shiftA ) + ( sumA >> ( shiftA - 1 ) & 1 )
                                    : int64( sumA ) << std::min<int64>( -shiftA, 8 ); // more leaves only 0 in range
    return int8( std::clamp<int64>( result, -128, 127 ) );
}
