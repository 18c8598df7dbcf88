#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "ebs_testing.h"
#include "ebs_testLibrary.h"
#include "egp_testing.h"
#include "eim_ByteImage.h"
#include "vde_Detector.h"
#include "vde_Pose.h"
#include "vtr_Filter.h"
#include "vtr_Flow.h"
#include "vtr_lib.h"
#include "vtr_MultiTracker.h"
#include "vtr_ScanRevisor.h"
#include "vtr_StdTracker.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::ElementsAre;
using testing::HasSubstr;

// Parts of trackers that find what the test says and tell when they run. Faces differ by where they are.
namespace
{

std::string ran; // a letter for each run

constexpr float profile = 500; // faces from there on have fewer landmarks
egp_SpatialGraph faceAt( float xA )
{
    if( xA >= profile )
        return egp_testing::graphAt( { { xA, 0, 0 }, { xA + 20, 0, 0 }, { xA, 20, 0 } } );
    return egp_testing::graphAt( { { xA, 0, 0 }, { xA + 20, 0, 0 }, { xA, 20, 0 }, { xA + 20, 20, 0 } } );
}
float placeOf( const egp_SpatialGraph& graphA )
{
    return graphA.nodeCount() ? graphA.node( 0 ).position.x : -1;
}

class exa_Finder : public vde_Detector
{
    K_OBJECT( exa_Finder, vde_Detector )
    void fields( ebs_Fields& ) override {}
    int32 patchWidth() const override { return 20; }
    int32 patchHeight() const override { return 20; }
    using vde_Detector::process;
    int32 process( const eim_ByteImage&, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const override
    {
        ran += 'D';
        region = regionA;
        searched = hidden;
        infoArrA.size( 0 );
        for( const auto& [x, activity] : faces )
            infoArrA.append( vde_DetInfo( { x, 0, 1 }, activity ) );
        return infoArrA.size();
    }
    using vde_Detector::createGraph;
    bool createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const override
    {
        if( makesGraphs )
            graphA = faceAt( infoA.uls.x );
        return makesGraphs;
    }
    bool setScaleRange( float minA, float maxA ) override { return note( "scale", minA, maxA ); }
    bool setRollRange( float startA, float widthA ) override { return note( "roll", startA, widthA ); }
    bool setPanRange( float startA, float widthA ) override { return note( "pan", startA, widthA ); }
    bool addRegion( const ets_IntRect& regionA ) override
    {
        hidden.push_back( regionA.vecMin.x );
        return true;
    }
    bool clearRegions() override
    {
        hidden.clear();
        return hides;
    }

    inline static std::vector<std::pair<float, float>> faces; // where, and how active
    inline static bool makesGraphs = true;
    inline static bool hides = false;
    inline static std::vector<int32> hidden, searched; // left ends of blind regions, now and in the last run
    inline static ets_IntRect region;
    inline static std::string settings;

private:
    static bool note( const char* nameA, float firstA, float secondA )
    {
        settings += ebs_String( "%s %g %g, ", nameA, firstA, secondA ).text();
        return true;
    }
};

class exa_Revisor : public vtr_Revisor
{
    K_OBJECT( exa_Revisor, vtr_Revisor )
    void fields( ebs_Fields& ) override {}
    float process( const eim_Image&, const egp_SpatialGraph& inGraphA, egp_SpatialGraph& outGraphA ) const override
    {
        ran += 'R';
        outGraphA = inGraphA;
        outGraphA.translate( { shift, 0, 0 } );
        return confidence;
    }
    inline static float confidence = 1, shift = 0;
};

class exa_Flow : public vtr_Flow
{
    K_OBJECT( exa_Flow, vtr_Flow )
    void fields( ebs_Fields& ) override {}
    void init( const eim_Image&, const egp_SpatialGraph& ) const override { ran += 'i'; }
    float process( const eim_Image&, egp_SpatialGraph& graphA ) const override
    {
        ran += 'f';
        return placeOf( graphA ) == lostPlace ? -1 : 1;
    }
    void setSharedData( ebs_Object* ) override { ran += 'a'; }
    void releaseSharedData( ebs_Object* ) override { ran += 'z'; }
    inline static float lostPlace = -1; // the flow of the face there ends
};

class exa_Filter : public vtr_Filter
{
    K_OBJECT( exa_Filter, vtr_Filter )
    void fields( ebs_Fields& ) override {}
    void reset() override { ran += 'x'; }
    float process( float confidenceA, double, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override
    {
        ran += 's';
        outGraphA = inGraphA;
        outGraphA.translate( { shift, 0, 0 } );
        return confidenceA;
    }
    float predict( double, egp_SpatialGraph& ) const override { return 0; }
    void setSmoothness( float smoothnessA ) override { smoothness = smoothnessA; }
    inline static float smoothness = 0, shift = 0;
};

#define EXA_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exa_Finder, vde_Detector )                                                                             \
    K_CLASS( 2, exa_Revisor, vtr_Revisor )                                                                             \
    K_CLASS( 3, exa_Flow, vtr_Flow )                                                                                   \
    K_CLASS( 4, exa_Filter, vtr_Filter )
K_TEST_LIBRARY( exa, 5, EXA_CLASSES )

void initLibs()
{
    vtr_initLib();
    exa_registerLib();
}

class vtr_TrackersTest : public Library<initLibs>
{
protected:
    vtr_TrackersTest()
    {
        exa_Finder::faces = { { 100, 0.5f } };
        exa_Finder::makesGraphs = true;
        exa_Finder::hides = false;
        exa_Revisor::confidence = 1;
        exa_Revisor::shift = exa_Filter::shift = 0;
        exa_Flow::lostPlace = -1;
    }
    // The parts that run for the next image.
    std::string run( const vde_Tracker& trackerA, double timeA )
    {
        ran.clear();
        result = trackerA.process( eim_ByteImage(), timeA, infos );
        return ran;
    }
    std::vector<int32> ids() const
    {
        std::vector<int32> ids;
        for( const vde_TrackInfo& info : infos )
            ids.push_back( info.id );
        return ids;
    }

