#include "vin_Net.h"

#include "ets_FloatVec.h"
#include "vin_Int8Net.h"

#include <cfloat>

float vin_Net::activity( const vin_Image& fImgA ) const
{
    vin_Image result( rArea(), 0 );
    if( !result.size() )
        ert_raiseError( "%s:\nnetwork has no output", "float vin_Net::activity( const vin_Image& fImgA ) const" );
    fwdMap( fImgA, result );
    return result[0];
}

void vin_Net::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    vin_Image front, result( rArea(), 0 );
    front.refFromVec( fArea().w, fArea().h, inVecA );
    fwdMap( front, result );
    result.copyToVec( outVecA );
}

ebs_ObjectRef vin_Net::convertToInt8() const
{
    ert_raiseError( "%s:\nfunction is not available in %s", "ebs_ObjectRef vin_Net::convertToInt8() const",
                    classId().name() );
}

void vin_NetStack::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    const bool readsText = f.reading() && f.text();
    if( readsText )
        layerArrE.clear();
    f.block(
        [&]
        {
            if( readsText && !f.in().isNext( "layer arr" ) ) // old data list the layers alone
                layerArrE.append().read( f.in() );
            else
                f( "layer arr = ", layerArrE );
        } );
}

void vin_NetStack::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                           vin_Image& rImgA ) const
{
    vin_Image even, odd;
    pass( fOffA, rOffA, fImgA, rImgA, even, odd );
}

float vin_NetStack::minWeight() const
{
    float least = layerArrE.size() ? FLT_MAX : 0;
    for( int32 i = 0; i < layerArrE.size(); ++i )
        least = std::min( least, layer( i ).minWeight() );
    return least;
}

float vin_NetStack::maxWeight() const
{
    float greatest = layerArrE.size() ? -FLT_MAX : 0;
    for( int32 i = 0; i < layerArrE.size(); ++i )
        greatest = std::max( greatest, layer( i ).maxWeight() );
    return greatest;
}

bool vin_NetStack::hasNaN() const
{
    for( int32 i = 0; i < layerArrE.size(); ++i )
        if( layer( i ).hasNaN() )
            return true;
    return false;
}

ebs_ObjectRef vin_NetStack::convertToInt8() const
{
    ebs_ObjectArr layers;
    for( int32 i = 0; i < layerArrE.size(); ++i )
        layers.append() = layer( i ).convertToInt8();
    return ebs_ObjectRef( vin_Int8NetStack( layers ) );
}
