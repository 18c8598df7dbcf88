#include "vfv_AdvancedFvc.h"

#include "ebs_Fields.h"
#include "vfv_Sampling.h"

void vfv_AdvancedFvc::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "ref graph =               ", refGraphE );
    f( "eye distance =            ", eyeDistanceE );
    f( "border =                  ", borderE );
    f( "cue model =               ", cueModelE );
    f( "hist equalization =       ", equalizeHistogramE );
    f( "max gabor depth angle =   ", maxDepthAngleE );
    f( "weight exp =              ", weightExpE );
    f( "vector map =              ", vectorMapE );
}

void vfv_AdvancedFvc::sample( const vfv_CueInfo& infoA, const eim_ByteImage& faceA, const vfv_HeadFit& fitA,
                              ets_FloatVec& vecA ) const
{
    vfv_unitJetAt( fitA.place( infoA.position ), vfv_frame( infoA.surface, fitA.pose.mat, maxDepthAngleE ), infoA,
                   faceA, gaborE, vecA, "void vfv_AdvancedFvc::getJet(....)" );
}
