/*
 * Tests how jets are normalized, compared and set against each other for a displacement.
 * plainDisp() works out in double precision, one wavelet at a time, what the disp() methods should
 * return, and serves as the reference for banks of several shapes. The remaining tests cover known
 * shifts, empty and silent jets, mixed kinds of jet and the errors raised for jets that do not
 * fit.
 */
#include "egc_JetCue.h"

#include "egc_HomCueArr.h"
#include "egc_lib.h"
#include "egc_phaseDisp.h"
#include "egc_testing.h"

using namespace ebs_testing;
using egc_testing::jet;
using egc_testing::moved;
using egc_JetCueTest = Library<egc_initLib>;

// The similarity, one wavelet after another.
static float plainDisp( const egc_APhCue& cue1A, const egc_APhCue& cue2A, int32 startA, int32 endA,
                        ets_Float2DVec& vecA )
{
    const egc_GaborParam& gaborParam = cue1A.gaborParam;
    // The phase difference that the present vecA leaves unexplained, wrapped to half a turn either
    // way and given in radians. The sign of k.y is turned, here as in ky below.
    const auto rest = [&]( int32 i )
    {
        const ets_Float2DVec& k = gaborParam.kArr()[i];
        return egc_wrapPhase( cue1A.jet[i].phase - cue2A.jet[i].phase, vecA.x * k.x - vecA.y * k.y ) * M_PI / 32768;
    };
    vecA = ets_Float2DVec( 0, 0 );
    double xx = 0, xy = 0, yy = 0, x = 0, y = 0;
    // Runs from the last wavelet, of the lowest frequency, to the first. Long waves give a rough
    // displacement without ambiguity, and the shorter ones then only refine it.
    for( int32 i = endA - 1; i >= startA; --i )
    {
        const double weight = cue1A.jet[i].magnitude * cue2A.jet[i].magnitude;
        const double kx = gaborParam.kArr()[i].x, ky = -gaborParam.kArr()[i].y;
        // What vecA explains already plus the wrapped rest: the phase difference with its whole
        // turns restored.
        const double difference = vecA.x * kx + vecA.y * ky + rest( i );
        // Sums up the weighted least squares for the two components of the displacement. They run
        // on over all levels, so earlier wavelets keep their say.
        xx += weight * kx * kx;
        xy += weight * kx * ky;
        yy += weight * ky * ky;
        x += weight * kx * difference;
        y += weight * ky * difference;
        const double determinant = xx * yy - xy * xy;
        // Solves once a level is complete, that is before the frequency rises or at the end.
        // Wavelets of a single direction have the determinant 0 and leave vecA as it was until the
        // next level joins.
        if( ( i == startA || gaborParam.kAbsArr()[i - 1] > gaborParam.kAbsArr()[i] + 0.001 ) && determinant > 1e-9 )
            vecA = { float( ( yy * x - xy * y ) / determinant ), float( ( xx * y - xy * x ) / determinant ) };
    }
    double sum = 0, square1 = 0, square2 = 0;
    for( int32 i = startA; i < endA; ++i )
    {
        const double magnitude1 = cue1A.jet[i].magnitude, magnitude2 = cue2A.jet[i].magnitude;
        // The beginning of the cosine series: a rest of 0.2 counts 0.98, and one of 0 counts
        // fully.
        sum += magnitude1 * magnitude2 * ( 1 - rest( i ) * rest( i ) / 2 );
        square1 += magnitude1 * magnitude1;
        square2 += magnitude2 * magnitude2;
    }
    return float( sum / std::sqrt( square1 * square2 ) );
}

TEST_F( egc_JetCueTest, JetsTellHowFarTheyAreApart )
{
    const ets_Float2DVec shifts[] = { { 0, 0 }, { 0.7f, -0.4f }, { -2, 1.5f }, { 3, 3 } };
    const egc_APhCue cue = jet( egc_testing::bank(), 1 );
    for( const ets_Float2DVec& shift : shifts )
    {
        ets_Float2DVec vec;
        // Moving a jet changes only its phases, so once the shift is found nothing is left to
        // lower the similarity.
        EXPECT_NEAR( cue.disp( moved( cue, shift ), vec ), 1, 1e-5 );
        EXPECT_NEAR( vec.x, shift.x, 1e-3 );
        EXPECT_NEAR( vec.y, shift.y, 1e-3 );
    }
    // Exactly half a turn must come out at the negative end of the range.
    EXPECT_EQ( egc_wrapPhase( ebs_Phase( 32768 ), 0 ), -32768 );
}

