/*
 * Makes a pre-cue from a picture and the graph found in it. The creator fits its reference graph
 * to that graph, turns the fit into a map from the picture to the crop, and applies the one map to
 * the planes and to the graph. The pre-cue then keeps the coded planes and the coded graph, which
 * is decoded anew at each request.
 */
#include "vpt_JpvPreCue.h"

#include "egp_GraphFit.h"
#include "vde_Pose.h"
#include "vpt_Crop.h"
#include "vpt_graphCoder.h"

void vpt_JpvPreCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.sealed( "esm_InStream& vpt_JpvPreCue::read( esm_InStream& inA )",
              [&]
              {
                  f( "id =          ", idE );
                  dataFields( f );
                  f( "graph data =  ", graphDataE );
                  paramFields( f );
              } );
}

void vpt_JpvPreCue::getGraph( egp_SpatialGraph& graphA ) const
{
    // The positions are in pixels of the crop, not of the picture, as createPreCue stored them.
    graphA = vpt_graphDecode( graphDataE );
}

void vpt_JpvPreCueCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "ref graph =    ", refGraphE );
    f( "upright =      ", uprightE );
    f( "allow color =  ", allowColorE );
    if( version > 100 )
        f( "ref distance = ", refDistanceE );
    else
    {
        // Version 100 holds only the number. The other settings must be in place first, as the
        // read replaces just the value.
        refDistanceE = vde_RefDistance( 0, 1, 0 );
        f( "ref distance = ", refDistanceE.value );
    }
    f( "ref center =   ", refCenterE );
    f( "ref width =    ", refWidthE );
    f( "ref height =   ", refHeightE );
    codingE.fields( f );
}

// Carries positions in space, as seen from the centre of the crop and in its pixels, to the picture.
ets_Float3DAlt vpt_JpvPreCueCreator::fit( const egp_SpatialGraph& graphA, const char* signatureA ) const
{
    // A copy, since the steps below scale and move it.
    egp_SpatialGraph reference = vpt_refGraph( refGraphE, signatureA );
    const float distance = refDistanceE.distance( reference );
    // A measured distance of 80 and a wanted one of 40 give the scale 0.5. A distance of zero
    // gives no finite scale and is refused.
    reference.scale( vpt_checkedScale( refDistanceE.value / distance, signatureA ), {}, reference );
    // Puts the point that lies refCenterE away from the centroid at the origin. This comes after
    // the scaling, because refCenterE counts in pixels of the crop.
    reference.translate( ets_float3DVecSum( refCenterE, reference.centroid() ) *= -1 );
    return egp_rigidAlt( reference, graphA );
}

void vpt_JpvPreCueCreator::createPreCue( const eim_Image& imageA, const egp_SpatialGraph& graphA, int32 idA,
                                         evc_PreCue& preCueA ) const
{
    const char* const signature = "void vpt_JpvPreCueCreator::createPreCue( const eim_Image& imageA, const "
                                  "egp_SpatialGraph& graphA, int32 idA, evc_PreCue& preCueA ) const";
    auto* const preCue = ebs_as<vpt_JpvPreCue>( &preCueA );
    if( !preCue )
        ert_raiseError( "%s:\nincorrect preCueA (%s)", signature, preCueA.classId().name() );
    const vpi_Planes planes = vpt_planes( imageA, allowColorE, signature );

    ets_Float3DAlt alt = fit( graphA, signature );
    // Checked for both cases, though only the second one uses the number: a fit without a positive
    // scale is an error in either.
    const float scale = vpt_checkedScale( vpt_scaleOf( alt.mat ), signature );
    ets_Float2DVec size( refWidthE, refHeightE );
    if( uprightE )
    {
        ets_FloatVec rigid = vde_rigidVec( alt.mat, 1 );
        rigid[0] = rigid[1] = 0; // only the roll is undone
        alt.mat = vde_rigidMat( rigid, 1 );
    }
    else
    {
        // The size reads the roll from the matrix, so it must be found before the next line leaves
        // nothing but the scale.
        size = vpt_cropSize( alt.mat, refWidthE, refHeightE );
        alt.mat = ets_Float3DMat::diagonal( scale, scale, scale );
    }
    // From here on the map leads from the picture to the crop.
    alt = vpt_cropAlt( alt, size );

    eim_ByteImage y;
    vpt_crop( y, *planes.y, alt, size, signature );
    eim_UVByteImage uv;
    if( planes.uv )
    {
        ets_Float3DAlt uvAlt = alt;
        // Matrix and vector are both scaled, so with a uvScale of 0.5 what fell on (100, 60) falls
        // on (50, 30).
        uvAlt.mat *= codingE.uvScale;
        uvAlt.vec *= codingE.uvScale;
        // This shrinks size itself, so the crop of y has to be taken before.
        vpt_crop( uv, *planes.uv, uvAlt, size *= codingE.uvScale, signature );
    }
    egp_SpatialGraph graph;
    graph.transform( alt, graphA );

    // The pre-cue is changed only from here on; an error in the steps above leaves it as it was.
    preCue->idE = idA;
    preCue->graphDataE = vpt_graphEncode( graph );
    preCue->code( y, planes.uv ? &uv : nullptr, codingE );
}
