/*
 * Supplies what a detector does unless its class overrides it, and puts landmarks of the patch
 * where a detection lies. The default forms of process() call each other, and so do setRange() and
 * setScaleRange(), so that a class needs to override only one of them. The state isForwardingE
 * tells when a call has come back without meeting an override, which ends the circle with an error
 * or with false. The functions at the end choose the best detection and scale, shift and turn its
 * landmarks.
 */
#include "vde_Detector.h"

#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_Forwarding.h"

#include <algorithm>

const egp_SpatialGraph& vde_Detector::refGraph() const
{
    ert_raiseError( "%s:\nfunction is not implemented in %s", "const egp_SpatialGraph& vde_Detector::refGraph() const",
                    classId().name() );
}
const egp_SpatialGraph& vde_Detector::refGraph( int32 ) const
{
    return refGraph();
}

void vde_Detector::createHeatMap( const eim_Image&, eim_Image& ) const
{
    ert_raiseError( "%s:\nFunction is not available in %s",
                    "void vde_Detector::createHeatMap( const eim_Image& inImageA, eim_Image& outImageA ) const",
                    classId().name() );
}

static const char* const processSignature =
    "int32 process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const";

int32 vde_Detector::process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const
{
    // Byte images are the only kind that can be passed on to the other form. A class that takes
    // different ones has to override this form.
    const auto* const byteImage = ebs_as<eim_ByteImage>( &imageA );
    if( !byteImage )
        ert_raiseError( "%s:\n%s is not handled in %s", processSignature, imageA.classId().name(), classId().name() );
    // One guard is enough for the circle, since the byte form comes through here as well. Without
    // it, a class that overrides neither form would recurse until the stack is full.
    const vde_Forwarding forwarding( isForwardingE );
    if( forwarding.isBack() )
        ert_raiseError( "%s:\nFunction is not implemented in %s", processSignature, classId().name() );
    return process( *byteImage, regionA, infoArrA );
}
int32 vde_Detector::process( const eim_ByteImage& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const
{
    // The cast selects the form for general images; without it this method would call itself.
    return process( static_cast<const eim_Image&>( imageA ), regionA, infoArrA );
}
int32 vde_Detector::process( const eim_ByteImage& imageA, vde_DetInfoArr& infoArrA ) const
{
    return process( imageA, ets_IntRect(), infoArrA );
}

bool vde_Detector::setRange( float minDistA, float maxDistA )
{
    // Coming back here means that neither form is overridden, so the detector does not know the
    // setting. That is an answer and not an error, unlike in process().
    const vde_Forwarding forwarding( isForwardingE );
    return !forwarding.isBack() && setScaleRange( minDistA, maxDistA );
}
bool vde_Detector::setScaleRange( float minA, float maxA )
{
    return setRange( minA, maxA );
}

bool vde_Detector::setRollRange( float, float )
{
    return false;
}
bool vde_Detector::setPanRange( float, float )
{
    return false;
}
bool vde_Detector::setTiltRange( float, float )
{
    return false;
}
bool vde_Detector::setSensitivity( float )
{
    return false;
}
bool vde_Detector::setMaxObjects( float )
{
    return false;
}
bool vde_Detector::addRegion( const ets_IntRect& )
{
    return false;
}
bool vde_Detector::clearRegions()
{
    return false;
}

const ebs_ClassId& vde_Detector::graphClassId() const
{
    return egp_SpatialGraph::record();
}
bool vde_Detector::createGraph( const vde_DetInfo&, egp_SpatialGraph& ) const
{
    return false;
}
bool vde_Detector::createGraph( const vde_DetInfo& infoA, const eim_Image&, egp_SpatialGraph& graphA,
                                float* confA ) const
{
    // The image is not needed here. confA may be null, and it is written only after the graph has
    // been made.
    if( !createGraph( infoA, graphA ) )
        return false;
    if( confA )
        *confA = infoA.act;
    return true;
}

void vde_Detector::setSharedData( ebs_Object* ) {}
void vde_Detector::releaseSharedData( ebs_Object* ) {}

float vde_bestGraph( const vde_Detector& detectorA, const eim_Image& imageA, const ets_IntRect& regionA,
                     egp_SpatialGraph& graphA )
{
    vde_DetInfoArr infos;
    detectorA.process( imageA, regionA, infos );
    if( infos.size() == 0 )
        return 0;
    // A negative first entry stands for a mere candidate, which gets no landmarks.
    if( infos[0].act < 0 )
        return -1;
    const auto isWeaker = []( const vde_DetInfo& info1A, const vde_DetInfo& info2A )
    { return info1A.act < info2A.act; };
    // Stays at -1 if createGraph() knows no landmarks and leaves it alone, which is why the result
    // of that call need not be looked at.
    float confidence = -1;
    detectorA.createGraph( *std::max_element( infos.begin(), infos.end(), isWeaker ), imageA, graphA, &confidence );
    return confidence;
}

egp_SpatialGraph vde_placedView( const egp_SpatialGraph& viewA, const vde_DetInfo& infoA, int32 patchWidthA,
                                 int32 patchHeightA )
{
    egp_SpatialGraph graph = viewA;
    // Scaling must come before the shift, or the corner would be scaled too: a landmark at x = 4
    // with size 2 and the corner at 100 comes to 108.
    graph.scale( infoA.uls.z, {}, graph );
    graph.translate( { infoA.uls.x, infoA.uls.y, 0 } );
    if( infoA.roll != 0 )
    {
        // By now the landmarks are in image coordinates, so the roll has to turn them about the
        // centre of the placed rectangle. rotateZ() takes radians.
        const ets_Float3DVec center = vde_DetInfo::ulsToRect( infoA.uls, patchWidthA, patchHeightA );
        graph.rotateZ( infoA.roll * M_PI / 180, { center.x, center.y, 0 }, graph );
    }
    return graph;
}

egp_SpatialGraph vde_placedHead( const egp_SpatialGraph& headA, const vde_DetInfo& infoA, int32 patchWidthA,
                                 int32 patchHeightA, vde_EulerConvention conventionA )
{
    const ets_Float3DMat pose = vde_poseMat( { infoA.tilt, infoA.pan, infoA.roll }, conventionA );
    egp_SpatialGraph graph;
    // Turns about the middle of the patch while the landmarks are still in its coordinates; size
    // and corner follow. This also fills the graph, which is empty until here.
    graph.rotate( pose, { 0.5f * float( patchWidthA ), 0.5f * float( patchHeightA ), 0 }, headA );
    graph.scale( infoA.uls.z, {}, graph );
    graph.translate( { infoA.uls.x, infoA.uls.y, 0 } );
    // The rotation alone, without size or shift.
    graph.principalMat = pose;
    return graph;
}
