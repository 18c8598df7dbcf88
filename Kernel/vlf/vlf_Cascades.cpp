/*
 * Tells how the rectangle and wave cascades are stored: first the settings of the whole cascade,
 * then its records. The order of the calls is the order of the data.
 */
#include "vlf_Cascades.h"

void vlf_CompactRectFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "patch width =     ", patchWidthE );
    f( "patch height =    ", patchHeightE );
    f( "inv area =        ", invAreaE );
    // Data of version 1.00 have no such field, so groundVarianceE keeps the value it had.
    if( version > 100 )
        f( "ground variance = ", groundVarianceE );
    f( "min variance =    ", minVarianceE );
    f( "stage size arr =  ", stageSizeArrE );
    f( "rej thr arr =     ", rejThrArrE );
    f( "fpr arr = ", fprArrE );
    f( "specs =   ", specsE );
    f( "active stages = ", activeStagesE );
    records( f );
}

void vlf_CompactWaveFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =    ", patchWidthE );
    f( "patch height =   ", patchHeightE );
    f( "min variance =   ", minVarianceE );
    f( "cols =           ", colsE );
    f( "stage size arr = ", stageSizeArrE );
    f( "acc thr arr =    ", accThrArrE );
    f( "rej thr arr =    ", rejThrArrE );
    f( "fpr arr = ", fprArrE );
    f( "specs =   ", specsE );
    f( "active stages = ", activeStagesE );
    // Needs colsE, which must therefore be read before the records.
    waveRecords( f, colsE );
}
