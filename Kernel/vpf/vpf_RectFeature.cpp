#include "vpf_RectFeature.h"

#include "ebs_Fields.h"
#include "eim_Clones.h"
#include "eim_Scaling.h"

#include <cstring>
#include <numeric>

void vpf_RectFeature::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "patch width =  ", patchWidthE );
    f( "patch height = ", patchHeightE );
    f( "tbl size =     ", tblSizeE );
    f( "idx arr =      ", idxArrE );
    f( "cnt arr =      ", cntArrE );
    f( "wgt arr =      ", wgtArrE );
    f( "thr arr =      ", thrArrE );
    f( "act arr =      ", actArrE );
    f( "rej arr =      ", rejArrE );
    if( version > 100 )
    {
        f( "prp trn fpr = ", prpTrnFpr );
        f( "prp trn fnr = ", prpTrnFnr );
        f( "prp tst fpr = ", prpTstFpr );
        f( "prp tst fnr = ", prpTstFnr );
    }
    f.check( isSound(), "the arrays of the feature do not fit together" );
}

bool vpf_RectFeature::isSound() const
{
    const int64 rects = std::accumulate( cntArrE.begin(), cntArrE.end(), int64( 0 ) );
    const int32 weaks = cntArrE.size();
    const bool hasSizes = wgtArrE.size() == rects && idxArrE.size() == 4 * rects && thrArrE.size() == weaks &&
                          actArrE.size() == int64( weaks ) * tblSizeE;
    if( !hasSizes || patchWidthE < 0 || patchHeightE < 0 || ( weaks && tblSizeE < 1 ) )
        return false;
    if( hasStages() && ( rejArrE.size() != weaks || !endsStage( rejArrE[weaks - 1] ) ) )
        return false;
    if( std::any_of( cntArrE.begin(), cntArrE.end(), []( int16 countA ) { return countA < 0; } ) )
        return false;
    for( int32 i = 0; i < rects; ++i )
    {
        const int16* const corners = idxArrE.data() + 4 * i;
        const bool isRect = *std::min_element( corners, corners + 4 ) >= 0 &&
                            corners[3] - corners[2] == corners[1] - corners[0] &&
                            ( corners[2] - corners[0] ) % ( int64( patchWidthE ) + 1 ) == 0;
        if( !isRect || !rect( i ).isWithin( patchWidthE, patchHeightE ) )
            return false;
    }
    return true;
}

vpf_Rect vpf_RectFeature::rect( int32 indexA ) const
{
    const int64 rowLength = int64( patchWidthE ) + 1;
    const int16* const corners = idxArrE.data() + 4 * indexA;
    return { int32( corners[0] % rowLength ), int32( corners[0] / rowLength ), corners[1] - corners[0],
             int32( ( corners[2] - corners[0] ) / rowLength ), wgtArrE[indexA] };
}
void vpf_RectFeature::setRect( int32 indexA, const vpf_Rect& rectA )
{
    const int32 rowLength = patchWidthE + 1;
    const int32 topLeft = rectA.x + rectA.y * rowLength, bottomLeft = topLeft + rectA.height * rowLength;
    int16* const corners = idxArrE.data() + 4 * indexA;
    corners[0] = int16( topLeft );
    corners[1] = int16( topLeft + rectA.width );
    corners[2] = int16( bottomLeft );
    corners[3] = int16( bottomLeft + rectA.width );
    wgtArrE[indexA] = rectA.weight;
}

