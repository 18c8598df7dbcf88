/*
 * Checks three Kalman filters against values worked out by hand and against each other. The
 * filters are read from one text model whose state is a place and a speed, so a test starts from a
 * known covariance and a state of zero. Measurements are handed in first, and mexsUpdate then uses
 * them up, while timeUpdate moves the state on between them. Tests that watch warnings put their
 * own handler into the global ert_messageFunction and set it back to null at their end.
 */
#include "est_Kalman.h"
#include "est_lib.h"
#include "ets_testing.h"

using ebs_testing::raised;
using ebs_testing::read;
using ets_testing::vecOf;

using est_KalmanTest = ebs_testing::Library<est_initLibrary>;

// Writes a matrix of two columns in the text form that read takes. Each string is the inside of
// one row.
static std::string mat( std::initializer_list<const char*> rowsA )
{
    std::string text = "ets_FloatMat ets_FloatVecArr version = 1.00 size = " + std::to_string( rowsA.size() ) + " ( ";
    // A row gets a comma before it unless the text still ends in the opening "( ". So "1, 0" and
    // "0, 1" become "( ets_FloatVec size = 2 ( 1, 0 ), ets_FloatVec size = 2 ( 0, 1 ) ) ".
    for( const char* row : rowsA )
        text += std::string( text.back() == ' ' && text[text.size() - 2] == '(' ? "" : ", " ) +
                "ets_FloatVec size = 2 ( " + row + " )";
    return text + " ) ";
}

// Two elements: a place, and a speed that moves it. Place and speed are measured with a variance of 1.
static std::string model( const std::string& nameA, const char* systemClassA, const std::string& initCovA )
{
    const std::string vec = " = ets_FloatVec size = 2 ";
    // Each coefficient vector is a polynomial of the time step, lowest power first. Transition
    // element [0][1] is ( 0, 1 ), which is the step itself, so the place grows by speed times
    // step. The process noise is constant: 0.5 for the place and 0.25 for the speed, whatever the
    // step. The labels and their order are the format that is read.
    return nameA + " est_Kalman version = 1.00 system class = " + systemClassA + " init state cov = " + initCovA +
           "mex noise cov = " + mat( { "1, 0", "0, 1" } ) +
           "control input = ets_FloatMat ets_FloatVecArr version = 1.00 " + "size = 0 ( ) transCoeff[0][0]" + vec +
           "( 1, 0 ) transCoeff[0][1]" + vec + "( 0, 1 ) transCoeff[1][0]" + vec + "( 0, 0 ) transCoeff[1][1]" + vec +
           "( 1, 0 ) procNoiseCovCoeff[0][0]" + vec + "( 0.5, 0 ) procNoiseCovCoeff[0][1]" + vec +
           "( 0, 0 ) procNoiseCovCoeff[1][0]" + vec + "( 0, 0 ) procNoiseCovCoeff[1][1]" + vec +
           "( 0.25, 0 ) dTE = 0 trans coeff order = 2 " + "proc noise coeff order = 1 state pred coeff order = 0 " +
           nameA + " version = 1.00";
}

// Reads a filter of the wanted class from the model, with initial variances of 4 for the place and
// 9 for the speed. The class name comes from its record, so one text serves all the filters.
template<class Filter>
static Filter filter( const char* systemClassA = "0" )
{
    Filter filter;
    read( filter, model( Filter::record().name(), systemClassA, mat( { "4, 0", "0, 9" } ) ) );
    return filter;
}

TEST_F( est_KalmanTest, MovesByItsPolynomials )
{
    // With a step of 0.5 the place becomes 1 + 0.5 * 2 = 2. Its variance is 4 + 0.25 * 9 + 0.5 =
    // 6.75, and the speed's variance of 9 gives 0.5 * 9 = 4.5 beside the diagonal.
    est_KalmanReg kalman = filter<est_KalmanReg>();
    kalman.state = vecOf( { 1, 2 } );
    kalman.timeUpdate( 0.5f );
    EXPECT_TRUE( kalman.state.nearlyEqual( vecOf( { 2, 2 } ) ) );
    EXPECT_TRUE( kalman.covariance[0].nearlyEqual( vecOf( { 4 + 0.25f * 9 + 0.5f, 4.5f } ) ) );
    EXPECT_TRUE( kalman.covariance[1].nearlyEqual( vecOf( { 4.5f, 9.25f } ) ) );
}

