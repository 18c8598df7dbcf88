#include "vpi_JpvPreImage.h"

#include "eim_FloatImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"
#include "vpi_lib.h"
#include "vpi_PreImageTest.h"

#include <cstdio>
#include <fstream>
#include <unistd.h>

using ebs_testing::objectOf;
using ebs_testing::raised;
using ebs_testing::written;
using testing::HasSubstr;

using vpi_JpvPreImageTest = ebs_testing::Library<vpi_initLib>;

static std::string paramText( int32 floorA, int32 factorA, int32 baseA )
{
    return ebs_String( "vpi_JpvParam 1.00 floor = %i factor = %i base = %i radius = 100 out down exp = 0\n", floorA,
                       factorA, baseA )
        .text();
}

static std::string creator( const char* allowColorA, const char* uvScaleA, const char* yRefContrastA,
                            const std::string& yParamA = paramText( 10, 7, 40 ) )
{
    return std::string( "ebs_ObjectRef to vpi_JpvPreImageCreator 1.00 allow color = " ) + allowColorA +
           "\nuv scale = " + uvScaleA + "\ny param = " + yParamA + "\nuv param = " + paramText( 10, 7, 40 ) +
           "\ny ref contrast = " + yRefContrastA + "\n";
}

static ebs_ObjectRef preImage( const eim_Image& imageA, const std::string& creatorA = creator( "true", "1", "-1" ) )
{
    return objectOf( creatorA ).object<eim_PreImageCreator>().createPreImage( imageA );
}

static eim_SegmLCByteImage colours( int32 widthA, int32 heightA )
{
    eim_SegmLCByteImage image;
    image.size( widthA, heightA );
    for( int32 y = 0; y < heightA; ++y )
        for( int32 x = 0; x < widthA; ++x )
        {
            image.yPlane()->row( y )[x] = uint8( 60 + x + y );
            image.uvPlane()->row( y )[x] = { uint8( 90 + x ), uint8( 160 - y ) };
        }
    return image;
}

TEST_F( vpi_JpvPreImageTest, PassesTheSelfTest )
{
    const auto run = []( const std::string& creatorA )
    {
        vpi_PreImageTest test;
        test.fromString( ( "vpi_PreImageTest 1.00 1.00 pre image creator = " + creatorA ).c_str() );
        return raised( [&] { test.run(); } );
    };
    EXPECT_EQ( run( creator( "true", "1", "-1" ) ), "nothing" );
    EXPECT_EQ( run( creator( "true", "0.3", "50" ) ), "nothing" );
    EXPECT_THAT( run( creator( "true", "1", "-1", paramText( 2000, 0, 0 ) ) ), HasSubstr( "images deviate" ) );
    EXPECT_THAT( run( "ebs_ObjectRef to ebs_IntObj 5 " ), HasSubstr( "missing or incorrect pre image creator" ) );
}

TEST_F( vpi_JpvPreImageTest, KeepsColoursAtTheirScale )
{
    const eim_SegmLCByteImage image = colours( 50, 40 );
    for( const char* const uvScale : { "1", "0.5", "3" } )
    {
        const ebs_ObjectRef ref = preImage( image, creator( "true", uvScale, "-1" ) );
        const auto& stored = ref.object<vpi_JpvPreImage>();
        EXPECT_EQ( stored.binarySize(), int32( written( stored, esm_IO_BINARY ).size() ) );
        eim_SegmLCByteImage back;
        stored.getSegmLCByteImage( back );
        ASSERT_EQ( back.width(), 50 );
        ASSERT_EQ( back.height(), 40 );
        ASSERT_EQ( back.log2SizeRatio(), 0 );
        for( int32 y = 2; y < 38; ++y )
            for( int32 x = 2; x < 48; ++x )
            {
                ASSERT_NEAR( back.yPlane()->row( y )[x], 60 + x + y, 7 ) << uvScale << " at " << x << " " << y;
                ASSERT_NEAR( back.uvAt( x, y ).u, 90 + x, 7 ) << uvScale << " at " << x << " " << y;
                ASSERT_NEAR( back.uvAt( x, y ).v, 160 - y, 7 ) << uvScale << " at " << x << " " << y;
            }
    }
    EXPECT_FALSE( preImage( *image.yPlane() ).object<vpi_JpvPreImage>().hasUVByteImage() );
    const ebs_ObjectRef grey = preImage( image, creator( "false", "1", "-1" ) );
    eim_UVByteImage uv;
    EXPECT_THAT( raised( [&] { grey.object<vpi_JpvPreImage>().getUVByteImage( uv ); } ), HasSubstr( "not available" ) );
}

