#include "vcr_Clusterer.h"
#include "vcv_FeatureVectorCreator.h"
#include "vfr_photoTesting.h"
#include "vmm_WgtModel.h"
#include "vmm_WgtModelManager.h"
#include "vqc_Converter.h"
#include "vqc_testing.h"
#include "vtk_Module.h"

#include <gmock/gmock.h>
#include <map>
#include <set>

using namespace ebs_testing;
using namespace vfr_testing;
using testing::_;
using testing::Pair;
using testing::UnorderedElementsAre;

using vtk = Library<vtk_initSdk>;

namespace
{

struct Picture
{
    std::string people; // by their initials, from left to right
    eim_ByteImage image;
    std::vector<egp_SpatialGraph> faces;
};

Picture pictureOf( const std::string& peopleA, const View& viewA )
{
    Picture picture;
    picture.people = peopleA;
    for( const char person : peopleA )
    {
        Photo part = photo( person == 'a' ? anna : person == 'b' ? bert : clara, viewA );
        const int32 width = part.image.width(), left = int32( picture.faces.size() ) * width;
        if( left == 0 )
            picture.image.size( width * int32( peopleA.size() ), part.image.height() );
        for( int32 y = 0; y < part.image.height(); ++y )
            std::copy_n( part.image.row( y ), width, picture.image.row( y ) + left );
        part.landmarks.translate( { float( left ), 0, 0 } );
        picture.faces.push_back( part.landmarks );
    }
    return picture;
}

// Looks at 25 places of a face that was cut out and turned upright.
std::string featureVectorCreator()
{
    std::string points;
    for( int32 y = 12; y <= 52; y += 10 )
        for( int32 x = 12; x <= 52; x += 10 )
            points += "vfv_CueInfo 1.03 pos=(" + std::to_string( x ) + "," + std::to_string( y ) +
                      ",0) surface=(0,0,-1) k=0.8 factor=0.7 sigma=2.5 levels=2 spin=4\n";
    const egp_SpatialGraph average =
        egp_testing::graphAt( { { -1, 0, 0 }, { 1, 0, 0 }, { 0, 1.1f, 0 }, { -0.7f, 1.9f, 0 }, { 0.7f, 1.9f, 0 } } );
    return "vfv_ImageTrafoFixedGaborFvc 1.00 { image trafo = vlf_PatchImageTrafo 1.04 ref graph = " +
           written( average ) +
           " depth fit = false full warp = false width = 64 height = 64 ref distance = vde_RefDistance 1.00 id1 = 0 "
           "id2 = 1 value = 24 offset = ( 0, 0 ) cue model = vfv_CueInfoList 1.00 list = ebs_ObjectList " +
           points + "end_of_list }";
}

// Divides what each element is in these pictures into sixteenths.
std::string quantizerFor( const std::vector<Picture>& picturesA )
{
    const ebs_ObjectRef creator = objectOf( featureVectorCreator() );
    std::vector<ets_FloatVec> vecs;
    for( const Picture& picture : picturesA )
        for( const egp_SpatialGraph& face : picture.faces )
            creator.object<vcv_FeatureVectorCreator>().process( picture.image, face, vecs.emplace_back() );
    ebs_IntArr indexes;
    std::vector<float> thresholds, values( vecs.size() );
    for( int32 i = 0; i < vecs[0].size(); ++i )
    {
        std::transform( vecs.begin(), vecs.end(), values.begin(), [i]( const ets_FloatVec& vecA ) { return vecA[i]; } );
        std::sort( values.begin(), values.end() );
        for( size_t k = 1; k < 16; ++k )
            thresholds.push_back( values[k * values.size() / 16] );
        indexes.append( i );
    }
    return "vqc_Quantizer 1.00 vec map = NULL qtm exp = 4 idx arr = " + written( indexes ) +
           " thr arr = " + vqc_testing::listOf( thresholds );
}

std::vector<vqc_Cue> cuesOf( const Picture& pictureA, vqc_Converter& converterA )
{
    std::vector<vqc_Cue> cues;
    for( const egp_SpatialGraph& face : pictureA.faces )
    {
        epi_CommonDCR carrier;
        carrier.set( epi_MAIN_BYTE_IMAGE, pictureA.image );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, face );
        carrier.setApproved( true );
        carrier >> converterA >> carrier;
        cues.push_back( carrier.record<vqc_Cue>( epi_MAIN_VISUAL_CUE ) );
    }
    return cues;
}

} // namespace

TEST_F( vtk, PhotosNameTheirPeople )
{
    const std::vector<Picture> album = {
        pictureOf( "abc", { { 120, 90 }, 25, 0, 1 } ),          pictureOf( "cba", { { 110, 100 }, 32, 0.08f, 1.3f } ),
        pictureOf( "ab", { { 125, 95 }, 22, -0.1f, 0.8f } ),    pictureOf( "bc", { { 115, 85 }, 28, 0.15f, 0.9f } ),
        pictureOf( "aac", { { 130, 100 }, 30, -0.05f, 1.1f } ), // Anna has a twin
    };
    constexpr float sameFace = 0.5f;
    const vqc_Relator relator = vqc_testing::Training{ std::vector<float>( 25 * 8, 1 ) }.relator();
    vqc_Converter converter;
    read( converter, "vqc_Converter epi_Module version = 2.01 module id = 0 process approved only = true 1.02 lm ref = "
                     "NULL feature vector creator ref = " +
                         featureVectorCreator() + " qtz ref = " + quantizerFor( album ) +
                         " cue format id = 1 norm relator ref = " + written( relator ) +
                         " set confidence = false pre cue mode = 0 pre cue creator = NULL" );

    std::vector<vqc_Cue> cues;
    std::string people;
    evc_CueInfoArr infos;
    int64 number = 0;
    for( const Picture& picture : album )
    {
        ++number;
        people += picture.people;
        for( const vqc_Cue& cue : cuesOf( picture, converter ) )
        {
            cues.push_back( cue );
            infos.append().inRepelId = number;
        }
    }
    for( int32 i = 0; i < infos.size(); ++i )
        infos[i].cue = &cues[size_t( i )];
    EXPECT_EQ( vcr_Clusterer().createClusters( relator, sameFace, infos ), 3 );

    vmm_WgtModelManager manager;
    manager.setRelator( relator );
    std::map<int64, std::string> groups; // 0 is none
    std::map<int64, vmm_WgtModel> models;
    std::set<std::pair<int64, int64>> places;
    for( int32 i = 0; i < infos.size(); ++i )
    {
        const int64 id = infos[i].outClusterId;
        groups[id] += people[size_t( i )];
        if( id == 0 )
            continue;
        EXPECT_TRUE( places.emplace( id, infos[i].inRepelId ).second ) << "two faces of one picture";
        manager.accept( cues[size_t( i )], models[id] );
    }
    EXPECT_THAT( groups,
                 UnorderedElementsAre( Pair( 0, "a" ), Pair( _, "aaaa" ), Pair( _, "bbbb" ), Pair( _, "cccc" ) ) );

    std::string found;
    for( const vqc_Cue& cue : cuesOf( pictureOf( "cab", { { 118, 92 }, 35, 0.12f, 0.7f } ), converter ) )
        for( const auto& [id, model] : models )
            if( manager.compare( cue, model ) > sameFace )
                found += groups[id][0];
    EXPECT_EQ( found, "cab" );
}
