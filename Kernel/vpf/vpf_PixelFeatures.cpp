#include "vpf_PixelFeatures.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

static const char* const misfit = "the arrays of the feature do not fit together";

int32 vpf_bin( float valueA, int32 sizeA )
{
    return std::max( std::min( int32( int16( ebs_round( valueA ) ) ), sizeA - 1 ), 0 );
}

void vpf_PixelFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "thr arr = ", thrArr );
    f( "wgt arr = ", wgtArr );
    patchFields( f );
    f.check( thrArr.size() == pixelCount() && wgtArr.size() == pixelCount(), misfit );
}

float vpf_PixelFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const
{
    float sum = 0;
    for( int32 y = 0, i = 0; y < patchHeightE; ++y )
        for( int32 x = 0; x < patchWidthE; ++x, ++i )
            sum +=
                ( float( patchA[int64( y ) * imageWidthA + x] ) - avgA ) * invDevA > thrArr[i] ? wgtArr[i] : -wgtArr[i];
    return sum;
}

void vpf_NdpFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "h size =       ", hSize );
    f( "thr =          ", thr );
    f( "fac =          ", fac );
    patchFields( f );
    f( "wgt arr =      ", wgtArr );
    f.check( ( hSize > 0 || pixelCount() == 0 ) && double( pixelCount() ) * hSize == wgtArr.size(), misfit );
}

float vpf_NdpFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const
{
    float sum = 0;
    const float* weights = wgtArr.data();
    for( int32 y = 0; y < patchHeightE; ++y )
        for( int32 x = 0; x < patchWidthE; ++x, weights += hSize )
        {
            const float value = ( float( patchA[int64( y ) * imageWidthA + x] ) - avgA ) * invDevA;
            sum += weights[vpf_bin( ( value - thr ) * fac, hSize )];
        }
    return sum;
}

void vpf_LogisticFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "data =         ", data );
    f( "ffc =          ", ffc );
    f( "sum =          ", sum );
    f( "thr =          ", thr );
    patchFields( f );
    f( "post fac =     ", postFac );
    f.check( data.size() == pixelCount(), misfit );
}

float vpf_LogisticFeature::activity( const uint8* patchA, int32 imageWidthA, float avgA, float invDevA ) const
{
    uint32 dot = 0;
    for( int32 y = 0, i = 0; y < patchHeightE; ++y )
        for( int32 x = 0; x < patchWidthE; ++x, ++i )
            dot += patchA[int64( y ) * imageWidthA + x] * data[i];
    const double match = double( dot ) * ffc - double( avgA * sum );
    return float( ebs_tanhHalf( float( match * invDevA ) - thr ) * postFac );
}

void vpf_GlpFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ptc arr =      ", ptcArr );
    f( "idx arr =      ", idxArr );
    f( "fac arr =      ", facArr );
    f( "thr arr =      ", thrArr );
    f( "act arr =      ", actArr );
    f( "width =        ", width );
    f( "height =       ", height );
    patchFields( f );
    f( "tbl size =     ", tblSize );
    if( !f.reading() )
        return;
    const int32 count = idxArr.size();
    const bool hasSizes = width >= 0 && height >= 0 && facArr.size() == count && thrArr.size() == count &&
                          double( count ) * tblSize == actArr.size() && ( tblSize > 0 || count == 0 ) &&
                          double( count ) * width * height == ptcArr.size();
    const auto isWithin = [this]( int16 indexA )
    {
        return patchWidthE > 0 && indexA >= 0 && indexA % patchWidthE + int64( width ) <= patchWidthE &&
               indexA / patchWidthE + int64( height ) <= patchHeightE;
    };
    f.check( hasSizes && std::all_of( idxArr.begin(), idxArr.end(), isWithin ), misfit );
}

float vpf_GlpFeature::activity( const uint8* patchA, int32 imageWidthA, float, float ) const
{
    const int64 pixels = int64( width ) * height;
    float activity = 0;
    for( int32 i = 0; i < idxArr.size(); ++i )
    {
        const uint8* const part = patchA + int64( idxArr[i] / patchWidthE ) * imageWidthA + idxArr[i] % patchWidthE;
        const uint8* const pattern = ptcArr.data() + i * pixels;
        int64 sumP = 0, sumQ = 0, sumPP = 0, sumQQ = 0, sumPQ = 0;
        for( int32 y = 0; y < height; ++y )
            for( int32 x = 0; x < width; ++x )
            {
                const int32 p = part[int64( y ) * imageWidthA + x], q = pattern[y * width + x];
                sumP += p;
                sumQ += q;
                sumPP += p * p;
                sumQQ += q * q;
                sumPQ += p * q;
            }
        const float spread = float( pixels * sumQQ - sumQ * sumQ ) * float( pixels * sumPP - sumP * sumP );
        const float root = float( std::sqrt( double( spread ) ) );
        // Both products are rounded first: the tables of models were made with that.
        const float correlation = root > 0 ? ( float( pixels * sumPQ ) - float( sumP * sumQ ) ) / root : 0;
        activity += actArr[i * tblSize + vpf_bin( correlation * facArr[i] - thrArr[i], tblSize )];
    }
    return activity;
}
