/*
 * Checks that a stereo pair acts as one image when it is made, added to, read and assigned, and
 * that unequal halves and images of another kind are refused. The steps share one pair, so their
 * order matters.
 */
#include "eim_StereoImage.h"

#include "eim_lib.h"
#include "eim_testing.h"

using namespace eim_testing;
using ebs_testing::raised;
using testing::ElementsAre;
using testing::HasSubstr;

using eim_StereoImageTest = ebs_testing::Library<eim_init>;

TEST_F( eim_StereoImageTest, PairsActAsOne )
{
    EXPECT_EQ( eim_StereoImage( eim_ImageType( 513 ) ).type(), 513 );
    EXPECT_EQ( eim_StereoImage( eim_BYTE_IMAGE ).type(), 513 );
    EXPECT_EQ( eim_StereoImage( eim_STEREO_IMAGE ).width(), 0 );
    eim_StereoImage pair;
    pair.size( 2, 1 );
    pair.left() = imageOf<eim_ByteImage>( 2, { 1, 2 } );
    pair.right() = imageOf<eim_ByteImage>( 2, { 3, 4 } );
    pair += imageOf<eim_ByteImage>( 2, { 10, 10 } );
    // The single image went to both halves, while a pair is added half by half: left 1 becomes 11,
    // then 22, and right 4 becomes 14, then 28.
    pair += pair;
    pair = *&pair;
    EXPECT_THAT( eim_ByteImage( pair.left() ), ElementsAre( 22, 24 ) );
    EXPECT_THAT( eim_ByteImage( pair.right() ), ElementsAre( 26, 28 ) );

    const auto text = []( const char* right )
    { return std::string( "eim_StereoImage 1.00 eim_IntImage 1.00 width = 2 height = 1 1 2 " ) + right; };
    ebs_testing::read( pair, text( "eim_IntImage 1.00 width = 2 height = 1 5 6" ) );
    EXPECT_EQ( pair.type(), 522 );

    // Made for bytes, this pair converts the integers and stays 513; the copy constructed below
    // starts without a type and so takes over 522.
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
