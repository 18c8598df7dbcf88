#include "vfr_FaceJets.h"

void vfr_FaceJets::extract( const egc_GaborParam& gaborParamA, const ebs_Flags& maskA )
{
    cueImageE.create( image, gaborParamA );
    cueImageE.extractCues( refGraph.cluster2D( maskA ), jets );
}
