#include "vtp_Renderer.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "vtp_Canvas.h"
#include "vtp_Model.h"
#include "vtp_Texture.h"

void vtp_Renderer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "background color =      ", backgroundColor );
            f( "fallback color =        ", fallbackColor );
            f( "light color =           ", lightColor );
            f( "light vec =             ", lightVec );
            f( "ambient intensity =     ", ambientIntensity );
            f( "show texture =          ", showTexture );
            f( "render inside =         ", renderInside );
            f( "render reversed =       ", renderReversed );
            f( "interpolate reversed =  ", interpolateReversed );
            f( "texture render method = ", textureRenderMethod );
            f( "background smoothing =  ", backgroundSmoothing );
            f( "blend ratio =           ", blendRatio );
            f( "mirror texture =        ", mirrorTexture );
        } );
    f.check( textureRenderMethod >= OWN && textureRenderMethod <= BLEND, "there is no such texture render method" );
}

void vtp_Renderer::render( const ebs_Object& objectA, ebs_Object& imageA, int32 widthA, int32 heightA ) const
{
    auto* const image = ebs_as<eim_Image>( &imageA );
    if( !image )
        ert_raiseError( "%s:\ncannot render to %s",
                        "void vtp_Renderer::render( const ebs_Object& objectA, ebs_Object& imageA, int32 widthA, int32 "
                        "heightA ) const",
                        imageA.classId().name() );
    renderToImage( objectA, *image, widthA, heightA );
}

void vtp_Renderer::renderToImage( const ebs_Object& objectA, eim_Image& imageA, int32 widthA, int32 heightA ) const
{
    const auto* const mesh = ebs_as<vtp_Mesh>( &objectA );
    const auto* const model = ebs_as<vtp_Model>( &objectA );
    if( !mesh )
        ert_raiseError( "%s:\ncannot render object '%s'\n",
                        "void vtp_Renderer::renderToImage( const ebs_Object& objectA, eim_Image& imageA, int32 widthA, "
                        "int32 heightA ) const",
                        objectA.classId().name() );
    if( !model || !showTexture )
        renderSurface( *mesh, imageA, widthA, heightA );
    else if( textureRenderMethod == BLEND )
        renderSymMorphTexture( *model, imageA, widthA, heightA );
    else
        renderTexture( *model, imageA, widthA, heightA );
}

namespace
{

// Calls workA with the image as what it is.
template<class Work>
void withPixels( eim_Image& imageA, const char* signatureA, const Work& workA )
{
    if( auto* const grey = ebs_as<eim_ByteImage>( &imageA ) )
        workA( *grey );
    else if( auto* const colored = ebs_as<eim_RGBByteImage>( &imageA ) )
        workA( *colored );
    else
        ert_raiseError( "%s:\ntype of imageA (%s) not supported", signatureA, imageA.classId().name() );
}

// The pixels of a triangle of one colour.
template<class Pixel>
auto filledWith( const Pixel& pixelA )
{
    return [pixelA]( int32, int32, int32 countA, Pixel* outA ) { std::fill_n( outA, countA, pixelA ); };
}

} // namespace

ebs_RGBByte vtp_Renderer::shade( const ets_Float3DVec& normalA ) const
{
    const float light = std::max( ets_float3DVecDot( normalA, lightVec.normalized() ), ambientIntensity );
    const auto lit = [light]( uint8 channelA )
    { return uint8( std::clamp( ebs_round( light * float( channelA ) ), 0, 255 ) ); };
    return { lit( lightColor.r ), lit( lightColor.g ), lit( lightColor.b ) };
}

void vtp_Renderer::renderSurface( const vtp_Mesh& meshA, eim_Image& imageA, int32 widthA, int32 heightA ) const
{
    const auto draw = [&]( auto& pixelsA )
    {
        vtp_Canvas canvas( pixelsA, widthA, heightA, backgroundColor );
        for( int32 i = 0; i < meshA.triangles.size(); ++i )
        {
            const ets_Triangle3D triangle = meshA.triangle( i );
            ets_Float3DVec normal = vtp_Mesh::normal( triangle ).normalized();
            if( renderInside && normal.z < 0 )
                normal *= -1;
            const ebs_RGBByte color = normal.z > 0 ? shade( normal ) : fallbackColor;
            canvas.draw( triangle, normal, vtp_NOTHING, filledWith( canvas.pixelOf( color ) ) );
        }
    };
    withPixels( imageA,
                "void vtp_Renderer::renderSurface( const vtp_Mesh& meshA, eim_Image& imageA, int32 widthA, int32 "
                "heightA ) const",
                draw );
}

