#include "vpf_ViewScan.h"

#include "vpf_Feature.h"

#include <cfloat>

void vpf_scanView( const vpf_SatScanner& scannerA, const vpf_View& viewA, float minVarA, vde_DetInfoArr& hitsA,
                   vde_DetInfo& bestA )
{
    const auto take = [&]( float activityA )
    {
        const bool isHit = activityA >= 0, isBest = activityA > bestA.act;
        if( !isHit && !isBest )
            return;
        vde_DetInfo info = viewA.info;
        info.uls = scannerA.currentUls();
        info.act = activityA * viewA.weight;
        if( isHit )
            hitsA.append( info );
        if( isBest )
            bestA = info;
    };
    if( !viewA.pre || viewA.preStride < 2 )
        return scannerA.scan( *viewA.main, minVarA, take );

    const int32 stride = viewA.preStride, half = stride / 2;
    const int32 xEnd = scannerA.workImage().width() - scannerA.patchWidth - half;
    const int32 yEnd = scannerA.workImage().height() - scannerA.patchHeight - half;
    for( int32 y = half; y <= yEnd; y += stride )
        for( int32 x = half; x <= xEnd; x += stride )
        {
            if( !scannerA.goTo( x, y ) || !( scannerA.activityAt( *viewA.pre, minVarA ) > viewA.preActivity ) )
                continue;
            for( int32 i = 0; i < stride * stride; ++i )
                if( scannerA.goTo( x - half + i % stride, y - half + i / stride ) )
                    take( scannerA.activityAt( *viewA.main, minVarA ) );
        }
}

void vpf_refineRolls( const vpf_SatScanner& scannerA, const vpf_RollEstimator& estimatorA, float rollRangeA,
                      vde_DetInfoArr& hitsA )
{
    for( vde_DetInfo& hit : hitsA )
    {
        int32 x, y;
        float activity;
        scannerA.toWorkPosition( ets_xy( hit.uls ), x, y );
        const float roll = scannerA.angDeg( estimatorA, x, y, hit.roll, rollRangeA, &activity );
        if( activity > -FLT_MAX )
            hit.roll = roll;
    }
}
