#include "vde_ScaledImage.h"

#include "ebs_testing.h"
#include "vde_Detector.h"

#include <gmock/gmock.h>

using ebs_testing::raised;

TEST( vde_ScaledImage, ShowsTheSourceAtAnyScale )
{
    const auto valueAt = []( float xA, float yA ) { return 40 + 2 * xA + 3 * yA; };
    vde_ScaledImage scaled;
    scaled.source.size( 40, 30 );
    for( int32 y = 0; y < 30; ++y )
        for( int32 x = 0; x < 40; ++x )
            scaled.source.row( y )[x] = uint8( valueAt( float( x ), float( y ) ) );
    vde_ScaledImage::Settings settings = { 0.2f, -1, 1.3f, 2, 1, 128, 10, 10 };
    EXPECT_THAT( raised( [&] { scaled.start( settings, vde_Detector::record() ); } ),
                 testing::HasSubstr( "minScaleE == 0.200000 < 1.0 is not allowed" ) );

    settings.enlarges = true;
    scaled.start( settings, vde_Detector::record() );
    EXPECT_EQ( scaled.image().width(), 204 );
    float last = 0;
    do
    {
        last = scaled.scale();
        for( const auto& place : { ets_Int2DVec( 3, 2 ), { 9, 7 }, { 11, 9 } } )
        {
            // Halving moves the middle of a pixel.
            const float shift = last > 2 ? 0.5f : 0;
            const ets_Float3DVec at = scaled.sourceUls( place.x, place.y );
            EXPECT_NEAR( scaled.image().row( place.y )[place.x], valueAt( at.x + shift, at.y + shift ), 1.5f ) << last;
        }
    } while( scaled.next() );
    EXPECT_GT( last, 2 );
}
