/*
 * Stores chains of features with thresholds and turns their results into one activity. The two
 * classes differ in what they store, while both rely on the same check() after reading and the
 * same early exit in activity().
 */
#include "vbf_Cascade.h"

#include "ebs_Fields.h"

void vbf_Cascade::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "feature arr = ", featureArr );
    f( "thr arr =     ", thrArr );
    f( "info = ", info );
    check( f );
}

void vbf_Sequence::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "feature arr = ", featureArr );
    f( "thr arr =     ", thrArr );
    // Version 100 has no weights. With an empty array activity() adds the margins as they are.
    if( version > 100 )
        f( "wgt arr =     ", wgtArr );
    f( "info list = ", infoList );
    check( f );
}

void vbf_Stages::check( ebs_Fields& f ) const
{
    // The thresholds and weights may be longer than the features, but not shorter, since
    // activity() indexes them by feature. No weights at all is valid too.
    const int32 count = featureArr.size();
    f.check( thrArr.size() >= count, "a feature has no threshold" );
    f.check( wgtArr.size() == 0 || wgtArr.size() >= count, "a feature has no weight" );
    for( int32 i = 0; i < count && f.reading(); ++i )
    {
        const auto* const feature = featureArr[i].as<vbf_Feature>();
        f.check( feature && feature->patchWidth() <= patchWidth(), "a feature is missing or larger than the first" );
    }
}

int32 vbf_Stages::patchWidth() const
{
    return featureArr.size() > 0 ? featureArr[0].object<vbf_Feature>().patchWidth() : 0;
}
int32 vbf_Stages::patchHeight() const
{
    return featureArr.size() > 0 ? featureArr[0].object<vbf_Feature>().patchHeight() : 0;
}

float vbf_Stages::activity( const uint32* patchA, int32 stagesA ) const
{
    const float count = float( stagesA );
    if( stagesA == 0 )
        return 1;
    // Starting at -count puts rejected patches low. With two stages and margins 0.4 and -0.2 the
    // result is -1.8 * 0.5 / 2 = -0.45; margins 0.4 and 0.2 give 0.6 * 0.5 / 2 = 0.15, because the
    // count is added back at the end.
    float sum = -count;
    for( int32 i = 0; i < stagesA; ++i )
    {
        const float margin = featureArr[i].object<vbf_Feature>().activity( patchA ) - thrArr[i];
        sum += wgtArr.size() > 0 ? wgtArr[i] * margin : margin;
        if( margin < 0 )
            return sum * 0.5f / count;
    }
    return ( sum + count ) * 0.5f / count;
}
