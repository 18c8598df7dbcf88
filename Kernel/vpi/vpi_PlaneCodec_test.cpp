/*
 * Checks the codec from its exact bytes up to whole pictures that are encoded and decoded again.
 * The helper plane gives the bytes before they are packed, which suits tests of format and size,
 * while restored goes through packing and back. Expected bytes are written out by hand, so a
 * change of format, step tables or prediction shows up here first. Other tests limit the loss,
 * compare quality inside and outside the ellipse, and feed in damaged bytes.
 */
#include "vpi_PlaneCodec.h"

#include "eim_testing.h"
#include "eim_UVByteImage.h"
#include "vpi_huffman.h"

using ebs_testing::arrOf;
using ebs_testing::raised;
using eim_testing::picture;
using testing::ElementsAre;
using testing::HasSubstr;

static eim_ByteImage flat( int32 widthA, int32 heightA, uint8 valueA )
{
    eim_ByteImage image( widthA, heightA );
    image.fill( valueA );
    return image;
}

// Waves, as smooth as faces are.
static eim_ByteImage waves( int32 widthA, int32 heightA )
{
    const auto grey = []( int32 xA, int32 yA )
    { return 128 + 90 * std::sin( 0.11 * xA + 0.05 * yA ) * std::cos( 0.13 * yA ); };
    return picture( widthA, heightA, grey );
}

static ebs_ByteArr plane( const eim_ByteImage& imageA, const vpi_PlaneParam& paramA = {} )
{
    ebs_ByteArr bytes;
    vpi_encodePlane( paramA, imageA, bytes );
    return bytes;
}

static eim_ByteImage restored( const eim_ByteImage& imageA, const vpi_PlaneParam& paramA = {} )
{
    ebs_ByteArr bytes;
    vpi_encode( paramA, imageA, bytes );
    eim_ByteImage image;
    vpi_decode( paramA, bytes, image );
    return image;
}

// Over a part of the picture, which begins at a place.
static double rmsDifference( const eim_ByteImage& image1A, const eim_ByteImage& image2A, int32 leftA, int32 topA,
                             int32 widthA, int32 heightA )
{
    // Root of the mean squared difference, in grey levels. The part must lie in both pictures and
    // must not be empty, as its area is the divisor.
    double sum = 0;
    for( int32 y = topA; y < topA + heightA; ++y )
        for( int32 x = leftA; x < leftA + widthA; ++x )
            sum += std::pow( image1A.row( y )[x] - image2A.row( y )[x], 2 );
    return std::sqrt( sum / ( widthA * heightA ) );
}

TEST( vpi_PlaneCodec, WritesItsFormat )
{
    // 200 - 128 = 72 in 64 pixels sums to 4608, which is 92 steps of 50: no high byte, one low
    // byte, and 128 + 92 = 220.
    EXPECT_THAT( plane( flat( 8, 8, 200 ) ), ElementsAre( 8, 0, 0, 0, 8, 0, 0, 0, 128, 127, 220 ) );
    // Nothing differs from neutral, so both counts are 0 and the record is just its two bytes.
    EXPECT_THAT( plane( flat( 8, 8, 128 ) ), ElementsAre( 8, 0, 0, 0, 8, 0, 0, 0, 128, 128 ) );
    EXPECT_THAT( plane( eim_ByteImage( 0, 3 ) ), ElementsAre( 0, 0, 0, 0, 3, 0, 0, 0 ) );
    // 3 x 1 blocks of the sum 64 * 72 = 4608: the first differs by all of it, in steps of 50, the others by half.
    EXPECT_THAT( plane( flat( 17, 2, 200 ) ),
                 ElementsAre( 17, 0, 0, 0, 2, 0, 0, 0, 128, 127, 220, 128, 127, 174, 128, 127, 174 ) );

    // Index 2 has step 10 + 2 * 7 = 24, and indices 1 and 8 share a diagonal. The factors are
    // 65536 / 50 and 65536 / 108, cut to whole numbers.
    ebs_IntArr steps, factors;
    vpi_PlaneParam().stepTable( steps );
    vpi_PlaneParam().factorTable( factors );
    EXPECT_THAT( ( std::vector<int32>{ steps[0], steps[1], steps[2], steps[8], steps[63], factors[0], factors[63] } ),
                 ElementsAre( 50, 17, 24, 17, 108, 1310, 606 ) );
    // Steps of 0 are raised to 1, so the largest factor is 65536 and there is no division by 0.
    vpi_PlaneParam none;
    none.floor = none.factor = none.base = 0; // of a picture without contrast
    none.factorTable( factors );
    EXPECT_EQ( factors[0], 65536 );
}

TEST( vpi_PlaneCodec, KeepsPicturesOfAnySize )
{
    // Floor 1 without rise or base makes all steps 1, so what is lost comes from rounding in the
    // transforms and codes rather than from coarse steps.
    vpi_PlaneParam fine;
    fine.floor = 1;
    fine.factor = fine.base = 0;
    // Sizes below a block, beside its multiples and with one side of 0. An empty picture must
    // still give back its other side, which is held by the header.
    for( const auto& [width, height] : { std::pair( 1, 1 ), { 7, 20 }, { 16, 8 }, { 61, 45 }, { 0, 3 }, { 5, 0 } } )
    {
        const eim_ByteImage image = picture( width, height ), back = restored( image, fine );
        ASSERT_EQ( back.width(), width );
        ASSERT_EQ( back.height(), height );
        for( int32 i = 0; i < image.size(); ++i )
            ASSERT_NEAR( back.data()[i], image.data()[i], 4 ) << width << " x " << height << " at " << i;
    }
    const eim_ByteImage image = waves( 200, 240 );
    // With the default steps a smooth picture may lose less than 3 levels on average.
    EXPECT_LT( rmsDifference( image, restored( image ), 0, 0, 200, 240 ), 3 );
}

