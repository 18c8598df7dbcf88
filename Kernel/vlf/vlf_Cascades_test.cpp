/*
 * Checks the cascades on small pictures whose sums can be worked out by hand. Features are read
 * from text, patches are attached to an image and moved over it, and evaluate() answers 0 for a
 * pass and -1 for a rejection. An opinion tells the details: the stages passed, the activity, and
 * the confidence by which the last threshold was cleared. The later tests turn and mirror features
 * and share out stages among the members of a sequence.
 */
#include "vlf_Cascades.h"

#include "vde_faceTesting.h"
#include "vlf_configure.h"
#include "vlf_lib.h"
#include "vlf_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ebs_testing::written;
using vlf_testing::cascade;
using vlf_testing::halves;

using vlf_CascadesTest = ebs_testing::Library<vlf_initLib>;

// A patch whose left half is darker.
struct Picture
{
    // Pixels of 40 fill x from 10 to 19 and y from 5 to 24, and the rest is 100. attach() comes
    // after the last pixel is set, as the sums are taken from the image.
    Picture()
    {
        image.size( 40, 30 );
        image.fill( 100 );
        for( int32 y = 5; y < 25; ++y )
            for( int32 x = 10; x < 20; ++x )
                image.row( y )[x] = 40;
        all.attach( image, sums, squares );
    }
    // Works on a copy, so that the patch of the whole picture keeps its size. In 40 by 30 pixels a
    // patch of 20 can start at 20, 10 at most.
    vlf_Patch at( int32 xA, int32 yA ) const
    {
        vlf_Patch patch = all;
        patch.width = patch.height = 20;
        EXPECT_TRUE( patch.moveTo( xA, yA ) );
        return patch;
    }
    eim_ByteImage image;
    eim_IntImage sums, squares;
    vlf_Patch all;
};

TEST_F( vlf_CascadesTest, JudgesByHalves )
{
    const Picture picture;
    vlf_CompactRectFeature feature;
    read( feature, halves( "-4" ) );
    // The left half is all dark and the right half all light: 200 pixels each, 60 apart, which
    // makes the 12000 below.
    const vlf_Patch edge = picture.at( 10, 5 );
    // -12000 between the halves, times the weight of 18 and 16384 / 30, is 7 steps of 2^24: the first one.
    EXPECT_EQ( feature.activity( edge ), -8 );
    vlf_Opinion opinion;
    // -8 is below the threshold of -4, so the only stage rejects and the count of stages passed
    // stays 0.
    EXPECT_EQ( feature.evaluate( edge, opinion ), -1 );
    EXPECT_EQ( opinion.stage, 0u );
    EXPECT_EQ( opinion.stages, 1u );

    // Left and right change places, and the pan in the specs changes its sign with them.
    feature.mirror( 0 );
    EXPECT_EQ( feature.specs().pan, -20 );
    // Starts afresh, so that what the rejection left behind has no part in the numbers below.
    opinion = vlf_Opinion();
    EXPECT_EQ( feature.evaluate( edge, opinion ), 0 );
    EXPECT_EQ( opinion.activity, 7 );
    // The activity less the threshold: 7 - (-4) = 11.
    EXPECT_EQ( opinion.confidence, 11 );
    EXPECT_EQ( feature.evaluate( picture.at( 20, 5 ), opinion ), -1 ) << "a flat patch";
    // Takes the inverse deviation from the caller. Half the pixels are 40 and half 100, so the
    // mean is 70 and the deviation 30.
    EXPECT_EQ( feature.evaluate( edge, 1 / 30.0f ), 0 );
    EXPECT_EQ( feature.transStep(), 3 );
}

