#include "vlf_TiledDetector.h"

#include "ebs_Fields.h"
#include "egp_SpatialGraph.h"
#include "eim_Scaling.h"
#include "ets_ScalarMap.h"
#include "vde_Scan.h"
#include "vlf_Tracer.h"

#include <cfloat>

// What comes together in the course of a search. Places are those of the region.
struct vlf_TiledDetector::Search
{
    void consider( const vlf_WayPoint& wayPointA, const ets_Float2DVec& placeA, float scaleA )
    {
        if( !( wayPointA.confidence > bestConfidence ) )
            return;
        bestConfidence = wayPointA.confidence;
        best = { placeA.x, placeA.y, scaleA };
    }

    const vlf_Tracer& scanTracer;
    const vlf_Tracer& localTracer;
    ets_IntRect region;
    vlf_HitLogger localLogger;
    vlf_HitLogger globalLogger;
    ets_Float3DVec best; // the centre of the best candidate, and the scale
    float bestConfidence = -FLT_MAX;
};

// The region as the tracers see it: scaled, and turned by quarters of the circle.
struct vlf_TiledDetector::View
{
    float angle() const { return quadrant == 3 ? -90 : 90 * float( quadrant ); }

    void turn( const eim_ByteImage& sourceA )
    {
        const int32 width = sourceA.width(), height = sourceA.height();
        size = { float( quadrant % 2 ? height : width ), float( quadrant % 2 ? width : height ) };
        if( quadrant % 2 == 0 )
        {
            image = sourceA;
            if( quadrant == 2 )
                std::reverse( image.begin(), image.end() );
            return;
        }
        image.size( height, width );
        for( int32 y = 0; y < width; ++y )
            for( int32 x = 0; x < height; ++x )
                image.row( y )[x] = quadrant == 1 ? sourceA.row( height - 1 - x )[y] : sourceA.row( x )[width - 1 - y];
    }

    void halve()
    {
        eim_halve( image );
        size *= 0.5f;
    }

    // A place in the region.
    ets_Float2DVec source( const ets_Float2DVec& posA ) const
    {
        ets_Float2DVec place = quadrant == 0   ? posA
                               : quadrant == 1 ? ets_Float2DVec( posA.y, size.x - posA.x )
                               : quadrant == 2 ? ets_Float2DVec( size.x - posA.x, size.y - posA.y )
                                               : ets_Float2DVec( size.y - posA.y, posA.x );
        return place *= scale;
    }

    // Where a part of the region is seen.
    ets_IntRect rect( const ets_IntRect& partA, const ets_IntRect& regionA ) const
    {
        const auto scaled = [this]( int32 pixelsA ) { return ebs_round( float( pixelsA ) * ( 1 / scale ) ); };
        const int32 x1 = scaled( partA.vecMin.x - regionA.vecMin.x ), y1 = scaled( partA.vecMin.y - regionA.vecMin.y );
        const int32 x2 = scaled( partA.vecMax.x - regionA.vecMin.x ), y2 = scaled( partA.vecMax.y - regionA.vecMin.y );
        const int32 width = scaled( regionA.width() ), height = scaled( regionA.height() );
        return quadrant == 0   ? ets_IntRect( x1, y1, x2, y2 )
               : quadrant == 1 ? ets_IntRect( height - y2, x1, height - y1, x2 )
               : quadrant == 2 ? ets_IntRect( width - x2, height - y2, width - x1, height - y1 )
                               : ets_IntRect( y1, width - x2, y2, width - x1 );
    }

    int32 quadrant;
    float scale;
    eim_ByteImage image;
    ets_Float2DVec size; // of the image, with the halves of columns and rows that halving dropped
};

