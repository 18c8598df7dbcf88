#include "eim_RGBByteImage.h"
#include "eim_testing.h"
#include "vtp_lib.h"
#include "vtp_Model.h"
#include "vtp_Renderer.h"
#include "vtp_testing.h"

using namespace ebs_testing;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using vtp_testing::sheet;
using vtp_RendererTest = Library<vtp_initLib>;

namespace
{

void add( vtp_Mesh& meshA, const vtp_Mesh& otherA )
{
    const int32 first = meshA.positions.size();
    for( int32 i = 0; i < otherA.positions.size(); ++i )
    {
        meshA.positions.append( otherA.positions[i] );
        meshA.ids.append( -1 );
        meshA.symmetry.append( -1 );
    }
    for( const ets_Int3DVec& corners : otherA.triangles )
        meshA.triangles.append( { corners.x + first, corners.y + first, corners.z + first } );
}

eim_ByteImage drawn( const vtp_Renderer& rendererA, const vtp_Mesh& meshA, int32 widthA, int32 heightA )
{
    eim_ByteImage image;
    rendererA.render( meshA, image, widthA, heightA );
    return image;
}

// A smooth picture, dark on the left.
eim_ByteImage ramp( int32 widthA, int32 heightA )
{
    return eim_testing::picture( widthA, heightA, [=]( int32 xA, int32 yA ) { return 200 * xA / widthA + 2 * yA; } );
}

int32 largestDifference( const eim_ByteImage& image1A, const eim_ByteImage& image2A )
{
    EXPECT_EQ( image1A.size(), image2A.size() );
    int32 largest = 0;
    for( int32 i = 0; i < image1A.size(); ++i )
        largest = std::max( largest, std::abs( image1A[i] - image2A[i] ) );
    return largest;
}

} // namespace

TEST_F( vtp_RendererTest, ShadesTheNearestSurface )
{
    vtp_Renderer renderer;
    renderer.lightVec = { 0, 3, 4 };
    renderer.lightColor = { 100, 200, 250 };
    vtp_Mesh mesh = sheet( 1, 1, 3, 3, 5 );
    add( mesh, sheet( 2, 0, 5, 2, 4 ) );
    add( mesh, sheet( 2, 0, 5, 2, 6 ) );
    const int32 lit = ebs_RGBByte{ 80, 160, 200 }.gray();
    EXPECT_THAT( drawn( renderer, mesh, 4, 3 ),
                 ElementsAre( 128, 128, lit, lit, 128, lit, lit, lit, 128, lit, lit, 128 ) );

    // A face that looks away, in colour; then its inside.
    mesh = sheet( 1, 0, 0, 1 );
    eim_RGBByteImage image;
    for( const uint8 red : { 96, 80 } )
    {
        renderer.render( mesh, image, 1, 1 );
        EXPECT_EQ( image[0].r, red );
        renderer.renderInside = true;
    }
    EXPECT_THAT( drawn( renderer, vtp_Mesh(), 2, 2 ), Each( 128 ) );
    ebs_IntArr none;
    EXPECT_THAT( raised( [&] { renderer.render( mesh, none, 1, 1 ); } ), HasSubstr( "cannot render to ebs_IntArr" ) );
    EXPECT_THAT( raised( [&] { renderer.render( none, image, 1, 1 ); } ), HasSubstr( "render object 'ebs_IntArr'" ) );
}

// Each pixel belongs to one of the triangles around a point, wherever that lies.
TEST_F( vtp_RendererTest, TrianglesMeetWithoutGaps )
{
    vtp_Renderer renderer;
    for( int32 i = 0; i < 100; ++i )
    {
        vtp_Mesh mesh = sheet( -3, -3, 23, 23 );
        mesh.splitTriangle( 0, { 12 + 0.1f * float( i % 10 ), 3 + 0.1f * float( i / 10 ), 0 }, -1 );
        EXPECT_THAT( drawn( renderer, mesh, 20, 20 ), Each( testing::Ne( 128 ) ) ) << i;
    }
}