namespace
{

// How well each vertex was seen when the texture was taken: the mean of its triangles.
ets_FloatVec sightOf( const vtp_Model& modelA )
{
    ets_FloatVec sight, counts;
    sight.size( modelA.positions.size() );
    sight.fill( 0 );
    counts = sight;
    for( const ets_Int3DVec& corners : modelA.triangles )
    {
        ets_Triangle3D triangle;
        triangle.set( corners, modelA.refPositions );
        const float facing = vtp_Mesh::normal( triangle ).z;
        for( const int32 corner : { corners.x, corners.y, corners.z } )
        {
            sight[corner] += facing;
            ++counts[corner];
        }
    }
    for( int32 i = 0; i < sight.size(); ++i )
        sight[i] /= std::max( counts[i], 1.0f );
    return sight;
}

// The texture of a triangle, or of its partner on the other side.
class Side
{
public:
    Side( const vtp_Model& modelA, const ets_Int3DVec& cornersA, const ets_FloatVec& sightA )
    {
        triangleE.set( cornersA, modelA.refPositions );
        facing = vtp_Mesh::normal( triangleE ).z;
        if( sightA.size() )
            sightE = { sightA[cornersA.x], sightA[cornersA.y], sightA[cornersA.z] };
    }

    // Lays the texture over a triangle of the image.
    void layOver( const ets_Triangle3D& imageA ) { toTextureE = imageA.alt( triangleE ); }
    void spreadSight( const ets_Triangle3D& imageA )
    {
        const ets_Float3DVec &p1 = imageA.p1, &p2 = imageA.p2, &p3 = imageA.p3;
        sightE = ets_Float3DMat( p1.x, p1.y, 1, p2.x, p2.y, 1, p3.x, p3.y, 1 ).inverse().apply( sightE );
    }
    void sample( const vtp_Texture& textureA, int32 xA, int32 yA, int32 countA, vtp_Texture::Samples& samplesA ) const
    {
        const ets_Float2DVec position = toTextureE.apply( { float( xA ) + 0.5f, float( yA ) + 0.5f } );
        textureA.sample( position, { toTextureE.mat.xx, toTextureE.mat.yx }, countA, samplesA );
    }
    float sightAt( int32 xA, int32 yA ) const // not below 0
    {
        return std::max( 0.0f, ets_float3DVecDot( sightE, { float( xA ) + 0.5f, float( yA ) + 0.5f, 1 } ) );
    }

    float facing; // twice the area in the texture; below 0 when that shows it from behind

private:
    ets_Triangle3D triangleE;
    ets_Float2DAlt toTextureE;
    ets_Float3DVec sightE; // of the corners; of x, y and 1 once it lies over the image
};

using Samples = vtp_Texture::Samples;

uint8 byteOf( float sampleA )
{
    return uint8( int32( eim_rounded( sampleA ) ) );
}

void toPixels( const Samples& samplesA, int32 channelsA, int32 countA, ebs_RGBByte* outA )
{
    uint8 bytes[3][vtp_Texture::most];
    const int32 green = channelsA == 1 ? 0 : 1, blue = 2 * green;
    for( int32 channel = 0; channel < channelsA; ++channel )
        std::transform( samplesA[channel], samplesA[channel] + countA, bytes[channel], byteOf );
    for( int32 i = 0; i < countA; ++i )
        outA[i] = { bytes[0][i], bytes[green][i], bytes[blue][i] };
}
void toPixels( const Samples& samplesA, int32 channelsA, int32 countA, uint8* outA )
{
    if( channelsA == 1 )
    {
        std::transform( samplesA[0], samplesA[0] + countA, outA, byteOf );
        return;
    }
    ebs_RGBByte colors[vtp_Texture::most];
    toPixels( samplesA, channelsA, countA, colors );
    std::transform( colors, colors + countA, outA, []( const ebs_RGBByte& colorA ) { return colorA.gray(); } );
}

// Samples of both sides, each as far as that was seen.
template<class Pixel>
void blendSides( const vtp_Texture& textureA, const Side& ownA, const Side& otherA, float ratioA, int32 xA, int32 yA,
                 int32 countA, Pixel* outA )
{
    Samples own, other;
    ownA.sample( textureA, xA, yA, countA, own );
    otherA.sample( textureA, xA, yA, countA, other );
    int32 channels = textureA.channels();
    if( std::is_same_v<Pixel, uint8> && channels == 3 )
    {
        for( Samples* const samples : { &own, &other } )
            for( int32 i = 0; i < countA; ++i )
                ( *samples )[0][i] = ( ( *samples )[0][i] + ( *samples )[1][i] + ( *samples )[2][i] ) * 0.33333f;
        channels = 1;
    }
    for( int32 i = 0; i < countA; ++i )
    {
        const float ownSight = ownA.sightAt( xA + i, yA ), otherSight = otherA.sightAt( xA + i, yA );
        const float a = ownSight * ownSight, b = ratioA * otherSight * otherSight;
        const float weight = a + b > 0 ? std::min( 1.0f, std::max( 0.0f, b / ( a + b ) ) ) : 0.5f; // for any ratio
        for( int32 channel = 0; channel < channels; ++channel )
            own[channel][i] = eim_blend( own[channel][i], other[channel][i], weight );
    }
    toPixels( own, channels, countA, outA );
}

} // namespace

