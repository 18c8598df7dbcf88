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
    covariance = ets_floatMatDiff( covariance, ets_floatMatProduct( gainE, crossCov.transposed() ) );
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

void est_KalmanSRIF::fields( ebs_Fields& f )
{
    est_Kalman::fields( f );
    f.version( record(), 100, ebs_NAMED );
    if( f.reading() )
        init();
}

void est_KalmanSRIF::reset()
{
    est_Kalman::reset();
    for( ets_FloatMat* const mat : { &infoE, &procInfoE, &whiteningE } )
        mat->free();
    dataE.free();
    isTimeUpdatedE = false;
}

// The inverse of the Cholesky factor.
static ets_FloatMat informationRoot( const ets_FloatMat& covarianceA, const char* indecomposableA,
                                     const char* singularA )
{
    bool isSuccess = false;
    const ets_FloatMat factor = covarianceA.cholesky( &isSuccess );
    if( !isSuccess )
        ert_raiseError( "%s", indecomposableA );
    const ets_FloatMat root = ets_invertLowerTriangular( factor, &isSuccess );
    if( !isSuccess )
        ert_raiseError( "%s", singularA );
    return root;
}

void est_KalmanSRIF::convertMexNoiseCov()
{
    whiteningE =
        informationRoot( mexCovE,
                         "void est_KalmanSRIF::convertMexNoiseCov() : measurement covariance matrix is not "
                         "decomposable",
                         "void est_KalmanSRIF::convertMexNoiseCov() : decomposed measurement covariance matrix "
                         "is not invertible" );
    isMexCovNewE = false;
}

void est_KalmanSRIF::convertInitStateNoiseCov()
{
    infoE = informationRoot( initCovE,
                             "void est_KalmanSRIF::convertInitStateNoiseCov() : initial state covariance matrix is not "
                             "decomposable",
                             "void est_KalmanSRIF::convertInitStateNoiseCov() : decomposed initial state covariance "
                             "matrix is not invertible" );
}

void est_KalmanSRIF::cmpDataVector( const ets_FloatMat& movedInfoA )
{
    dataE = ets_floatMatVecProduct( isMovedByUser() ? movedInfoA : infoE, state );
}

void est_KalmanSRIF::init()
{
    convertInitStateNoiseCov();
    convertMexNoiseCov();
    if( isMovedByUser() )
        transition->setIdentity( stateSize() );
    cmpDataVector( infoE );
    isTimeUpdatedE = false;
}

void est_KalmanSRIF::initWhenNew()
{
    if( infoE.height() != stateSize() )
        init();
}

ets_FloatMat est_KalmanSRIF::invertTrans() const
{
    bool isSuccess = transition->width() == stateSize() && transition->height() == stateSize();
    ets_FloatMat inverse;
    if( isSuccess )
        inverse =
            isMovedByUser() ? transition->inverse( &isSuccess ) : ets_invertUpperTriangular( *transition, &isSuccess );
    if( !isSuccess )
        ert_raiseError( "void est_KalmanSRIF::invertTrans() : something went wrong inverting the transition function" );
    return inverse;
}

// Turns the equations so that the first columns become a triangle.
static void triangularise( ets_FloatMat& equationsA, int32 countA )
{
    ets_FloatMat v, w;
    for( int32 column = 0; column < countA; ++column )
        ets_householderZeroRowLeftOf( equationsA, column, column, v, w );
}

bool est_KalmanSRIF::mexsUpdate()
{
    initWhenNew();
    if( isMexCovNewE )
        convertMexNoiseCov();
    const int32 size = stateSize(), count = mexCount();
    ets_FloatVec mexs = mexsE;
    if( count && systemClass() > 1 )
    {
        mexs -= predictedMex.subVec( count, 0 );
        mexs += ets_floatMatVecProduct( jacobianE, state );
    }

    ets_FloatMat equations( size + 1, size + count );
    for( int32 i = 0; i < size; ++i )
    {
        std::copy( infoE[i].begin(), infoE[i].end(), equations[i].begin() );
        equations[i][size] = dataE[i];
    }
    for( int32 i = 0; i < count; ++i )
    {
        ets_FloatVec& equation = equations[size + i];
        equation.fill( 0 );
        for( int32 mex = 0; mex <= i; ++mex ) // what whitens is a lower triangle
        {
            for( int32 j = 0; j < size; ++j )
                equation[j] += whiteningE[i][mex] * jacobianE[mex][j];
            equation[size] += whiteningE[i][mex] * mexs[mex];
        }
    }
    triangularise( equations, size );

    dataE = equations.column( size ).subVec( size, 0 );
    for( int32 i = 0; i < size; ++i )
        infoE[i] = equations[i].subVec( size, 0 );
    state = ets_solveUpperTriangular( infoE, dataE );
    isTimeUpdatedE = false;
    clearMexs();
    return true;
}

void est_KalmanSRIF::timeUpdate( float dtA )
{
    initWhenNew();
    if( isTimeUpdatedE )
    {
        ert_printMessage(
            "void est_KalmanSRIF::timeUpdate( float ) : time/mex updates must alternate, trying automatic "
            "repair by running the skipped operation now!" );
        mexsUpdate();
    }
    const char* const failure =
        "void est_KalmanSRIF::timeUpdate( float ) : something went wrong computing the process noise data equation";
    if( updateModel( dtA ) )
        procInfoE = informationRoot( procNoiseE, failure, failure );

    const int32 size = stateSize();
    const ets_FloatMat moved = ets_floatMatProduct( infoE, invertTrans() );
    cmpDataVector( moved );
    ets_FloatMat equations( 2 * size + 1, 2 * size );
    equations.fill( 0 );
    for( int32 i = 0; i < size; ++i )
    {
        for( int32 j = 0; j < size; ++j )
        {
            equations[i][j] = procInfoE[i][j];
            equations[size + i][j] = -moved[i][j];
            equations[size + i][size + j] = moved[i][j];
        }
        equations[size + i][2 * size] = dataE[i];
    }
    triangularise( equations, size );
    for( int32 i = 0; i < size; ++i )
    {
        infoE[i] = equations[size + i].subVec( size, size );
        dataE[i] = equations[size + i][2 * size];
    }
    isTimeUpdatedE = true;
}