    int32 result = 0;
    vde_TrackInfoArr infos;
};

const std::string search =
    "scale range = [ 20, 90 ] roll range = [ -5, 15 ] pan range = [ 0, 0 ] tilt range = [ 0, 0 ] "
    "detector sensitivity = 0 detector sensitivity offset = 0 quality = 1 smoothness = 0.5 "
    "frame rate = 0";

std::string stdTracker( const std::string& partsA = "revisor = exa_Revisor flow = exa_Flow filter = exa_Filter" )
{
    return "vtr_StdTracker 1.00 detector = exa_Finder " + partsA +
           " graph sim thr = [ 0.8, 0.8 ] detection interval = [ 1, 9 ] revision interval = [ 0.5, 9 ] " + search;
}

std::string multiTracker( const std::string& blindRegionA = "NULL", const std::string& detectorA = "exa_Finder" )
{
    return "vtr_MultiTracker 1.00 detector = " + detectorA +
           " track = vtr_StdTrack 1.01 revisor = exa_Revisor flow = exa_Flow filter = NULL graph sim thr = [ 0.8, 0.8 "
           "] "
           "revision interval = [ 9, 9 ] quality = 0 smoothness = 0 match graph sim thr = 0.5 identity graph sim thr = "
           "0.7 detection interval = [ 1, 9 ] blind region = " +
           blindRegionA + " " + search;
}

} // namespace

TEST_F( vtr_TrackersTest, StdTrackerRunsWhatIsDue )
{
    const ebs_ObjectRef ref = objectOf( stdTracker() );
    const auto& tracker = ref.object<vde_Tracker>();
    EXPECT_EQ( exa_Filter::smoothness, 0.5f );

    const struct
    {
        const char* what;
        double time;
        float lostPlace, revisorConfidence;
        std::vector<std::pair<float, float>> faces;
        const char* expected;
        float place;
    } rows[] = {
        { "only candidates", 0, -1, 1, { { 50, -0.1f }, { 60, 1 } }, "xDx", -1 },
        { "the first of the strongest", 0.1, -1, 1, { { 50, 0.5f }, { 100, 0.8f }, { 150, 0.8f } }, "xDis", 100 },
        { "the flow goes on", 0.5, -1, 1, {}, "fs", 100 },
        { "revision", 0.7, -1, 1, {}, "fRis", 100 },
        { "detection at the same place", 1.15, -1, 1, { { 101, 0.8f } }, "fxDis", 100 },
        { "the flow ends, the revisor finds it", 1.3, 100, 1, {}, "fRis", 100 },
        { "the detector must find it", 1.4, 100, -1, { { 150, 0.8f } }, "fRxDis", 150 },
        { "nobody finds it", 1.5, 150, -1, {}, "fRxDx", -1 },
        { "the time goes back", 1, -1, 1, { { 100, 0.8f } }, "xxDis", 100 },
        { "no time", -1, -1, 1, {}, "fs", 100 },
        { "no number", std::nan( "" ), -1, 1, {}, "fs", 100 },
    };
    for( const auto& row : rows )
    {
        exa_Flow::lostPlace = row.lostPlace;
        exa_Revisor::confidence = row.revisorConfidence;
        exa_Finder::faces = row.faces;
        EXPECT_EQ( run( tracker, row.time ), row.expected ) << row.what;
        EXPECT_EQ( result, row.place < 0 ? 0 : 1 ) << row.what;
        EXPECT_EQ( infos.size() ? placeOf( infos[0].graph ) : -1, row.place ) << row.what;
    }
    exa_Revisor::shift = 10;
    EXPECT_EQ( run( tracker, 1.9 ), "fRis" ) << "the flow goes on from the new place";
    EXPECT_EQ( placeOf( infos[0].graph ), 110 );
}

TEST_F( vtr_TrackersTest, StdTrackerWorksWithoutItsParts )
{
    const ebs_ObjectRef ref = objectOf( stdTracker( "revisor = NULL flow = NULL filter = NULL" ) );
    auto& tracker = const_cast<vde_Tracker&>( ref.object<vde_Tracker>() );
    for( const double time : { 0.0, 0.1, 0.2 } )
        EXPECT_EQ( run( tracker, time ), "D" );
    EXPECT_FALSE( tracker.setSmoothness( 0.5f ) );
    EXPECT_TRUE( tracker.setQuality( 0.5f ) );
    exa_Finder::makesGraphs = false;
    run( tracker, 0.3 );
    EXPECT_EQ( infos.size(), 0 );
}

TEST_F( vtr_TrackersTest, FilteredLandmarksThatAreFarAwayAreDropped )
{
    const ebs_ObjectRef ref = objectOf( stdTracker() );
    for( const auto& [shift, expected, place] :
         { std::tuple( 2.0f, "xDis", 102.0f ), std::tuple( 30.0f, "fsx", 102.0f ) } )
    {
        exa_Filter::shift = shift;
        EXPECT_EQ( run( ref.object<vde_Tracker>(), 0 ), expected );
        EXPECT_EQ( placeOf( infos[0].graph ), place );
    }
}

TEST_F( vtr_TrackersTest, MultiTrackerKeepsTheIds )
{
    const ebs_ObjectRef ref = objectOf( multiTracker() );
    const auto& tracker = ref.object<vde_Tracker>();
    using Faces = std::vector<std::pair<float, float>>;
    const struct
    {
        const char* what;
        double time;
        float lostPlace;
        Faces faces;
        std::vector<int32> ids;
        std::vector<float> places;
    } rows[] = {
        { "two faces", 0, -1, { { 100, 1 }, { 200, 1 } }, { 0, 1 }, { 100, 200 } },
        { "no detection is due", 0.9, -1, {}, { 0, 1 }, { 100, 200 } },
        { "one more", 1.1, -1, { { 600, 1 }, { 201, 1 }, { 100, 1 } }, { 0, 1, 2 }, { 100, 200, 600 } },
        { "one fewer", 2.2, -1, { { 600, 1 }, { 100, 1 } }, { 0, 2 }, { 100, 600 } },
        { "one moves on while its flow ends", 2.3, 100, { { 600, 1 }, { 110, 1 } }, { 0, 2 }, { 110, 600 } },
        { "the closest pair first", 3.4, -1, { { 123, 1 }, { 111, 1 }, { 600, 1 } }, { 0, 2, 3 }, { 110, 600, 123 } },
        { "two detections of one face", 4.5, -1, { { 300, 1 }, { 302, 1 } }, { 4 }, { 300 } },
        { "only candidates", 5.6, -1, { { 50, -0.1f }, { 60, -0.2f } }, { -1, -1 }, { 50, 60 } },
        { "the time goes back", 1, -1, { { 100, 1 } }, { 0 }, { 100 } },
    };
    exa_Revisor::confidence = -1;
    for( const auto& row : rows )
    {
        exa_Flow::lostPlace = row.lostPlace;
        exa_Finder::faces = row.faces;
        run( tracker, row.time );
        EXPECT_EQ( ids(), row.ids ) << row.what;
        std::vector<float> places;
        for( const vde_TrackInfo& info : infos )
            places.push_back( placeOf( info.graph ) );
        EXPECT_EQ( places, row.places ) << row.what;
        EXPECT_EQ( result, row.ids[0] < 0 ? 1 : infos.size() ) << row.what;
    }
}

TEST_F( vtr_TrackersTest, KnownFacesAreNotSearchedAgain )
{
    const ebs_ObjectRef ref = objectOf(
        multiTracker( "vde_BoxParam 1.01 aspect ratio = 1 scale = 2 offset = ( 0, 0 ) pose offset = ( 0, 0, 0 )" ) );
    const auto& tracker = ref.object<vde_Tracker>();
    exa_Finder::hides = true;
    exa_Finder::faces = { { 100, 1 }, { 200, 1 } };
    run( tracker, 0 );
    EXPECT_THAT( exa_Finder::searched, ElementsAre() );
    exa_Finder::faces = { { 300, 1 } };
    run( tracker, 2 );
    EXPECT_THAT( exa_Finder::searched, ElementsAre( 95, 195 ) ) << "around the middles at 110 and 210";
    EXPECT_THAT( exa_Finder::hidden, ElementsAre() );
    EXPECT_THAT( ids(), ElementsAre( 0, 1, 2 ) );

    exa_Flow::lostPlace = 200;
    exa_Revisor::confidence = -1;
    exa_Finder::faces = {};
    run( tracker, 2.1 );
    EXPECT_THAT( exa_Finder::searched, ElementsAre( 95, 295 ) );
    EXPECT_THAT( ids(), ElementsAre( 0, 2 ) );
}

TEST_F( vtr_TrackersTest, SharedDataReachAllTracks )
{
    ebs_ObjectRef ref = objectOf( multiTracker() );
    auto& tracker = ref.object<vde_Tracker>();
    ebs_IntObj data;
    ran.clear();
    tracker.setSharedData( &data );
    EXPECT_EQ( ran, "a" ) << "what new tracks are copied from";
    EXPECT_EQ( run( tracker, 0 ), "Dia" );
    ran.clear();
    tracker.setSharedData( &data );
    tracker.releaseSharedData( &data );
    EXPECT_EQ( ran, "azz" );
    EXPECT_EQ( run( tracker, -1 ), "f" );
    tracker.reset();
    EXPECT_EQ( run( tracker, 0 ), "Di" );
}

TEST_F( vtr_TrackersTest, SettingsLeaveTheTracksAndNewDataDropThem )
{
    for( const std::string& text : { stdTracker(), multiTracker() } )
    {
        ebs_ObjectRef ref = objectOf( text );
        auto& tracker = ref.object<vde_Tracker>();
        run( tracker, 0 );
        tracker.setRegion( { 1, 2, 3, 4 } );
        tracker.setScaleRange( 30, 60 );
        tracker.setRollRange( -20, 40 );
        tracker.setQuality( 0.9f );
        EXPECT_THAT( run( tracker, 0.1 ), HasSubstr( "f" ) );

        exa_Finder::settings.clear();
        tracker.reset();
        EXPECT_THAT( run( tracker, 0.2 ), HasSubstr( "D" ) );
        EXPECT_EQ( exa_Finder::settings, "scale 30 60, roll -20 40, pan 0 0, " );
        EXPECT_EQ( exa_Finder::region.vecMax.y, 4 );

        // The tracks must not go on with the detector that was.
        static_cast<ebs_Object&>( tracker ) = *objectOf( text ).get();
        EXPECT_THAT( run( tracker, 0.3 ), AllOf( HasSubstr( "D" ), Not( HasSubstr( "f" ) ) ) );
        read( tracker, text );
        EXPECT_THAT( run( tracker, 0.4 ), AllOf( HasSubstr( "D" ), Not( HasSubstr( "f" ) ) ) );
    }
}

TEST_F( vtr_TrackersTest, TrackersRefuseWhatCannotBe )
{
    for( const char* const name : { "vtr_StdTracker", "vtr_MultiTracker" } )
    {
        const ebs_ObjectRef ref( ebs_classId( name ) );
        ebs_ObjectRef copy = ref;
        auto& tracker = copy.object<vde_Tracker>();
        infos.size( 3 );
        EXPECT_EQ( tracker.process( eim_ByteImage(), 0, infos ), 0 ) << "without a detector";
        EXPECT_EQ( infos.size(), 3 );
        for( const float control : { -0.1f, 1.5f, std::nanf( "" ) } )
        {
            EXPECT_THAT( raised( [&] { tracker.setSmoothness( control ); } ),
                         HasSubstr( "bool " + std::string( name ) +
                                    "::setSmoothness( float smoothnessA ):\nsmoothness "
                                    "out of range (allowed range is 0.0 ... 1.0)" ) );
            EXPECT_THAT( raised( [&] { tracker.setQuality( control ); } ), HasSubstr( "quality out of range" ) );
        }
    }
    const auto refusal = [&]( const std::string& textA )
    {
        const ebs_ObjectRef ref = objectOf( textA );
        return raised( [&] { run( ref.object<vde_Tracker>(), 0 ); } );
    };
    EXPECT_THAT( refusal( multiTracker( "NULL", "exa_Flow" ) ), HasSubstr( "wrong detector (exa_Flow) attached" ) );
    std::string text = multiTracker();
    EXPECT_THAT( refusal( text.replace( text.find( "exa_Flow" ), 8, "NULL" ) ), HasSubstr( "no flow" ) );
    EXPECT_THAT( raised( [] { vtr_plainSim( faceAt( 0 ), faceAt( profile ) ); } ),
                 HasSubstr( "graphs differ in size" ) );
}

TEST_F( vtr_TrackersTest, ScanRevisorSearchesAroundTheFace )
{
    const auto revisorOf = []( const std::string& versionA, const std::string& ratioA )
    {
        return objectOf(
            "vtr_ScanRevisor " + versionA +
            " region = vde_BoxParam 1.01 aspect ratio = 1 scale = 2 offset = ( 0, 0 ) pose offset = ( 0, 0, "
            "0 ) " +
            ( versionA == "1.00" ? "" : "ref distance = vde_RefDistance 1.00 id1 = 0 id2 = 1 value = 0 " ) +
            "size ratio = " + ratioA + " roll range = 30 pan range = 10 sensitivity = 0" );
    };
    exa_Finder finder;
    egp_SpatialGraph graph = faceAt( 100 ), found;
    graph.principalMat = vde_poseMat( { 0, 20, 10 }, 1 );
    for( const char* const version : { "1.00", "1.01" } )
    {
        ebs_ObjectRef ref = revisorOf( version, "4" );
        auto& revisor = ref.object<vtr_Revisor>();
        EXPECT_THAT( raised( [&] { revisor.process( eim_ByteImage(), graph, found ); } ),
                     HasSubstr( "no detector specified" ) );
        revisor.setDetector( &finder );
        exa_Finder::settings.clear();
        EXPECT_EQ( revisor.process( eim_ByteImage(), graph, found ), 0.5f );
        EXPECT_EQ( exa_Finder::settings, "scale 10 40, roll -5 30, pan 15 10, " );
        EXPECT_EQ( exa_Finder::region.vecMin.x, 95 );
        EXPECT_EQ( placeOf( found ), 100 );
    }

    const struct
    {
        const char* ratio;
        std::vector<std::pair<float, float>> faces;
        egp_SpatialGraph graph;
        float expected;
        const char* ran;
    } rows[] = { { "4", {}, graph, 0, "D" },
                 { "4", { { 50, -0.1f }, { 60, 1 } }, graph, -1, "D" },
                 { "0", { { 50, 1 } }, graph, -1, "" },
                 { "4", { { 50, 1 } }, egp_testing::graphAt( { { 0, 0, 0 } } ), -1, "" } };
    for( const auto& row : rows )
    {
        ebs_ObjectRef ref = revisorOf( "1.01", row.ratio );
        ref.object<vtr_Revisor>().setDetector( &finder );
        exa_Finder::faces = row.faces;
        ran.clear();
        EXPECT_EQ( ref.object<vtr_Revisor>().process( eim_ByteImage(), row.graph, found ), row.expected );
        EXPECT_EQ( ran, row.ran );
        EXPECT_EQ( placeOf( found ), 100 ) << "stays";
    }
}

TEST_F( vtr_TrackersTest, OldBinaryDataTellTheirVersionTwice )
{
    for( const char* const text :
         { "vtr_StdTrack 1.01 revisor = exa_Revisor flow = exa_Flow filter = NULL graph sim thr = [ 1, 2 ] "
           "revision interval = [ 3, 4 ] quality = 0.25 smoothness = 0.75",
           "vtr_RigidFilter 1.01 ref graph = NULL x filter = NULL y filter = NULL scale filter = NULL roll filter = "
           "NULL pan filter = NULL tilt filter = NULL smoothness = 0.25" } )
    {
        const ebs_ObjectRef ref = objectOf( text );
        std::string bytes = written( *ref.get(), esm_IO_BINARY );
        const size_t version = bytes.find( 'e' ); // 101
        ASSERT_NE( version, std::string::npos );
        bytes[version] = 'd';
        bytes.insert( version, bytes.substr( version, 4 ) );
        ebs_ObjectRef old( ref.get()->classId() );
        read( *old.get(), bytes );
        EXPECT_EQ( written( *old.get() ), written( *ref.get() ) );
    }
}
