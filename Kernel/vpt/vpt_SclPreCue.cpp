#include "vpt_SclPreCue.h"

#include "egp_GraphFit.h"
#include "eim_Scaling.h"
#include "ets_IntRect.h"
#include "vde_RefDistance.h"
#include "vpt_Crop.h"

void vpt_SclPreCue::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    const auto body = [&]
    {
        f( "id =    ", idE );
        f( "image = ", imageE );
        f( "graph = ", graphE );
        f( "binary size = ", binarySizeE );
        f( "hash =        ", hashE );
    };
    if( version > 100 )
        f.sealed( "esm_InStream& vpt_SclPreCue::read( esm_InStream& inA )", body );
    else
        body();
}

void vpt_SclPreCue::measure()
{
    binarySizeE = 0;
    hashE = 0;
    ebs_ByteArr bytes;
    writeToMem( bytes, esm_IO_BINARY );
    binarySizeE = bytes.size();
    for( int32 i = 0; i < bytes.size(); ++i )
        hashE += uint32( bytes[i] ) << i % 4;
}

void vpt_SclPreCueCreator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ref graph =    ", refGraphE );
    f( "ref distance = ", refDistanceE );
    f( "ref center =   ", refCenterE );
    f( "ref width =    ", refWidthE );
    f( "ref height =   ", refHeightE );
    f( "scl thr =      ", sclThrE );
}

float vpt_refNodeDistance( const egp_SpatialGraph& graphA )
{
    return vde_RefDistance( 0, 1, 0 ).distance( graphA );
}

void vpt_SclPreCueCreator::createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                                         evc_PreCue& preCueA ) const
{
    const char* const signature = "void vpt_SclPreCueCreator::createPreCue( const eim_Image& imageA, const "
                                  "egp_SpatialGraph& graphA, int32 idA, evc_PreCue& preCueA ) const";
    auto* const preCue = ebs_as<vpt_SclPreCue>( &preCueA );
    if( !preCue )
        ert_raiseError( "%s:\ninvalid preCueA (%s); must be vpt_SclPreCue", signature, preCueA.classId().name() );
    const eim_ByteImage& source = *vpt_planes( imageA, false, signature ).y;

    const egp_SpatialGraph& reference = vpt_refGraph( refGraphE, signature );
    const float unit = vpt_checkedScale( vpt_refNodeDistance( reference ) / refDistanceE, signature );
    const ets_Float3DAlt fit = egp_rigidAlt( reference, graphA );
    const float scale = vpt_checkedScale( unit * vpt_scaleOf( fit.mat ), signature ); // pixels for one of the crop
    ets_Float3DVec center = refCenterE;
    center = fit.apply( ets_float3DVecSum( center *= unit, reference.centroid() ) );
    const ets_Float2DVec size = vpt_cropSize( fit.mat, refWidthE, refHeightE );

    ets_FloatRect rect( ets_xy( center ), size.x * scale, size.y * scale );
    rect.vecMax += { 1, 1 };
    const ets_IntRect region = ets_IntRect( rect ).intersect( source.rect() );
    eim_ByteImage& image = preCue->imageE;
    egp_SpatialGraph& graph = preCue->graphE;
    if( scale >= sclThrE && sclThrE < 2 )
    {
        const ets_Float3DAlt alt = vpt_cropAlt( { center, ets_Float3DMat::diagonal( scale, scale, scale ) }, size );
        vpt_crop( image, source, alt, size, signature );
        graph.transform( alt, graphA );
    }
    else
    {
        graph = graphA;
        graph.translate( { -float( region.vecMin.x ), -float( region.vecMin.y ), 0 } );
        if( scale >= sclThrE )
        {
            const int32 side = ebs_toInt32( scale );
            eim_averageBlocks( source, region, side, image );
            graph.scale( 1 / float( side ), {}, graph );
        }
        else
            image.copy( source, region );
    }
    preCue->idE = idA;
    preCue->measure();
}
