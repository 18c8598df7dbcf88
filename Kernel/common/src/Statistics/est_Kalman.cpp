#include "est_Kalman.h"

#include "ebs_Fields.h"

static void zero( ets_FloatVec& vecA, int32 sizeA )
{
    vecA.size( sizeA );
    vecA.fill( 0 );
}

void est_Kalman::fields( ebs_Fields& f )
{
    f.version( est_Kalman::record(), 100, ebs_NAMED );
    f( "system class =", systemClassE );
    f( "init state cov =", initCovE );
    f( "mex noise cov =", mexCovE );
    f( "control input =", controlMatE );
    polynomials( f, "transCoeff", transCoeffE );
    polynomials( f, "procNoiseCovCoeff", procNoiseCoeffE );
    f( "dTE =                    ", dTE );
    f( "trans coeff order =      ", transCoeffOrderE );
    f( "proc noise coeff order = ", procNoiseCoeffOrderE );
    f( "state pred coeff order = ", statePredCoeffOrderE );
    if( !f.reading() )
        return;

    const int32 size = stateSize();
    f.check( initCovE.height() == size && mexCovE.height() == maxMexs(), "covariance matrices are square" );
    f.check( controlMatE.width() == 0 || controlMatE.height() == size, "the control matrix does not fit the state" );
    const auto covers = []( const Polynomials& polynomialsA, int32 orderA )
    {
        for( const ets_FloatVecArr& row : polynomialsA )
            for( const ets_FloatVec& polynomial : row )
                if( polynomial.size() < orderA )
                    return false;
        return true;
    };
    f.check( covers( transCoeffE, transCoeffOrderE ) && covers( procNoiseCoeffE, procNoiseCoeffOrderE ),
             "a polynomial lacks coefficients" );

    zero( state, size );
    zero( control, controlMatE.width() );
    covariance = initCovE;
    mexNoiseSizeE = maxMexs();
    clearMexs();
    residualsE.free();
    gainE.free();
    isModelNewE = isMexCovNewE = true;
}

void est_Kalman::polynomials( ebs_Fields& f, const char* nameA, Polynomials& polynomialsA )
{
    const int32 size = stateSize();
    if( f.reading() )
        polynomialsA.size( size );
    for( int32 i = 0; i < size; ++i )
    {
        if( f.reading() )
            polynomialsA[i].size( size );
        for( int32 j = 0; j < size; ++j )
            f( ebs_String( "%s[%i][%i] = ", nameA, i, j ).text(), polynomialsA[i][j] );
    }
}

void est_Kalman::reset()
{
    setDimensions( 0, 0, 0, 0, 0, 0 );
    transition.clear();
    predictedMex.free();
    dTE = 0;
}

void est_Kalman::setDimensions( int32 stateSizeA, int32 maxMexsA, int32 controlSizeA, int32 transCoeffOrderA,
                                int32 procNoiseCoeffOrderA, int32 statePredCoeffOrderA )
{
    const auto zeroMat = []( ets_FloatMat& matA, int32 widthA, int32 heightA )
    {
        matA.size( widthA, heightA );
        matA.fill( 0 );
    };
    for( ets_FloatMat* const mat : { &covariance, &initCovE, &transE, &procNoiseE } )
        zeroMat( *mat, stateSizeA, stateSizeA );
    zeroMat( mexCovE, maxMexsA, maxMexsA );
    mexNoiseSizeE = maxMexs();
    zeroMat( controlMatE, controlSizeA, stateSizeA );
    zero( state, stateSizeA );
    zero( control, controlSizeA );

    const auto zeroPolynomials = [stateSizeA]( Polynomials& polynomialsA, int32 orderA )
    {
        polynomialsA.size( stateSizeA );
        for( ets_FloatVecArr& row : polynomialsA )
        {
            row.size( stateSizeA );
            for( ets_FloatVec& polynomial : row )
                zero( polynomial, orderA + 1 );
        }
    };
    zeroPolynomials( transCoeffE, transCoeffOrderA );
    zeroPolynomials( procNoiseCoeffE, procNoiseCoeffOrderA );
    transCoeffOrderE = transCoeffOrderA;
    procNoiseCoeffOrderE = procNoiseCoeffOrderA;
    statePredCoeffOrderE = statePredCoeffOrderA;
    isModelNewE = isMexCovNewE = true;
    clearMexs();
    residualsE.free();
    gainE.free();
}

