/*
 * Turns a face and its landmarks into a feature vector with the help of a head model in space.
 * process() checks the cue model, centres and scales the head, has the derived class cut out the
 * face, fits the head to the landmarks there and lets the derived class describe the points.
 * Errors carry the signature of the concrete class, which is built once and handed down.
 */
#include "vfv_CueModelFvc.h"

#include "egp_GraphFit.h"
#include "eim_HistEqualization.h"
#include "vde_RefDistance.h"
#include "vfr_NormalizedFace.h"

float vfv_eyeDistance( const egp_SpatialGraph& graphA )
{
    return vde_RefDistance( 0, 1, 0 ).distance( graphA );
}

ebs_String vfv_CueModelFvc::processSignature() const
{
    return ebs_String( "float %s::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& vecA "
                       ") const",
                       classId().name() );
}

ert_TmplPtr<const vfv_CueModel> vfv_CueModelFvc::points( bool isSymmetricA, float xCenterA,
                                                         const ebs_String& signatureA ) const
{
    // Tested before the cast, so that a missing model and one of another class give different
    // errors.
    if( !cueModelE )
        ert_raiseError( "%s:\ncue model missing", signatureA.text() );
    ert_TmplPtr<const vfv_CueModel> model = cueModelE.as<vfv_CueModel>();
    if( !model )
        ert_raiseError( "%s:\ninvalid cue model", signatureA.text() );
    // The wrapper shares the stored model, so no points are copied here.
    if( isSymmetricA )
        model.adopt( new vfv_SymCueModel( cueModelE.pointer(), xCenterA ) );
    return model;
}

vfv_HeadFit::vfv_HeadFit( const egp_SpatialGraph& headA, const egp_SpatialGraph& landmarksA )
    : pose( egp_rigidAlt( headA, landmarksA ) )
{
    egp_SpatialGraph posed;
    // A rigid pose cannot meet all landmarks. The map is fitted from the posed nodes to the
    // landmarks and takes up the rest, so the pose must be ready first.
    posed.transform( pose, headA );
    egp_initRBFMap2D( posed, landmarksA, map, ets_RIGID_MIRROR, ege_RBF_LINEAR );
}

egp_SpatialGraph vfv_HeadFvc::head( const ebs_String& signatureA ) const
{
    egp_SpatialGraph head = refGraphE.object<egp_SpatialGraph>();
    const float distance = vfv_eyeDistance( head );
    // Refuses the -1 of a missing eye, the 0 of two eyes in one place, and NaN, before the
    // division below.
    if( !( distance > 0 ) )
        ert_raiseError( "%s:\nreference graph has no eye nodes", signatureA.text() );
    // Moved first, so that scaling about the origin leaves the centroid there. process() relies on
    // this when it mirrors at x = 0.
    head.translate( head.centroid() *= -1 );
    head.scale( eyeDistanceE / distance, {}, head );
    return head;
}

float vfv_HeadFvc::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, ets_FloatVec& outVecA ) const
{
    const ebs_String signature = processSignature();
    const eim_ByteImage& image = vfr_byteImage( imageA, signature.text() );
    const auto cuePoints = points( isSymmetric(), 0, signature );
    const egp_SpatialGraph model = head( signature );

    // A copy, since normalize() moves the landmarks along with the face. The fit below needs the
    // moved ones.
    egp_SpatialGraph landmarks = graphA;
    normalize( image, model, *cuePoints, landmarks, *faceE );
    if( equalizeHistogramE )
        eim_HistEqualization().process( *faceE, *faceE );
    // describe() appends, so leftovers of an earlier face must go.
    outVecA.size( 0 );
    describe( *faceE, vfv_HeadFit( model, landmarks ), *cuePoints, outVecA );
    finish( outVecA, false, vectorMapE );
    return 1;
}

int32 vfv_HeadFvc::vectorSize( int32 indexA ) const
{
    return cueModelE.object<vfv_CueModel>().jetSize( indexA ) * ( isSymmetric() ? 2 : 1 );
}
