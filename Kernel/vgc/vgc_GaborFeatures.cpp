/*
 * Judges a face by the magnitudes of Gabor wavelets at points of a normalized picture. Both
 * features warp the image so that its landmarks fall on the reference graph, extract jets there,
 * and reduce them to one number: the first through a patch for a vpf_Feature, the second through a
 * weighted sum. Reading checks the sizes and indices that evaluate() later uses without a test.
 * Each feature works in its cached vfr_FaceJets, which is overwritten by every evaluation.
 */
#include "vgc_GaborFeatures.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "egp_GraphFit.h"

static constexpr int32 workSize = 128; // of the picture that the grid covers

// The bytes that a jet takes up. There must be wavelets, and not too many.
static int64 jetBytes( ebs_Fields& f, int32 levelsA, int32 orientationsA )
{
    // Both factors are tested before they are multiplied, as two negative ones would give a
    // positive count. The product is taken in 64 bits, so large factors don't overflow.
    const int64 count = std::min( levelsA, orientationsA ) > 0 ? int64( levelsA ) * orientationsA : 0;
    f.check( count > 0 && count <= 32768, "the number of wavelets must be 1 to 32768" );
    return count * int64( sizeof( ebs_AbsPhase ) );
}

void vgc_GaborGenderFeature::fields( ebs_Fields& f )
{
    f.version( record(), 101 );
    patchFields( f );
    f( "ref graph = ", refGraphE );
    f( "levels = ", levelsE );
    f( "orientations = ", orientationsE );
    // This must come before the next check, since gridSide() and tileSide() divide by the two
    // numbers.
    const int64 bytes = jetBytes( f, levelsE, orientationsE );
    // These limits keep evaluate() within its arrays: the spacing is at least 1, a tile has no
    // more pixels than the grid has points, and the tiles end within the patch. A width of 32 with
    // 8 levels and 8 orientations gives a grid and tiles of side 4; with 4 orientations the tiles
    // would have side 8 and are refused.
    f.check( gridSide() <= workSize && tileSide() > 0 && tileSide() <= gridSide() &&
                 tileSide() * orientationsE <= patchHeightE,
             "the tiles of the wavelets don't fit the patch" );
    if( f.reading() )
        f.in().allows( gridSide() * gridSide() * bytes );
}

float vgc_GaborGenderFeature::evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const
{
    vfr_FaceJets& face = *faceE;
    // Scaling and centering change the graph in place, so each call starts again from the stored
    // one. A patch 32 wide is scaled by 128 / 32 = 4.
    face.refGraph = refGraphE;
    vfr_scaleGraph( face.refGraph, float( workSize ) / float( patchWidthE ) );
    vfr_centerGraph( face.refGraph, workSize, workSize );
    face.image.warp( imageA, egp_alt2D( graphA, face.refGraph, ets_RIGID ), workSize, workSize );

    const int32 spacing = workSize / gridSide();
    // Half a spacing keeps the grid off the border: with 4 points a side the spacing is 32, and
    // they lie at 16, 48, 80 and 112.
    const auto first = float( spacing / 2 );
    ege_Cluster2D grid;
    grid.grid( first, first, gridSide(), gridSide(), float( spacing ) );
    egc_GaborParam gaborParam;
    gaborParam.init( levelsE, orientationsE, 1.4, 0.8333, 4.63, 6 );
    face.extract( gaborParam, grid );

    eim_ByteImage patch( patchWidthE, patchHeightE );
    // The tiles may leave a margin that nothing else writes. A patch of 35 x 35 with 8 x 8 tiles
    // of side 4 keeps 3 columns and 3 rows of zeros.
    patch.fill( 0 );
    const int32 side = tileSide();
    for( int32 level = 0; level < levelsE; ++level )
        for( int32 orientation = 0; orientation < orientationsE; ++orientation )
            for( int32 i = 0; i < side * side; ++i )
            {
                // Entry n of a jet goes to tile column n % levelsE and tile row n / levelsE. With
                // 8 levels and side 4, entry 19 fills the tile that begins at column 12, row 8.
                // Magnitudes of 1 and more become 255.
                const float magnitude = face.jets.jet( i )[level + levelsE * orientation].magnitude;
                patch.row( orientation * side + i / side )[level * side + i % side] =
                    uint8( std::min( ebs_toInt32( 255 * magnitude ), 255 ) );
            }
    return judge( patch.begin(), patchWidthE );
}

void vgc_LogLossGaborFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature dimension = ", featureDimensionE );
    f( "feature indices = ", featureIndicesE );
    f( "feature weights = ", featureWeightsE );
    f( "gabor locations = ", gaborLocationsE );
    f( "ref graph = ", refGraphE );
    f( "levels = ", levelsE );
    f( "orientations = ", orientationsE );
    f( "maximum = ", maximumE );
    f( "factor = ", factorE );
    f( "sigma = ", sigmaE );
    f( "precision = ", precisionE );
    f( "work size = ", workSizeE );
    f( "score adjust factor = ", scoreAdjustFactorE );
    const int64 bytes = jetBytes( f, levelsE, orientationsE );
    f.check( workSizeE > 0, "work size must be positive" );
    if( !f.reading() )
        return;
    f.in().allows( int64( workSizeE ) * workSizeE );
    f.in().allows( gaborLocationsE.size() * bytes );
    check();
}

// Afterwards every index pair points into the magnitudes and has its weight, which evaluate()
// relies on. One location with 8 levels and 8 orientations needs a dimension of 64, with indices
// up to 63.
void vgc_LogLossGaborFeature::check() const
{
    const char* const signature = "void vgc_LogLossGaborFeature::prepare() const";
    if( int64( gaborLocationsE.size() ) * levelsE * orientationsE != featureDimensionE )
        ert_raiseError( "%s:\nvgc_LogLossGaborFeature:: parameters dimension do not match\n", signature );
    if( featureIndicesE.size() != featureWeightsE.size() )
        ert_raiseError( "%s:\nvgc_LogLossGaborFeature:: featureIndicesE.size() != featureWeightsE.size() \n",
                        signature );
    for( const ets_Int2DVec& pair : featureIndicesE )
        if( pair.x < 0 || pair.y < -1 || std::max( pair.x, pair.y ) >= featureDimensionE )
            ert_raiseError( "%s:\nvgc_LogLossGaborFeature:: featureIndicesE contains invalid index\n", signature );
}

float vgc_LogLossGaborFeature::evaluate( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const
{
    vfr_FaceJets& face = *faceE;
    // The reference graph is used as it stands, so it must be given in pixels of the work image.
    face.image.warp( imageA, egp_alt2D( graphA, refGraphE, ets_RIGID ), workSizeE, workSizeE );
    egc_GaborParam gaborParam;
    gaborParam.init( levelsE, orientationsE, maximumE, factorE, sigmaE, precisionE );
    face.extract( gaborParam, gaborLocationsE );

    const ebs_AbsPhaseArr& values = face.jets.elements();
    float sum = 0;
    for( int32 i = 0; i < featureIndicesE.size(); ++i )
    {
        const ets_Int2DVec& pair = featureIndicesE[i];
        const float other = pair.y < 0 ? 1 : values[pair.y].magnitude;
        // A weight of 0.5 with magnitudes 0.2 and 0.3 adds 0.03; with -1 as the second index it
        // adds 0.1.
        sum += featureWeightsE[i] * values[pair.x].magnitude * other;
    }
    return sum * scoreAdjustFactorE;
}
