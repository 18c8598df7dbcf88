#include "vde_Scan.h"

#include "eim_Image.h"
#include "vde_AngleMap.h"

#include <cfloat>
#include <map>

ets_IntRect vde_searchedRegion( const ets_IntRect& regionA, const eim_Image& imageA )
{
    const bool hasArea = regionA.vecMin.x < regionA.vecMax.x && regionA.vecMin.y < regionA.vecMax.y;
    return hasArea ? regionA.intersect( imageA.rect() ) : imageA.rect();
}

void vde_SearchRange::fields( const vde_WideTags& f, bool isWholeA )
{
    f( "min distance =", minDistance );
    f( "max distance =", maxDistance );
    f( "min roll =", minRoll );
    f( "max roll =", maxRoll );
    if( isWholeA )
        f( "internal sensitivity =", internalSensitivity );
    f( isWholeA ? "external sensitivity =" : "sensitivity =", externalSensitivity );
}

static bool set( float& firstA, float& secondA, float newFirstA, float newSecondA )
{
    constexpr float small = 0.1f;
    if( std::fabs( newFirstA - firstA ) <= small && std::fabs( newSecondA - secondA ) <= small )
        return false;
    firstA = newFirstA;
    secondA = newSecondA;
    return true;
}

bool vde_SearchRange::setDistances( float minA, float maxA )
{
    return set( minDistance, maxDistance, minA, maxA );
}

bool vde_SearchRange::setRolls( float startA, float widthA )
{
    float width = maxRoll - minRoll;
    const bool isNew = set( minRoll, width, startA, widthA );
    if( isNew )
        maxRoll = minRoll + width;
    return isNew;
}

bool vde_SearchRange::setSensitivity( float sensitivityA )
{
    const int32 old = externalSensitivity;
    externalSensitivity = ebs_round( sensitivityA );
    return externalSensitivity != old;
}

int32 vde_SearchRange::sensitivity() const
{
    constexpr int64 limit = 1000000; // more makes no difference
    return int32( std::clamp( int64( internalSensitivity ) + externalSensitivity, -limit, limit ) );
}

void vde_HitMerging::thresholds( const vde_WideTags& f )
{
    f( "overlap thr =", overlapThr );
    f( "outlier roll dev =", outlierRollDev );
    f( "outlier log scale dev =", outlierLogScaleDev );
    f( "outlier center dev =", outlierCenterDev );
}

vde_DetInfo vde_weightedAverage( const vde_DetInfoArr& hitsA, const ebs_IntArr& orderA, int32 offsetA, int32 sizeA,
                                 const vde_HitMerging& mergingA, const ebs_ClassId& detectorA )
{
    if( offsetA < 0 || sizeA < 1 || sizeA > orderA.size() - offsetA )
        ert_raiseError( "vdt_DetInfo %s::weightedAverage( .... ) const:\noffset + size out of range",
                        detectorA.name() );
    const auto hitAt = [&]( int32 indexA ) -> const vde_DetInfo& { return hitsA[orderA[offsetA + indexA]]; };
    const ets_Float2DVec middle( 0.5f * float( mergingA.patchWidth ), 0.5f * float( mergingA.patchHeight ) );
    const auto centerOf = [&]( const vde_DetInfo& hitA )
    { return ets_Float2DVec( hitA.uls.x + hitA.uls.z * middle.x, hitA.uls.y + hitA.uls.z * middle.y ); };

    int32 best = 0;
    for( int32 i = 1; i < sizeA; ++i )
        if( hitAt( i ).act > hitAt( best ).act )
            best = i;
    const vde_DetInfo& reference = hitAt( best );
    const ets_Float2DVec center = centerOf( reference );
    std::vector<const vde_DetInfo*> inliers;
    vde_DetInfo average;
    average.hit = 0;
    for( int32 i = 0; i < sizeA; ++i )
    {
        const vde_DetInfo& hit = hitAt( i );
        const ets_Float2DVec place = centerOf( hit );
        const float distance = std::hypot( place.x - center.x, place.y - center.y );
        const bool isOutlier =
            std::fabs( ebs_wrapAngle( hit.roll - reference.roll ) ) > mergingA.outlierRollDev ||
            std::fabs( std::log( hit.uls.z ) - std::log( reference.uls.z ) ) > mergingA.outlierLogScaleDev ||
            distance > float( mergingA.patchWidth ) * mergingA.outlierCenterDev * hit.uls.z;
        if( isOutlier && i != best )
            continue;
        inliers.push_back( &hit );
        average.act += hit.act;
        average.hit += hit.hit;
    }

    double weights = 0, tilt = 0, pan = 0, roll = 0, x = 0, y = 0, logSize = 0;
    std::map<int32, int32> votes;
    for( const vde_DetInfo* const hit : inliers )
    {
        const double weight = average.act > 0 ? hit->act : 1; // patches may just reach the thresholds
        const ets_Float2DVec place = centerOf( *hit );
        weights += weight;
        tilt += weight * hit->tilt;
        pan += weight * hit->pan;
        roll += weight * ebs_wrapAngle( hit->roll - reference.roll );
        x += weight * place.x;
        y += weight * place.y;
        logSize += weight * std::log( double( hit->uls.z ) );
        ++votes[hit->gdx];
    }
    average.tilt = float( tilt / weights );
    average.pan = float( pan / weights );
    average.roll = ebs_wrapAngle( reference.roll + float( roll / weights ) );
    const auto size = float( std::exp( logSize / weights ) );
    average.uls = { float( x / weights ) - size * middle.x, float( y / weights ) - size * middle.y, size };
    const auto hasFewer = []( const auto& firstA, const auto& secondA ) { return firstA.second < secondA.second; };
    average.gdx = std::max_element( votes.begin(), votes.end(), hasFewer )->first;
    return average;
}

