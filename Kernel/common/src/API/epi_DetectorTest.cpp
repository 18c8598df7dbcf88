/*
 * Measures how often a face finder errs on pictures with known faces, and raises an error when a
 * rate exceeds its limit. run() checks the settings, sets up the module and calls runPicture() for
 * each picture, which adds to one shared Counts. There bestMatch() compares each graph found with
 * the known faces: one without a match is a false positive, and a face that nothing matched is
 * missed. The rates come from the sums over all pictures, so a large picture weighs more than a
 * small one.
 */
#include "epi_DetectorTest.h"

#include "ebs_Fields.h"
#include "ebs_FileName.h"
#include "ebs_StringObj.h"
#include "ebs_Time.h"
#include "egp_GraphFit.h"
#include "eim_RGBByteImage.h"

#include <unistd.h>

static const char* const signature = "void epi_DetectorTest::run() const";

void epi_DetectorTest::fields( ebs_Fields& f )
{
    ebs_Test::fields( f );
    f.version( record(), 100 );
    f( "module =              ", moduleE );
    f( "min distance =        ", minDistanceE );
    f( "max distance =        ", maxDistanceE );
    f( "max roll =            ", maxRollE );
    f( "ground truth =        ", groundTruthE );
    f( "graph sim threshold = ", graphSimThresholdE );
    f( "max fpr =             ", maxFprE );
    f( "max fnr =             ", maxFnrE );
}

// The graph of a known face; none when it has no landmarks.
static const egp_SpatialGraph* landmarksOf( const ebs_Object* faceA )
{
    const auto* const face = ebs_as<ebs_ObjectSet>( faceA );
    return face && face->contains( 2 ) ? face->objectRef( 2 ).as<egp_SpatialGraph>() : nullptr;
}

int32 epi_DetectorTest::bestMatch( const egp_SpatialGraph& graphA, const ebs_ObjectList& facesA ) const
{
    int32 best = -1;
    // Starting at the threshold lets a ratio equal to it match. Among equal ratios the later face
    // wins: with 0.8 as threshold, 0.8, 0.9 and 0.9 give index 2.
    float bestRatio = graphSimThresholdE;
    for( int32 i = 0; i < facesA.size(); ++i )
    {
        const egp_SpatialGraph* const landmarks = landmarksOf( facesA.at( i ) );
        const float ratio = landmarks ? egp_matchRatio( graphA, *landmarks ) : -1;
        if( !landmarks || !( ratio >= bestRatio ) ) // a ratio that is no number matches nothing
            continue;
        best = i;
        bestRatio = ratio;
    }
    return best;
}

void epi_DetectorTest::runPicture( epi_Module& moduleA, const ebs_ObjectSet& pictureA, Counts& countsA ) const
{
    const auto* const name = pictureA.contains( 0 ) ? pictureA.objectRef( 0 ).as<ebs_StringObj>() : nullptr;
    if( !name )
        ert_raiseError( "%s:\nimage file missing", signature );
    const auto* const list = pictureA.contains( 9 ) ? pictureA.objectRef( 9 ).as<ebs_ObjectList>() : nullptr;
    // A picture without a list has no faces, so whatever is found in it is a false positive.
    const ebs_ObjectList faces = list ? *list : ebs_ObjectList();
    eim_RGBByteImage image;
    image.load( ebs_searchFile( name->value(), "ZUK_PATH", R_OK ).text() );

    // Loading the file stays outside the measured time, which ends before the results are fetched.
    const ebs_Time start;
    epi_CommonDCR carrier;
    image >> carrier;
    carrier >> moduleA;
    countsA.seconds += ebs_Time().seconds() - start.seconds();

    // One flag for each known face, so two finds of the same face count once and neither is a
    // false positive.
    std::vector<bool> isFound( size_t( faces.size() ) );
    while( ( moduleA >> carrier ).isApproved() )
    {
        const int32 match = bestMatch( carrier.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ), faces );
        if( match < 0 )
            ++countsA.falsePositives;
        else
            isFound[size_t( match )] = true;
    }
    countsA.pixels += image.size();
    countsA.objects += faces.size();
    countsA.missed += int32( std::count( isFound.begin(), isFound.end(), false ) );
}

void epi_DetectorTest::run() const
{
    if( !moduleE )
        ert_raiseError( "%s:\nno module defined", signature );
    if( !moduleE.as<epi_Module>() )
        ert_raiseError( "%s:\nunknown module defined", signature );
    if( !groundTruthE )
        ert_raiseError( "%s:\nno ground truth defined", signature );
    if( !groundTruthE.as<ebs_ObjectList>() )
        ert_raiseError( "%s:\nunknown ground truth format", signature );

    ebs_ObjectRef copy = moduleE;
    epi_Module& module = copy.object<epi_Module>();
    // The arguments go as untyped pointers: the module must expect two floats here, the minimum
    // first, and one float for the roll.
    const float range[] = { minDistanceE, maxDistanceE };
    module.execute( "set range", range );
    module.execute( "set roll", &maxRollE );

    Counts counts;
    const auto& pictures = groundTruthE.object<ebs_ObjectList>();
    for( int32 i = 0; i < pictures.size(); ++i )
        runPicture( module, pictures[i].object<ebs_ObjectSet>(), counts );

    const double megapixels = counts.pixels / 1e6;
    const float fpr = megapixels > 0 ? float( counts.falsePositives / megapixels ) : 0; // as exact as the limits
    // Rounded to float because the limit is one: 9 missed of 10 is 0.9 as a double, which is above
    // the float 0.9 and would exceed a limit of 0.9.
    const float fnr = counts.objects ? float( double( counts.missed ) / counts.objects ) : 0;
    report( "images  = %i\n", pictures.size() );
    report( "pixels  = %g\n", counts.pixels );
    report( "objects = %i\n", counts.objects );
    report( "FPR     = %g (FP/MPixel)\n", fpr );
    report( "FNR     = %g\n", fnr );
    report( "Time    = %g (Seconds/MPixel)\n", megapixels > 0 ? counts.seconds / megapixels : 0 );
    // The report is complete by now, so a failing run still shows its figures. A rate equal to its
    // limit passes.
    if( fpr > maxFprE )
        ert_raiseError( "%s:\nFPR (%g) exceeds expected maximum (%g)", signature, fpr, maxFprE );
    if( fnr > maxFnrE )
        ert_raiseError( "%s:\nFNR (%g) exceeds expected maximum (%g)", signature, fnr, maxFnrE );
}