TEST_F( egc_JetCueTest, JetsOfAnyBankCompareAsWaveletByWavelet )
{
    egc_GaborParam uneven = egc_testing::bank( 4, 3 );
    uneven.set( 5, { 0.3f, 0.2f }, 6, 2 ); // levels of 3, 2, 4 and 3 wavelets
    egc_GaborParam lone = egc_testing::bank( 4, 3 );
    // This is the last wavelet, with which plainDisp() begins. Alone it has the determinant 0, so
    // the displacement has to wait for the next level.
    lone.set( 11, { 0.02f, 0.34f }, 6, 2 ); // cannot tell a direction on its own
    for( const egc_GaborParam& gaborParam : { egc_testing::bank(), egc_testing::bank( 3, 6 ), uneven, lone } )
        for( uint32 seed = 1; seed < 20; ++seed )
        {
            const egc_APhCue cue1 = jet( gaborParam, seed );
            egc_APhCue cue2 = moved( cue1, { float( seed % 4 ), 1 } );
            // Spoils one phase and one magnitude, so that no displacement fits perfectly and the
            // weighting matters. Both indices stay below 12, the size of the 4 by 3 banks.
            cue2.jet[seed % 12].phase = ebs_Phase( 0 );
            cue2.jet[seed % 7].magnitude *= 3;

            ets_Float2DVec vec, expectedVec;
            const int32 size = gaborParam.size();
            const float expected = plainDisp( cue1, cue2, 0, size, expectedVec );
            EXPECT_NEAR( cue1.disp( cue2, 0, size, vec ), expected, 1e-3 );
            EXPECT_NEAR( vec.x, expectedVec.x, 1e-2 );
            EXPECT_NEAR( vec.y, expectedVec.y, 1e-2 );
            // The tripled magnitude changed the length of cue2, which must be 1 again before whole
            // jets are compared. The expected value was divided by both lengths and still holds.
            cue2.normalize();
            EXPECT_NEAR( cue1.disp( cue2, vec ), expected, 1e-3 );

            // plainDisp() takes an end and disp() a count: with 12 wavelets, the end 10 and the
            // count 9 both mean wavelets 1 to 9. The range cuts into the levels at both ends.
            const float expectedPart = plainDisp( cue1, cue2, 1, size - 2, expectedVec );
            EXPECT_NEAR( cue1.disp( cue2, 1, size - 3, vec ), expectedPart, 1e-3 );
            EXPECT_NEAR( vec.x, expectedVec.x, 1e-2 );
        }
}

TEST_F( egc_JetCueTest, NothingIsLikeNothing )
{
    egc_APhCue cue;
    // Starts away from 0, to show that disp() sets the vector even for empty jets.
    ets_Float2DVec vec( 1, 1 );
    EXPECT_EQ( cue.sim( cue ), 0 );
    EXPECT_EQ( cue.disp( cue, vec ), 0 );
    EXPECT_EQ( vec.x, 0 );

    cue = jet( egc_testing::bank(), 1 );
    for( ebs_AbsPhase& element : cue.jet )
        element.magnitude = 0;
    // Silent jets must stay 0 and not turn into NaN.
    EXPECT_EQ( cue.normalize(), 0 );
    EXPECT_EQ( cue.jet[0].magnitude, 0 );
    EXPECT_EQ( cue.magnitudeSim( cue, 0, 8 ), 0 );
    EXPECT_EQ( cue.disp( cue, 0, 8, vec ), 0 );
}

TEST_F( egc_JetCueTest, MagnitudesCompareWithAndWithoutPhases )
{
    const egc_APhCue cue1 = jet( egc_testing::bank( 3, 6 ), 1 ), cue2 = jet( egc_testing::bank( 3, 6 ), 2 );
    egc_AbsCue magnitudes;
    magnitudes = static_cast<const ebs_Object&>( cue2 );
    // A bare product without division, as sim() computes it.
    float expected = 0;
    for( int32 i = 0; i < 18; ++i )
        expected += cue1.jet[i].magnitude * cue2.jet[i].magnitude;
    EXPECT_NEAR( cue1.sim( cue2 ), expected, 1e-6 );
    EXPECT_NEAR( cue1.sim( magnitudes ), expected, 1e-6 );
    EXPECT_NEAR( magnitudes.sim( cue1 ), expected, 1e-6 );
    EXPECT_NEAR( magnitudes.sim( magnitudes ), 1, 1e-6 );
    EXPECT_NEAR( cue1.magnitudeSim( cue2, 0, 18 ), expected, 1e-6 );
    // Only 3 wavelets, which still give 1 because magnitudeSim() divides by the lengths of this
    // very range.
    EXPECT_NEAR( cue1.magnitudeSim( cue1, 5, 3 ), 1, 1e-6 );

    ets_Float2DVec vec;
    const egc_APhCue shorter = jet( egc_testing::bank( 2, 6 ), 1 );
    const egc_APhHomCueArr arr;
    EXPECT_THAT( raised( [&] { cue1.sim( shorter ); } ), testing::HasSubstr( "12 elements where 18 are needed" ) );
    EXPECT_THAT( raised( [&] { cue1.disp( shorter, vec ); } ), testing::HasSubstr( "12 elements where 18" ) );
    // Wavelets 8 to 15 are asked for, which the 18 of cue1 would cover but the 12 of the other jet
    // do not.
    EXPECT_THAT( raised( [&] { cue1.disp( shorter, 8, 8, vec ); } ), testing::HasSubstr( "but jets have 12" ) );
    EXPECT_EQ( raised( [&] { cue1.sim( arr ); } ), "ert_Error float egc_APhCue::sim( const evc_Cue& cueA ) const: "
                                                   "cannot compare egc_APhCue to egc_APhHomCueArr" );
    EXPECT_THAT( raised( [&] { cue1.disp( magnitudes, vec ); } ), testing::HasSubstr( "cannot compare" ) );
}