// evaluateRow() must give the same opinions as evaluate() at each place. The picture and the
// thresholds are chosen so that patches end at various stages.
TEST_F( vlf_CascadesTest, JudgesARowAsItJudgesEachPatch )
{
    std::string text = vde_testing::faceCascade( "vlf_CompactRectFeature" );
    // Splits the 60 records into four stages. The third is empty and adds nothing, but still has a
    // threshold of its own.
    text = vde_testing::with( text, "size = 1 ( 60 )", "size = 4 ( 3, 7, 0, 50 )" );
    text = vde_testing::with( text, "size = 1 ( 2400 )", "size = 4 ( -200, -100, -50, 2400 )" );
    vlf_CompactRectFeature feature;
    read( feature, vde_testing::with( text, "active stages = 1", "active stages = 4" ) );
    eim_ByteImage image = vde_testing::facePicture( 70, 50, 15, 14, 26 );
    std::fill_n( image.data(), image.width() * 28, uint8( 100 ) ); // flat patches at the upper edge
    // Brings back the first 60 columns of rows 14 to 27, where the face begins. Rows 0 to 13 stay
    // flat, as do the last 10 columns down to row 27.
    for( int32 y = 14; y < 28; ++y )
        std::copy_n( vde_testing::facePicture( 70, 50, 15, 14, 26 ).row( y ), 60, image.row( y ) );
    eim_IntImage sums, squares;
    vlf_Patch patch;
    patch.attach( image, sums, squares );
    patch.width = patch.height = 24;

    // 43 places from x = 2 end at 44, and a patch of 24 there reaches 68 of the 70 columns.
    std::vector<vlf_Opinion> row( 43 );
    // Counts how many stages the patches passed, from 0 up to all 4.
    std::vector<int32> stages( 5 );
    for( int32 y = 0; y <= 26; ++y )
    {
        // The inner loop moves the same patch along, so it has to go back to the start for each
        // row.
        patch.moveTo( 2, y );
        feature.evaluateRow( patch, 43, row.data() );
        for( int32 x = 0; x < 43; ++x )
        {
            patch.moveTo( 2 + x, y );
            vlf_Opinion opinion;
            feature.evaluate( patch, opinion );
            EXPECT_EQ( written( row[size_t( x )] ), written( opinion ) ) << x << " " << y;
            ++stages[opinion.stage];
        }
    }
    // Without patches that end at these stages the comparison above would prove nothing about
    // them.
    for( const int32 stage : { 0, 1, 3, 4 } )
        EXPECT_GT( stages[size_t( stage )], 0 );
    // 44 places from x = 4 end at 47, and 47 + 24 = 71 is one column too many.
    patch.moveTo( 4, 0 );
    EXPECT_NE( raised( [&] { feature.evaluateRow( patch, 44, row.data() ); } ).find( "reach beyond" ),
               std::string::npos );
}

