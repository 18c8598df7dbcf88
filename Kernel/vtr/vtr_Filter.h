#pragma once

#include "ebs_ObjectRef.h"
#include "egp_SpatialGraph.h"

#include <array>
#include <cmath>

// Smooths the landmarks of a face from image to image. Times are in seconds.
class vtr_Filter : public ebs_Object
{
    K_OBJECT( vtr_Filter )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vtr_Filter>( &objectA ); }

    void reset() override {} // forgets the motion
    // Both return the confidence in the landmarks. The graphs are two objects.
    virtual float process( float confidenceA, double timeStampA, const egp_SpatialGraph& inGraphA,
                           egp_SpatialGraph& outGraphA ) const = 0;
    virtual float predict( double timeA, egp_SpatialGraph& outGraphA ) const = 0;
    virtual void setSmoothness( float ) {}

    // Smooths a graph, unless the result is no more similar to it than that: then it starts afresh.
    void smooth( float confidenceA, double timeStampA, float simThrA, egp_SpatialGraph& graphA );
};

// The base of filters for rigid objects: only the motion comes from the measured landmarks, the shape is always that of
// a reference graph. Each parameter of the motion may have a vtr_ScalarFilter.
class vtr_MotionFilter : public vtr_Filter
{
public:
    using vtr_Filter::operator=;
    void reset() override { stateE->isStarted = false; }
    float process( float confidenceA, double timeStampA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;
    float predict( double timeA, egp_SpatialGraph& outGraphA ) const override;
    void setSmoothness( float smoothnessA ) override;

protected:
    enum Parameter
    {
        X,
        Y,
        LOG_SCALE,
        ROLL,
        PAN,
        TILT,
        PARAMETERS
    };
    using Motion = std::array<float, PARAMETERS>;
    virtual Motion motion( const egp_SpatialGraph& fromA, const egp_SpatialGraph& toA ) const = 0;
    virtual ets_Float3DAlt alt( const Motion& motionA ) const = 0;
    virtual float wholeTurn() const = 0; // in the unit of the motion's angles
    void motionFields( ebs_Fields& f, Parameter lastA );

private:
    struct State
    {
        bool isStarted = false;
        float confidence = 0;
        Motion motion{};
    };
    void setCenteredReference( egp_SpatialGraph& graphA, const char* signatureA ) const;

    ebs_ObjectRef refGraphE;
    std::array<ebs_ObjectRef, PARAMETERS> filtersE;
    float smoothnessE = 1;
    ebs_Cache<State> stateE;
};

// Follows all turns of a head. It takes a reference graph with depths, and such landmarks.
class vtr_RigidFilter : public vtr_MotionFilter
{
    K_OBJECT( vtr_RigidFilter, vtr_Filter )
    void fields( ebs_Fields& f ) override;

protected:
    Motion motion( const egp_SpatialGraph& fromA, const egp_SpatialGraph& toA ) const override;
    ets_Float3DAlt alt( const Motion& motionA ) const override;
    float wholeTurn() const override { return 360; }
};

// Follows motion within the image.
class vtr_RigidPlanarFilter : public vtr_MotionFilter
{
    K_OBJECT( vtr_RigidPlanarFilter, vtr_Filter )
    void fields( ebs_Fields& f ) override;

protected:
    Motion motion( const egp_SpatialGraph& fromA, const egp_SpatialGraph& toA ) const override;
    ets_Float3DAlt alt( const Motion& motionA ) const override;
    float wholeTurn() const override { return float( 2 * M_PI ); }
};
