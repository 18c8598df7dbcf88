#include "vfr_AdvancedConverter.h"
#include "vfr_Converter.h"
#include "vfr_converterTesting.h"
#include "vfr_DirectFeatureVectorCreator.h"
#include "vfr_GaborFeatureVectorCreator.h"
#include "vfr_GradPhaseFeatureVectorCreator.h"
#include "vfr_HighResFeatureVectorCreator.h"
#include "vfr_lib.h"
#include "vfr_LiveCheckModule.h"
#include "vfr_ScalarMapRelator.h"

using namespace ebs_testing;
using vfr_testing::olderText;

using vfr_OlderDataTest = Library<vfr_initLib>;

// What older versions did not tell has its default.
TEST_F( vfr_OlderDataTest, LeavesFieldsOut )
{
    const std::vector<std::string> gabor = { "filter bit", "mirror bit", "background suppression",
                                             "cmpl vec data type" };
    const struct
    {
        const ebs_Object& object;
        const char* version;
        const char* older;
        std::vector<std::string> missing;
    } rows[] = {
        { vfr_GaborFeatureVectorCreator(), "1.04", "1.00", gabor },
        { vfr_GaborFeatureVectorCreator(), "1.04", "1.02", { gabor[1], gabor[2] } },
        { vfr_GradPhaseFeatureVectorCreator(), "1.02", "1.00", { "background suppression", "triangles" } },
        { vfr_HighResFeatureVectorCreator(), "1.02", "1.00", { "warp image", "frq profile vec", "conf fermi factor" } },
        { vfr_DirectFeatureVectorCreator(), "1.01", "1.00", { "separate symmetric halves" } },
        { vfr_ScalarMapRelator(), "1.01", "1.00", { "sim offset", "sim factor" } },
        { vfr_AdvancedConverter(),
          "1.03",
          "1.00",
          { "set confidence", "normalize vec", "create object cue", "create conf cue" } },
        { vfr_AdvancedConverter(), "1.03", "1.02", { "normalize vec", "create object cue" } },
        { vfr_Converter(),
          "1.09",
          "1.03",
          { "lm ref", "cue bits", "cue format id overlay", "center graph", "image projector ref", "ipj sub dim" } },
        { vfr_LiveCheckModule(), "1.01", "1.00", { "fermi factor" } },
    };
    for( const auto& row : rows )
    {
        const std::string text = written( row.object );
        EXPECT_EQ( written( *objectOf( olderText( text, row.version, row.older, row.missing ) ).get() ), text );
    }
}
