#include "ebs_Fields.h"
#include "est_Kalman.h"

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
