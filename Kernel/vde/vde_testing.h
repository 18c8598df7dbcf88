#pragma once

#include "ebs_testing.h"
#include "egp_SpatialGraph.h"
#include "eim_ByteImage.h"
#include "vde_Detector.h"
#include "vde_lib.h"

#include <functional>

// A detector for tests, which finds what the test says. exa_initLib() starts its library with that of detectors.
class exa_Detector : public vde_Detector
{
    K_OBJECT( exa_Detector, vde_Detector )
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
    inline static std::string settings; // those made last

private:
    static bool note( const char* nameA, float firstA, float secondA )
    {
        settings = ebs_String( "%s %g %g", nameA, firstA, secondA ).text();
        return true;
    }
};

inline ebs_ClassId exa_classIds[] = { { 5 << 12, "exa_NoClass", "exa_NoClass" },
                                      { 5 << 12 | 1, "exa_Detector", "vde_Detector" } };
inline const ebs_ClassId& exa_Detector::record()
{
    return exa_classIds[1];
}

inline void exa_initLib()
{
    vde_initLib();
    if( ebs_isRegistered( exa_Detector::record().id() ) )
        return;
    ebs_registerLib( 5, exa_classIds, int32( std::size( exa_classIds ) ),
                     []( uint32 ) -> ebs_Object* { return new exa_Detector; } );
    egp_SpatialNode& node = exa_Detector::landmarks.addNode();
    node.position = { 4, 2, 0 };
}

inline vde_DetInfoArr exa_detections( std::initializer_list<vde_DetInfo> infosA )
{
    return ebs_testing::arrOf<vde_DetInfoArr>( infosA );
}
