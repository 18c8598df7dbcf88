#include "vfh_PatchFrame.h"

#include "vfr_NormalizedFace.h"

ege_Cluster2D vfh_PatchFrame::align( const epi_CommonDCR& carrierA, eim_ByteImage& faceA, const char* signatureA ) const
{
    const ebs_Flags group = vfr_groupMask( patchBit );
    auto graph = refGraph.object<egp_SpatialGraph>();
    vfr_scaleToEyes( graph, eyeDistance, signatureA );
    ets_FloatRect box = graph.boundingBox( group );
    box.expand( float( patchWidth / 2 ) );
    const float margin = isWarped ? 0 : float( patchWidth / 2 ); // for landmarks that are not where they belong
    const int64 extra = isWarped ? 0 : patchWidth;
    graph.translate( { margin - box.vecMin.x, margin - box.vecMin.y, 0 } );
    vfr_normalizeFace( carrierA.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ),
                       carrierA.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), isWarped,
                       ebs_toInt32( box.width() ) + extra, ebs_toInt32( box.height() ) + extra, graph, faceA,
                       ege_RBF_THIN_PLATE_SPLINE );
    return graph.cluster2D( group );
}
