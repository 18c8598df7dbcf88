#include "vcf_Cascades.h"

void vcf_RectFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =    ", patchWidthE );
    f( "patch height =   ", patchHeightE );
    f( "inv area =       ", invAreaE );
    f( "min variance =   ", minVarianceE );
    f( "stage size arr = ", stageSizeArrE );
    f( "rej thr arr =    ", rejThrArrE );
    f( "fpr arr = ", fprArrE );
    f( "specs =   ", specsE );
    f( "active stages = ", activeStagesE );
    records( f );
}

void vcf_WaveFeature::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "patch width =    ", patchWidthE );
    f( "patch height =   ", patchHeightE );
    f( "min variance =   ", minVarianceE );
    f( "cols =           ", colsE );
    f( "stage size arr = ", stageSizeArrE );
    f( "acc thr arr =    ", accThrArrE );
    f( "rej thr arr =    ", rejThrArrE );
    f( "fpr arr =        ", fprArrE );
    f( "specs =          ", specsE );
    f( "active stages =  ", activeStagesE );
    waveRecords( f, colsE );
}