void vlf_TiledDetector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103 );
    const auto since = [&]( int32 versionA ) { return f.text() || version >= versionA; };
    f.block(
        [&]
        {
            f( "min distance =           ", minDistanceE );
            f( "max distance =           ", maxDistanceE );
            f( "quadrants =              ", quadrantsE );
            f( "scales per octave =      ", scalesPerOctaveE );
            f( "tile size =              ", tileSizeE );
            f( "min image size =         ", minImageSizeE );
            f( "scan tracer =            ", scanTracerE );
            f( "local tracer =           ", localTracerE );
            f( "sensitivity =            ", sensitivityE );
            f( "local logger =           ", localLoggerE );
            f( "global logger =          ", globalLoggerE );
            f( "log2 scale to distance = ", log2ScaleToDistanceE );
            f( "stage base =             ", stageBaseE );
            f( "min stage =              ", minStageE );
            f( "sens scl op =            ", sensSclOpE );
            if( since( 101 ) )
            {
                f( "patch width =            ", patchWidthE );
                f( "patch height =           ", patchHeightE );
            }
            if( since( 102 ) )
                f( "shared data =            ", sharedDataE );
            if( since( 103 ) )
                f( "tiled method = ", tiledMethodE );
        } );
}

void vlf_TiledDetector::free()
{
    quadrantsE.free();
    scanTracerE.release();
    localTracerE.release();
    sensSclOpE.release();
}

bool vlf_TiledDetector::setScaleRange( float minA, float maxA )
{
    if( std::fabs( minA - minDistanceE ) > 0.1 || std::fabs( maxA - maxDistanceE ) > 0.1 )
    {
        minDistanceE = minA;
        maxDistanceE = maxA;
    }
    return true;
}

bool vlf_TiledDetector::setRollRange( float startA, float widthA )
{
    constexpr int32 steps = 256; // of the circle; a quadrant must have more than 16 of them
    const auto toSteps = []( float angleA ) { return ebs_round( angleA * 0.7111111111111111 ); };
    constexpr int32 quadrantOf[] = { 1, 0, 3, 2 }; // from -135 degrees on
    int32 counts[4] = {};
    const int32 first = toSteps( startA ) + 96, count = std::min( toSteps( widthA ), steps );
    for( int32 i = 0; i < count; ++i )
        ++counts[quadrantOf[( ( first + i ) & ( steps - 1 ) ) / 64]];
    quadrantsE.size( 4 );
    std::transform( counts, counts + 4, quadrantsE.begin(), []( int32 countA ) { return countA > 16; } );
    quadrantsE[int32( std::max_element( counts, counts + 4 ) - counts )] = true;
    return true;
}

bool vlf_TiledDetector::setSensitivity( float sensitivityA )
{
    sensitivityE = sensitivityA;
    return true;
}

bool vlf_TiledDetector::addRegion( const ets_IntRect& regionA )
{
    skipRegionsE->append( regionA );
    return true;
}
bool vlf_TiledDetector::clearRegions()
{
    skipRegionsE->clear();
    return true;
}

bool vlf_TiledDetector::createGraph( const vde_DetInfo& infoA, egp_SpatialGraph& graphA ) const
{
    egp_SpatialGraph face;
    scanTracerE.object<vlf_Tracer>().getRefGraph( face );
    vde_DetInfo center = infoA; // which is the origin of that graph
    center.uls.x += 0.5f * float( patchWidthE ) * infoA.uls.z;
    center.uls.y += 0.5f * float( patchHeightE ) * infoA.uls.z;
    graphA = vde_placedHead( face, center, 0, 0, 1 );
    return true;
}

template<class Use>
void vlf_TiledDetector::forTracers( const Use& useA ) const
{
    for( const ebs_ObjectRef* const reference : { &scanTracerE, &localTracerE } )
        if( const auto* const tracer = reference->as<vlf_Tracer>() )
            useA( *tracer );
}

// Before each use, and before others attach theirs: a copy must not work with the networks of the original.
void vlf_TiledDetector::attachOwnData() const
{
    if( sharedDataE && !*hasOwnDataE )
        forTracers( [&]( const vlf_Tracer& tracerA ) { tracerA.attachSharedData( *sharedDataE.get() ); } );
    *hasOwnDataE = true;
}

void vlf_TiledDetector::setSharedData( ebs_Object* objectA )
{
    attachOwnData();
    if( objectA )
        forTracers( [&]( const vlf_Tracer& tracerA ) { tracerA.attachSharedData( *objectA ); } );
}
void vlf_TiledDetector::releaseSharedData( ebs_Object* objectA )
{
    if( objectA )
        forTracers( [&]( const vlf_Tracer& tracerA ) { tracerA.detachSharedData( *objectA ); } );
}

