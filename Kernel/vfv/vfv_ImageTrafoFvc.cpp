/*
 * Turns an image into a feature vector by transforming it, finding the places of the cue points in
 * the result and reading a jet or a patch at each. The subclasses choose through isMapped() and
 * takesPatches() which way is taken, and which fields are stored. In process() the image comes
 * first, then the map from the reference plane, then the points, whose vectors pass the local map
 * before they are joined. The confidence is taken from the joined vector before finish() applies
 * the global map. vfv_ImageTrafoCueModelFvc does only the transformation and leaves the rest to an
 * inner creator.
 */
#include "vfv_ImageTrafoFvc.h"

#include "ebs_Fields.h"
#include "egp_GraphFit.h"
#include "ets_ScalarMap.h"
#include "ets_VectorMap.h"
#include "vde_ImageTrafo.h"
#include "vfr_NormalizedFace.h"

// The fields depend on the two virtual methods, so each subclass has to answer them the same way
// when writing and when reading. Otherwise the fields that follow would be read from the wrong
// place.
void vfv_ImageTrafoFvc::blockFields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f.block(
        [&]
        {
            f( "image trafo =       ", imageTrafoE );
            if( isMapped() )
            {
                f( "ref graph =         ", refGraphE );
                f( "ref distance =      ", refDistanceE );
                f( "origin id =         ", originIdE );
            }
            f( "cue model =         ", cueModelE );
            f( "symmetrize model =  ", isSymmetricE );
            if( takesPatches() )
                f( "local img vec map = ", localImgVecMapE );
            f( "local vector map =  ", localVectorMapE );
            f( "conf map =          ", confMapE );
            f( "global vector map = ", vectorMapE );
        } );
}

void vfv_ImageTrafoFixedPatchFvc::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    // Braces are accepted in text but not required. The closing one is expected only if the
    // opening one was consumed.
    const bool isInBraces = f.reading() && f.text() && f.in().accept( "{" );
    f.optional( "image trafo =       ", imageTrafoE );
    f.optional( "cue model =         ", cueModelE );
    // Binary records of version 100 go straight from the cue model to the local image map, without
    // a byte for this flag.
    f.optional( "symmetrize model =  ", isSymmetricE, version > 100 );
    f.optional( "local img vec map = ", localImgVecMapE );
    f.optional( "local vector map =  ", localVectorMapE );
    f.optional( "conf map =          ", confMapE );
    f.optional( "global vector map = ", vectorMapE );
    if( isInBraces )
        f.in().expect( "}" );
}

// From the plane of the reference graph.
ege_RBFMap2D vfv_ImageTrafoFvc::mapOnto( const egp_SpatialGraph& graphA, const ebs_String& signatureA ) const
{
    // This is a copy, so scaling and shifting it leave the stored reference graph alone.
    egp_SpatialGraph refGraph = refGraphE.object<egp_SpatialGraph>();
    const float distance = refDistanceE.distance( refGraph );
    // Written as a negation so that NaN is refused as well as 0. The distance is a divisor below.
    if( !( distance > 0 ) )
        ert_raiseError( "%s:\nreference graph has no eye nodes", signatureA.text() );
    // With nodes 20 apart and a value of 10, the graph is scaled by 0.5. Cue positions are thus
    // given in units of the reference distance.
    vfr_scaleGraph( refGraph, refDistanceE.value / distance );
    if( originIdE >= 0 )
    {
        const int32 index = refGraph.nodeIndex( originIdE );
        if( index < 0 )
            ert_raiseError( "%s:\noriginIdE (%i) on in ref graph", signatureA.text(), originIdE );
        // The shift comes after the scaling, so the chosen node ends exactly at the origin. The
        // copy of the position keeps the node itself from being negated.
        refGraph.translate( ets_Float3DVec( refGraph.node( index ).position ) *= -1 );
    }
    return egp_rbfMap2D( refGraph, graphA, ets_LINEAR, ege_RBF_LINEAR );
}

void vfv_ImageTrafoFvc::sample( const vfv_CueInfo& infoA, const ets_Float2DVec& placeA, const eim_ByteImage& imageA,
                                ets_FloatVec& vecA ) const
{
    // No pose is known here, so only the direction of the surface tilts the frame.
    const ets_Float2DMat frame = vfv_frame( infoA.surface, ets_Float3DMat::identity() );
    if( !takesPatches() )
    {
        const ebs_String signature( "void %s::getJet( const vfv_CueInfo& infoA, const eim_ByteImage& imageA, const "
                                    "vfv_Gabor& gaborA, ets_FloatVec& jetA ) const",
                                    classId().name() );
        vfv_unitJetAt( placeA, frame, infoA, imageA, gaborE, vecA, signature.text() );
        return;
    }
    const ebs_String signature(
        "void %s::getData( const vfv_CueInfo& infoA, const eim_ByteImage& imageA, ets_FloatVec& vecA ) const",
        classId().name() );
    if( localImgVecMapE && infoA.ivmap )
        ert_raiseError( "%s:\nlocalImgVecMapE and ivmap in cue info cannot both be specified at the same time",
                        signature.text() );
    // The product with frame turns the patch in its own plane first and tilts it afterwards. Jets
    // need no such step, because vfv_jetAt adds the angle to its wave directions.
    const ets_Float2DMat turn = ets_Float2DMat().setRotation( infoA.angle * ( M_PI / 180 ) );
    workE->patch.take( placeA, ets_float2DMatProduct( frame, turn ), infoA, imageA, signature.text() );
    // If neither map is set, an empty reference arrives and toVec() falls back on the normalised
    // grey values.
    workE->patch.toVec( localImgVecMapE ? localImgVecMapE : infoA.ivmap, infoA, vecA, signature.text() );
}

