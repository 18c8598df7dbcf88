/*
 * Computes each result value as the sum of products of the front area with a weight image of its
 * own. Both layers check areas and weights before they write, then walk through the results row by
 * row and take the weight images in the same order. The 8-bit layer adds up integers and brings
 * each sum to the exponent of the result at the end. It can be read from data or made from a layer
 * of floats by convertToInt8().
 */
#include "vin_FullLayer.h"

#include "ebs_DotProduct.h"

void vin_FullSettings::fields( ebs_Fields& f )
{
    f( "f area =           ", front );
    f( "r area =           ", result );
}

void vin_FullLayer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            settingsE.fields( f );
            f( "weight image arr = ", weightImageArrE );
            f( "grad image arr =   ", gradImageArrE );
            f( "r exp =            ", rExpE );
        } );
}

void vin_FullLayer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Image& fImgA,
                            vin_Image& rImgA ) const
{
    const vin_ImageSize& area = settingsE.result;
    checkContains( rImgA, rOffA, area );
    checkWeights( weightImageArrE, int64( area.w ) * area.h, 0 );
    // Here each weight image brings its own size, so each is checked against the input.
    for( int32 i = 0; i < area.w * area.h; ++i )
        checkContains( fImgA, fOffA, { weightImageArrE[i].width(), weightImageArrE[i].height() } );

    const vin_Image* weights = weightImageArrE.begin();
    for( int32 y = 0; y < area.h; ++y )
        for( int32 x = 0; x < area.w; ++x )
            rImgA.row( rOffA.y + y )[rOffA.x + x] = fImgA.correlate( fOffA, *weights++ );
}

// The new layer gets quantized weights and the exponent but no gradients; this one stays
// unchanged.
ebs_ObjectRef vin_FullLayer::convertToInt8() const
{
    return ebs_ObjectRef( vin_FullInt8Layer( settingsE, weightImageArrE, rExpE ) );
}

vin_FullInt8Layer::vin_FullInt8Layer( const vin_FullSettings& settingsA, const vin_ImageArr& weightImageArrA,
                                      int32 rExpA )
    : vin_Layer( settingsA ), rExpE( rExpA )
{
    weightImageArrE.quantize( weightImageArrA );
}

void vin_FullInt8Layer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "r exp =            ", rExpE );
            settingsE.fields( f );
            f( "weight image arr = ", weightImageArrE );
        } );
}

void vin_FullInt8Layer::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                                vin_Int8Image& rImgA, ebs_ObjectStack& ) const
{
    const vin_ImageSize &front = settingsE.front, &area = settingsE.result;
    checkAreas( fOffA, rOffA, fImgA, rImgA );
    checkWeights( weightImageArrE, int64( area.w ) * area.h, double( front.w ) * front.h );

    rImgA.exp( rExpE );
    const vin_Int8Image* weights = weightImageArrE.begin();
    for( int32 y = 0; y < area.h; ++y )
        for( int32 x = 0; x < area.w; ++x, ++weights )
        {
            // A product of two 8-bit numbers is at most 16384 in size, so 32 bits hold the sum of
            // 131071 of them.
            int32 sum = 0;
            // Image rows start at the offset, while weights follow one another without gaps,
            // front.w to a row.
            for( int32 j = 0; j < front.h; ++j )
                sum += ebs_dotProduct( fImgA.row( fOffA.y + j ) + fOffA.x, weights->pixelPtr( j * front.w ), front.w );
            // Exponents of factors add up. With -7 for both and -11 for the result the shift is 3,
            // so a sum of 100 stands for 12.5 steps. 64 bits are needed as the difference can
            // leave the range of int32.
            const int64 shift = int64( rExpE ) - fImgA.exp() - weights->exp();
            rImgA.row( rOffA.y + y )[rOffA.x + x] = vin_requantize( sum, shift );
        }
}