void est_Kalman::clearMexs()
{
    jacobianE.free();
    mexsE.free();
}

void est_Kalman::setAbsMex( float absA, const ets_FloatVec& cA )
{
    if( cA.size() != stateSize() )
    {
        ert_printMessage(
            "void %s::setAbsMex( float absA, ets_FloatVec cA ): jacobian of measurement equation has wrong "
            "size",
            classId().name() );
        return;
    }
    if( mexCount() >= maxMexs() )
        return;
    if( mexCount() == 0 )
        residualsE.free();
    jacobianE.append( cA );
    mexsE.append( absA );
    residualsE.append( absA - ets_floatMatVecProduct( jacobianE, state )[mexCount() - 1] );
}

void est_Kalman::setAbsMex( const ets_FloatVec& absA, const ets_FloatMat& cA )
{
    if( absA.size() > maxMexs() )
        ert_printMessage(
            "void est_KalmanReg::setAbsMex( const ets_FloatVec& absA, const ets_FloatMat& cA ) : ignoring "
            "all measurements that exceed the max number %d",
            maxMexs() );
    for( int32 i = 0; i < std::min( { absA.size(), maxMexs(), cA.height() } ); ++i )
        setAbsMex( absA[i], cA[i] );
}

void est_Kalman::setR( int32 rowA, int32 columnA, float valueA )
{
    if( std::min( rowA, columnA ) < 0 || std::max( rowA, columnA ) >= maxMexs() )
        ert_raiseRangeError(
            "est_Kalman::setR( int32 rowA, int32 columnA, float valueA ): there is no element (%i, %i)", rowA,
            columnA );
    mexCovE[rowA][columnA] = valueA;
    isMexCovNewE = true;
}

void est_Kalman::resizeMexNoiseCov( int32 sizeA )
{
    if( sizeA > maxMexs() )
        ert_raiseError( "void est_Kalman::resizeMexNoiseCov( int32 ) : can't blow up the measurement matrix to a size "
                        "greater than the intial size." );
    mexNoiseSizeE = std::max( sizeA, 0 );
}

ets_FloatMat est_Kalman::mexNoiseCov() const
{
    ets_FloatMat shown( mexNoiseSizeE, mexNoiseSizeE );
    for( int32 i = 0; i < mexNoiseSizeE; ++i )
        shown[i] = mexCovE[i].subVec( mexNoiseSizeE, 0 );
    return shown;
}

bool est_Kalman::updateModel( float dtA )
{
    if( std::fabs( dTE - dtA ) <= 1e-6 && !isModelNewE )
        return false;
    dTE = dtA;
    isModelNewE = false;
    computeTransAndProcNoise();
    return true;
}

void est_Kalman::computeTransAndProcNoise()
{
    const auto evaluate = [&]( const Polynomials& polynomialsA, int32 orderA, ets_FloatMat& matA )
    {
        matA.size( stateSize(), stateSize() );
        for( int32 i = 0; i < stateSize(); ++i )
            for( int32 j = 0; j < stateSize(); ++j )
            {
                float sum = 0, power = 1;
                for( int32 k = 0; k < orderA; ++k, power *= dTE )
                    sum += polynomialsA[i][j][k] * power;
                matA[i][j] = sum;
            }
    };
    evaluate( transCoeffE, transCoeffOrderE, transE );
    evaluate( procNoiseCoeffE, procNoiseCoeffOrderE, procNoiseE );
}

void est_Kalman::updateCovariance( float dtA )
{
    if( isMovedByUser() && ( transition->width() != stateSize() || transition->height() != stateSize() ) )
        ert_raiseError( "void %s::timeUpdate( float ) : the transition matrix does not fit the state",
                        classId().name() );
    updateModel( dtA );
    predictState();
    predictStateCov();
}

