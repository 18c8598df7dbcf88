#include "ebs_testing.h"
#include "egc_APhCompactCueArrRelator.h"
#include "eim_ImageInfo.h"
#include "vfr_photoTesting.h"
#include "vtk_Module.h"

using namespace ebs_testing;
using namespace vfr_testing;

using vtk = Library<vtk_initSdk>;

namespace
{

vtk_DCR carrierOf( const Photo& photoA )
{
    vtk_DCR dcr;
    dcr.putImage( photoA.image.data(), photoA.image.width(), photoA.image.height(), vtk_GRAY_BYTE );
    dcr.carrier().set( epi_MAIN_SPATIAL_GRAPH, photoA.landmarks );
    dcr.carrier().create<eim_ImageInfo>( epi_MAIN_IMAGE_INFO );
    return dcr;
}

const char converter[] = R"(epi_ModuleList epi_Module version = 2.01 module id = 0 process approved only = true
epi_ModuleList version = 2.00 module list mode = SequentialProcessing
epi_CrpRszCnv epi_Module version = 2.01 module id = 0 process approved only = true
epi_CrpRszCnv version = 2.03 action type = epi_ENFORCE image section type = epi_GRAPH_BOUNDING_BOX
group id mask = 0XFFFFFFFF sub bounding box: ets_FloatRect vecMin = ( 0, 0 ) vecMax = ( 1, 1 )
width = 128 height = 128 object size ratio = 0.5 in image id = epi_MAIN_BYTE_IMAGE
in image info id = epi_MAIN_IMAGE_INFO in graph id = epi_MAIN_SPATIAL_GRAPH in poi cluster id = epi_UNUSED
out image id = epi_MAIN_BYTE_IMAGE out image info id = epi_MAIN_IMAGE_INFO out graph id = epi_MAIN_SPATIAL_GRAPH
out poi cluster id = epi_UNUSED lock aspect ratio = true src width = 0 src height = 0 crop only = false
#### END OF epi_CrpRszCnv ####
epi_VisualCueCnv epi_Module version = 2.01 module id = 0 process approved only = true
epi_VisualCueCnv version = 1.02 trafo ref = ebs_ObjectRef to egc_APhSpcTrf 1.00
gabor param = egc_GaborParam 1.00 levels = 5 directions = 8 maximum = 1.570796 factor = 0.7071068 sigma = 6.283185
precision = 2
out cue ref = ebs_ObjectRef to egc_APhCompactCueArr 1.00 block size = 0 cues = 0 levels = 0 directions = 0
maximum = 0 factor = 0 sigma = 0 precision = 0 data = ebs_ShortArr size = 0 ()
end_of_list
)";

std::vector<uint32> templateOf( const Photo& photoA )
{
    vtk_GeneralModule module;
    EXPECT_TRUE( module.read( converter, sizeof converter - 1 ) );
    module.in( carrierOf( photoA ) );
    const vtk_DCR result = module.out();
    std::vector<uint32> words( result.templateSize().value_or( 0 ) / 4 );
    EXPECT_EQ( result.getTemplate( words.data(), uint32( words.size() ) * 4 ), words.size() );
    return words;
}

} // namespace

TEST_F( vtk, TemplatesTellFacesApart )
{
    const egc_APhCompactCueArrRelator relator;
    const auto sim = [&]( const std::vector<uint32>& words1A, const std::vector<uint32>& words2A )
    { return relator.sim( words1A.data(), int32( words1A.size() ), words2A.data(), int32( words2A.size() ) ); };
    const View straight = { { 120, 90 }, 25, 0, 1 }, other = { { 110, 100 }, 32, 0.08f, 1.3f };
    const auto anna1 = templateOf( photo( anna, straight ) ), anna2 = templateOf( photo( anna, other ) ),
               bert1 = templateOf( photo( bert, straight ) ), bert2 = templateOf( photo( bert, other ) );
    EXPECT_GT( sim( anna1, anna2 ), 0.9f );
    EXPECT_GT( sim( bert1, bert2 ), 0.9f );
    for( const auto* const words1 : { &anna1, &anna2 } )
        for( const auto* const words2 : { &bert1, &bert2 } )
            EXPECT_LT( sim( *words1, *words2 ), 0.8f );
}
