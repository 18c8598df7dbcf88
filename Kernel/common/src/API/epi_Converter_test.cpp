#include "ebs_ScalarObj.h"
#include "egp_testing.h"
#include "eim_ImageInfo.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"
#include "epi_AltCnv.h"
#include "epi_BckSupCnv.h"
#include "epi_CopyCnv.h"
#include "epi_CrpRszCnv.h"
#include "epi_DataChannel.h"
#include "epi_FinderModule.h"
#include "epi_HstEquCnv.h"
#include "epi_lib.h"
#include "epi_PosCorCnv.h"
#include "epi_SpcGrpCnv.h"
#include "epi_StatusCnv.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

namespace
{

class epi_ConverterTest : public Library<epi_initLib>
{
protected:
    epi_ConverterTest()
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, eim_testing::picture( 320, 240 ) );
        carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 100, 100, 200, 200 };
    }

    // A module with some of its settings changed, as people write them.
    template<class Module>
    static Module configured( const std::map<std::string, std::string>& settingsA )
    {
        Module module;
        std::string text = written( module );
        for( const auto& [tag, value] : settingsA )
        {
            const size_t start = text.find( tag ) + tag.size();
            EXPECT_NE( text.find( tag ), std::string::npos ) << tag;
            text.replace( start, text.find( '\n', start ) - start, value );
        }
        read( module, text );
        return module;
    }

    epi_CommonDCR carrier;
};

bool isNear( const ets_FloatRect& rect1A, const ets_FloatRect& rect2A )
{
    const auto isNear = []( const ets_Float2DVec& vec1A, const ets_Float2DVec& vec2A )
    { return std::abs( vec1A.x - vec2A.x ) < 0.01 && std::abs( vec1A.y - vec2A.y ) < 0.01; };
    return isNear( rect1A.vecMin, rect2A.vecMin ) && isNear( rect1A.vecMax, rect2A.vecMax );
}

// Finds what the test says.
class exa_Finder : public epi_FinderModule
{
public:
    using epi_FinderModule::operator=;
    std::vector<ets_FloatRect> faces;

protected:
    std::vector<Command> commands() override { return {}; }
    void inProcess() const override
    {
        holdRecords();
        nextE = 0;
    }
    void outProcess() const override
    {
        beginResult();
        dcr().setApproved( nextE < faces.size() );
        if( dcr().isApproved() )
            dcr().set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = faces[nextE++];
    }

private:
    mutable size_t nextE = 0;
};

} // namespace

TEST_F( epi_ConverterTest, CutsOutOneFaceAfterTheOther )
{
    const ebs_RGBByte red = { 200, 0, 0 }, blue = { 0, 0, 200 };
    eim_RGBByteImage picture;
    picture.size( 640, 480 );
    for( int32 y = 0; y < 480; ++y )
        std::fill_n( std::fill_n( picture.row( y ), 320, red ), 320, blue );
    picture >> carrier;
    const std::string before = written( carrier, esm_IO_BINARY );

    exa_Finder finder;
    finder.faces = { { 100, 100, 200, 200 }, { 440, 100, 540, 200 } };
    epi_CrpRszCnv crop;
    epi_CommonDCR face;
    std::vector<ebs_RGBByte> colors;
    carrier >> finder;
    while( ( finder >> face ).isApproved() )
    {
        eim_RGBByteImage found;
        found = *epi_carrierImage( face, true );
        const ets_Float2DVec center = face.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox.center();
        const ebs_RGBByte color = found.row( int32( center.y ) )[int32( center.x )];
        colors.push_back( color );

        face >> crop >> face;
        const auto& image = face.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
        EXPECT_EQ( image.width(), 128 );
        EXPECT_NEAR( image.row( 64 )[64], color.gray(), 1 );
        EXPECT_FALSE( face.contains( epi_MAIN_UV_IMAGE ) ) << "its colours are those of the whole picture";
    }
    ASSERT_EQ( colors.size(), 2 );
    EXPECT_GT( colors[0].r, 190 );
    EXPECT_GT( colors[1].b, 190 );
    EXPECT_EQ( written( carrier, esm_IO_BINARY ), before );
}

