/*
 * Checks that the lower levels of a pyramid keep in step with level 0 through assignment, a change
 * of the number of levels and copying. One helper recomputes levels 1 and 2 from the level above
 * each and compares them as grey images, so grey and colour pictures go through the same check.
 * The last cases cover what a pyramid refuses: a float image as its source, and being written.
 */
#include "eim_PyramidalImage.h"

#include "eim_FloatImage.h"
#include "eim_lib.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::HasSubstr;

using eim_PyramidalImageTest = ebs_testing::Library<eim_init>;

TEST_F( eim_PyramidalImageTest, PyramidsFollowTheirFirstLevel )
{
    eim_PyramidalImage pyramid;
    pyramid.setLevels( 3 );
    const auto expectHalved = [&]( const eim_ByteImage& expected )
    {
        // The argument gives the sizes alone: 101 by 86 must lead to 50 by 43 and then to 25 by
        // 21, odd last pixels dropped.
        for( int32 i = 1; i < 3; ++i )
        {
            eim_ByteImage half( expected.width() >> i, expected.height() >> i );
            const eim_ByteImage above( pyramid.level( i - 1 ) );
            for( int32 y = 0; y < half.height(); ++y )
                for( int32 x = 0; x < half.width(); ++x )
                    half.row( y )[x] =
                        uint8( ( above.row( 2 * y )[2 * x] + above.row( 2 * y )[2 * x + 1] +
                                 above.row( 2 * y + 1 )[2 * x] + above.row( 2 * y + 1 )[2 * x + 1] + 2 ) /
                               4 );
            EXPECT_TRUE( eim_ByteImage( pyramid.level( i ) ) == half ) << i;
        }
    };
    static_cast<eim_Image&>( pyramid ) = picture( 64, 64 );
    expectHalved( picture( 64, 64 ) );
    pyramid.setLevels( 2 );
    static_cast<eim_Image&>( pyramid ) = picture( 101, 86 ); // rows behind the last whole strip count too
    // The third level is asked for after the picture came in, so setLevels() has to fill it from
    // what is there.
    pyramid.setLevels( 3 );
    expectHalved( picture( 101, 86 ) );
    pyramid += pyramid;
    EXPECT_EQ( eim_ByteImage( pyramid.level( 0 ) )[1], 74 );
    EXPECT_EQ( pyramid.type(), 257 );

    const eim_PyramidalImage copy = pyramid;
    static_cast<eim_Image&>( pyramid ) = eim_RGBByteImage( picture( 9, 6 ) );
    EXPECT_TRUE( ebs_as<eim_RGBByteImage>( &pyramid.level( 2 ) ) );
    expectHalved( picture( 9, 6 ) );
    EXPECT_EQ( copy.width(), 101 );
    static_cast<eim_Image&>( pyramid ) = eim_SegmLCByteImage( picture( 9, 6 ) );
    // This kind of picture is sized differently: 9 columns end at 3, where 9 >> 2 would be 2.
    EXPECT_EQ( pyramid.level( 2 ).width(), 3 );

    EXPECT_THAT( raised( [&] { static_cast<eim_Image&>( pyramid ) = eim_FloatImage(); } ),
                 HasSubstr( "instance of baseImageL 'eim_FloatImage' is not handled" ) );
    EXPECT_THAT( raised( [&] { ebs_testing::written( copy ); } ),
                 HasSubstr( "write(esm_OutStream& outA) not yet implemented" ) );
}
