#pragma once

#include "ebs_ObjectRef.h"
#include "vtp_Mesh.h"

class eim_Image;
class ets_FloatVec;

// A mesh with the picture of its face. Each vertex remembers where in the texture it lies, so the face can be drawn
// after it has been moved or deformed. A plain mesh that is assigned replaces the surface only.
class vtp_Model : public vtp_Mesh
{
    K_OBJECT( vtp_Model, vtp_Mesh )
    void fields( ebs_Fields& f ) override;

    void splitEdge( const ets_Int2DVec& edgeA, const ets_Float3DVec& positionA, int32 idA ) override;
    void splitTriangle( int32 indexA, const ets_Float3DVec& positionA, int32 idA ) override;
    bool extend( const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA ) override;
    bool removeVertex( int32 indexA ) override;

    // Takes the texture from a picture that the mesh lies upon: all of it or what the mesh covers, made smaller.
    void create( const vtp_Mesh& meshA, const eim_Image& textureA, bool cropA, int32 downscaleA );
    void resetTexturePrincipal() { texturePrincipalAlt.setIdentity(); }
    void checkTexture( const char* signatureA ) const; // that it suits the mesh

    // Where the light comes from, as far as the grey of the texture tells: x, y and z times its strength, and the light
    // from all sides. Relative to the face if wanted, not to the picture.
    ets_FloatVec light( bool relativeA ) const;

    ebs_ObjectRef texture; // an eim_ByteImage or eim_RGBByteImage
    ets_Float3DVecArr refPositions;
    ets_Float3DAlt texturePrincipalAlt = ets_Float3DAlt().setIdentity(); // of the mesh when the texture was taken

protected:
    bool convert( const ebs_Object& objectA );
};
