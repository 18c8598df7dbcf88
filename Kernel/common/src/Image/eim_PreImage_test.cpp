/*
 * Checks that real images can be assigned or built from a pre-image, with and without chrominance,
 * and that an unsupported target is refused.
 */
#include "eim_PreImage.h"

#include "eim_FloatImage.h"
#include "eim_lib.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"

using ebs_testing::raised;
using testing::HasSubstr;

using eim_PreImageTest = ebs_testing::Library<eim_init>;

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
        // Neutral in u and 72 above the neutral 128 in v, so that red changes and blue does not.
        imageA.fill( { 128, 200 } );
    }

private:
    bool hasColorE;
};

TEST_F( eim_PreImageTest, PreImagesBecomeImages )
{
    for( const bool hasColor : { false, true } )
    {
        eim_SegmLCByteImage planes;
        // The cast selects the assignment from a general object, which is the path under test.
        static_cast<ebs_Object&>( planes ) = PreImage( hasColor );
        EXPECT_EQ( planes.log2SizeRatio(), 0 );
        EXPECT_EQ( planes.uvAt( 2, 1 ).v, hasColor ? 200 : 128 );
        // Without the extra parentheses this line would declare a function.
        const eim_RGBByteImage colors( ( PreImage( hasColor ) ) );
        EXPECT_EQ( colors[5].b, 100 );
        // Index 5 is the last of the 3 x 2 pixels. The 72 in v raises red by 82, a factor of about
        // 1.14.
        EXPECT_EQ( colors[5].r, hasColor ? 182 : 100 );
    }
    eim_ByteImage bytes;
    static_cast<ebs_Object&>( bytes ) = PreImage( false );
    EXPECT_EQ( bytes[5], 100 );
    eim_FloatImage floats;
    EXPECT_THAT( raised( [&] { PreImage( true ).getImage( floats ); } ),
                 HasSubstr( "cannot convert to image eim_FloatImage" ) );
}
