/*
 * Checks how picture data compare, how a tag survives being written and read, and what projection
 * a camera gets from its field of view.
 */
#include "eim_ImageInfo.h"
#include "eim_lib.h"

#include "ebs_testing.h"

using namespace ebs_testing;
using eim_ImageInfoTest = Library<eim_init>;

TEST_F( eim_ImageInfoTest, ComparesUpToRounding )
{
    eim_ImageInfo info;
    info.confidence = 1;
    // The tolerance grows with the value: a difference of 0.00005 passes at 1, while 0.00002 is
    // too much at 0.08.
    const struct
    {
        double confidence, baseWidth;
        bool isEqual;
    } rows[] = { { 1.00005, 0.08, true }, { 1.001, 0.08, false }, { 1, 0.080004, true }, { 1, 0.08002, false } };
    for( const auto& row : rows )
    {
        eim_ImageInfo other = info;
        other.confidence = row.confidence;
        other.camera.baseWidth = row.baseWidth;
        EXPECT_EQ( info == other, row.isEqual ) << row.confidence << " " << row.baseWidth;
    }
}

TEST_F( eim_ImageInfoTest, KeepsItsTagOnOneLine )
{
    eim_ImageInfo info, other;
    info.imageTag = " a  b\nid = 3";
    read( other, written( info ) );
    EXPECT_STREQ( other.imageTag.text(), "a  b id = 3" );
}

TEST_F( eim_ImageInfoTest, ProjectsWithTheFieldOfView )
{
    eim_Camera camera;
    // 90 degrees across 640 columns give 320 / tan( 45 degrees ) = 320.
    camera.setProjection( 640, 480, 3.14159265358979 / 2 );
    EXPECT_NEAR( camera.projectionMatrix.at[0][0], 320, 1e-9 );
    EXPECT_EQ( camera.projectionMatrix.at[1][2], -240 );
}