TEST_F( vpi_JpvPreImageTest, TakesPictureFiles )
{
    const auto preImageOf = []( const std::string& endingA, const std::string& bytesA )
    {
        const std::string name = testing::TempDir() + "grey" + std::to_string( getpid() ) + endingA;
        std::ofstream( name ) << bytesA;
        ebs_ObjectRef ref;
        const auto create = [&]
        {
            ref = objectOf( creator( "true", "1", "-1" ) )
                      .object<eim_PreImageCreator>()
                      .createPreImage( ebs_String( name.c_str() ) );
        };
        const std::string text = raised( create );
        std::remove( name.c_str() );
        return std::pair( ref, text );
    };
    EXPECT_THAT( preImageOf( ".bmp", std::string( 60, 'd' ) ).second, HasSubstr( "no picture in file" ) );
    const ebs_ObjectRef ref = preImageOf( ".ppm", "P6 8 1 255 " + std::string( 24, 'd' ) ).first;
    eim_ByteImage image;
    ref.object<eim_PreImage>().getByteImage( image );
    ASSERT_EQ( image.size(), 8 );
    EXPECT_NEAR( image.data()[5], 'd', 1 );
}

TEST_F( vpi_JpvPreImageTest, AdaptsItsStepsToTheContrast )
{
    // 20 around the mean within the ellipse, and more in the corners, which do not count.
    eim_ByteImage image( 64, 32 );
    for( int32 y = 0; y < 32; ++y )
        for( int32 x = 0; x < 64; ++x )
            image.row( y )[x] = ( x < 4 || x >= 60 ) && ( y < 4 || y >= 28 ) ? 255 : ( x + y ) % 2 ? 100 : 140;
    EXPECT_NEAR( vpi_contrast( image, 100 ), 20, 0.01 );
    EXPECT_GT( vpi_contrast( image, 200 ), 30 );
    const auto number = [&]( const std::string& tagA ) // of the luminance, whose reference is 10
    {
        const std::string text = written( *preImage( image, creator( "true", "1", "10" ) ).get() );
        return std::stod( text.substr( text.find( tagA ) + tagA.size() ) );
    };
    EXPECT_NEAR( number( "floor =  " ), 10, 0 );
    EXPECT_NEAR( number( "factor = " ), 14, 0.01 );
    EXPECT_NEAR( number( "base =   " ), 80, 0.01 );
    image.fill( 200 );
    EXPECT_EQ( number( "factor = " ), 0 );
}

TEST_F( vpi_JpvPreImageTest, RefusesWhatItCannotStore )
{
    EXPECT_THAT( raised( [] { preImage( eim_FloatImage() ); } ), HasSubstr( "unsupported imageA (eim_FloatImage)" ) );
    eim_SegmLCByteImage image = colours( 16, 16 );
    image.log2SizeRatio( 1, UVSampleFast );
    EXPECT_THAT( raised( [&] { preImage( image ); } ), HasSubstr( "differ in size" ) );

    std::string bytes = written( *preImage( colours( 16, 16 ) ).get(), esm_IO_BINARY );
    ++bytes[bytes.size() / 2];
    vpi_JpvPreImage stored;
    EXPECT_THAT( raised( [&] { ebs_testing::read( stored, bytes ); } ), HasSubstr( "checksum test failed" ) );

    std::string text = written( *preImage( colours( 16, 16 ) ).get() );
    text.replace( text.find( "16" ), 2, "15" );
    ebs_testing::read( stored, text );
    eim_ByteImage grey;
    eim_UVByteImage uv;
    EXPECT_THAT( raised( [&] { stored.getByteImage( grey ); } ), HasSubstr( "another size" ) );
    EXPECT_THAT( raised( [&] { stored.getUVByteImage( uv ); } ), HasSubstr( "another size" ) );
}