TEST_F( epi_ConverterTest, LeavesWhatCameInAsItWas )
{
    egp_SpatialGraph graph = graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } );
    graph.principalMat = { 0, -1, 0, 1, 0, 0, 0, 0, 1 };
    carrier.set( epi_MAIN_SPATIAL_GRAPH, graph );
    eim_UVByteImage colors( 320, 240 );
    colors.fill( { 30, 200 } );
    carrier.set( epi_MAIN_UV_IMAGE, colors );
    const std::string before = written( carrier, esm_IO_BINARY );

    const struct
    {
        ebs_ObjectPtr module;
        bool keepsColors;
    } rows[] = {
        { configured<epi_BckSupCnv>( { { "section type =", "epi_BOUNDING_BOX" } } ).clone(), true },
        { epi_HstEquCnv().clone(), true },
        { epi_CrpRszCnv().clone(), false },
        { epi_PosCorCnv().clone(), false },
        { configured<epi_AltCnv>( { { "following objects:", "\nepi_MAIN_BYTE_IMAGE to epi_MAIN_BYTE_IMAGE" } } )
              .clone(),
          false } };
    for( const auto& row : rows )
    {
        epi_CommonDCR result;
        carrier >> *ebs_as<epi_Module>( row.module.operator->() ) >> result;
        const char* const name = row.module->classId().name();
        EXPECT_FALSE( result.object( epi_MAIN_BYTE_IMAGE ) == carrier.object( epi_MAIN_BYTE_IMAGE ) ) << name;
        EXPECT_EQ( result.contains( epi_MAIN_UV_IMAGE ), row.keepsColors ) << name;
        EXPECT_EQ( written( carrier, esm_IO_BINARY ), before ) << name;
        epi_carrierImage( result, true ); // refuses colours of another size
    }
}

TEST_F( epi_ConverterTest, PreparesAnImageOnlyOnceUnlessEnforced )
{
    const ebs_ObjectPtr original = carrier.object( epi_MAIN_BYTE_IMAGE ).clone();
    auto once = configured<epi_BckSupCnv>( { { "action type =", "epi_WAIVE" },
                                             { "section type =", "epi_BOUNDING_BOX" },
                                             { "out image id =", "epi_TEMP_IMAGE" } } );
    carrier >> once >> carrier;
    const ebs_ObjectPtr first = carrier.object( epi_TEMP_IMAGE ).clone();
    EXPECT_FALSE( *first == *original );
    EXPECT_TRUE( carrier.object( epi_MAIN_BYTE_IMAGE ) == *original );
    EXPECT_TRUE( carrier.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).backgroundSuppression );
    carrier >> once >> carrier;
    EXPECT_TRUE( carrier.object( epi_TEMP_IMAGE ) == *original ); // as it came in

    auto equalize = configured<epi_HstEquCnv>( { { "section type =", "epi_WHOLE_IMAGE" } } );
    carrier >> equalize >> carrier;
    EXPECT_TRUE( carrier.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).histogramEqualization );
    auto wrong = configured<epi_HstEquCnv>( { { "section type =", "SmoothGraphBoundingBox" } } );
    EXPECT_THAT( raised( [&] { carrier >> wrong; } ),
                 HasSubstr( "unhandled image section type epi_SMOOTH_GRAPH_BOUNDING_BOX" ) );
}