float vlf_TiledDetector::globalDev( const vlf_Hit& hit1A, const vlf_Hit& hit2A )
{
    const ets_FloatVec &vec1 = hit1A.vec, &vec2 = hit2A.vec;
    if( vec1.size() < 10 || vec2.size() < 3 )
        ert_raiseError( "%s:\nincorrect vector size",
                        "float vlf_TiledDetector::globalDev( const vlf_Hit& hit1A, const vlf_Hit& hit2A )" );
    const float octaves = ( vec1[2] - vec2[2] ) * vec1[9], x = vec1[0] - vec2[0], y = vec1[1] - vec2[1];
    return octaves * octaves + float( std::exp2( -( double( vec1[2] ) + vec2[2] ) ) ) * ( x * x + y * y );
}

// Such settings only come from damaged data, and a search with them would not end.
void vlf_TiledDetector::checkSettings( float refDistanceA ) const
{
    const char* const problem = tileSizeE.width < 1 || tileSizeE.height < 1 ? "the tiles have no size"
                                : scalesPerOctaveE > 100                    ? "there are too many scales per octave"
                                : !( refDistanceA > 0 ) ? "the specs of the scan tracer have no reference distance"
                                : !( stageBaseE > 1 )   ? "the stage base is not above 1"
                                                        : nullptr;
    if( problem )
        ert_raiseError( "%s:\n%s",
                        "int32 vlf_TiledDetector::process( const eim_Image& imageA, const ets_IntRect& regionA, "
                        "vde_DetInfoArr& outA ) const",
                        problem );
}

void vlf_TiledDetector::searchScales( const eim_ByteImage& sourceA, float refDistanceA, Search& searchA ) const
{
    const auto least = []( float sizeA, int32 tileA )
    { return std::max( sizeA >= 0 ? sizeA : 0.7f * float( tileA ), 1.0f ); };
    const float largest = maxDistanceE >= 0 ? maxDistanceE / refDistanceA : FLT_MAX;
    const float minScale = std::max( std::min( minDistanceE / refDistanceA, largest ), 0.2f );
    const float maxScale =
        std::min( { float( sourceA.width() ) / least( float( minImageSizeE.width ), tileSizeE.width ),
                    float( sourceA.height() ) / least( float( minImageSizeE.height ), tileSizeE.height ),
                    std::max( largest, 0.2f ) } );
    const int32 octave = scalesPerOctaveE;
    const int32 first = ebs_round( octave * std::log2( double( minScale ) ) );
    const int32 last = ebs_round( octave * std::log2( double( maxScale ) ) );
    eim_ByteImage scaled;
    ebs_ShortArr rowBuf;
    // Scales that are octaves apart come from one another.
    for( int32 step = 0; step < octave; ++step )
    {
        const int32 start = first + ( ( step - first ) % octave + octave ) % octave;
        if( start > last )
            continue;
        double factor = std::exp2( double( start ) / octave );
        int32 halvings = 0;
        for( ; factor > 3.5; factor /= 2 )
            ++halvings;
        eim_resampleWhole( sourceA, factor, scaled, rowBuf );
        for( ; halvings > 0; --halvings )
            eim_halve( scaled );
        for( int32 quadrant = 0; quadrant < 4; ++quadrant )
        {
            if( !quadrantsE[quadrant] )
                continue;
            View view = { quadrant, 1, {}, {} };
            view.turn( scaled );
            for( int32 level = start; level <= last; level += octave )
            {
                if( level > start )
                    view.halve();
                view.scale = float( std::exp2( double( level ) / octave ) );
                scanTiles( view, searchA );
                refine( view, searchA );
            }
        }
    }
}

static ets_FloatVec vecOf( std::initializer_list<float> elementsA )
{
    ets_FloatVec vec;
    vec.size( int32( elementsA.size() ) );
    std::copy( elementsA.begin(), elementsA.end(), vec.begin() );
    return vec;
}

