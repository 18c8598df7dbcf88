/*
 * Fits a plane affine map that carries a record of the carrier onto a reference object, and
 * applies it to a list of records. inProcess() drives it: fit() supplies the map, the optional
 * maps are put before and after it, the whole is stored, and transform() fills a target for each
 * listed source that is there. Sources and targets are two arrays that belong together by index,
 * so they must stay equally long. The pairs are worked off in order, and a later one can read what
 * an earlier one wrote.
 */
#include "epi_AltCnv.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "eim_Image.h"
#include "eim_ImageInfo.h"

void epi_AltCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 100, ebs_NAMED );
    f( "src ref obj id =     ", srcRefObjIdE );
    f( "dst ref obj ref =    ", dstRefObjRefE );
    f( "group bf =           ", groupBfE );
    f( "alt type =           ", altTypeE );
    f( "pre alt ref =        ", preAltRefE );
    f( "post alt ref =       ", postAltRefE );
    f( "eff alt id =         ", effAltIdE );
    transformList( f );
    f( "width =           ", widthE );
    f( "height =          ", heightE );
    endFields( f, record() );
    checkImageSize( f, widthE, heightE );
}

void epi_AltCnv::transformList( ebs_Fields& f )
{
    const ebs_Names& names = ebs_names( epi_DCRID() );
    f.line( "transform following objects:" );
    // Binary data hold two plain arrays, whose sizes must agree because inProcess() uses one index
    // for both. Text holds pairs instead, up to end_of_list.
    if( !f.text() )
    {
        f.value( sourceIdsE );
        f.value( targetIdsE );
        f.check( sourceIdsE.size() == targetIdsE.size(), "each record needs a target" );
    }
    else if( f.reading() )
    {
        // Emptied first, or the pairs read here would be added to those of an earlier
        // configuration.
        sourceIdsE.size( 0 );
        targetIdsE.size( 0 );
        while( !f.in().accept( "end_of_list" ) )
        {
            sourceIdsE.append( names.read( f.in() ) );
            f.in().expect( "to" );
            targetIdsE.append( names.read( f.in() ) );
        }
    }
    else
    {
        for( int32 i = 0; i < sourceIdsE.size(); ++i )
            f.out().write(
                ebs_String( "%s to %s\n", names.name( sourceIdsE[i] ), names.name( targetIdsE[i] ) ).text() );
        f.line( "end_of_list" );
    }
}

void epi_AltCnv::collectivate()
{
    dstRefObjRefE.pointer().resolve();
    preAltRefE.collectivate();
    postAltRefE.collectivate();
}

void epi_AltCnv::free()
{
    dstRefObjRefE = ebs_ObjectFRef();
    preAltRefE.release();
    postAltRefE.release();
    sourceIdsE.free();
    targetIdsE.free();
}

ets_Float2DAlt epi_AltCnv::fit( const ebs_Object& srcA, const ebs_Object& dstA ) const
{
    const auto* const info = ebs_as<eim_ImageInfo>( &srcA );
    const auto* const image = ebs_as<eim_Image>( &srcA );
    const auto* const cluster = ebs_as<ege_Cluster2D>( &srcA );
    const auto* const graph = ebs_as<egp_SpatialGraph>( &srcA );
    const auto* const dstRect = ebs_as<ets_FloatRect>( &dstA );
    const auto* const dstGraph = ebs_as<egp_SpatialGraph>( &dstA );
    const auto* const dstCluster = ebs_as<ege_Cluster2D>( &dstA );
    if( !dstRect && !dstGraph && !dstCluster )
        ert_raiseError( "inProcess(): dstRefObjRefE references unhandled object '%s'", dstA.classId().name() );
    if( !info && !image && !cluster && !graph )
        ert_raiseError( "inProcess(): srcRefObjIdE '%s' refers to object '%s' which is not comparable to object of "
                        "dstRefObjRefE '%s'",
                        ebs_names( srcRefObjIdE ).name( srcRefObjIdE ), srcA.classId().name(), dstA.classId().name() );

    // Gives an empty graph for null, so both parts can be made before it is known which side is a
    // graph at all. groupBfE picks landmarks from graphs only; a cluster counts as a whole.
    const auto selected = [this]( const egp_SpatialGraph* graphA )
    {
        egp_SpatialGraph part;
        if( graphA )
            part.subGraph( *graphA, graphA->nodeIndexArr( groupBfE ), egp_NODE_INDEX );
        return part;
    };
    const egp_SpatialGraph srcPart = selected( graph ), dstPart = selected( dstGraph );
    // A rectangle, an image or image information offers nothing but a box. One such side is enough
    // to reduce the other to its box too.
    if( dstRect || info || image )
    {
        const ets_FloatRect srcBox = info      ? info->boundingBox
                                     : image   ? ets_FloatRect( image->rect() )
                                     : cluster ? cluster->boundingBox()
                                               : srcPart.boundingBox();
        return srcBox.alt( dstRect      ? *dstRect
                           : dstCluster ? dstCluster->boundingBox()
                                        : dstPart.boundingBox(),
                           altTypeE );
    }
    if( graph && dstGraph )
        return egp_alt2D( srcPart, dstPart, altTypeE );
    // At least one side is a cluster here, so a graph on the other side is turned into one.
    return ( cluster ? *cluster : srcPart.cluster2D() ).alt( dstCluster ? *dstCluster : dstPart.cluster2D(), altTypeE );
}