// Turns or mirror images that add up to nothing must give back the very same text, for the three
// kinds of cascade alike.
TEST_F( vlf_CascadesTest, ComesBackAfterAllTurns )
{
    const std::string tables =
        " thr arr = ( 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ) act arr = ( 1, 2, 3, 4, 5, "
        "6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16 ) act shift = 1";
    // Width and height differ, so a quarter turn that failed to swap them would show.
    const std::string head = " 1.00 patch width = 24 patch height = 20 min variance = 1 ";
    const std::string stages = "stage size arr = ebs_ShortArr size = 1 ( 1 ) ", none = "ebs_FloatArr size = 0 ( ) ";
    // Starts with a roll of 10, which after a full turn has to be 10 again and not 370.
    const std::string specs = "specs = vlf_Specs 1.00 tilt = 0 pan = 0 roll = 10 tilt dev = 0 pan dev = 0 roll dev = 0 "
                              "trans dev = 0 scale dev = 0 active stages = 1 x = 1 y = 2 w = 3 h = 4 ";
    vlf_CompactRectFeature rect;
    vlf_CompactQuadFeature quad;
    vlf_CompactWaveFeature wave;
    read( rect, halves( "0", "14", "w = 3 h = 5" ) );
    read( quad, "vlf_CompactQuadFeature" + head + stages + "rej thr arr = ebs_FloatArr size = 1 ( 0 ) fpr arr = " +
                    none + specs + "sig = 4711 arg weight = 1 arg offset = 0" + tables );
    read( wave, "vlf_CompactWaveFeature" + head + "cols = 3 " + stages + "acc thr arr = " + none +
                    "rej thr arr = ebs_FloatArr size = 1 ( 0 ) fpr arr = " + none + specs +
                    "kx = 5 ky = 7 gauss start = 1 gauss step = 2 arg weight = 1 arg offset = 0" + tables );
    for( vlf_Feature* const feature : std::initializer_list<vlf_Feature*>{ &rect, &quad, &wave } )
    {
        const std::string before = written( *feature );
        feature->roll( 90 );
        EXPECT_NE( written( *feature ), before );
        // The turned records still have to fit the turned patch.
        feature->checkIntegrity();
        // 90 + 90 + 180 make the full turn.
        feature->roll( 90 );
        feature->roll( 180 );
        EXPECT_EQ( written( *feature ), before );
        // Mirroring twice about the same axis changes nothing.
        for( const float angle : { 90.0f, 0.0f } )
        {
            feature->mirror( angle );
            feature->mirror( angle );
        }
        // Negative angles add up in the same way, -90 - 270 = -360.
        feature->roll( -90 );
        feature->roll( -270 );
        EXPECT_EQ( written( *feature ), before );
        // A full turn in one call is refused, which is why the turns above come in parts.
        EXPECT_NE( raised( [&] { feature->roll( 360 ); } ).find( "must be multiple of 90" ), std::string::npos );
        EXPECT_NE( raised( [&] { feature->evaluate( vlf_Patch() ); } ).find( "belongs to no image" ),
                   std::string::npos );
    }
}

TEST_F( vlf_CascadesTest, FindsWaves )
{
    eim_ByteImage image;
    eim_IntImage sums, squares;
    image.size( 32, 32 );
    // One turn takes 16 pixels, and the values run from 28 to 228 without leaving the range of a
    // byte. Nothing changes along y.
    for( int32 y = 0; y < 32; ++y )
        for( int32 x = 0; x < 32; ++x )
            image.row( y )[x] = uint8( 128 + 100 * std::sin( x * 3.14159265 / 8 ) ); // two turns
    vlf_Patch patch;
    patch.attach( image, sums, squares );

    // Tries the wave data by themselves, without a cascade around them.
    vlf_CompactWaveData wave;
    // 16 cells of 2 pixels cover the 32 pixels of the patch.
    wave.cols = 16;
    wave.grid = { 0, 0, 2, 2 };
    wave.quantiser.argWeight = 1000;
    // The thresholds run evenly from 1 to 239 and the activities rise with them, so a stronger
    // response gives a higher value.
    for( int32 i = 0; i < 15; ++i )
        wave.quantiser.thrArr[i] = uint8( 17 * i + 1 );
    for( int32 i = 0; i < 16; ++i )
        wave.quantiser.actArr[i] = int8( i );
    wave.quantiser.actShift = 16;
    wave.kx = 32;
    const float along = wave.value( patch, 1 );
    // The same wave along y meets no change in the image, so it has to stay more than 5 below the
    // one along x.
    wave.kx = 0;
    wave.ky = 32;
    EXPECT_GT( along, wave.value( patch, 1 ) + 5 );
    EXPECT_EQ( wave.value( patch, 1e6f ), 0 ) << "a flat patch";
}