// The place alone: the gain is 4 / ( 4 + 1 ).
TEST_F( est_KalmanTest, WeighsMeasurements )
{
    est_KalmanReg regular = filter<est_KalmanReg>();
    // The state is still zero, so a measured 10 leaves a residual of 10 and moves the place by 0.8
    // * 10 = 8. The variance left is ( 1 - 0.8 ) * 4 = 0.8.
    regular.setAbsMex( 10, vecOf( { 1, 0 } ) );
    EXPECT_TRUE( regular.mexsUpdate() );
    EXPECT_TRUE( regular.state.nearlyEqual( vecOf( { 8, 0 } ) ) );
    EXPECT_TRUE( regular.residuals().nearlyEqual( vecOf( { 10 } ) ) );
    EXPECT_TRUE( regular.gain().column( 0 ).nearlyEqual( vecOf( { 0.8f, 0 } ) ) );
    EXPECT_FLOAT_EQ( regular.covariance[0][0], 0.8f );

    est_KalmanSeq sequential = filter<est_KalmanSeq>();
    est_KalmanSRIF root = filter<est_KalmanSRIF>();
    // The regular filter has already taken a measurement, so it is read anew to start level with
    // the other two.
    regular = filter<est_KalmanReg>();
    root.transition->setIdentity( 2 );
    ets_FloatMat derivatives;
    derivatives.setIdentity( 2 );
    // An element off the diagonal makes one measurement depend on both place and speed. Taking the
    // measurements one after the other must still give the same result as taking them together.
    derivatives[0][1] = 0.5f;
    // The regular filter has to come first, because the others are compared with its updated
    // state.
    for( est_Kalman* const kalman : std::initializer_list<est_Kalman*>{ &regular, &sequential, &root } )
    {
        kalman->setAbsMex( vecOf( { 10, 3 } ), derivatives );
        kalman->mexsUpdate();
        // The update uses up the measurements, so none is counted twice in the next one.
        EXPECT_EQ( kalman->mexCount(), 0 );
        EXPECT_LT( ets_floatVecDiff( kalman->state, regular.state ).sqrNorm(), 1e-6 ) << kalman->classId().name();
    }
    EXPECT_TRUE( sequential.covariance[0].nearlyEqual( regular.covariance[0] ) );
}

TEST_F( est_KalmanTest, StaysSteady )
{
    est_KalmanReg regular = filter<est_KalmanReg>();
    est_KalmanSeq sequential = filter<est_KalmanSeq>();
    // Rounding errors could pile up over 1000 rounds and drive the covariances apart. Only these
    // are compared at the end. They don't depend on the measured values, so it does not matter
    // that the two measurements disagree.
    for( est_Kalman* const kalman : std::initializer_list<est_Kalman*>{ &regular, &sequential } )
    {
        for( int32 i = 0; i < 1000; ++i )
        {
            kalman->timeUpdate( 0.5f );
            kalman->setAbsMex( float( i ), vecOf( { 1, 0 } ) );
            kalman->setAbsMex( 2, vecOf( { 0.2f, 1 } ) );
            kalman->mexsUpdate();
        }
    }
    for( int32 i = 0; i < 2; ++i )
        EXPECT_LT( ets_floatVecDiff( sequential.covariance[i], regular.covariance[i] ).sqrNorm(), 1e-8 );
}

TEST_F( est_KalmanTest, BeginsAnew )
{
    est_KalmanReg regular = filter<est_KalmanReg>();
    est_KalmanSeq sequential = filter<est_KalmanSeq>();
    est_KalmanSRIF root = filter<est_KalmanSRIF>();
    for( est_Kalman* const kalman : std::initializer_list<est_Kalman*>{ &regular, &sequential, &root } )
    {
        // This measurement is still waiting when reset comes, and must be gone with the rest.
        // Updating an empty filter then does nothing and raises no error.
        kalman->setAbsMex( 1, vecOf( { 1, 0 } ) );
        kalman->reset();
        std::string text;
        ert_attempt(
            [&]
            {
                kalman->mexsUpdate();
                kalman->timeUpdate( 1 );
            },
            text );
        EXPECT_EQ( text, "" );
        EXPECT_EQ( kalman->stateSize(), 0 );

        // Dimensions make the filter usable for setting elements again, here the noise of its
        // single measurement.
        kalman->setDimensions( 2, 1, 1, 1, 1, 0 );
        EXPECT_EQ( kalman->controlSize(), 1 );
        EXPECT_EQ( kalman->covariance.height(), 2 );
        kalman->setR( 0, 0, 5 );
        EXPECT_EQ( kalman->mexNoiseCov()[0][0], 5 );
    }
    // The same call passed on the empty filter. Now there is a state of two elements but no
    // initial covariance has been given, so the root cannot be formed.
    EXPECT_NE( raised( [&] { root.mexsUpdate(); } ).find( "initial state covariance matrix is not decomposable" ),
               std::string::npos );
}

