#include "vpf_ViewScan.h"

#include "vpf_Feature.h"

#include <cfloat>

void vpf_scanViews( const vpf_SatScanner& scannerA, const vpf_PreScan& preScanA, const std::vector<vpf_View>& viewsA,
                    float minVarA, vde_DetInfoArr& hitsA, vde_DetInfo& bestA )
{
    const auto take = [&]( const vpf_View& viewA, float activityA )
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
    if( !preScanA.feature || preScanA.stride < 2 )
    {
        vpf_SatScanner::Features features;
        for( const vpf_View& view : viewsA )
            features.push_back( view.feature );
        scannerA.scan( features, minVarA,
                       [&]( size_t numberA, float activityA ) { take( viewsA[numberA], activityA ); } );
        return;
    }

    const int32 stride = preScanA.stride, half = stride / 2;
    const int32 xEnd = scannerA.workImage().width() - scannerA.patchWidth - half;
    const int32 yEnd = scannerA.workImage().height() - scannerA.patchHeight - half;
    for( int32 y = half; y <= yEnd; y += stride )
        for( int32 x = half; x <= xEnd; x += stride )
        {
            if( !scannerA.goTo( x, y ) || !( scannerA.activityAt( *preScanA.feature, minVarA ) > preScanA.activity ) )
                continue;
            for( int32 i = 0; i < stride * stride; ++i )
                if( scannerA.goTo( x - half + i % stride, y - half + i / stride ) )
                    for( const vpf_View& view : viewsA )
                        take( view, scannerA.activityAt( *view.feature, minVarA ) );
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