TEST_F( vtp_RendererTest, ShowsTheTextureWhereItWasTaken )
{
    const eim_ByteImage grey = ramp( 40, 30 );
    eim_RGBByteImage colored( grey );
    for( ebs_RGBByte& pixel : colored )
        pixel.b = uint8( 255 - pixel.b );
    const vtp_Renderer renderer;
    for( const eim_Image* const picture :
         { static_cast<const eim_Image*>( &grey ), static_cast<const eim_Image*>( &colored ) } )
    {
        vtp_Model model;
        model.create( sheet( 2, 2, 38, 28 ), *picture, true, 1 );
        model.translate( { 2, 2, 0 } );
        eim_RGBByteImage image;
        renderer.render( model, image, 40, 30 );
        const eim_RGBByteImage wanted( *picture );
        for( int32 y = 0; y < 30; ++y )
            for( int32 x = 0; x < 40; ++x )
            {
                const bool isInside = x > 1 && x < 38 && y > 1 && y < 28;
                const ebs_RGBByte is = image.row( y )[x];
                const ebs_RGBByte should = isInside ? wanted.row( y )[x] : renderer.backgroundColor;
                ASSERT_NEAR( is.r, should.r, 1 ) << x << " " << y;
                ASSERT_NEAR( is.b, should.b, 1 ) << x << " " << y;
            }
        EXPECT_LE( largestDifference( drawn( renderer, model, 40, 30 ), eim_ByteImage( image ) ), 1 );
    }
}

// The left half of a face was seen from behind: its texture is reversed.
TEST_F( vtp_RendererTest, FillsWhatTheTextureLacks )
{
    eim_ByteImage picture( 20, 4 );
    for( int32 i = 0; i < 80; ++i )
        picture[i] = uint8( 10 * ( i % 20 ) + 5 );
    vtp_Mesh mesh = sheet( 0, 0, 10, 4 );
    add( mesh, sheet( 10, 0, 20, 4 ) );
    mesh.symmetry = arrOf<ebs_IntArr>( { 5, 4, 7, 6, 1, 0, 3, 2 } );
    vtp_Model model;
    model.create( mesh, picture, false, 1 );
    for( const int32 i : { 0, 1, 2, 3 } )
        model.refPositions[i].x = 10 - model.refPositions[i].x;

    vtp_Renderer renderer;
    renderer.lightVec = { 0, 0, 1 };
    const auto row = [&]
    {
        const eim_ByteImage image = drawn( renderer, model, 20, 4 );
        return std::vector<int32>( image.row( 2 ), image.row( 3 ) );
    };
    EXPECT_EQ( row()[0], 105 ); // what lies beside it
    renderer.interpolateReversed = false;
    EXPECT_EQ( row()[0], 255 );
    renderer.renderReversed = true;
    EXPECT_EQ( row()[0], 95 );
    renderer.renderReversed = false;
    renderer.textureRenderMethod = vtp_Renderer::BETTER;
    EXPECT_EQ( row()[0], 195 );
    EXPECT_EQ( row()[19], 195 );
    renderer.textureRenderMethod = vtp_Renderer::BLEND;
    EXPECT_EQ( row()[0], 195 );
    renderer.textureRenderMethod = vtp_Renderer::OWN;
    renderer.mirrorTexture = true;
    EXPECT_EQ( row()[0], 195 );
    EXPECT_EQ( row()[19], 255 );
}

TEST_F( vtp_RendererTest, BlendsBothSidesAsFarAsTheyAreSeen )
{
    const eim_ByteImage picture = ramp( 20, 4 );
    vtp_Model model;
    model.create( sheet( 0, 0, 20, 4 ), picture, false, 1 );
    vtp_Renderer renderer;
    renderer.textureRenderMethod = vtp_Renderer::BLEND;
    const auto at = [&]( int32 xA ) { return int32( drawn( renderer, model, 20, 4 ).row( 1 )[xA] ); };
    EXPECT_NEAR( at( 2 ), ( picture.row( 1 )[2] + picture.row( 1 )[17] ) / 2, 1 );
    renderer.blendRatio = 0;
    EXPECT_NEAR( at( 2 ), picture.row( 1 )[2], 1 );
    renderer.mirrorTexture = true;
    EXPECT_NEAR( at( 2 ), picture.row( 1 )[17], 1 );
}

TEST_F( vtp_RendererTest, FadesTheFaceIntoTheBackground )
{
    eim_ByteImage picture( 10, 3 );
    picture.fill( 28 );
    vtp_Model model;
    model.create( sheet( 3, 0, 6, 3 ), picture, false, 1 );
    vtp_Renderer renderer;
    renderer.backgroundSmoothing = true;
    const auto background = []( double shareA ) { return int32( std::lrint( 128 - 100 * shareA ) ); };
    const eim_ByteImage image = drawn( renderer, model, 10, 3 );
    EXPECT_THAT( std::vector<int32>( image.row( 1 ), image.row( 2 ) ),
                 ElementsAre( background( 0.970299 ), background( 0.9801 ), background( 0.99 ), 28, 28, 28,
                              background( 0.99 ), background( 0.9801 ), background( 0.970299 ),
                              background( 0.96059601 ) ) );
}
