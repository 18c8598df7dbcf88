#include "vtp_Model.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "eim_RGBByteImage.h"
#include "ets_DoubleMat.h"
#include "vde_ImageTrafo.h"
#include "vtp_Raster.h"

void vtp_Model::fields( ebs_Fields& f )
{
    vtp_Mesh::fields( f );
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "texture =               ", texture );
            f( "ref arr =               ", refPositions );
            f( "texture principal alt = ", texturePrincipalAlt );
        } );
    f.check( refPositions.size() == 0 || refPositions.size() == positions.size(),
             "a model has a texture position for each vertex" );
}

bool vtp_Model::convert( const ebs_Object& objectA )
{
    const auto* const mesh = ebs_as<vtp_Mesh>( &objectA );
    if( mesh )
        vtp_Mesh::operator=( *mesh );
    return mesh;
}

void vtp_Model::splitEdge( const ets_Int2DVec& edgeA, const ets_Float3DVec& positionA, int32 idA )
{
    vtp_Mesh::splitEdge( edgeA, positionA, idA );
    refPositions.append( positionA );
}

void vtp_Model::splitTriangle( int32 indexA, const ets_Float3DVec& positionA, int32 idA )
{
    vtp_Mesh::splitTriangle( indexA, positionA, idA );
    refPositions.append( positionA );
}

bool vtp_Model::extend( const ets_Float2DVec& p1A, const ets_Float2DVec& p2A, int32 idA )
{
    const int32 count = positions.size();
    const bool isExtended = vtp_Mesh::extend( p1A, p2A, idA );
    if( positions.size() > count )
        refPositions.append( positions[count] );
    return isExtended;
}

bool vtp_Model::removeVertex( int32 indexA )
{
    checkTexture( "bool vtp_Model::removeVertex( int32 indexA )" );
    if( !vtp_Mesh::removeVertex( indexA ) )
        return false;
    const int32 last = refPositions.size() - 1;
    refPositions[indexA] = refPositions[last];
    refPositions.size( last, true );
    return true;
}

void vtp_Model::create( const vtp_Mesh& meshA, const eim_Image& textureA, bool cropA, int32 downscaleA )
{
    if( downscaleA < 1 )
        ert_raiseError( "%s:\ndownscaleA < 1", "void vtp_Model::create( const vtp_Mesh& meshA, const eim_Image& "
                                               "textureA, bool cropA, int32 downscaleA )" );
    vtp_Mesh::operator=( meshA );
    ets_IntRect region = textureA.rect();
    if( cropA )
        region = ets_IntRect( boundingRect().intersect( ets_FloatRect( region ) ) );
    ebs_ObjectRef image( textureA.classId() );
    if( !region.isEmpty() )
        vde_DownscaleImageTrafo( region, downscaleA ).process( textureA, {}, image.object<eim_Image>() );
    texture = std::move( image );
    translate( { float( -region.vecMin.x ), float( -region.vecMin.y ), 0 } );
    transform( 1 / float( downscaleA ) );
    texturePrincipalAlt = principalAlt;
    refPositions = positions;
}

void vtp_Model::checkTexture( const char* signatureA ) const
{
    if( refPositions.size() != positions.size() )
        ert_raiseError( "%s:\nthe mesh has %i vertices, the texture %i", signatureA, positions.size(),
                        refPositions.size() );
}

// The mean grey of the pixels that a triangle covers; false when there are none.
template<class Image>
static bool meanGrey( const Image& imageA, const ets_Triangle3D& triangleA, double& meanA )
{
    int64 sum = 0, count = 0;
    vtp_forEachRow( triangleA, imageA.width(), imageA.height(),
                    [&]( int32 yA, int32 beginA, int32 endA )
                    {
                        const auto* const row = imageA.row( yA );
                        for( int32 x = beginA; x < endA; ++x )
                            if constexpr( std::is_same_v<Image, eim_ByteImage> )
                                sum += row[x];
                            else
                                sum += row[x].gray();
                        count += endA - beginA;
                    } );
    meanA = count ? double( sum ) / double( count ) : 0;
    return count;
}

ets_FloatVec vtp_Model::light( bool relativeA ) const
{
    const char* const signature = "ets_FloatVec vtp_Model::light() const";
    if( !texture )
        ert_raiseError( "%s:\nmissing texture", signature );
    const auto* const grey = texture.as<eim_ByteImage>();
    const auto* const colored = texture.as<eim_RGBByteImage>();
    if( !grey && !colored )
        ert_raiseError( "%s:\ninvalid texture", signature );
    checkTexture( signature );

    // Grey = light * normal + ambient light, for each triangle that is seen.
    ets_DoubleMat mat;
    ets_DoubleVec side;
    mat.size( 4, 4 );
    mat.fill( 0 );
    side.size( 4 );
    side.fill( 0 );
    for( const ets_Int3DVec& corners : triangles )
    {
        ets_Triangle3D triangle;
        triangle.set( corners, refPositions );
        const ets_Float3DVec n = normal( triangle ).normalized();
        double mean;
        if( n.z < 0 || !( grey ? meanGrey( *grey, triangle, mean ) : meanGrey( *colored, triangle, mean ) ) )
            continue;
        const double factors[] = { n.x, n.y, n.z, 1 };
        for( int32 row = 0; row < 4; ++row )
        {
            side[row] += mean * factors[row];
            for( int32 column = 0; column < 4; ++column )
                mat[row][column] += factors[row] * factors[column];
        }
    }

    const double count = mat[3][3];
    bool isRegular = false;
    const ets_DoubleMat inverse = mat.inverse( &isRegular );
    for( const ets_DoubleVec& row : inverse ) // too few directions may leave rounding errors for pivots
        for( const double element : row )
            isRegular &= std::fabs( element ) * count < 1e9;
    ets_FloatVec light;
    light.size( 4 );
    light.fill( 0 );
    if( !isRegular )
    {
        light[3] = count ? float( side[3] / count ) : 0;
        return light;
    }
    light = ets_FloatVec( ets_doubleMatVecProduct( inverse, side ) );
    if( relativeA )
    {
        ets_Float3DMat pose = texturePrincipalAlt.mat; // not that in which the mesh is drawn
        pose.normalizeDet();
        const ets_Float3DVec direction = pose.inverse().apply( { light[0], light[1], light[2] } );
        std::copy_n( &direction.x, 3, light.begin() );
    }
    return light;
}