TEST_F( est_KalmanTest, IgnoresWhatIsTooMuch )
{
    // The string is static because a lambda turned into a plain function pointer cannot capture.
    // It outlives the test, so it is cleared first.
    static std::string warnings;
    warnings.clear();
    ert_messageFunction = []( const char* textA ) { warnings += textA; };
    est_KalmanSeq kalman = filter<est_KalmanSeq>();
    // The model's noise matrix has two rows, so there is room for two measurements. The third and
    // fourth are dropped without a warning.
    for( int32 i = 0; i < 4; ++i )
        kalman.setAbsMex( 1, vecOf( { 1, 0 } ) );
    EXPECT_EQ( kalman.mexCount(), 2 );
    EXPECT_EQ( warnings, "" );
    // The wrong size is reported even though the filter is already full.
    kalman.setAbsMex( 1, vecOf( { 1 } ) );
    EXPECT_NE( warnings.find( "jacobian of measurement equation has wrong size" ), std::string::npos );
    // The sequential filter takes measurements one by one, which needs noise that is not
    // correlated between them.
    kalman.setR( 0, 1, 5 );
    EXPECT_NE( warnings.find( "off-diagonal" ), std::string::npos );
    // Without this, messages of later tests would still go into this string.
    ert_messageFunction = nullptr;
}

TEST_F( est_KalmanTest, KeepsTheNoiseOfAllMeasurements )
{
    est_KalmanReg kalman = filter<est_KalmanReg>();
    kalman.setAbsMex( 1, vecOf( { 1, 0 } ) );
    kalman.mexsUpdate();
    EXPECT_EQ( kalman.maxMexs(), 2 );
    // An update with one measurement cuts the noise matrix to one row, but the filter still
    // remembers the full one. Growing back to 2 brings back the model's second row ( 0, 1 ), and 3
    // is more than there ever was.
    EXPECT_EQ( kalman.mexNoiseCov().height(), 1 );
    kalman.resizeMexNoiseCov( 2 );
    EXPECT_TRUE( kalman.mexNoiseCov()[1].nearlyEqual( vecOf( { 0, 1 } ) ) );
    EXPECT_NE( raised( [&] { kalman.resizeMexNoiseCov( 3 ); } ).find( "can't blow up" ), std::string::npos );
    // The noise is set to minus the place's variance, so their sum, which the gain divides by, is
    // 0.
    kalman.setR( 0, 0, -kalman.covariance[0][0] );
    kalman.setAbsMex( 1, vecOf( { 1, 0 } ) );
    ert_messageFunction = []( const char* ) {};
    EXPECT_NE( raised( [&] { kalman.mexsUpdate(); } ).find( "non-invertible" ), std::string::npos );
    ert_messageFunction = nullptr;
}

TEST_F( est_KalmanTest, RootFilterAlternatesAndNeedsItsMatrix )
{
    static std::string warnings;
    warnings.clear();
    ert_messageFunction = []( const char* textA ) { warnings += textA; };
    est_KalmanSRIF kalman = filter<est_KalmanSRIF>();
    // With system class 0 and no transition matrix set, there is nothing to invert, so moving
    // fails.
    EXPECT_NE( raised( [&] { kalman.timeUpdate( 1 ); } ).find( "inverting the transition function" ),
               std::string::npos );
    kalman = filter<est_KalmanSRIF>( "1" );
    kalman.transition->setIdentity( 2 );
    // A copy does not take the transition matrix along, so its width is 0. After the copy is
    // assigned back, the filter can still move without a warning.
    const est_KalmanSRIF other = kalman;
    EXPECT_EQ( other.transition->width(), 0 );
    kalman = other;
    kalman.timeUpdate( 1 );
    EXPECT_EQ( warnings, "" );
    // A second move without a measurement update in between breaks the order this filter expects.
    kalman.timeUpdate( 1 );
    EXPECT_NE( warnings.find( "must alternate" ), std::string::npos );
    ert_messageFunction = nullptr;
    EXPECT_NE( raised(
                   [&] {
                       // The place has a variance of 0, so this matrix has no root. The error
                       // already comes while reading.
                       read( kalman, model( "est_KalmanSRIF", "0", mat( { "0, 0", "0, 1" } ) ) );
                   } )
                   .find( "initial state covariance matrix is not decomposable" ),
               std::string::npos );
}
