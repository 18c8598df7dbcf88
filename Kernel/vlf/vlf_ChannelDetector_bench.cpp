/*
 * Times how long the detector takes to search a 640 by 480 picture, beside a scan by OpenCV with
 * the same arguments. A text for a cascade of one stage is put into a text for a whole detector
 * with a single upright channel, and the detector is read from that. The argument of each run is
 * the number of weak features in the stage.
 */
#include "vde_scanBenching.h"
#include "vlf_ChannelDetector.h"
#include "vlf_lib.h"

using namespace vde_benching;

static std::string cascade( int64 countA )
{
    std::string records;
    for( const Halves& half : halves( countA ) )
        records += " x = " + std::to_string( half.x ) + " y = " + std::to_string( half.y ) +
                   " w = " + std::to_string( half.width / 2 ) + " h = " + std::to_string( half.height ) +
                   " type = 0 arg offset = 134217728 arg weight = 30 act arr = (0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0) act "
                   "shift = 16";
    // The inverse area belongs to the patch, 1 / (24 * 24) = 0.001736111, so the two have to
    // change together.
    return "vlf_CompactRectFeature 1.00 patch width = 24 patch height = 24 inv area = 0.001736111 min variance = 0 "
           "stage size arr = ebs_ShortArr size = 1 ( " +
           std::to_string( countA ) +
           " ) rej thr arr = ebs_FloatArr size = 1 ( 1 ) fpr arr = ebs_FloatArr size = 0 ( ) specs = vlf_Specs 1.00 "
           "tilt = 0 pan = 0 roll = 0 tilt dev = 0 pan dev = 0 roll dev = 10 trans dev = 0.5 scale dev = 0 active "
           "stages = 1" +
           records;
}

static void ScanChannel( benchmark::State& state )
{
    // Has to come before fromString(), which meets names of classes in the text.
    vlf_initLib();
    vlf_ChannelDetector detector;
    const std::string text =
        "vlf_ChannelDetector 1.03 patch size = (24,24) min default scale = 1 max default scale = -1 "
        "default hit limit = 1 default clipped stages = 0 min variance = 0 scale step = 1.1 border width "
        "= 0 border height = 0 border softening = 0 use border in eff max scale = false section height = "
        "0 overlap thr = 0.25 outlier roll dev = 30 outlier log scale dev = 1 outlier center dev = 0.5 "
        "roll refinement = false ref graph = ebs_ObjectRef to NULL ref id 1 = 0 ref id 2 = 1 feature "
        "table: \"face\" = ( ebs_ObjectRef to " +
        cascade( state.range( 0 ) ) + " ) end_of_table channel table: \"face\" : ( \"reference;\" ) end_of_table";
    detector.fromString( text.c_str() );
    const eim_ByteImage image = eim_testing::picture( 640, 480 );
    // Estimates the patches at all scales, one for each pixel: at scale 1 these are 616 * 456 =
    // 280896. The loop ends where fewer than 25 rows would be left, as scanScale() passes over
    // images no higher than the patch. The sum fits only while scaleStep equals the scale step in
    // the text.
    double windows = 0;
    for( float scale = 1; 25 * scale < 480; scale *= scaleStep )
        windows += ( 640 / scale - 24 ) * ( 480 / scale - 24 );
    vde_DetInfoArr infos;
    // The first call also makes the plan, which later calls find in the cache.
    timeWindows( state, windows, [&] { detector.process( image, infos ); } );
}
BENCHMARK( ScanChannel )->Arg( 3 )->Arg( 10 )->Arg( 40 )->Iterations( 5 )->UseManualTime();
BENCHMARK( scanByOpenCV )
    ->Name( "ScanChannel_OpenCV" )
    ->Arg( 3 )
    ->Arg( 10 )
    ->Arg( 40 )
    ->Iterations( 5 )
    ->UseManualTime();