void epi_AltCnv::transform( const ebs_Object& srcA, ebs_Object& dstA, const ets_Float3DAlt& altA, epi_DCRID idA ) const
{
    const ets_Float2DAlt alt = altA.toFloat2DAlt();
    // The target was created with the class of the source, so the cast of srcA in this branch
    // cannot give null. Images leave before the assignment below, since warp() fills a picture of
    // widthE by heightE from the source.
    if( auto* const image = ebs_as<eim_Image>( &dstA ) )
    {
        image->warp( *ebs_as<eim_Image>( &srcA ), alt, widthE, heightE );
        return;
    }
    // The other classes start as a full copy and are then mapped in place. Graphs take the map in
    // 3D, clusters and image information its 2D form.
    dstA = srcA;
    if( auto* const graph = ebs_as<egp_SpatialGraph>( &dstA ) )
        graph->transform( altA );
    else if( auto* const cluster = ebs_as<ege_Cluster2D>( &dstA ) )
        cluster->map( alt );
    else if( auto* const info = ebs_as<eim_ImageInfo>( &dstA ) )
    {
        ege_Cluster2D corners; // all four, since a turn makes others the outer ones
        corners.grid( 2, 2, info->boundingBox );
        corners.map( alt );
        info->boundingBox = corners.boundingBox();
        info->boundingPolygon.transform( alt );
    }
    else
        ert_raiseError( "inProcess(): object of id '%s' is '%s' and cannot be converted", ebs_names( idA ).name( idA ),
                        srcA.classId().name() );
}

void epi_AltCnv::inProcess() const
{
    ets_Float3DAlt alt;
    alt.setIdentity();
    // When the source record or the reference is missing, the map stays the identity, and only the
    // maps before and after have an effect.
    if( dcr().contains( srcRefObjIdE ) && dstRefObjRefE.get() )
        alt.import( fit( dcr().object( srcRefObjIdE ), *dstRefObjRefE.get() ) );
    // Assigning through the object converts, so the reference may also hold a 2D map.
    const auto mapOf = []( const ebs_ObjectRef& refA )
    {
        ets_Float3DAlt map;
        map = *refA.get();
        return map;
    };
    if( preAltRefE )
        alt = mapOf( preAltRefE ).then( alt );
    if( postAltRefE )
        alt = alt.then( mapOf( postAltRefE ) );
    if( effAltIdE != epi_UNUSED )
        dcr().set( effAltIdE, alt );

    ert_TmplPtr<eim_ImageInfo> info; // held, since a later result may take its place
    ert_TmplPtr<egp_SpatialGraph> graph;
    for( int32 i = 0; i < sourceIdsE.size(); ++i )
    {
        if( !dcr().contains( sourceIdsE[i] ) )
            continue;
        // Held, because source and target id may be equal: create() then puts a new object in the
        // place of the one still to be read.
        const auto source = dcr().hold<ebs_Object>( sourceIdsE[i] );
        ebs_Object& target = dcr().create( targetIdsE[i], source->classId() );
        transform( *source, target, alt, epi_DCRID( sourceIdsE[i] ) );
        if( auto* const targetInfo = ebs_as<eim_ImageInfo>( &target ) )
            info = targetInfo;
        if( auto* const targetGraph = ebs_as<egp_SpatialGraph>( &target ) )
            graph = targetGraph;
    }
    // The box of the landmarks is tighter than the one around four turned corners, so it replaces
    // that. If the list yields several graphs or image informations, the last of each counts.
    if( info && graph )
    {
        info->boundingBox = graph->boundingBox();
        info->boundingPolygon = graph->convexHull();
    }
}