void vpf_RectFeature::add( const std::vector<vpf_Rect>& rectsA, float thrA, const std::vector<float>& actsA,
                           float stageThrA )
{
    const char* const signature = "void vpf_RectFeature::add( const std::vector<vpf_Rect>& rectsA, float thrA, const "
                                  "std::vector<float>& actsA, float stageThrA )";
    if( int64( patchWidthE + 1 ) * ( patchHeightE + 1 ) > 32768 )
        ert_raiseError( "%s:\nthe patch is too large", signature );
    if( int64( actsA.size() ) != tblSizeE )
        ert_raiseError( "%s:\n%i activities instead of %i", signature, int32( actsA.size() ), tblSizeE );
    for( const vpf_Rect& rect : rectsA )
    {
        if( !rect.isWithin( patchWidthE, patchHeightE ) )
            ert_raiseError( "%s:\na rectangle is outside the patch", signature );
        wgtArrE.append( 0 );
        idxArrE.size( 4 * wgtArrE.size(), true );
        setRect( wgtArrE.size() - 1, rect );
    }
    cntArrE.append( int16( rectsA.size() ) );
    thrArrE.append( thrA );
    for( const float act : actsA )
        actArrE.append( act );
    if( hasStages() || endsStage( stageThrA ) )
    {
        while( rejArrE.size() < cntArrE.size() - 1 )
            rejArrE.append( NO_STAGE_END );
        rejArrE.append( stageThrA );
    }
    layoutE.clear();
}

void vpf_RectFeature::turn( vpf_Turn turnA )
{
    const int32 width = patchWidthE, height = patchHeightE;
    std::vector<vpf_Rect> rects;
    for( int32 i = 0; i < wgtArrE.size(); ++i )
        rects.push_back( rect( i ).turned( turnA, width, height ) );
    if( turnA == vpf_TURN_RIGHT || turnA == vpf_TURN_LEFT )
        std::swap( patchWidthE, patchHeightE );
    for( int32 i = 0; i < wgtArrE.size(); ++i )
        setRect( i, rects[i] );
    layoutE.clear();
}

const vpf_RectFeature::Layout& vpf_RectFeature::layout( int32 iWidthA ) const
{
    Layout& layout = *layoutE;
    if( layout.iWidth == iWidthA )
        return layout;
    layout.corners.resize( idxArrE.size() );
    const int32 rowLength = patchWidthE + 1;
    for( int32 i = 0; i < idxArrE.size(); ++i )
        layout.corners[i] = idxArrE[i] + ( iWidthA - rowLength ) * ( idxArrE[i] / rowLength );

    layout.stages.clear();
    const int32 weaks = cntArrE.size();
    Stage stage = { 0, 0, 0, -std::numeric_limits<float>::infinity() };
    int32 rects = 0;
    for( int32 i = 0; i < weaks; ++i )
    {
        rects += cntArrE[i];
        if( hasStages() ? !endsStage( rejArrE[i] ) : i + 1 < weaks )
            continue;
        stage.weakEnd = i + 1;
        if( hasStages() )
            stage.thr = rejArrE[i];
        layout.stages.push_back( stage );
        stage.weakBegin = i + 1;
        stage.rectBegin = rects;
    }
    layout.iWidth = iWidthA;
    return layout;
}

// The value rounded, cut to 16 bits and to a place in the table. Numbers around 1.5 * 2^23 have no room for a fraction.
static inline int32 bin( float valueA, int32 tblSizeA )
{
    constexpr float range = 1 << 22, roundsOff = 3 * range;
    const float bounded = std::min( range - 1, std::max( -range, valueA ) ) + roundsOff;
    int32 bits;
    std::memcpy( &bits, &bounded, sizeof bits );
    return std::max( std::min( int32( int16( bits ) ), tblSizeA - 1 ), 0 );
}

// Adds the weak features of a stage, for so many windows side by side.
template<int32 count>
__attribute__( ( always_inline ) ) inline void vpf_RectFeature::addStage( const Layout& layoutA, const Stage& stageA,
                                                                          const uint32* iPatchA, const float* invDevsA,
                                                                          float* sumsA ) const
{
    const int32* corners = layoutA.corners.data() + 4 * stageA.rectBegin;
    const float* weight = wgtArrE.data() + stageA.rectBegin;
    const float* acts = actArrE.data() + int64( stageA.weakBegin ) * tblSizeE;
    for( int32 weak = stageA.weakBegin; weak < stageA.weakEnd; ++weak, acts += tblSizeE )
    {
        float values[count] = {};
        for( int32 rects = cntArrE[weak]; rects > 0; --rects, ++weight, corners += 4 )
        {
            const uint32 *const topLeft = iPatchA + corners[0], *const topRight = iPatchA + corners[1],
                                *const bottomLeft = iPatchA + corners[2], *const bottomRight = iPatchA + corners[3];
            for( int32 i = 0; i < count; ++i )
                values[i] += *weight * float( int32( topLeft[i] - topRight[i] - bottomLeft[i] + bottomRight[i] ) );
        }
        for( int32 i = 0; i < count; ++i )
            sumsA[i] += acts[bin( values[i] * invDevsA[i] - thrArrE[weak], tblSizeE )];
    }
}

