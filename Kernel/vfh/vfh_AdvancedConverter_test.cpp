#include "vfh_AdvancedConverter.h"

#include "vfh_lib.h"
#include "vfh_testing.h"
#include "vfs_ImageProjector.h"

using namespace ebs_testing;
using namespace vfh_testing;
using namespace vfr_testing;

using vfh_AdvancedConverterTest = Library<vfh_initLib>;

TEST_F( vfh_AdvancedConverterTest, JoinsThePixelsAroundLandmarks )
{
    const View view{ { 120, 90 }, 25, 0, 1 };
    const Photo shot = photo( anna, view ), shifted = photo( anna, { { 114, 97 }, 25, 0, 1 } );
    for( const char* const warpImage : { "false", "true" } )
    {
        auto converter = moduleWith<vfh_AdvancedConverter>( { { "ref graph", written( shifted.landmarks ) },
                                                              { "eye distance", "50" },
                                                              { "patch width", "16" },
                                                              { "warp image", warpImage } } );
        const auto cue = cueOf<evc_FloatCue>( shot, converter );
        ASSERT_EQ( cue.floatVec.size(), 5 * 256 );
        EXPECT_NEAR( cue.floatVec.sqrNorm(), 1, 1e-5 );

        eim_ByteImage eye;
        eye.copy( shot.image, { 145 - 8, 90 - 8, 145 + 8, 90 + 8 } );
        const ets_FloatVec vec = vfs_normalizedImageVec( eye );
        float product = 0;
        for( int32 i = 0; i < 256; ++i )
            product += vec[i] * cue.floatVec[256 + i];
        EXPECT_NEAR( product, 1 / std::sqrt( 5.0f ), 1e-3 );
    }
}
