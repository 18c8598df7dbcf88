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
    const auto inImage = dcr().hold<eim_Image>( inImageIdE );
    const auto inInfo = dcr().hold<eim_ImageInfo>( inImageInfoIdE );
    const auto inGraph = dcr().hold<egp_SpatialGraph>( inSpatialGraphIdE );
    auto& outImage = dcr().set<eim_ByteImage>( outImageIdE );
    auto& outInfo = dcr().set<eim_ImageInfo>( outImageInfoIdE );
    auto& outGraph = dcr().set<egp_SpatialGraph>( outSpatialGraphIdE );

    ets_Int2DVec center;
    center.import( ets_xy( inGraph->centroid() ), ebs_NEAREST );
    const float angle = inGraph->rollAngle();
    const bool isRolled = std::abs( angle ) >= 1e-20f && inImage->rect().inside( center.x, center.y );
    outGraph = *inGraph;
    if( isRolled )
    {
        outImage.rotate( *inImage, angle, center );
        outGraph.rotateZ( -angle, ets_Float2DVec( center ), outGraph );
    }
    else
        outImage = *inImage;

    outInfo = *inInfo;
    outInfo.boundingBox = outGraph.boundingBox();
    outInfo.boundingPolygon = outGraph.convexHull();
    outInfo.principalMatrix = outGraph.principalMat;
}