float vfv_ImageTrafoFvc::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const
{
    const ebs_String signature = processSignature();
    eim_ByteImage& image = workE->image;
    egp_SpatialGraph& graph = workE->graph;
    if( imageTrafoE )
    {
        const auto* const trafo = imageTrafoE.as<vde_ImageTrafo>();
        if( !trafo )
            ert_raiseError( "%s:\nInvalid image trafo (%s). vde_ImageTrafo expected", signature.text(),
                            imageTrafoE.get()->classId().name() );
        // Only mapped creators need the landmarks in the transformed image. For the others graph
        // keeps what an earlier call left in it, and nothing below reads it.
        isMapped() ? trafo->process( imageA, graphA, image, graph ) : trafo->process( imageA, graphA, image );
    }
    else
    {
        image = imageA;
        graph = graphA;
    }

    ege_RBFMap2D toImage;
    if( isMapped() )
        toImage = mapOnto( graph, signature );
    // Mirror images are taken about x = 0 in the reference plane, or about the middle of the
    // transformed image, so its width must be final by now. In an image 50 wide, x = 20 is paired
    // with 30.
    const auto cuePoints = points( isSymmetricE, isMapped() ? 0 : float( image.width() ) / 2, signature );
    const int32 together = isSymmetricE ? 2 : 1;
    ets_FloatVec vec, pointVec;
    outVecA.size( 0 );
    for( int32 i = 0; i < cuePoints->size(); )
    {
        pointVec.size( 0 );
        // A point and its mirror image have to be neighbours in the list. Their vectors are joined
        // before the local map, which thus sees both at once.
        for( const int32 next = i + together; i < next; ++i )
        {
            const vfv_CueInfo& info = cuePoints->cueInfo( i );
            const ets_Float2DVec position = ets_xy( info.position );
            sample( info, isMapped() ? toImage.map( position ) : position, image, vec );
            pointVec.append( vec );
        }
        if( localVectorMapE )
            localVectorMapE.object<ets_VectorMap>().map( pointVec, pointVec );
        outVecA.append( pointVec );
    }
    // The confidence map gets the vector before the global map changes it. Without a map the
    // confidence is 1.
    const float confidence = confMapE ? confMapE.object<ets_ScalarMap>().map( outVecA ) : 1;
    finish( outVecA, false, vectorMapE );
    return confidence;
}

void vfv_ImageTrafoCueModelFvc::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "image trafo = ", imageTrafoE );
            f( "fvc =         ", fvcE );
        } );
}

float vfv_ImageTrafoCueModelFvc::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                          ets_FloatVec& outVecA ) const
{
    // Any feature vector creator will do for processing, while cueModelFvc() demands one with a
    // cue model.
    const auto* const creator = fvcE.as<vcv_FeatureVectorCreator>();
    if( !creator )
        ert_raiseError( "%s\ninvalid or missing fvcE", processSignature().text() );
    if( !imageTrafoE )
        return creator->process( imageA, graphA, outVecA );
    const auto* const trafo = imageTrafoE.as<vde_ImageTrafo>();
    if( !trafo )
        ert_raiseError( "%s\ninvalid imageTrafoE (%s)", processSignature().text(),
                        imageTrafoE.get()->classId().name() );
    eim_ByteImage image;
    egp_SpatialGraph graph;
    trafo->process( imageA, graphA, image, graph );
    return creator->process( image, graph, outVecA );
}

// An empty reference and an object of another class both fail the cast, so the callers can
// dereference theirs afterwards.
static void checkCreator( const ebs_ObjectRef& refA, const char* signatureA )
{
    if( !refA.as<vfv_CueModelFvc>() )
        ert_raiseError( "%s:\nmissing or incorrect fvcE", signatureA );
}

const vfv_CueModelFvc& vfv_ImageTrafoCueModelFvc::cueModelFvc() const
{
    checkCreator( fvcE, "const vfv_CueModelFvc& vfv_ImageTrafoCueModelFvc::cueModelFvc() const" );
    return *fvcE.as<vfv_CueModelFvc>();
}
vfv_CueModelFvc& vfv_ImageTrafoCueModelFvc::cueModelFvc()
{
    checkCreator( fvcE, "vfv_CueModelFvc& vfv_ImageTrafoCueModelFvc::cueModelFvc()" );
    return *fvcE.as<vfv_CueModelFvc>();
}
