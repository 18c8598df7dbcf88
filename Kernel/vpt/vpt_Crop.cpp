/*
 * Turns pictures, reference graphs and fitted maps into what a crop needs, and raises an error in
 * the caller's name where they don't serve. The scale is taken from a fit and checked, the size
 * follows from the fit's roll, and the map to the crop is made from both.
 */
#include "vpt_Crop.h"

#include "vde_Pose.h"

vpi_Planes vpt_planes( const eim_Image& imageA, bool allowColorA, const char* signatureA )
{
    const vpi_Planes planes( imageA, allowColorA, signatureA );
    if( !planes.y )
        ert_raiseError( "%s:\nunsupported imageA (%s); must be eim_ByteImage or eim_SegmLCByteImage", signatureA,
                        imageA.classId().name() );
    return planes;
}

static void checkGraph( bool holdsA, const char* signatureA )
{
    if( !holdsA )
        ert_raiseError( "%s:\ninvalid reference graph", signatureA );
}

const egp_SpatialGraph& vpt_refGraph( const ebs_ObjectRef& refA, const char* signatureA )
{
    const auto* const graph = refA.as<egp_SpatialGraph>();
    checkGraph( graph, signatureA );
    return *graph;
}

float vpt_checkedScale( double scaleA, const char* signatureA )
{
    // Checked after the narrowing, so that a number too small for a float, such as 1e-50, is
    // refused as zero.
    const float scale = float( scaleA );
    checkGraph( scale > 0 && std::isfinite( scale ), signatureA );
    return scale;
}

double vpt_scaleOf( const ets_Float3DMat& fitA )
{
    // Scaling by 2 makes the determinant 8. A mirrored map gives a negative result, which
    // vpt_checkedScale refuses.
    return std::cbrt( double( fitA.det() ) );
}

ets_Float2DVec vpt_cropSize( const ets_Float3DMat& fitA, float widthA, float heightA )
{
    const float roll = float( vde_poseVec( fitA, 1 ).z * ( M_PI / 180 ) );
    // The two weights add up to 1: a crop of 100 x 140 becomes 120 x 120 at 45 degrees and 140 x
    // 100 at 90.
    const float upright = float( std::pow( std::cos( double( roll ) ), 2 ) );
    const float lying = float( std::pow( std::sin( double( roll ) ), 2 ) );
    return { upright * widthA + lying * heightA, lying * widthA + upright * heightA };
}

ets_Float3DAlt vpt_cropAlt( ets_Float3DAlt altA, const ets_Float2DVec& sizeA )
{
    altA.invert();
    // The inverted map has its origin in the centre of the crop; this moves it to the corner.
    altA.vec += { sizeA.x / 2, sizeA.y / 2, 0 };
    return altA;
}
