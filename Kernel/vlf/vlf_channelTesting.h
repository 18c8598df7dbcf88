/*
 * Supplies texts from which tests can read two kinds of detectors, and a feature class that counts
 * how often it is cloned. The caller gives only the channels or tables that matter to a test; the
 * other settings are fixed here. A test that reads an exd_Feature has to call exd_initLib() first,
 * so that the class is registered.
 */
#pragma once

#include "ebs_testLibrary.h"
#include "vde_faceTesting.h"
#include "vlf_Cascades.h"
#include "vlf_lib.h"

namespace vlf_testing
{

// The texts of detectors. Groups of features and instructions are lines of tables.
inline std::string channelDetector( const std::string& featuresA, const std::string& instructionsA )
{
    // The reference ids 0 and 1 name nodes of the eyes graph that is written into the text. Each
    // table needs its end_of_table, which is added here, so the arguments hold nothing but the
    // lines.
    return "vlf_ChannelDetector 1.03 patch size = (24,24) min default scale = 1 max default scale = -1 default hit "
           "limit = 1 default clipped stages = 0 min variance = 0 scale step = 1.1 border width = 4 border height = 4 "
           "border softening = 0 use border in eff max scale = true section height = 0 overlap thr = 0.25 outlier roll "
           "dev = 30 outlier log scale dev = 1 outlier center dev = 0.5 roll refinement = false ref graph = "
           "ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::eyes() ) + " ref id 1 = 0 ref id 2 = 1 feature table: " + featuresA +
           " end_of_table channel table: " + instructionsA + " end_of_table";
}

// Both arguments pass through channelArr(), which makes the arrays of them. The maps and the local
// detector are NULL, so a test that needs one must put it into the text itself.
inline std::string advancedDetector( const std::string& preA, const std::string& mainA )
{
    // No space is added behind a channel array: the next field name follows directly on what
    // channelArr() returns.
    return "vlf_AdvancedDetector 1.02 patch size = (24,24) min distance = 10 max distance = 1e20 min roll = -45 max "
           "roll = 45 internal sensitivity = 0 external sensitivity = 0 min variance = 0 scale step = 1.1 border width "
           "= 4 border height = 4 border softening = 0.5 use border in eff max scale = true section height = 0 overlap "
           "thr = 0.25 outlier roll dev = 30 outlier log scale dev = 1 outlier center dev = 0.5 roll refinement = "
           "false ref graph = ebs_ObjectRef to " +
           ebs_testing::written( vde_testing::eyes() ) +
           " ref id 1 = 0 ref id 2 = 1 pre channels = " + vde_testing::channelArr( "vlf_ChannelArr", preA ) +
           "main channels = " + vde_testing::channelArr( "vlf_ChannelArr", mainA ) +
           "pan map = ebs_ObjectRef to NULL tilt map = ebs_ObjectRef to NULL local detector = ebs_ObjectRef to NULL";
}

} // namespace vlf_testing

// A cascade that counts its copies. exd_initLib() starts its library with that of detectors.
class exd_Feature : public vlf_CompactRectFeature
{
    K_OBJECT( exd_Feature, vlf_CompactRectFeature )
    ebs_ObjectPtr clone() const override
    {
        // Counts before it copies, so an attempt that fails is counted as well.
        ++clones;
        return vlf_CompactRectFeature::clone();
    }

    // One count for all objects of the class. Nothing here sets it back, so a test must clear it
    // or compare it with an earlier value.
    inline static int32 clones = 0;
};

#define EXD_CLASSES( K_CLASS ) K_CLASS( 1, exd_Feature, vlf_CompactRectFeature )
K_TEST_LIBRARY( exd, 9, EXD_CLASSES )

inline void exd_initLib()
{
    // Goes first, because exd_Feature derives from a class of that library.
    vlf_initLib();
    exd_registerLib();
}
