/*
 * Reads relators from their text, in both versions of the record, and compares the same two cues
 * with each.
 */
#include "vfr_ScalarMapRelator.h"

#include "evc_testing.h"
#include "vfr_lib.h"
#include "vfs_testing.h"

using namespace ebs_testing;
using evc_testing::floatCue;

using vfr_ScalarMapRelatorTest = Library<vfr_initLib>;

TEST_F( vfr_ScalarMapRelatorTest, ScalesSimilarities )
{
    const evc_FloatCue cue1 = floatCue( { 1, 2 } ), cue2 = floatCue( { 1, 0.5f } );
    // Relates the products of the elements, ( 1, 1 ), to ( 2, 3 ).
    const std::string map =
        "vfs_KernelScalarMap 1.00 kernel = est_IdentityKernel 1.00 vec = " + vfs_testing::text( { 2, 3 } );
    // The third row shows the inner relator at work, which adds the products to 1 + 1 = 2. In the
    // last row the map gives 1 * 2 + 1 * 3 = 5, and offset and factor make ( 5 - 1 ) * 2 = 8 of
    // it.
    const struct
    {
        std::string relator;
        float sim;
    } rows[] = {
        { "1.00 relator = NULL scl map = NULL", cue1.sim( cue2 ) },
        { "1.01 relator = NULL scl map = NULL sim offset = 1 sim factor = 2", ( cue1.sim( cue2 ) + 1 ) * 2 },
        { "1.01 relator = vfs_ScalarMapRelator 1.00 scalar map = NULL scl map = NULL sim offset = 0 sim factor = 1",
          2 },
        { "1.01 relator = NULL scl map = " + map + " sim offset = -1 sim factor = 2", 8 },
    };
    for( const auto& row : rows )
        EXPECT_FLOAT_EQ( objectOf( "vfr_ScalarMapRelator " + row.relator ).object<evc_Relator>().sim( cue1, cue2 ),
                         row.sim )
            << row.relator;
}