TEST_F( epi_ConverterTest, CopiesSharesAndRemovesRecords )
{
    epi_CopyCnv copy;
    copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\ncopy MainByteImage TempImage\n"
                     "reference epi_MAIN_BYTE_IMAGE to epi_ALPHA_MASK\nremove MainImageInfo\nend_of_list" );
    carrier >> copy >> carrier;
    EXPECT_EQ( &carrier.object( epi_ALPHA_MASK ), &carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_NE( &carrier.object( epi_TEMP_IMAGE ), &carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_TRUE( carrier.object( epi_TEMP_IMAGE ) == carrier.object( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_FALSE( carrier.contains( epi_MAIN_IMAGE_INFO ) );

    carrier.set( epi_USER1 ); // a record without an object
    copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\ncopy User1 TempImage\nend_of_list" );
    carrier >> copy >> carrier;
    EXPECT_FALSE( carrier.find<ebs_Object>( epi_TEMP_IMAGE ) );
    EXPECT_THAT( raised( [&] { copy.fromString( "epi_CopyCnv epi_CopyCnv version = 2.00\nmove a b" ); } ),
                 HasSubstr( "unhandled command 'move'" ) );
}

TEST_F( epi_ConverterTest, CutsOutTheFaceWithItsSurroundings )
{
    egp_SpatialGraph& graph = carrier.set<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    graph.addNode().position = { 150, 150, 0 };
    const std::map<std::string, std::string> empty = { { "section type =", "epi_GRAPH_BOUNDING_BOX" } };
    const struct
    {
        std::map<std::string, std::string> settings;
        ets_FloatRect section;
    } rows[] = {
        { {}, { 79, 79, 221, 221 } }, // 100 / 0.7 about the centre
        { { { "crop only =", "true" } }, { 86, 86, 214, 214 } },
        { { { "\nheight =", "64" } }, { 7, 79, 293, 221 } }, // as wide as the result
        { { { "src width =", "0.25" }, { "src height =", "0.25" }, { "object size ratio =", "1" } },
          { 110, 110, 190, 190 } },
        { empty, { 79, 79, 221, 221 } }, // one landmark has no size: as the image information says
        { { { "section type =", "epi_WHOLE_IMAGE" }, { "lock aspect ratio =", "false" } }, { 0, 0, 320, 240 } } };
    for( const auto& row : rows )
    {
        epi_CommonDCR copy;
        copy.copy( carrier );
        auto crop = configured<epi_CrpRszCnv>( row.settings );
        copy >> crop >> copy;
        const ets_FloatRect& section = copy.record<ets_FloatRectObj>( epi_MAIN_ROI ).rect;
        EXPECT_TRUE( isNear( section, row.section ) ) << written( section );
        const auto& image = copy.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
        EXPECT_EQ( image.width(), 128 );

        const float xScale = 128 / section.width(), yScale = image.height() / section.height();
        const ets_Float2DVec corner = section.vecMin;
        const ets_FloatRect box( ( 100 - corner.x ) * xScale, ( 100 - corner.y ) * yScale, ( 200 - corner.x ) * xScale,
                                 ( 200 - corner.y ) * yScale );
        EXPECT_TRUE( isNear( copy.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox, box ) );
        const ets_Float3DVec node = copy.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 0 ).position;
        EXPECT_NEAR( node.x, ( 150 - corner.x ) * xScale, 0.01 );
        EXPECT_NEAR( node.y, ( 150 - corner.y ) * yScale, 0.01 );
    }
}

TEST_F( epi_ConverterTest, CropRefusesWhatItCannotFind )
{
    const struct
    {
        const char *section, *message;
    } rows[] = { { "epi_GRAPH_BOUNDING_BOX", "input graph 'epi_MAIN_SPATIAL_GRAPH' not found" },
                 { "epi_POI_BOUNDING_BOX", "input poi cluster 'epi_UNUSED' not found" },
                 { "epi_BOUNDING_BOX", "bounding box of image info is zero" },
                 { "epi_BOUNDING_POLYGON", "unhandled image section type 'epi_BOUNDING_POLYGON'" } };
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = ets_FloatRect();
    for( const auto& row : rows )
    {
        auto crop =
            configured<epi_CrpRszCnv>( { { "action type =", "epi_ENFORCE" }, { "section type =", row.section } } );
        EXPECT_THAT( raised( [&] { carrier >> crop; } ), HasSubstr( row.message ) );
    }
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 0, 0, 1e6f, 1e6f };
    epi_CrpRszCnv crop;
    EXPECT_THAT( raised( [&] { carrier >> crop; } ), HasSubstr( "too large" ) );
}

TEST_F( epi_ConverterTest, CropTonesDownWhatLiesOutsideTheImage )
{
    auto& image = carrier.set<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    for( int32 y = 0; y < 240; ++y )
        std::fill_n( image.row( y ), 320, y == 0 ? 255 : 0 );
    carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 100, -50, 200, 50 };
    epi_CrpRszCnv crop;
    carrier >> crop >> carrier;
    const auto& result = carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    EXPECT_LT( result.row( 0 )[64], 255 ); // else the border goes on
}