// Puts the way point to a place. What the tracers thought of the scale and the pose elsewhere means nothing there.
static void start( vlf_WayPoint& wayPointA, const ets_Float2DVec& posA )
{
    wayPointA.reset( posA );
    wayPointA.lScale = wayPointA.roll = wayPointA.tilt = wayPointA.pan = 0;
}

void vlf_TiledDetector::scanTiles( const View& viewA, Search& searchA ) const
{
    vde_SkipRows skipped;
    for( const ets_IntRect& skipRegion : *skipRegionsE )
        if( const ets_IntRect part = skipRegion.intersect( searchA.region ); !part.isEmpty() )
            skipped.add( viewA.rect( part, searchA.region ) );

    searchA.localLogger.clear();
    const int32 tileWidth = tileSizeE.width, tileHeight = tileSizeE.height;
    const int32 columns = viewA.image.width() / tileWidth + 1, rows = viewA.image.height() / tileHeight + 1;
    const int32 left = viewA.image.width() % tileWidth / 2, top = viewA.image.height() % tileHeight / 2;
    searchA.scanTracer.initTiling( viewA.image, left - tileWidth, top - tileHeight, tileWidth, tileHeight, columns,
                                   rows );
    vlf_WayPoint wayPoint;
    for( int32 row = 0; row < rows; ++row )
    {
        const int32 y = top + row * tileHeight;
        skipped.goToRow( y );
        for( int32 column = 0; column < columns; ++column )
        {
            const int32 x = left + column * tileWidth;
            if( skipped.skips( x ) )
                continue;
            start( wayPoint, { float( x ), float( y ) } );
            searchA.scanTracer.evaluate( viewA.image, wayPoint );
            if( tiledMethodE == 1 && isAccepted( wayPoint ) )
                searchA.localLogger.add( { wayPoint.pos, weight( wayPoint ) } );
            else if( tiledMethodE == 2 && wayPoint.status == 0 )
                searchA.localLogger.add(
                    { vecOf( { wayPoint.pos.x, wayPoint.pos.y, wayPoint.activity, float( wayPoint.stage ),
                               wayPoint.confidence, wayPoint.lScale, wayPoint.roll } ),
                      wayPoint.activity } );
            searchA.consider( wayPoint, viewA.source( wayPoint.pos ), viewA.scale );
        }
    }
}

void vlf_TiledDetector::refine( const View& viewA, Search& searchA ) const
{
    const int32 count = searchA.localLogger.cluster();
    vlf_WayPoint wayPoint;
    for( int32 i = 0; i < count; ++i )
    {
        const vlf_Hit hit = searchA.localLogger.avgHit( i );
        start( wayPoint, { hit.vec[0], hit.vec[1] } );
        if( tiledMethodE == 2 )
        {
            wayPoint.activity = hit.vec[2];
            wayPoint.stage = ebs_toInt32( hit.vec[3] );
            wayPoint.confidence = hit.vec[4];
            wayPoint.lScale = hit.vec[5];
            wayPoint.roll = hit.vec[6];
        }
        searchA.localTracer.evaluate( viewA.image, wayPoint );
        const ets_Float2DVec place = viewA.source( wayPoint.pos );
        const auto size = float( std::pow( 10.0, wayPoint.lScale ) ) * viewA.scale;
        if( std::isnormal( size ) && ( tiledMethodE == 1 || isAccepted( wayPoint ) ) )
        {
            const ets_Float3DMat pose =
                vde_poseMat( { wayPoint.tilt, wayPoint.pan, wayPoint.roll - viewA.angle() }, 1 );
            const auto& m = pose.at;
            searchA.globalLogger.add( { vecOf( { place.x, place.y, std::log2( size ), m[0][0], m[0][1], m[0][2],
                                                 m[1][0], m[1][1], m[1][2], log2ScaleToDistanceE } ),
                                        tiledMethodE == 1 ? hit.weight : weight( wayPoint ) } );
        }
        if( tiledMethodE == 2 )
            searchA.consider( wayPoint, place, viewA.scale );
    }
}

bool vlf_TiledDetector::isAccepted( const vlf_WayPoint& wayPointA ) const
{
    return wayPointA.status == 0 || ( minStageE != -1 && wayPointA.stage >= minStageE );
}

