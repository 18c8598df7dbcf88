#pragma once

#include "ebs_Object.h"
#include "ebs_RGBByte.h"
#include "ets_Float3DVec.h"

class eim_Image;
class vtp_Mesh;
class vtp_Model;

// Draws meshes and textured models into an eim_ByteImage or eim_RGBByteImage, the nearest surface in front. What is
// badly seen in the texture can come from the other side of the face.
class vtp_Renderer : public ebs_Object
{
    K_OBJECT( vtp_Renderer )
    vtp_Renderer() = default;
    explicit vtp_Renderer( const ebs_Object& objectA ) { *this = objectA; }
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtp_Renderer>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    void render( const ebs_Object& objectA, ebs_Object& imageA, int32 widthA, int32 heightA ) const;
    void renderToImage( const ebs_Object& objectA, eim_Image& imageA, int32 widthA, int32 heightA ) const;
    void renderSurface( const vtp_Mesh& meshA, eim_Image& imageA, int32 widthA, int32 heightA ) const;
    void renderTexture( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 heightA ) const;
    void renderSymMorphTexture( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 heightA ) const;

    enum Method : int32
    {
        OWN,    // the texture of each triangle
        BETTER, // or that of its partner on the other side, if more of it is seen
        BLEND   // both, each as far as it is seen
    };

    ebs_RGBByte backgroundColor{ 128, 128, 128 };
    ebs_RGBByte fallbackColor{ 96, 96, 96 }; // of triangles that face away
    ebs_RGBByte lightColor{ 255, 255, 255 };
    ets_Float3DVec lightVec{ 1, 1, 3 };
    float ambientIntensity = 0.2f;   // the least share of the light
    bool showTexture = true;         // of models
    bool renderInside = false;       // shades triangles that face away, too
    bool renderReversed = false;     // also uses a texture that was seen from behind
    bool interpolateReversed = true; // fills what has no texture from beside it
    int32 textureRenderMethod = OWN;
    bool backgroundSmoothing = false; // fades the face into the background
    float blendRatio = 1;             // the weight of the other side
    bool mirrorTexture = false;       // takes the texture from there

private:
    ebs_RGBByte shade( const ets_Float3DVec& normalA ) const; // a surface without texture
    void renderTextured( const vtp_Model& modelA, eim_Image& imageA, int32 widthA, int32 heightA, bool isBlendedA,
                         const char* signatureA ) const;
};
