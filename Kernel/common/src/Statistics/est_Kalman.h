#pragma once

#include "ets_FloatMat.h"

// Discrete Kalman filters for systems that are linear, or linearised by their user. Data hold the model; a filter then
// goes through timeUpdate(), measurements added with setAbsMex(), and mexsUpdate(), and tells its state and covariance.
//
// Systems of class 1 and 3 move by the user's transition matrix, and the user predicts their state; those of class 0
// and 2 by polynomials in the time step. The square-root filter takes the user's matrix for all classes, and for 2 and
// 3 a predicted measurement too.
class est_Kalman : public ebs_Object
{
    K_OBJECT( est_Kalman )
    void fields( ebs_Fields& f ) override;
    void reset() override; // to no dimensions
    // Makes a model of zeros.
    void setDimensions( int32 stateSizeA, int32 maxMexsA, int32 controlSizeA, int32 transCoeffOrderA,
                        int32 procNoiseCoeffOrderA, int32 statePredCoeffOrderA );

    int32 systemClass() const { return systemClassE; }
    int32 stateSize() const { return initCovE.width(); }
    int32 maxMexs() const { return mexCovE.width(); } // between two updates; more are ignored
    int32 controlSize() const { return controlMatE.width(); }
    int32 mexCount() const { return jacobianE.height(); }
    const ets_FloatMat& procNoiseCov() const { return procNoiseE; } // at the last time step
    const ets_FloatMat& gain() const { return gainE; }              // a column for each measurement of the last update
    const ets_FloatVec& residuals() const { return residualsE; }    // how far those measurements were from the state

    // For how many measurements the covariance of their noise is shown; an update with all at once sets it to theirs.
    // That of the others is kept.
    void resizeMexNoiseCov( int32 sizeA );
    ets_FloatMat mexNoiseCov() const;

    virtual void timeUpdate( float dtA ) = 0;
    virtual bool mexsUpdate() = 0;
    virtual void init() {}
    // A measurement, or several, with its derivatives by the elements of the state.
    virtual void setAbsMex( float absA, const ets_FloatVec& cA );
    void setAbsMex( const ets_FloatVec& absA, const ets_FloatMat& cA );
    virtual void setR( int32 rowA, int32 columnA, float valueA ); // an element of the measurements' covariance

    ets_FloatVec state;
    ets_FloatMat covariance;
    ets_FloatVec control;
    ebs_State<ets_FloatMat> transition; // the user's, which is neither stored nor copied
    ets_FloatVec predictedMex;          // the user's

protected:
    bool isMovedByUser() const { return systemClassE == 1 || systemClassE == 3; }
    bool updateModel( float dtA );      // true when the time step asks for new matrices
    void updateCovariance( float dtA ); // the time update of the filters that keep the covariance
    void computeTransAndProcNoise();
    void predictState();
    void predictStateCov();
    void clearMexs();

    ets_FloatMat mexCovE;
    ets_FloatMat initCovE;
    ets_FloatMat transE;     // at the present time step
    ets_FloatMat procNoiseE; // likewise
    ets_FloatMat jacobianE;  // a row for each measurement added
    ets_FloatVec mexsE;
    ets_FloatVec residualsE;
    ets_FloatMat gainE;
    int32 mexNoiseSizeE = 0;
    bool isMexCovNewE = true;

private:
    using Polynomials = ert_TmplArr<ets_FloatVecArr>; // of the time step, for each element of a matrix
    void polynomials( ebs_Fields& f, const char* nameA, Polynomials& polynomialsA );

    int32 systemClassE = 0;
    ets_FloatMat controlMatE;
    Polynomials transCoeffE;
    Polynomials procNoiseCoeffE;
    int32 transCoeffOrderE = 0;
    int32 procNoiseCoeffOrderE = 0;
    int32 statePredCoeffOrderE = 0;
    float dTE = 0;
    bool isModelNewE = true;
};

// Takes all measurements in one step.
class est_KalmanReg : public est_Kalman
{
    K_OBJECT( est_KalmanReg, est_Kalman )
    void fields( ebs_Fields& f ) override;
    void timeUpdate( float dtA ) override { updateCovariance( dtA ); }
    bool mexsUpdate() override;
};

// Takes them one by one, which needs no inverse, and so knows only their variances.
class est_KalmanSeq : public est_Kalman
{
    K_OBJECT( est_KalmanSeq, est_Kalman )
    void fields( ebs_Fields& f ) override;
    void timeUpdate( float dtA ) override { updateCovariance( dtA ); }
    bool mexsUpdate() override;
    void setR( int32 rowA, int32 columnA, float valueA ) override;
};

// Keeps the root of the inverse covariance. Time and measurement updates have to alternate.
class est_KalmanSRIF : public est_Kalman
{
    K_OBJECT( est_KalmanSRIF, est_Kalman )
    void fields( ebs_Fields& f ) override;
    void reset() override;
    void init() override;
    void timeUpdate( float dtA ) override;
    bool mexsUpdate() override;

private:
    void initWhenNew();
    void convertInitStateNoiseCov();
    void convertMexNoiseCov();
    void cmpDataVector( const ets_FloatMat& movedInfoA ); // infoE times the inverse transition
    ets_FloatMat invertTrans() const;

    ets_FloatMat infoE; // info * state = data
    ets_FloatVec dataE;
    ets_FloatMat procInfoE;  // the same root for the process noise
    ets_FloatMat whiteningE; // makes the noise of the measurements independent
    bool isTimeUpdatedE = false;
};
