#include "vop_Fourier32ImgVecMap.h"

#include "eim_testing.h"
#include "ets_FloatVec.h"
#include "vop_lib.h"

#include <complex>
#include <numeric>

using namespace ebs_testing;
using testing::HasSubstr;
using vop_Fourier32ImgVecMapTest = Library<vop_initLib>;

// Against the sums that define the transform.
TEST_F( vop_Fourier32ImgVecMapTest, IsExact )
{
    const eim_ByteImage picture = eim_testing::picture( 32, 32 );
    std::vector<double> faded;
    const double mean = std::accumulate( picture.begin(), picture.end(), 0.0 ) / 1024;
    for( int32 y = 0; y < 32; ++y )
        for( int32 x = 0; x < 32; ++x )
        {
            const double weight = 1 / ( 1 + std::exp( ( std::hypot( y - 16, x - 16 ) - 12 ) / 2 ) );
            faded.push_back( 256 * ( weight * picture.row( y )[x] + ( 1 - weight ) * mean - 128 ) );
        }
    const auto magnitude = [&]( int32 xA, int32 yA )
    {
        std::complex<double> sum;
        for( int32 i = 0; i < 1024; ++i )
            sum += faded[i] * std::polar( 1.0, -2 * M_PI * ( xA * ( i % 32 ) + yA * ( i / 32 ) ) / 32 );
        return std::abs( sum ) / 1024;
    };
    const ets_FloatVec spectrum = objectOf( "vop_Fourier32ImgVecMap 1.00 f min = 0 f max = 3.1415927 normalize = 0" )
                                      .object<eim_ImageVecMap>()
                                      .map( picture );
    int32 i = 0;
    for( int32 v = 16; v >= 1; --v )
        for( int32 u = 0; u < 32; ++u )
        {
            const double frequency = std::hypot( 16 - u, v );
            if( frequency >= 16 )
                continue;
            EXPECT_NEAR( spectrum[i++] / ( 4 * frequency ), magnitude( 16 - u, v ), 3 ) << u << " " << v;
        }
    EXPECT_EQ( spectrum.size(), i );
    EXPECT_EQ( vop_Fourier32ImgVecMap().eim_ImageVecMap::map( picture ).size(), 0 );
    EXPECT_THAT( raised( [] { vop_Fourier32ImgVecMap().eim_ImageVecMap::map( eim_ByteImage( 32, 31 ) ); } ),
                 HasSubstr( "size of imageA must be 32x32" ) );
}