float vlf_TiledDetector::weight( const vlf_WayPoint& wayPointA ) const
{
    const double surplus = double( wayPointA.confidence ) - wayPointA.stage;
    return float( std::min( std::pow( double( stageBaseE ), wayPointA.stage ) * surplus, 1e20 ) );
}

vde_DetInfo vlf_TiledDetector::detection( const ets_Float3DVec& placeA, const ets_IntRect& regionA, float actA ) const
{
    const float x = placeA.x - 0.5f * float( patchWidthE ) * placeA.z;
    const float y = placeA.y - 0.5f * float( patchHeightE ) * placeA.z;
    return { { x + float( regionA.vecMin.x ), y + float( regionA.vecMin.y ), placeA.z }, actA };
}

// The rotation closest to two mean rows, which need not be at right angles.
static ets_Float3DMat meanPose( ets_Float3DVec row1A, ets_Float3DVec row2A )
{
    const ets_Float3DVec sum = ets_float3DVecSum( row1A, row2A );
    const double norm = sum.sqrNorm(), cosine = norm > 0 ? ets_float3DVecDot( row1A, row2A ) / norm : 0;
    const ets_Float3DVec shift = ets_Float3DVec( sum ) *= float( std::sqrt( std::max( 0.25 - cosine, 0.0 ) ) - 0.5 );
    ( row1A += shift ).normalize();
    ( row2A += shift ).normalize();
    const ets_Float3DVec row3 = ets_float3DVecCross( row1A, row2A );
    return { row1A.x, row1A.y, row1A.z, row2A.x, row2A.y, row2A.z, row3.x, row3.y, row3.z };
}

int32 vlf_TiledDetector::process( const eim_Image& imageA, const ets_IntRect& regionA, vde_DetInfoArr& infoArrA ) const
{
    Search search = { scanTracerE.object<vlf_Tracer>(),
                      localTracerE.object<vlf_Tracer>(),
                      vde_searchedRegion( regionA, imageA ),
                      localLoggerE,
                      globalLoggerE,
                      {},
                      -FLT_MAX };
    attachOwnData();
    vlf_Specs specs;
    search.scanTracer.getSpecs( specs );
    checkSettings( specs.refDistance.value );
    const double missing = sensSclOpE ? sensSclOpE.object<ets_ScalarOperator>().map( sensitivityE ) : 0;
    if( quadrantsE.size() < 4 )
    {
        quadrantsE.size( 4 );
        std::fill( quadrantsE.begin(), quadrantsE.end(), false );
        quadrantsE[0] = true;
    }

    eim_ByteImage source;
    if( ebs_as<eim_ByteImage>( &imageA ) )
        source.copy( imageA, search.region );
    else
    {
        source = imageA;
        source.copy( source, search.region );
    }
    search.best = { 0.5f * float( source.width() ), 0.5f * float( source.height() ), 1 };
    search.globalLogger.setDistanceFunction( globalDev );
    searchScales( source, specs.refDistance.value, search );

    infoArrA.size( 0 );
    const int32 count = search.globalLogger.cluster();
    for( int32 i = 0; i < count; ++i )
    {
        const vlf_Hit hit = search.globalLogger.avgHit( i );
        const ets_FloatVec& vec = hit.vec;
        const auto stages =
            float( std::log( std::max( double( hit.weight ), 1.0 ) ) / std::log( double( stageBaseE ) ) - missing );
        if( stages < 0 )
            continue;
        vde_DetInfo info = detection( { vec[0], vec[1], std::exp2( vec[2] ) }, search.region, stages / ( stages + 1 ) );
        const ets_Float3DVec pose =
            vde_poseVec( meanPose( { vec[3], vec[4], vec[5] }, { vec[6], vec[7], vec[8] } ), 1 );
        info.tilt = pose.x;
        info.pan = pose.y;
        info.roll = pose.z;
        infoArrA.append( info );
    }
    if( infoArrA.size() == 0 )
        infoArrA.append( detection( search.best, search.region, -1 ) );
    return infoArrA.size();
}
