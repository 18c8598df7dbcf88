/*
 * Turns a picture and its graph by the graph's roll angle about the pixel nearest to its centroid,
 * then renews the box, polygon and matrix in the image info from the turned graph. Graph and info
 * are changed as copies and set in the carrier at the end.
 */
#include "epi_PosCorCnv.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "eim_ImageInfo.h"

void epi_PosCorCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 200, ebs_NAMED );
    f( "in image id =           ", inImageIdE );
    f( "in image info id =      ", inImageInfoIdE );
    f( "in spatial graph id =   ", inSpatialGraphIdE );
    f( "out image id =          ", outImageIdE );
    f( "out image info id =     ", outImageInfoIdE );
    f( "out spatial graph id =  ", outSpatialGraphIdE );
    endFields( f, record() );
}

void epi_PosCorCnv::inProcess() const
{
    const auto& image = dcr().record<eim_Image>( inImageIdE );
    eim_ImageInfo info = dcr().record<eim_ImageInfo>( inImageInfoIdE );
    egp_SpatialGraph graph = dcr().record<egp_SpatialGraph>( inSpatialGraphIdE );

    ets_Int2DVec center;
    center.import( ets_xy( graph.centroid() ), ebs_NEAREST );
    const float angle = graph.rollAngle();
    // Without a roll, or with the centre outside the picture, neither image nor graph is turned,
    // so that they still match.
    if( std::abs( angle ) >= 1e-20f && image.rect().inside( center.x, center.y ) )
    {
        dcr().create<eim_ByteImage>( outImageIdE ).rotate( image, angle, center );
        // Uses the rounded centre, as the image did; the exact centroid would shift the landmarks
        // against the pixels.
        graph.rotateZ( -angle, ets_Float2DVec( center ), graph );
    }
    else
        epi_shadedImage( dcr(), inImageIdE, outImageIdE ) = image;

    info.boundingBox = graph.boundingBox();
    info.boundingPolygon = graph.convexHull();
    info.principalMatrix = graph.principalMat;
    dcr().set( outSpatialGraphIdE, graph );
    dcr().set( outImageInfoIdE, info );
}