// The stages from stageA on, after those before it have given a sum and a margin.
float vpf_RectFeature::finish( const Layout& layoutA, size_t stageA, const uint32* iPatchA, float invDevA, float sumA,
                               float marginA ) const
{
    float sum = sumA, margin = marginA;
    for( size_t i = stageA; i < layoutA.stages.size(); ++i )
    {
        const Stage& stage = layoutA.stages[i];
        addStage<1>( layoutA, stage, iPatchA, &invDevA, &sum );
        if( sum < stage.thr )
            return float( -1.0 / double( i + 1 ) );
        margin += sum - stage.thr;
    }
    return hasStages() ? margin / float( layoutA.stages.size() ) : sum;
}

float vpf_RectFeature::activity( const uint32* iPatchA, int32 iWidthA, float invDevA ) const
{
    return finish( layout( iWidthA ), 0, iPatchA, invDevA, 0, 0 );
}

// Most windows fail the first stage: it looks at many of them at once. The last few are left; returns how many are
// done.
EIM_CLONES int32 vpf_RectFeature::blockActivities( const Layout& layoutA, const uint32* iPatchA, const float* invDevsA,
                                                   int32 countA, float* activitiesA ) const
{
    constexpr int32 block = 8;
    const Stage& first = layoutA.stages[0];
    int32 i = 0;
    for( ; i + block <= countA; i += block )
    {
        const float* const invDevs = invDevsA + i;
        float* const activities = activitiesA + i;
        std::fill_n( activities, block, -1.0f );
        if( std::all_of( invDevs, invDevs + block, []( float invDevA ) { return invDevA <= 0; } ) )
            continue;
        float sums[block] = {};
        addStage<block>( layoutA, first, iPatchA + i, invDevs, sums );
        for( int32 k = 0; k < block; ++k )
            if( invDevs[k] > 0 && !( sums[k] < first.thr ) )
                activities[k] = finish( layoutA, 1, iPatchA + i + k, invDevs[k], sums[k], sums[k] - first.thr );
    }
    return i;
}

void vpf_RectFeature::activities( const uint32* iPatchA, int32 iWidthA, const float* invDevsA, int32 countA,
                                  float* activitiesA ) const
{
    const Layout& layout = this->layout( iWidthA );
    const int32 done = layout.stages.empty() ? 0 : blockActivities( layout, iPatchA, invDevsA, countA, activitiesA );
    vpf_Feature::activities( iPatchA + done, iWidthA, invDevsA + done, countA - done, activitiesA + done );
}

float vpf_RectFeature::activity( const uint8* patchA, int32 imageWidthA, float, float invDevA ) const
{
    const int32 weaks = cntArrE.size();
    if( weaks == 0 )
        return 0;
    auto& [pixels, sums] = *patchE;
    pixels.size( patchWidthE, patchHeightE );
    for( int32 y = 0; y < patchHeightE; ++y )
        std::copy_n( patchA + int64( y ) * imageWidthA, patchWidthE, pixels.row( y ) );
    eim_integrate( pixels, sums );

    const auto* const table = reinterpret_cast<const uint32*>( sums.data() );
    const Layout& layout = this->layout( patchWidthE + 1 );
    float sum = 0;
    for( int32 i = 0, rects = 0; i < weaks; rects += cntArrE[i++] )
    {
        addStage<1>( layout, { i, i + 1, rects, 0 }, table, &invDevA, &sum );
        if( hasStages() && sum < rejArrE[i] )
            return float( -1.0 / ( i + 1 ) );
    }
    return hasStages() ? ( sum - rejArrE[weaks - 1] ) / float( weaks ) : sum;
}