TEST_F( epi_ConverterTest, BringsAFaceIntoTheReferencePose )
{
    const auto clusterOf = []( const egp_SpatialGraph& graphA ) { return graphA.cluster2D(); };
    // Turned by 90 degrees, half as large and moved.
    const egp_SpatialGraph face = graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } );
    const egp_SpatialGraph reference = graphAt( { { 10, 10, 0 }, { 10, 30, 0 }, { 0, 10, 0 } } );
    const std::pair<ebs_ObjectPtr, ebs_ObjectPtr> rows[] = {
        { face.clone(), reference.clone() },
        { face.clone(), clusterOf( reference ).clone() },
        { clusterOf( face ).clone(), reference.clone() },
        { clusterOf( face ).clone(), clusterOf( reference ).clone() } };
    for( const auto& [source, destination] : rows )
    {
        carrier.set( epi_MAIN_SPATIAL_GRAPH, face );
        carrier.set( epi_TEMP_POI_CLUSTER, *source );
        epi_AltCnv align;
        align.fromString(
            ebs_String( "epi_AltCnv epi_AltCnv version = 1.00 src ref obj id = epi_TEMP_POI_CLUSTER dst "
                        "ref obj ref = " ) +
            written( *destination ).c_str() +
            " group bf = 0xFFFFFFFF alt type = ets_RIGID pre alt ref = NULL post alt ref = NULL eff alt "
            "id = epi_TEMP_ALT transform following objects: epi_MAIN_SPATIAL_GRAPH to epi_TEMP_SPATIAL_GRAPH "
            "epi_MAIN_BYTE_IMAGE to epi_TEMP_IMAGE epi_MAIN_IMAGE_INFO to epi_TEMP_IMAGE_INFO epi_USER1 to "
            "epi_USER2 end_of_list width = 40 height = 30" );
        carrier >> align >> carrier;
        const auto& aligned = carrier.record<egp_SpatialGraph>( epi_TEMP_SPATIAL_GRAPH );
        for( int32 i = 0; i < 3; ++i )
        {
            EXPECT_NEAR( aligned.node( i ).position.x, reference.node( i ).position.x, 1e-3 );
            EXPECT_NEAR( aligned.node( i ).position.y, reference.node( i ).position.y, 1e-3 );
        }
        EXPECT_EQ( carrier.record<eim_ByteImage>( epi_TEMP_IMAGE ).width(), 40 );
        EXPECT_TRUE( isNear( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE_INFO ).boundingBox, { 0, 10, 10, 30 } ) );
        EXPECT_NEAR( carrier.record<ets_Float3DAlt>( epi_TEMP_ALT ).mat.at[1][0], 0.5, 1e-5 );
    }
}

// Model data may name one record for results of several kinds. The last one stays.
TEST_F( epi_ConverterTest, ResultsMayTakeOnePlace )
{
    carrier.set( epi_MAIN_SPATIAL_GRAPH, graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } ) );
    auto equalize = configured<epi_HstEquCnv>(
        { { "out image id =", "epi_TEMP_IMAGE" }, { "out image info id =", "epi_TEMP_IMAGE" } } );
    carrier >> equalize >> carrier;
    EXPECT_TRUE( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE ).histogramEqualization );

    auto upright = configured<epi_PosCorCnv>( { { "out image id =", "epi_TEMP_IMAGE" },
                                                { "out image info id =", "epi_TEMP_IMAGE" },
                                                { "out spatial graph id =", "epi_TEMP_IMAGE" } } );
    carrier >> upright >> carrier;
    EXPECT_EQ( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE ).boundingBox.vecMax.x, 140 );

    auto align = configured<epi_AltCnv>( { { "following objects:", "\nepi_MAIN_IMAGE_INFO to epi_TEMP_IMAGE\n"
                                                                   "epi_MAIN_SPATIAL_GRAPH to epi_TEMP_IMAGE" } } );
    carrier >> align >> carrier;
    EXPECT_EQ( carrier.record<egp_SpatialGraph>( epi_TEMP_IMAGE ).nodeCount(), 3 );
}

TEST_F( epi_ConverterTest, ChannelGivesOutTheOldestCarrier )
{
    epi_DataChannel channel;
    channel.setMaxBufferSize( 2 );
    carrier.setApproved( true );
    for( const int32 id : { 1, 2, 3 } )
    {
        carrier.imageID( id );
        carrier >> channel;
    }
    EXPECT_TRUE( channel.isFull() );
    const epi_DataChannel copy = channel;
    for( const int32 id : { 1, 2 } )
    {
        const epi_CommonDCR oldest = channel.output();
        EXPECT_TRUE( oldest.isApproved() );
        EXPECT_EQ( oldest.imageID(), id );
    }
    EXPECT_FALSE( channel.output().isApproved() );
    EXPECT_EQ( copy.bufferSize(), 2 );

    carrier.setApproved( false );
    carrier >> channel;
    EXPECT_TRUE( channel.isEmpty() );
}