void vtp_Renderer::renderTextured( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 heightA,
                                   bool isBlendedA, const char* signatureA ) const
{
    modelA.checkTexture( signatureA );
    const vtp_Texture texture( modelA.texture.object<eim_Image>(), signatureA );
    const ets_FloatVec sight = isBlendedA ? sightOf( modelA ) : ets_FloatVec();
    const auto draw = [&]( auto& pixelsA )
    {
        vtp_Canvas canvas( pixelsA, widthA, heightA, backgroundColor );
        for( int32 i = 0; i < modelA.triangles.size(); ++i )
        {
            const ets_Triangle3D triangle = modelA.triangle( i );
            const ets_Float3DVec normal = vtp_Mesh::normal( triangle ).normalized();
            Side own( modelA, modelA.triangles[i], sight ), other = own;
            ets_Int3DVec partner;
            if( modelA.mirrorTriangle( i, partner ) )
            {
                other = Side( modelA, partner, sight );
                other.facing = -other.facing;
                const bool takesBetter = textureRenderMethod == BETTER && !isBlendedA;
                if( takesBetter ? own.facing < other.facing : mirrorTexture )
                    std::swap( own, other );
            }

            const bool isFront = normal.z >= 0, isShaded = isFront || renderInside;
            const bool isReversed = own.facing < 0 && ( !isBlendedA || other.facing < 0 );
            if( !isShaded || ( isReversed && !renderReversed ) )
            {
                const ebs_RGBByte color = isShaded ? shade( normal ) : fallbackColor;
                canvas.draw( triangle, normal, isFront ? vtp_MISSING_TEXTURE : vtp_NOTHING,
                             filledWith( canvas.pixelOf( color ) ) );
                continue;
            }
            own.layOver( triangle );
            if( isBlendedA )
            {
                other.layOver( triangle );
                own.spreadSight( triangle );
                other.spreadSight( triangle );
            }
            const auto shown = [&]( int32 xA, int32 yA, int32 countA, auto* outA )
            {
                if( isBlendedA )
                {
                    blendSides( texture, own, other, blendRatio, xA, yA, countA, outA );
                    return;
                }
                Samples samples;
                own.sample( texture, xA, yA, countA, samples );
                toPixels( samples, texture.channels(), countA, outA );
            };
            canvas.draw( triangle, normal, vtp_TEXTURE, shown );
        }
        if( interpolateReversed )
            canvas.interpolateMissing();
        if( backgroundSmoothing )
            canvas.smoothBackground();
    };
    withPixels( imageA, signatureA, draw );
}

void vtp_Renderer::renderTexture( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 heightA ) const
{
    renderTextured( modelA, imageA, widthA, heightA, false,
                    "void vtp_Renderer::renderTexture( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 "
                    "heightA ) const" );
}

void vtp_Renderer::renderSymMorphTexture( const vtp_Model& modelA, eim_Image& imageA, int32 widthA,
                                          int32 heightA ) const
{
    renderTextured( modelA, imageA, widthA, heightA, true,
                    "void vtp_Renderer::renderSymMorphTexture( const vtp_Model& modelA, eim_Image& imageA, int32 "
                    "widthA, int32 heightA ) const" );
}
