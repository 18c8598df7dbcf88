/*
 * Measures how the phases of wavelets change between a landmark and points on a circle around it,
 * and records how far this departs from the change in a plain wave. process() prepares a cue image
 * for each level, then goes node by node and level by level, placing the points, extracting their
 * jets and appending the departures. Levels, points and jets are shared through workE and
 * overwritten in each round, so appendDepartures() must run before the next points are placed.
 */
#include "vfr_GradPhaseFeatureVectorCreator.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egc_phaseDisp.h"

static const char* const signature =
    "void vfr_GradPhaseFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA, "
    "ets_FloatVec& vecA ) const";

static constexpr int32 mostDisplacements = 720; // half a degree apart

void vfr_GradPhaseFeatureVectorCreator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102 );
    f( "gabor param =            ", gaborParamE );
    f( "ref graph =              ", refGraphE );
    f( "filter bit =             ", filterBitE );
    f( "mirror bit =             ", mirrorBitE );
    f( "eye distance =           ", eyeDistanceE );
    f( "work width =             ", workWidthE );
    if( version > 101 )
        f( "background suppression = ", suppressBackgroundE );
    f( "hist equalization =      ", equalizeHistogramE );
    f( "radius =                 ", radiusE );
    f( "displacements =          ", displacementsE );
    if( version > 100 )
        f( "triangles =              ", trianglesE );
    f( "vector map =             ", vectorMapE );
    // Comes before the number enters the sizes below. 0 is allowed and leads to an empty vector.
    f.check( displacementsE >= 0 && displacementsE <= mostDisplacements,
             "the number of displacements must be 0 to 720" );
    if( f.reading() )
    {
        const auto* const graph = refGraphE.as<egp_SpatialGraph>();
        // The 2 makes room for the triangles, whether or not they are on: 3 nodes, 16 wavelets and
        // 3 displacements give 288 values. The product starts as a double, so large settings do
        // not overflow an int32.
        const double values = 2.0 * displacementsE * gaborParamE.size() * ( graph ? graph->nodeCount() : 1 );
        f.in().allows( ebs_saturate<int64>( values * sizeof( float ) ) );
        // Each wavelet may be as large as the face, and each level has a copy of that.
        f.in().allows( ebs_saturate<int64>( double( gaborParamE.size() ) * workWidthE * workWidthE ) );
    }
}

void vfr_GradPhaseFeatureVectorCreator::prepareLevels( const eim_ByteImage& faceA ) const
{
    std::vector<Level>& levels = workE->levels;
    // Resizing keeps the levels that are already there, so their cue images can use their wavelets
    // again for the next face.
    levels.resize( gaborParamE.size() ? gaborParamE.levels() : 0 );
    double length = gaborParamE.maximum();
    for( Level& level : levels )
    {
        // Each level becomes a parameter set with a single level, so that it can have a circle of
        // its own. A maximum of 1 and a factor of 0.9 give 1, 0.9, 0.81 and so on.
        level.gaborParam.init( 1, gaborParamE.directions(), length, 1, gaborParamE.sigma(), gaborParamE.precision() );
        level.cueImage.create( faceA, level.gaborParam );
        length *= gaborParamE.factor();
    }
}

void vfr_GradPhaseFeatureVectorCreator::placePoints( const ets_Float2DVec& centerA, float radiusA,
                                                     bool isMirroredA ) const
{
    ege_Cluster2D& points = workE->points;
    // One more than the circle has, as point 0 is the landmark itself.
    points.size( displacementsE + 1 );
    points[0] = centerA;
    for( int32 i = 0; i < displacementsE; ++i )
    {
        // With 4 points the angles lead to the right, down, to the left and up, since y grows
        // downwards. For a mirrored node x changes sign, so the points begin on the left.
        const auto angle = float( i * 2 * M_PI / displacementsE );
        const auto x = float( std::cos( double( angle ) ) * radiusA ),
                   y = float( std::sin( double( angle ) ) * radiusA );
        points[i + 1] = { centerA.x + ( isMirroredA ? -x : x ), centerA.y + y };
    }
}

// For each direction. Those of a mirrored face come in the order of the other ones.
void vfr_GradPhaseFeatureVectorCreator::appendDepartures( const egc_GaborParam& gaborParamA, int32 pointA, int32 otherA,
                                                          bool isMirroredA, ets_FloatVec& outVecA ) const
{
    const Work& work = *workE;
    const ebs_AbsPhase* const jet = work.jets.jet( pointA );
    const ebs_AbsPhase* const otherJet = work.jets.jet( otherA );
    ets_Float2DVec way = ets_float2DVecDiff( work.points[pointA], work.points[otherA] );
    // Image points count y downwards, while the product with the wave vectors takes it upwards.
    way.y = -way.y;
    for( int32 i = 0; i < gaborParamA.size(); ++i )
    {
        // With 8 directions a mirrored node reads 0, 7, 6, 5, 4, 3, 2, 1. Direction 0 keeps its
        // place, but its wave runs backwards in the mirror, so its departure changes sign below.
        const int32 direction = isMirroredA && i > 0 ? gaborParamA.size() - i : i;
        const float expected = ets_float2DVecDot( gaborParamA.kArr()[direction], way );
        // A wavelet of 1 radian a pixel expects 3 over 3 pixels to the right. If the image gains
        // only 2.7 there, the departure is -0.3.
        const float departure = egc_radians( jet[direction].phase - egc_phase( expected ) - otherJet[direction].phase );
        outVecA.append( isMirroredA && i == 0 ? -departure : departure );
    }
}

float vfr_GradPhaseFeatureVectorCreator::process( const eim_Image& imageA, const egp_SpatialGraph& graphA,
                                                  ets_FloatVec& outVecA ) const
{
    const vfr_FaceJets& face = normalizedFace( imageA, graphA, signature );
    // prepareLevels() needs the directions, maximum and factor, which a mere list of wavelets does
    // not give.
    if( !gaborParamE.isGenerated() )
        ert_raiseError( "%s:\ngabor parameters must be specified in compact form (levels, directions, ...)",
                        signature );
    prepareLevels( face.image );
    outVecA.size( 0 );
    for( const int32 index : face.refGraph.nodeIndexArr( usedNodes() ) )
    {
        const egp_SpatialNode& node = face.refGraph.node( index );
        const bool isMirrored = node.isIn( mirroredNodes() );
        for( const Level& level : workE->levels )
        {
            // The set has one level, so its maximum is the wave number of that level; a value of 1
            // means a wavelength of 6.28 pixels. Coarser levels thus get wider circles.
            const float wavelength = 6.2831855f / level.gaborParam.maximum();
            placePoints( ets_xy( node.position ), wavelength * radiusE, isMirrored );
            level.cueImage.extractCues( workE->points, workE->jets );
            for( int32 i = 1; i <= displacementsE; ++i )
            {
                appendDepartures( level.gaborParam, i, 0, isMirrored, outVecA );
                // The other point is the one before on the circle, and the first point takes the
                // last: with 4 points the pairs are 1-4, 2-1, 3-2 and 4-3.
                if( trianglesE )
                    appendDepartures( level.gaborParam, i, i == 1 ? displacementsE : i - 1, isMirrored, outVecA );
            }
        }
    }
    finish( outVecA, false, vectorMapE );
    return 1;
}