void vde_HitRecorder::start()
{
    hitsE.size( 0 );
    bestE = vde_DetInfo();
    bestE.act = -FLT_MAX;
}

void vde_HitRecorder::add( const vde_Opinion& opinionA, const vde_PoseSpecs& specsA, int32 channelA,
                           const ets_Float3DVec& ulsA, int32 hitA )
{
    const vde_DetInfo info( ulsA, opinionA.confidence, specsA.tilt, specsA.pan, specsA.roll, channelA, hitA );
    if( opinionA.status != -1 )
        hitsE.append( info );
    if( info.act > bestE.act )
        bestE = info;
}

int32 vde_HitRecorder::merge( const vde_HitMerging& mergingA, const ebs_ClassId& detectorA, vde_DetInfoArr& infoArrA,
                              const std::function<void( vde_DetInfo& )>& finishA ) const
{
    infoArrA.size( 0 );
    ebs_IntArr order, groupSizes;
    hitsE.mergeOverlaps( mergingA.overlapThr, mergingA.patchWidth, mergingA.patchHeight, order, groupSizes );
    int32 offset = 0;
    for( const int32 size : groupSizes )
    {
        if( infoArrA.size() == mergingA.maxObjects )
            break;
        if( size >= mergingA.hitLimit )
        {
            vde_DetInfo info = vde_weightedAverage( hitsE, order, offset, size, mergingA, detectorA );
            if( finishA )
                finishA( info );
            info.act = float( ebs_tanhHalf( 0.0001 * info.act ) );
            if( mergingA.panMap )
                info.pan = mergingA.panMap->map( info.pan );
            if( mergingA.tiltMap )
                info.tilt = mergingA.tiltMap->map( info.tilt );
            infoArrA.append( info );
        }
        offset += size;
    }
    if( infoArrA.size() == 0 )
    {
        infoArrA.append( bestE );
        infoArrA[0].act = -1;
    }
    return infoArrA.size();
}

void vde_SkipRows::set( const ets_IntRectArr& regionsA, const ets_IntRect& areaA, const ets_Float3DVec& originA,
                        int32 patchWidthA, int32 patchHeightA )
{
    clear();
    const auto place = [&]( int32 pixelA, float firstA, int32 patchA )
    { return ebs_round( ( float( pixelA ) - firstA ) / originA.z - float( patchA ) ); };
    for( const ets_IntRect& region : regionsA )
        if( !region.intersect( areaA ).isEmpty() )
            add( { place( region.vecMin.x, originA.x, patchWidthA ), place( region.vecMin.y, originA.y, patchHeightA ),
                   place( region.vecMax.x, originA.x, 0 ), place( region.vecMax.y, originA.y, 0 ) } );
}

void vde_SkipRows::goToRow( int32 yA )
{
    rowE.clear();
    for( const ets_IntRect& rect : rectsE )
        if( rect.vecMin.y <= yA && yA < rect.vecMax.y )
            rowE.emplace_back( rect.vecMin.x, rect.vecMax.x );
}

bool vde_SkipRows::skips( int32 xA ) const
{
    return std::any_of( rowE.begin(), rowE.end(),
                        [=]( const auto& placesA ) { return placesA.first <= xA && xA < placesA.second; } );
}
