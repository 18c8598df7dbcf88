/*
 * Sends the fixture's carrier through converter modules and checks what comes out against what
 * went in. A test pushes the carrier into a module with >> and takes the result out with a second
 * >>, either into the same carrier, so that passes build on each other, or into another one, so
 * that the input can be checked for changes. Two tests serialize the carrier beforehand and
 * compare the bytes afterwards. A small finder with preset boxes replaces real detection and gives
 * out one face per read.
 */
#include "egp_testing.h"
#include "eim_RGBByteImage.h"
#include "eim_UVByteImage.h"
#include "epi_AltCnv.h"
#include "epi_BckSupCnv.h"
#include "epi_converterTesting.h"
#include "epi_CrpRszCnv.h"
#include "epi_FinderModule.h"
#include "epi_HstEquCnv.h"
#include "epi_PosCorCnv.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

namespace
{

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
        // A new input starts the list again, otherwise a second picture would get only the faces
        // left over from the first.
        nextE = 0;
    }
    void outProcess() const override
    {
        beginResult();
        // Approval doubles as the end mark: with two faces, the third read finds nextE at 2 and
        // gives an unapproved result, which ends the caller's loop.
        dcr().setApproved( nextE < faces.size() );
        if( dcr().isApproved() )
            dcr().set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = faces[nextE++];
    }

private:
    // Mutable because inProcess and outProcess are const, yet the position must last from one read
    // to the next.
    mutable size_t nextE = 0;
};

} // namespace

TEST_F( epi_ConverterTest, CutsOutOneFaceAfterTheOther )
{
    const ebs_RGBByte red = { 200, 0, 0 }, blue = { 0, 0, 200 };
    eim_RGBByteImage picture;
    picture.size( 640, 480 );
    // The inner fill returns the place after its last pixel, column 320, where the outer one goes
    // on: red on the left, blue on the right.
    for( int32 y = 0; y < 480; ++y )
        std::fill_n( std::fill_n( picture.row( y ), 320, red ), 320, blue );
    picture >> carrier;
    const std::string before = written( carrier, esm_IO_BINARY );

    exa_Finder finder;
    // Each box stays within one colour even with the surroundings that the crop adds: 100 / 0.7 is
    // about 143 pixels, so columns 79 to 221 are red and 419 to 561 blue.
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
        // The centre of the box lands in the middle of the 128 pixel result, so the grey value
        // there must match the colour sampled before the crop.
        EXPECT_NEAR( image.row( 64 )[64], color.gray(), 1 );
        EXPECT_FALSE( face.contains( epi_MAIN_UV_IMAGE ) ) << "its colours are those of the whole picture";
    }
    // Stops on a wrong count, since the next lines index both entries.
    ASSERT_EQ( colors.size(), 2 );
    EXPECT_GT( colors[0].r, 190 );
    EXPECT_GT( colors[1].b, 190 );
    EXPECT_EQ( written( carrier, esm_IO_BINARY ), before );
}

TEST_F( epi_ConverterTest, LeavesWhatCameInAsItWas )
{
    egp_SpatialGraph graph = graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } );
    // A quarter turn in the image plane.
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
        // The result needs a carrier of its own: written back into the input, it would change the
        // bytes compared below.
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
    // The image information now says that the background is suppressed, and epi_WAIVE respects
    // that, so this pass hands on the main image unchanged.
    carrier >> once >> carrier;
    EXPECT_TRUE( carrier.object( epi_TEMP_IMAGE ) == *original ); // as it came in

    auto equalize = configured<epi_HstEquCnv>( { { "section type =", "epi_WHOLE_IMAGE" } } );
    carrier >> equalize >> carrier;
    EXPECT_TRUE( carrier.record<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).histogramEqualization );
    // The name is accepted while the settings are read, so the error comes only when a carrier
    // arrives.
    auto wrong = configured<epi_HstEquCnv>( { { "section type =", "SmoothGraphBoundingBox" } } );
    EXPECT_THAT( raised( [&] { carrier >> wrong; } ),
                 HasSubstr( "unhandled image section type epi_SMOOTH_GRAPH_BOUNDING_BOX" ) );
}

// Model data may name one record for results of several kinds. The last one stays.
TEST_F( epi_ConverterTest, ResultsMayTakeOnePlace )
{
    carrier.set( epi_MAIN_SPATIAL_GRAPH, graphAt( { { 100, 100, 0 }, { 140, 100, 0 }, { 100, 120, 0 } } ) );
    auto equalize = configured<epi_HstEquCnv>(
        { { "out image id =", "epi_TEMP_IMAGE" }, { "out image info id =", "epi_TEMP_IMAGE" } } );
    carrier >> equalize >> carrier;
    // Image and information share one id, so this record has the right type only if the
    // information was stored after the image.
    EXPECT_TRUE( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE ).histogramEqualization );

    auto upright = configured<epi_PosCorCnv>( { { "out image id =", "epi_TEMP_IMAGE" },
                                                { "out image info id =", "epi_TEMP_IMAGE" },
                                                { "out spatial graph id =", "epi_TEMP_IMAGE" } } );
    carrier >> upright >> carrier;
    EXPECT_EQ( carrier.record<eim_ImageInfo>( epi_TEMP_IMAGE ).boundingBox.vecMax.x, 140 );

    // Both lines aim at one record, and the graph, listed second, must be what is left.
    auto align = configured<epi_AltCnv>( { { "following objects:", "\nepi_MAIN_IMAGE_INFO to epi_TEMP_IMAGE\n"
                                                                   "epi_MAIN_SPATIAL_GRAPH to epi_TEMP_IMAGE" } } );
    carrier >> align >> carrier;
    EXPECT_EQ( carrier.record<egp_SpatialGraph>( epi_TEMP_IMAGE ).nodeCount(), 3 );
}