void est_Kalman::predictState()
{
    if( !isMovedByUser() )
        state = ets_floatMatVecProduct( transE, state );
    if( control.size() )
        state += ets_floatMatVecProduct( controlMatE, control );
}

void est_Kalman::predictStateCov()
{
    const ets_FloatMat& move = isMovedByUser() ? *transition : transE;
    covariance = ets_floatMatSum( ets_floatMatProduct( ets_floatMatProduct( move, covariance ), move.transposed() ),
                                  procNoiseE );
}

void est_KalmanReg::fields( ebs_Fields& f )
{
    est_Kalman::fields( f );
    f.version( record(), 100, ebs_NAMED );
}

bool est_KalmanReg::mexsUpdate()
{
    const int32 count = mexCount();
    if( count == 0 )
        return true;
    const ets_FloatMat crossCov = ets_floatMatProduct( covariance, jacobianE.transposed() );
    resizeMexNoiseCov( count );
    ets_FloatMat mexCov = ets_floatMatSum( ets_floatMatProduct( jacobianE, crossCov ), mexNoiseCov() );
    bool isRegular = count > 1 || std::fabs( mexCov[0][0] ) > 1e-20;
    if( isRegular )
        mexCov.invert( &isRegular );
    else
        ert_printMessage( "est_KalmanReg::mexsUpdate() : the denominator of the kalman gain is poorly conditioned" );
    if( !isRegular )
        ert_raiseError( "Kalman: mexsUpdate: gain comp.: non-invertible!" );

    gainE = ets_floatMatProduct( crossCov, mexCov );
    state += ets_floatMatVecProduct( gainE, residualsE );
    // The transposed cross covariance is the same but for rounding, which would grow from update to update.
    const ets_FloatMat known = ets_floatMatProduct( gainE, ets_floatMatProduct( jacobianE, covariance ) );
    covariance = ets_floatMatDiff( covariance, known );
    clearMexs();
    return true;
}

void est_KalmanSeq::fields( ebs_Fields& f )
{
    est_Kalman::fields( f );
    f.version( record(), 100, ebs_NAMED );
}

void est_KalmanSeq::setR( int32 rowA, int32 columnA, float valueA )
{
    if( rowA == columnA )
        est_Kalman::setR( rowA, columnA, valueA );
    else
        ert_printMessage( "est_KalmanSeq::setR( * ) : addressing an off-diagonal element in the measurement covariance "
                          "matrix" );
}

// Takes the product of a column and a row out of a matrix.
static void subtract( ets_FloatMat& matA, const ets_FloatVec& columnA, const ets_FloatVec& rowA )
{
    for( int32 i = 0; i < matA.height(); ++i )
        matA[i] -= ets_floatVecScaled( rowA, columnA[i] );
}

bool est_KalmanSeq::mexsUpdate()
{
    if( mexCount() )
        gainE.size( mexCount(), stateSize() );
    for( int32 i = 0; i < mexCount(); ++i )
    {
        const ets_FloatVec& derivative = jacobianE[i];
        const auto along = [&]( const ets_FloatVec& vecA ) { return ets_floatMatVecProduct( jacobianE, vecA )[i]; };
        const ets_FloatVec crossCov = ets_floatMatVecProduct( covariance, derivative );
        const ets_FloatVec gain = ets_floatVecScaled( crossCov, 1 / ( along( crossCov ) + mexCovE[i][i] ) );
        for( int32 j = 0; j < stateSize(); ++j )
            gainE[j][i] = gain[j];
        residualsE[i] = mexsE[i] - along( state );
        state += ets_floatVecScaled( gain, residualsE[i] );

        subtract( covariance, gain, crossCov );
        ets_FloatVec rest = ets_floatMatVecProduct( covariance, derivative );
        subtract( covariance, rest -= gain, gain );
    }
    clearMexs();
    return true;
}
