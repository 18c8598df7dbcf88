#include "vpf_FourierFeature.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

void vpf_FourierFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "fac arr =      ", facArr );
    f( "thr arr =      ", thrArr );
    f( "act arr =      ", actArr );
    patchFields( f );
    f( "tbl size =     ", tblSize );
    const int64 count = int64( patchWidthE ) * ( patchHeightE / 2 );
    f.check( patchWidthE == patchHeightE && facArr.size() == count && thrArr.size() == count &&
                 double( count ) * tblSize == actArr.size() && ( tblSize > 0 || count == 0 ),
             "the arrays of the feature do not fit together" );
}

static float meanOf( const eim_FloatImage& imageA )
{
    float sum = 0;
    for( const float value : imageA )
        sum += value;
    return sum / float( imageA.size() );
}

static void normalize( eim_FloatImage& imageA )
{
    const float mean = meanOf( imageA );
    double squares = 0;
    for( const float value : imageA )
        squares += double( value - mean ) * ( value - mean );
    const double deviation = std::sqrt( squares / imageA.size() );
    for( float& value : imageA )
        value = deviation > 1e-4 ? float( ( value - mean ) / deviation ) : 0; // fading leaves rounding errors
}

float vpf_FourierFeature::activity( const uint8* patchA, int32 imageWidthA, float, float ) const
{
    if( patchWidthE == 0 )
        return 0;
    auto& [fft, patch] = *workE;
    patch.size( patchWidthE, patchHeightE );
    for( int32 y = 0; y < patchHeightE; ++y )
        std::copy_n( patchA + int64( y ) * imageWidthA, patchWidthE, patch.row( y ) );
    egc_softWindow( patch );
    normalize( patch );
    fft.forward( patch, patch );

    float activity = 0;
    for( int32 i = 0; i < facArr.size(); ++i )
        activity += actArr[i * tblSize + vpf_bin( facArr[i] * patch[i] - thrArr[i], tblSize )];
    return activity;
}
