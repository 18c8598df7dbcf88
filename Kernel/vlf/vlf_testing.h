/*
 * Provides cascades as text, with activities that a test can work out by hand, and a small patch
 * to evaluate them on. The texts are to be read into a feature or put into the text of a larger
 * object, such as a tree. Their sizes and thresholds must fit together, since each array states
 * its count ahead of its values.
 */
#pragma once

#include "ebs_testing.h"
#include "eim_ByteImage.h"
#include "eim_IntImage.h"
#include "vlf_Feature.h"

// What tests of polygon features share.
namespace vlf_testing
{

// Stages that each add a number to the activity, whatever the patch shows.
inline std::string cascade( int32 stagesA, int32 activityA )
{
    // Each stage has one weak feature and the threshold -1. cascade( 2, 3 ) has the sizes "1, 1",
    // the thresholds "-1, -1" and two records.
    std::string sizes, thresholds, records;
    for( int32 i = 0; i < stagesA; ++i )
    {
        sizes += i ? ", 1" : "1";
        thresholds += i ? ", -1" : "-1";
        records += " x = 0 y = 0 w = 4 h = 4 type = 0 arg offset = 0 arg weight = 0 act arr = (";
        // All 16 steps hold the same number, so it does not matter which one a patch selects.
        for( int32 step = 0; step < 16; ++step )
            records += ( step ? "," : "" ) + std::to_string( activityA );
        records += ") act shift = 16";
    }
    const std::string count = std::to_string( stagesA );
    // The inverse area is 1 / ( 8 * 8 ) and has to change with the patch width and height.
    return "vlf_CompactRectFeature 1.00 patch width = 8 patch height = 8 inv area = 0.015625 min variance = 1 "
           "stage size arr = ebs_ShortArr size = " +
           count + " ( " + sizes + " ) rej thr arr = ebs_FloatArr size = " + count + " ( " + thresholds +
           " ) fpr arr = ebs_FloatArr size = 0 ( ) specs = vlf_Specs 1.00 tilt = 0 pan = 0 roll = 0 tilt dev = 0 "
           "pan dev = 0 roll dev = 0 trans dev = 0 scale dev = 0 active stages = " +
           count + records;
}

// One weak feature that compares the halves; its 16 steps go from -8 to 7.
inline std::string halves( const char* rejectionA, const char* typeA = "0", const char* sizeA = "w = 10 h = 20" )
{
    // The threshold is given as text, so that a test can place it anywhere among the steps. The
    // inverse area is 1 / ( 20 * 20 ). A pan of 20 and a trans dev of 1.5 differ from zero, so a
    // test can tell whether specs were passed on.
    return std::string( "vlf_CompactRectFeature 1.00 patch width = 20 patch height = 20 inv area = 0.0025 "
                        "min variance = 4 stage size arr = ebs_ShortArr size = 1 ( 1 ) "
                        "rej thr arr = ebs_FloatArr size = 1 ( " ) +
           rejectionA +
           " ) fpr arr = ebs_FloatArr size = 0 ( ) specs = vlf_Specs 1.00 tilt = 0 pan = 20 roll = 0 tilt dev = 0 "
           "pan dev = 0 roll dev = 0 trans dev = 1.5 scale dev = 0 active stages = 1 x = 0 y = 0 " +
           sizeA + " type = " + typeA +
           " arg offset = 134217728 arg weight = 18 act arr = ( -8, -7, -6, -5, -4, -3, -2, -1, 0, 1, 2, 3, 4, "
           "5, 6, 7 ) act shift = 16";
}

// A patch of 8 x 8 pixels that is not flat.
struct Stripes
{
    Stripes()
    {
        image.size( 8, 8 );
        // Rows of 0 and 100 alternate. Their mean is 50 and their variance 2500, well above the
        // minimum of 1 that cascade() sets.
        for( int32 y = 0; y < 8; ++y )
            std::fill_n( image.row( y ), 8, uint8( 100 * ( y % 2 ) ) );
        // Comes after the pixels are set, as the sums and squares are still empty until here.
        patch.attach( image, sums, squares );
    }
    // The images are declared before the patch that is attached to them, so they are destroyed
    // after it.
    eim_ByteImage image;
    eim_IntImage sums, squares;
    vlf_Patch patch;
};

} // namespace vlf_testing