TEST_F( epi_ConverterTest, ChannelCopiesRecordsUnlessToldOtherwise )
{
    carrier.setApproved( true );
    for( const char* const suppressCopy : { "false", "true" } )
    {
        auto channel =
            configured<epi_DataChannel>( { { "max buffer size =", "1" }, { "suppress copy =", suppressCopy } } );
        carrier >> channel;
        const epi_CommonDCR queued = channel.output();
        EXPECT_EQ( &queued.object( epi_MAIN_BYTE_IMAGE ) == &carrier.object( epi_MAIN_BYTE_IMAGE ),
                   suppressCopy == std::string( "true" ) );
    }
}

TEST_F( epi_ConverterTest, ChangesTheFlagsOfTheCarrier )
{
    constexpr uint32 approved = 1u << 31, numbering = 1u << 24, other = 2;
    const struct
    {
        const char *statusAnd, *statusXor;
        uint32 status;
    } rows[] = { { "0XFFFFFFFF", "0X0", approved | numbering | other },
                 { "0X7FFFFFFF", "0X0", numbering | other },
                 { "0X0", "0X80000000", approved | numbering } };
    for( const auto& row : rows )
    {
        carrier.status( approved | numbering | other );
        auto module = configured<epi_StatusCnv>( { { "AND = ", row.statusAnd }, { "XOR = ", row.statusXor } } );
        epi_CommonDCR result, stored;
        carrier >> module >> result;
        EXPECT_EQ( result.status(), row.status );
        read( stored, written( result, esm_IO_BINARY ) );
        EXPECT_TRUE( stored.contains( epi_MAIN_IMAGE_INFO ) );
    }
}

TEST_F( epi_ConverterTest, TurnsLandmarksIntoThoseOfAnotherLayout )
{
    // A face of width 2 whose mouth lies below the eyes, and the same with a nose in place of the mouth.
    const egp_SpatialGraph from = graphAt( { { 0, 0, 0 }, { 2, 0, 0 }, { 1, 2, 0 } } );
    const egp_SpatialGraph model =
        egp_testing::graphOf( { { 10, { 0, 0, 0 } }, { 11, { 2, 0, 0 } }, { 12, { 1, 1, 0 } } } );
    egp_SpatialGraph seen = graphAt( { { 100, 50, 0 }, { 120, 50, 0 }, { 110, 70, 0 } } );
    seen.principalMat = { 0, -1, 0, 1, 0, 0, 0, 0, 1 };
    carrier.set( epi_MAIN_SPATIAL_GRAPH, seen );

    epi_SpcGrpCnv module;
    read( module, "epi_SpcGrpCnv epi_Module version = 2.01 module id = 0 process approved only = 0 epi_SpcGrpCnv "
                  "version = 2.00 in spatial graph id = epi_MAIN_SPATIAL_GRAPH out spatial graph id = "
                  "epi_MAIN_SPATIAL_GRAPH out image info id = epi_MAIN_IMAGE_INFO input reference graph data: " +
                      written( from ) + " output graph data: " + written( model ) );
    EXPECT_THAT( written( module ), HasSubstr( "2.01\n" ) );
    epi_CommonDCR result;
    carrier >> module >> result;
    const auto& graph = result.record<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH );
    ASSERT_EQ( graph.nodeCount(), 3 );
    EXPECT_EQ( graph.node( 2 ).id, 12 );
    EXPECT_NEAR( graph.node( 2 ).position.x, 110, 1e-3 );
    EXPECT_NEAR( graph.node( 2 ).position.y, 60, 1e-3 );
    EXPECT_EQ( graph.principalMat.at[1][0], 1 );
    const auto& info = result.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO );
    EXPECT_TRUE( isNear( info.boundingBox, { 100, 50, 120, 60 } ) );
    EXPECT_EQ( info.boundingPolygon.size(), 3 );

    carrier.remove( epi_MAIN_IMAGE_INFO );
    carrier >> module >> result;
    EXPECT_FALSE( result.contains( epi_MAIN_IMAGE_INFO ) );
    epi_SpcGrpCnv empty;
    EXPECT_THAT( raised( [&] { carrier >> empty; } ), HasSubstr( "no input reference graph" ) );
}