// The right half is lighter by two deviations, so a pattern that agrees responds by 1, and its mirror image by -1.
TEST_F( vlf_CascadesTest, JudgesByQuads )
{
    eim_ByteImage image( 8, 8 );
    eim_IntImage sums, squares;
    for( int32 y = 0; y < 8; ++y )
        for( int32 x = 0; x < 8; ++x )
            image.row( y )[x] = x < 4 ? 40 : 100;
    vlf_Patch patch;
    patch.attach( image, sums, squares );

    vlf_CompactQuadFeature feature;
    read( feature,
          "vlf_CompactQuadFeature 1.00 patch width = 8 patch height = 8 min variance = 1 stage size arr = "
          "ebs_ShortArr size = 1 ( 1 ) rej thr arr = ebs_FloatArr size = 1 ( 2 ) fpr arr = ebs_FloatArr size = "
          "0 ( ) specs = vlf_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev = 0 pan dev = 0 roll dev = 0 trans "
          "dev = 0 scale dev = 0 active stages = 1 x = 0 y = 0 w = 2 h = 2 sig = 52428 arg weight = 8 arg "
          "offset = 0 thr arr = ( 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ) act arr = ( 0, 1, 2, 3, "
          "4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15 ) act shift = 16" );
    vlf_Opinion opinion;
    EXPECT_EQ( feature.evaluate( patch, opinion ), 0 );
    // The response of 1 times the weight of 8 reaches the first 8 thresholds, which picks the
    // entry 8. Less the threshold of 2 that leaves a confidence of 6.
    EXPECT_EQ( opinion.activity, 8 );
    EXPECT_EQ( opinion.confidence, 6 );
    feature.mirror( 0 );
    // The response is now -1, and -8 reaches no threshold. The first entry, 0, is below 2 and the
    // patch is rejected.
    EXPECT_EQ( feature.activity( patch ), 0 );
    EXPECT_EQ( feature.evaluate( patch ), -1 );
}

TEST_F( vlf_CascadesTest, SharesOutActiveStages )
{
    vlf_Sequence sequence;
    read( sequence, "vlf_Sequence 1.00 arr = ebs_ObjectArr size = 2 ebs_ObjectRef to " + cascade( 10, 1 ) +
                        " ebs_ObjectRef to " + cascade( 5, 2 ) + " active size = 2" );
    const vlf_testing::Stripes stripes;
    EXPECT_EQ( sequence.stages(), 15 );
    // 10 stages of 1 and 5 of 2 give 20.
    EXPECT_EQ( sequence.activity( stripes.patch ), 20 );
    sequence.activeStages( 12 );
    EXPECT_EQ( sequence.activeStages(), 12 );
    // The first member keeps its 10 stages and the second gets 2, so 10 + 2 * 2 = 14.
    EXPECT_EQ( sequence.activity( stripes.patch ), 14 );
    // The limit falls just between the members, so the second one has no active stage left and
    // must not reject.
    sequence.activeStages( 10 );
    EXPECT_EQ( sequence.activeStages(), 10 );
    vlf_Opinion opinion;
    EXPECT_EQ( sequence.evaluate( stripes.patch, opinion ), 0 );
    EXPECT_EQ( opinion.stage, 10u );
    // Counts from all 15 stages and not from the 10 active now, which gives 13.
    vlf_configure( sequence, "clip stages = 2;" );
    EXPECT_EQ( sequence.activeStages(), 13 );
    // The commands run from left to right. Pan and roll are set after the mirroring, so their
    // signs stay as given.
    vlf_configure( sequence, "active stages = all; mirror hor; specs pan = 30; specs roll = -20;" );
    EXPECT_EQ( sequence.activeStages(), 15 );
    EXPECT_EQ( sequence.specs().pan, 30 );
    EXPECT_EQ( sequence.specs().roll, -20 );
    vlf_configure( sequence, "roll 90;" );
    // The turn is added to the roll of the specs: -20 + 90 = 70.
    EXPECT_EQ( sequence.specs().roll, 70 );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "mirror hor" ); } ).find( "must terminate with ';'" ),
               std::string::npos );
    EXPECT_NE( raised( [&] { vlf_configure( sequence, "turn;" ); } ).find( "Could not parse" ), std::string::npos );
    EXPECT_NE( raised( [&] { sequence.activeStages( 0 ); } ).find( "stagesA <= 0" ), std::string::npos );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch ), -1 );
    EXPECT_EQ( vlf_Sequence().evaluate( stripes.patch, opinion ), 0 ) << "as a member it changes nothing";
}
