/*
 * Drives images that are made of others: pyramids, stereo pairs and pre-images that hand out their
 * pixels on request. The tests fill them from small pictures or from text, then convert the parts
 * back to byte images to compare them. Type numbers are sums of kind and element, such as 512 + 1
 * = 513 for a pair of byte images. Where the source is another kind of image, the assignment goes
 * through a base reference.
 */
#include "egr_Graphics.h"
#include "eim_FloatImage.h"
#include "eim_lib.h"
#include "eim_PreImage.h"
#include "eim_PyramidalImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_StereoImage.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_CompoundImages = ebs_testing::Library<eim_init>;

TEST_F( eim_CompoundImages, PyramidsFollowTheirFirstLevel )
{
    eim_PyramidalImage pyramid;
    pyramid.setLevels( 3 );
    // Takes only the size from expected. The pixels are worked out from the level above, not from
    // level 0, as rounding adds up from step to step.
    const auto expectHalved = [&]( const eim_ByteImage& expected )
    {
        for( int32 i = 1; i < 3; ++i )
        {
            // Shifting drops odd columns and rows: 101 x 86 gives 50 x 43 and then 25 x 21.
            eim_ByteImage half( expected.width() >> i, expected.height() >> i );
            const eim_ByteImage above( pyramid.level( i - 1 ) );
            // The 2 rounds the mean to the nearest value: a sum of 5 gives 7 / 4 = 1, a sum of 6
            // gives 8 / 4 = 2.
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
    // The third level is added after the pixels came in, so setLevels has to fill it from the
    // second.
    pyramid.setLevels( 3 );
    expectHalved( picture( 101, 86 ) );
    pyramid += pyramid;
    EXPECT_EQ( eim_ByteImage( pyramid.level( 0 ) )[1], 74 );
    EXPECT_EQ( pyramid.type(), 257 );

    const eim_PyramidalImage copy = pyramid;
    // The copy has to keep its 101 columns while the original takes on another size and element
    // type.
    static_cast<eim_Image&>( pyramid ) = eim_RGBByteImage( picture( 9, 6 ) );
    EXPECT_TRUE( ebs_as<eim_RGBByteImage>( &pyramid.level( 2 ) ) );
    expectHalved( picture( 9, 6 ) );
    EXPECT_EQ( copy.width(), 101 );
    // 9 columns leave 3 at level 2 here, where bytes and RGB have 9 >> 2 = 2.
    static_cast<eim_Image&>( pyramid ) = eim_SegmLCByteImage( picture( 9, 6 ) );
    EXPECT_EQ( pyramid.level( 2 ).width(), 3 );

    EXPECT_THAT( raised( [&] { static_cast<eim_Image&>( pyramid ) = eim_FloatImage(); } ),
                 HasSubstr( "instance of baseImageL 'eim_FloatImage' is not handled" ) );
    EXPECT_THAT( raised( [&] { ebs_testing::written( copy ); } ),
                 HasSubstr( "write(esm_OutStream& outA) not yet implemented" ) );
}

TEST_F( eim_CompoundImages, PairsActAsOne )
{
    EXPECT_EQ( eim_StereoImage( eim_ImageType( 513 ) ).type(), 513 );
    EXPECT_EQ( eim_StereoImage( eim_BYTE_IMAGE ).type(), 513 );
    EXPECT_EQ( eim_StereoImage( eim_STEREO_IMAGE ).width(), 0 );
    eim_StereoImage pair;
    pair.size( 2, 1 );
    pair.left() = imageOf<eim_ByteImage>( 2, { 1, 2 } );
    pair.right() = imageOf<eim_ByteImage>( 2, { 3, 4 } );
    // A plain image is added to both sides, giving 11, 12 and 13, 14. Adding the pair to itself
    // then doubles them.
    pair += imageOf<eim_ByteImage>( 2, { 10, 10 } );
    pair += pair;
    pair = *&pair;
    EXPECT_THAT( eim_ByteImage( pair.left() ), ElementsAre( 22, 24 ) );
    EXPECT_THAT( eim_ByteImage( pair.right() ), ElementsAre( 26, 28 ) );

    const auto text = []( const char* right )
    { return std::string( "eim_StereoImage 1.00 eim_IntImage 1.00 width = 2 height = 1 1 2 " ) + right; };
    ebs_testing::read( pair, text( "eim_IntImage 1.00 width = 2 height = 1 5 6" ) );
    EXPECT_EQ( pair.type(), 522 );

    // Assignment keeps the element type of the target and converts the pixels, while the copy
    // constructor takes over 522, which is 512 + 10 for int images.
    eim_StereoImage bytes( eim_BYTE_IMAGE );
    bytes = pair;
    EXPECT_EQ( bytes.type(), 513 );
    EXPECT_THAT( eim_ByteImage( bytes.right() ), ElementsAre( 5, 6 ) );
    EXPECT_EQ( eim_StereoImage( pair ).type(), 522 );
    EXPECT_THAT( raised( [&] { ebs_testing::read( pair, text( "eim_IntImage 1.00 width = 1 height = 1 5" ) ); } ),
                 HasSubstr( "left and right image have different settings " ) );
    EXPECT_THAT( raised( [&] { static_cast<eim_Image&>( pair ) = picture( 1, 1 ); } ),
                 HasSubstr( "cannot copy image of type 'ByteImage'into StereoImage" ) );
}

// Hands out one grey level, and a colour if it has one.
class PreImage : public eim_PreImage
{
public:
    explicit PreImage( bool hasColorA ) : hasColorE( hasColorA ) {}
    using eim_PreImage::operator=;
    int32 width() const override { return 3; }
    int32 height() const override { return 2; }
    bool hasByteImage() const override { return true; }
    void getByteImage( eim_ByteImage& imageA ) const override
    {
        imageA.size( 3, 2 );
        imageA.fill( 100 );
    }
    bool hasUVByteImage() const override { return hasColorE; }
    void getUVByteImage( eim_UVByteImage& imageA ) const override
    {
        imageA.size( 3, 2 );
        // u at 128 is neutral, so blue stays at 100. v lies 72 above that and lifts red by 82 to
        // 182.
        imageA.fill( { 128, 200 } );
    }

private:
    bool hasColorE;
};

TEST_F( eim_CompoundImages, PreImagesBecomeImages )
{
    for( const bool hasColor : { false, true } )
    {
        eim_SegmLCByteImage planes;
        static_cast<ebs_Object&>( planes ) = PreImage( hasColor );
        EXPECT_EQ( planes.log2SizeRatio(), 0 );
        EXPECT_EQ( planes.uvAt( 2, 1 ).v, hasColor ? 200 : 128 );
        // Without the extra parentheses this would declare a function with a parameter named
        // hasColor.
        const eim_RGBByteImage colors( ( PreImage( hasColor ) ) );
        EXPECT_EQ( colors[5].b, 100 );
        EXPECT_EQ( colors[5].r, hasColor ? 182 : 100 );
    }
    eim_ByteImage bytes;
    static_cast<ebs_Object&>( bytes ) = PreImage( false );
    EXPECT_EQ( bytes[5], 100 );
    eim_FloatImage floats;
    EXPECT_THAT( raised( [&] { PreImage( true ).getImage( floats ); } ),
                 HasSubstr( "cannot convert to image eim_FloatImage" ) );
}
