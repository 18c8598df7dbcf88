#include "vin_NetTracer.h"

#include "egp_SpatialGraph.h"
#include "vin_Sample.h"

void vin_NetTracer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "warp input =     ", warpInputE );
            f( "net =            ", netE );
            f( "vec map =        ", activityE.vecMap );
            f( "ref graph ref =  ", refGraphE );
            f( "specs ref =      ", specsE );
            f( "act index =      ", activityE.actIndex );
            f( "x index =        ", xIndexE );
            f( "y index =        ", yIndexE );
            f( "l scale index =  ", lScaleIndexE );
            f( "roll index =     ", rollIndexE );
            f( "tilt index =     ", tiltIndexE );
            f( "pan index =      ", panIndexE );
            f( "rej thr =        ", activityE.rejThr );
            f( "trans limit =    ", transLimitE );
            f( "l scale limit =  ", lScaleLimitE );
            f( "roll limit =     ", rollLimitE );
            f( "cos roll index = ", cosRollIndexE );
            f( "cos roll limit = ", cosRollLimitE );
        } );
}

vlf_PatchSize vin_NetTracer::sampleSize() const
{
    if( !netE.isSet() )
        ert_raiseError( "%s:\nno network specified", "vlf_PatchSize vin_NetTracer::sampleSize() const" );
    const auto areaOf = []( const auto* netA ) { return vlf_PatchSize( netA->fArea().w, netA->fArea().h ); };
    if( const auto* const net = ebs_as<vin_Net>( netE.get() ) )
        return areaOf( net );
    if( const auto* const net = ebs_as<vin_Int8Net>( netE.get() ) )
        return areaOf( net );
    return {};
}

void vin_NetTracer::refGraph( const egp_SpatialGraph& graphA )
{
    refGraphE = ebs_ObjectRef( graphA );
}

int32 vin_NetTracer::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const
{
    const ebs_ScratchObject<ets_FloatVec> out( *wayPointA.objectStack );
    const ets_Float2DVec middle = vin_runAround( wayPointA, warpInputE, imageA, netE, record(),
                                                 [&]( const auto& resultA ) { resultA.copyToVec( *out ); } );
    if( !activityE.evaluate( *out, wayPointA, record() ) )
        return wayPointA.status;

    const auto output = [&]( int32 indexA ) { return vin_output( *out, indexA, record() ); };
    const auto limit = [&]( bool isBeyondA )
    {
        if( isBeyondA )
            wayPointA.status = -1;
    };
    const auto correct = [&]( int32 indexA, float limitA, float& valueA )
    {
        if( indexA == -1 )
            return;
        const float correction = output( indexA );
        valueA = warpInputE ? valueA + correction : correction;
        limit( limitA >= 0 && std::fabs( correction ) > limitA );
    };
    if( xIndexE != -1 && yIndexE != -1 )
    {
        const ets_Float2DVec step( output( xIndexE ), output( yIndexE ) );
        wayPointA.pos = ets_float2DVecSum( middle, step );
        limit( transLimitE >= 0 && ets_Double2DVec( step ).sqrNorm() > transLimitE * transLimitE );
    }
    correct( lScaleIndexE, lScaleLimitE, wayPointA.lScale );
    correct( rollIndexE, rollLimitE, wayPointA.roll );
    if( tiltIndexE != -1 )
        wayPointA.tilt = output( tiltIndexE );
    if( panIndexE != -1 )
        wayPointA.pan = output( panIndexE );
    limit( cosRollIndexE != -1 && cosRollLimitE >= 0 && output( cosRollIndexE ) < cosRollLimitE );
    return vin_endStage( wayPointA );
}