TEST( vpi_PlaneCodec, IsCoarserOutsideTheEllipse )
{
    const eim_ByteImage image = waves( 96, 192 );
    vpi_PlaneParam param;
    param.radius = 60;
    param.outDownExp = 4;
    const eim_ByteImage plain = restored( image ), back = restored( image, param );
    // Exactly 0, not just close: the dc has the same step on both sides of the ellipse, so coarser
    // blocks outside do not change what the blocks inside are predicted from.
    EXPECT_EQ( rmsDifference( plain, back, 40, 48, 16, 96 ), 0 );
    // The corner lies outside, where steps are 2^4 = 16 times as large.
    EXPECT_GT( rmsDifference( image, back, 0, 0, 16, 16 ), 2 * rmsDifference( image, plain, 0, 0, 16, 16 ) );
    EXPECT_LT( plane( image, param ).size(), plane( image ).size() );
}

// However many blocks come before.
TEST( vpi_PlaneCodec, KeepsTheBrightnessOfEachBlock )
{
    const eim_ByteImage image = waves( 1200, 800 );
    vpi_PlaneParam coarseOutside;
    coarseOutside.radius = 60;
    coarseOutside.outDownExp = 2;
    // The second set has blocks of both kinds in one walk, so the dc is also followed across the
    // edge of the ellipse.
    for( const vpi_PlaneParam& param : { vpi_PlaneParam(), coarseOutside } )
    {
        const eim_ByteImage back = restored( image, param );
        int32 largest = 0;
        for( int32 top = 0; top < image.height(); top += 8 )
            for( int32 left = 0; left < image.width(); left += 8 )
            {
                int32 difference = 0;
                for( int32 i = 0; i < 64; ++i )
                    difference += back.row( top + i / 8 )[left + i % 8] - image.row( top + i / 8 )[left + i % 8];
                // Sums over 64 pixels are compared, so the limit of 64 is one grey level in the
                // mean. Predicting from true sums instead of decoded ones would let errors pile up
                // over the 150 x 100 blocks.
                largest = std::max( largest, std::abs( difference ) );
            }
        EXPECT_LT( largest, 64 ) << "a level";
    }
}

TEST( vpi_PlaneCodec, KeepsChrominance )
{
    // Neither side is a multiple of 8, so blocks at the edges are cropped in both planes. The
    // channels run in different directions, u along the row and v down the column, and swapping
    // them would be noticed.
    eim_UVByteImage image( 21, 13 );
    for( int32 i = 0; i < image.size(); ++i )
        image.data()[i] = { uint8( 100 + i % 21 ), uint8( 200 - 2 * ( i / 21 ) ) };
    ebs_ByteArr bytes;
    vpi_encode( {}, image, bytes );
    eim_UVByteImage back;
    vpi_decode( {}, bytes, back );
    ASSERT_EQ( back.width(), 21 );
    ASSERT_EQ( back.height(), 13 );
    for( int32 i = 0; i < image.size(); ++i )
    {
        EXPECT_NEAR( back.data()[i].u, image.data()[i].u, 6 ) << i;
        EXPECT_NEAR( back.data()[i].v, image.data()[i].v, 6 ) << i;
    }
}

TEST( vpi_PlaneCodec, RefusesDamagedPlanes )
{
    eim_ByteImage image;
    // In order: a header one byte short, a low byte that is announced but absent, a high count of
    // -1, a low count of 68, a negative height, and sides of 2^30 with bytes for a single block.
    for( const ebs_ByteArr& bytes :
         { arrOf<ebs_ByteArr>( { 8, 0, 0, 0, 8, 0, 0 } ), arrOf<ebs_ByteArr>( { 8, 0, 0, 0, 8, 0, 0, 0, 128, 127 } ),
           arrOf<ebs_ByteArr>( { 8, 0, 0, 0, 8, 0, 0, 0, 127, 128, 1, 1 } ),
           arrOf<ebs_ByteArr>( { 8, 0, 0, 0, 8, 0, 0, 0, 128, 60, 1, 1 } ),
           arrOf<ebs_ByteArr>( { 8, 0, 0, 0, 0, 0, 0, 128, 128, 128 } ),
           arrOf<ebs_ByteArr>( { 0, 0, 0, 64, 0, 0, 0, 64, 128, 128 } ) } )
        EXPECT_THAT( raised( [&] { vpi_decodePlane( {}, bytes, image ); } ), HasSubstr( "invalid data" ) );

    // Chrominance whose planes differ in size, and one whose first plane is longer than all.
    eim_UVByteImage uv;
    // The length is stored with 128 added to each byte: 138 means 10, the true length of the first
    // plane, so that the sizes 8 x 8 and 16 x 8 clash. 255 means 127, more than the 22 bytes that
    // follow.
    for( const uint8 length : { 138, 255 } )
    {
        const ebs_ByteArr planes =
            arrOf<ebs_ByteArr>( { length, 128, 128, 128, 8, 0, 0, 0, 8,   0,   0,   0,  128, 128, //
                                  16,     0,   0,   0,   8, 0, 0, 0, 128, 128, 128, 128 } );
        ebs_ByteArr bytes;
        vpi_huffmanEncode( planes, bytes );
        EXPECT_THAT( raised( [&] { vpi_decode( {}, bytes, uv ); } ), HasSubstr( "invalid data" ) );
    }
}
