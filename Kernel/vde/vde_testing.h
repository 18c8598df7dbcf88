#pragma once

#include "ebs_testing.h"
#include "ebs_testLibrary.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "epi_CommonDCR.h"
#include "vde_Detector.h"
#include "vde_lib.h"
#include "vde_LocalDetector.h"
#include "vde_Tracker.h"

#include <functional>

// Detectors and trackers for tests. exb_initLib() starts their library with that of detectors.

// Finds what the test says.
class exb_Detector : public vde_Detector
{
    K_OBJECT( exb_Detector, vde_Detector )
    void fields( ebs_Fields& ) override {}
    int32 patchWidth() const override { return 20; }
    int32 patchHeight() const override { return 10; }
    using vde_Detector::refGraph;
    const egp_SpatialGraph& refGraph() const override { return landmarks; }

    using vde_Detector::process;
    int32 process( const eim_ByteImage& imageA, const ets_IntRect&, vde_DetInfoArr& infoArrA ) const override
    {
        infoArrA = find( imageA );
        return infoArrA.size();
    }
    bool setScaleRange( float minA, float maxA ) override { return note( "scale", minA, maxA ); }
    bool setRollRange( float startA, float widthA ) override { return note( "roll", startA, widthA ) && knowsRolls; }
    bool setPanRange( float startA, float widthA ) override { return note( "pan", startA, widthA ); }

    ebs_ObjectPtr clone() const override
    {
        ++clones;
        return vde_Detector::clone();
    }

    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override
    {
        graphA = landmarks;
        graphA.translate( { infoA.uls.x, infoA.uls.y, 0 } );
        return createsGraphs;
    }

    inline static std::function<vde_DetInfoArr( const eim_ByteImage& )> find;
    inline static egp_SpatialGraph landmarks;
    inline static bool knowsRolls = true;
    inline static bool createsGraphs = true;
    inline static int32 clones = 0;
    inline static std::string settings; // those made last

private:
    static bool note( const char* nameA, float firstA, float secondA )
    {
        settings = ebs_String( "%s %g %g", nameA, firstA, secondA ).text();
        return true;
    }
};

// Moves all landmarks by 10 to the right.
class exb_Mover : public vde_LocalDetector
{
    K_OBJECT( exb_Mover, vde_LocalDetector )
    void fields( ebs_Fields& ) override {}
    using vde_LocalDetector::process;
    float process( const eim_ByteImage&, const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const override
    {
        outGraphA = inGraphA;
        outGraphA.translate( { 10, 0, 0 } );
        return 0.25f;
    }
};

// Follows what the test says.
class exb_Tracker : public vde_Tracker
{
    K_OBJECT( exb_Tracker, vde_Tracker )
    void fields( ebs_Fields& ) override {}
    void reset() override {}
    int32 process( const eim_Image&, double timeStampA, vde_TrackInfoArr& infoArrA ) const override
    {
        time = timeStampA;
        infoArrA = infos;
        return infos.size();
    }

    inline static vde_TrackInfoArr infos;
    inline static double time = 0;
};

#define EXB_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exb_Detector, vde_Detector )                                                                           \
    K_CLASS( 2, exb_Mover, vde_LocalDetector )                                                                         \
    K_CLASS( 3, exb_Tracker, vde_Tracker )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

inline void exb_initLib()
{
    vde_initLib();
    exb_registerLib();
    if( exb_Detector::landmarks.nodeCount() == 0 )
        exb_Detector::landmarks.addNode().position = { 4, 2, 0 };
}

inline vde_DetInfoArr exb_detections( std::initializer_list<vde_DetInfo> infosA )
{
    return ebs_testing::arrOf<vde_DetInfoArr>( infosA );
}

// For tests of modules: what comes in is a grey picture.
class exb_ModuleTest : public ebs_testing::Library<exb_initLib>
{
protected:
    exb_ModuleTest()
    {
        carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).size( 100, 80 );
        carrier.setApproved( true );
    }

    epi_CommonDCR carrier;
};
