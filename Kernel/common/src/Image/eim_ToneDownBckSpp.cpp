/*
 * Fades the pixels outside a region towards a mean grey level, in place, with a weight that is the
 * decrease factor raised to the distance from the region. The margin and rectangle variants
 * measure that mean along a ring and share one routine for the fading; the polygon variant samples
 * near its corners and measures distances from its edges. In all three the mean is taken before
 * the first pixel changes, and the work is a generic lambda that is run on the byte or float
 * pixels of the image.
 */
#include "eim_ToneDownBckSpp.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "eim_FloatImage.h"
#include "ets_FloatPolygon.h"

// Both limits are excluded because the logarithm of the factor is a divisor later: it is 0 for 1
// and infinite for 0. NaN fails the comparisons and is refused too.
static bool isFactor( double factorA )
{
    return factorA > 0 && factorA < 1;
}

esm_InStream& eim_ToneDownBckSpp::read( esm_InStream& inA )
{
    if( record().isNext( inA ) )
        return eim_BackgrSuppr::read( inA );
    ert_printMessage( "esm_InStream& eim_ToneDownBckSpp::read( esm_InStream& inA ): old format detected" );
    return inA;
}

void eim_ToneDownBckSpp::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE, ebs_VALUE );
    f( "tone decrease factor per pixel = ", toneDecFactorE );
    f( "pixel average type = ", pixelAvgTypeE );
    f.check( isFactor( toneDecFactorE ), "the tone decrease factor must lie between 0 and 1" );
}

void eim_ToneDownBckSpp::toneDecFactor( double factorA )
{
    if( !isFactor( factorA ) )
        ert_raiseError(
            "void eim_ToneDownBckSpp::toneDecFactor( double factorA ): the factor must lie between 0 and 1" );
    toneDecFactorE = factorA;
}

// Solves factor^n = 0.1 for n: the factor 0.8 gives about 10.3 steps.
double eim_ToneDownBckSpp::toneDownLength() const
{
    return std::log( 0.1 ) / std::log( toneDecFactorE );
}

// Where the grey level around a region is measured: not quite as far from its border as a diagonal of that length.
int32 eim_ToneDownBckSpp::ringDistance( int32 widthA ) const
{
    // For 0.8 this is 10.3 * 0.707, cut to 7, or the margin if that is smaller. The minimum is
    // taken before the conversion, since a factor close to 1 gives lengths beyond int32.
    return int32( std::min<double>( toneDownLength() * std::sqrt( 0.5 ), widthA ) );
}

// The work must compile for both pixel types, as the choice between them falls at run time.
template<class Work>
static void withPixels( eim_Image& imageA, const char* signatureA, const Work& workA )
{
    if( auto* const bytes = ebs_as<eim_ByteImage>( &imageA ) )
        workA( *bytes );
    else if( auto* const floats = ebs_as<eim_FloatImage>( &imageA ) )
        workA( *floats );
    else
        ert_raiseError( "eim_ToneDownBckSpp::%s: image type \"%s\" not supported", signatureA,
                        ebs_names( imageA.type() ).name( imageA.type() ) );
}

template<class Pixel>
static void tone( Pixel& pixelA, double averageA, double weightA )
{
    // Weight 1 keeps the pixel and 0 gives the average. Weights between them cannot leave the
    // range of the two values, and for bytes the fraction is cut off.
    pixelA = Pixel( ( 1 - weightA ) * averageA + weightA * pixelA );
}

// The mean of some pixels; that of the whole image if there are none.
struct Mean
{
    void add( double valueA )
    {
        sum += valueA;
        ++count;
    }
    template<class Image>
    double of( const Image& imageA ) const
    {
        if( count )
            return sum / count;
        // An empty image would divide by 0 here; the callers return before that.
        Mean all;
        for( const auto pixel : imageA )
            all.add( pixel );
        return all.sum / all.count;
    }
    double sum = 0;
    int64 count = 0;
};

// Tones down what lies on or outside the border of a rectangle, step by step outwards.
template<class Image>
static void toneOutside( Image& imageA, const ets_IntRect& innerA, double averageA, double factorA )
{
    const int32 width = imageA.width(), height = imageA.height();
    const int64 left = innerA.vecMin.x, right = innerA.vecMax.x, top = innerA.vecMin.y, bottom = innerA.vecMax.y;
    // One more than the largest distance in the image, as distances start at 0. The sides are
    // int64 because the rectangle may lie far outside the image.
    const int64 steps = std::max( { left, width - 1 - right, top, height - 1 - bottom, int64( 0 ) } ) + 1;
    std::vector<double> weights( std::min<int64>( steps, 10000 ) ); // behind these they are 0 anyway
    double weight = 1;
    for( double& next : weights )
        next = weight *= factorA;
    for( int32 y = 0; y < height; ++y )
        for( int32 x = 0; x < width; ++x )
        {
            // The largest of the four signed distances: negative inside, 0 on the border, which
            // already fades by one factor. A pixel 2 columns and 3 rows outside counts as 3 away,
            // not as the diagonal.
            const int64 distance = std::max( { left - x, x - right, top - y, y - bottom } );
            if( distance >= 0 )
                tone( imageA.row( y )[x], averageA, weights[std::min<int64>( distance, weights.size() - 1 )] );
        }
}

void eim_ToneDownBckSpp::suppress( eim_Image& imageA, int32 widthA ) const
{
    const int32 width = imageA.width(), height = imageA.height();
    const int32 margin = std::min( { widthA, width / 2, height / 2 } );
    if( margin <= 0 )
        return;
    const int32 ring = ringDistance( margin );
    const auto work = [&]( auto& image )
    {
        Mean around;
        // The columns start one row lower so that the upper left corner is not counted twice. In a
        // 5 x 5 image with ring 2 both loops are empty, and the mean of the whole image is used.
        for( int32 x = ring; x < width - ring - 1; ++x )
        {
            around.add( image.row( ring )[x] );
            around.add( image.row( height - ring - 1 )[x] );
        }
        for( int32 y = ring + 1; y < height - ring - 2; ++y )
        {
            around.add( image.row( y )[ring] );
            around.add( image.row( y )[width - ring - 1] );
        }
        // The border of this rectangle is part of what fades, hence the - 1: margin 1 in a 5 x 5
        // image gives 0 to 4, so just the outermost pixels are toned.
        toneOutside( image, { margin - 1, margin - 1, width - margin, height - margin }, around.of( image ),
                     toneDecFactorE );
    };
    withPixels( imageA, "suppress( const eim_Image& srcImageA, int32 widthA, eim_Image& dstImageA )", work );
}

void eim_ToneDownBckSpp::suppress( eim_Image& imageA, const ets_IntRect& rectA, int32 widthA ) const
{
    const int32 margin = std::min( { widthA, rectA.width() / 2, rectA.height() / 2 } );
    if( margin <= 0 || !imageA.size() )
        return;
    const int32 distance = ringDistance( margin );
    const ets_IntRect ring( rectA.vecMin.x + distance, rectA.vecMin.y + distance, rectA.vecMax.x - distance,
                            rectA.vecMax.y - distance );
    // Fading starts on this rectangle, so it already reaches into rectA by the margin. The limit
    // of half a side keeps its corners from crossing.
    const ets_IntRect inner( rectA.vecMin.x + margin, rectA.vecMin.y + margin, rectA.vecMax.x - margin,
                             rectA.vecMax.y - margin );
    const auto work = [&]( auto& image )
    {
        const int32 lastX = image.width() - 1, lastY = image.height() - 1;
        // Only the parts of the ring within the image count; a row or column outside it adds
        // nothing.
        const auto meanAlong = [&]( const ets_IntRect& ringA )
        {
            Mean mean;
            for( const int32 y : { ringA.vecMin.y, ringA.vecMax.y } )
                for( int32 x = std::max( ringA.vecMin.x, 0 );
                     y >= 0 && y <= lastY && x <= std::min( ringA.vecMax.x, lastX ); ++x )
                    mean.add( image.row( y )[x] );
            for( const int32 x : { ringA.vecMin.x, ringA.vecMax.x } )
                for( int32 y = std::max( ringA.vecMin.y, 0 );
                     x >= 0 && x <= lastX && y <= std::min( ringA.vecMax.y, lastY ); ++y )
                    mean.add( image.row( y )[x] );
            return mean;
        };
        Mean around = meanAlong( ring );
        // The ring misses the image altogether, so the image's own border gives the grey level.
        if( !around.count )
            around = meanAlong( { 0, 0, lastX, lastY } );
        toneOutside( image, inner, around.of( image ), toneDecFactorE );
    };
    withPixels( imageA, "suppress( const eim_Image&, const ets_IntRect&, int32, eim_Image& )", work );
}

// The corners in the order in which the normals of the edges point outwards, each once.
static std::vector<ets_Double2DVec> outwardCorners( const ets_IntPolygon& polygonA )
{
    std::vector<ets_Double2DVec> corners;
    for( const ets_Int2DVec& corner : polygonA )
        corners.emplace_back( corner );
    // Twice the signed area. The square (10,10), (20,10), (20,20), (10,20) gives +200 and is
    // reversed; its edge from (10,20) to (20,20) then has the normal (0,1), which points out of
    // it.
    double area = 0;
    for( size_t i = 0; i < corners.size(); ++i )
    {
        const ets_Double2DVec& next = corners[( i + 1 ) % corners.size()];
        area += corners[i].x * next.y - corners[i].y * next.x;
    }
    if( area >= 0 )
        std::reverse( corners.begin(), corners.end() );
    return corners;
}

// A border of the polygon. The distance from it grows outwards.
struct Edge
{
    // The normal is the edge turned by a right angle. The offset makes the distance 0 on the line
    // through the edge, which goes on beyond the two ends.
    Edge( const ets_Double2DVec& fromA, const ets_Double2DVec& toA ) : normal( fromA.y - toA.y, toA.x - fromA.x )
    {
        isPoint = normal.normalize() == 0;
        offset = -normal.dot( fromA );
    }
    double distance( double xA, double yA ) const { return normal.x * xA + normal.y * yA + offset; }

    ets_Double2DVec normal;
    double offset;
    bool isPoint;
};

void eim_ToneDownBckSpp::suppress( eim_Image& imageA, const ets_IntPolygon& polygonA ) const
{
    if( !imageA.size() || !polygonA.size() )
        return;
    const std::vector<ets_Double2DVec> corners = outwardCorners( polygonA );
    std::vector<Edge> edges;
    // Edge i ends at corner i; the first one closes the polygon from the last corner.
    for( size_t i = 0; i < corners.size(); ++i )
        edges.emplace_back( corners[i ? i - 1 : corners.size() - 1], corners[i] );

    const auto average = [&]( const auto& image )
    {
        const ets_IntRect rect = image.rect();
        Mean mean;
        for( size_t i = 0; i < corners.size(); ++i )
        {
            ets_Double2DVec at = corners[i];
            if( pixelAvgTypeE == PixelAvgBackground )
            {
                // A copy of the normal is scaled, so the edge keeps its unit length. The clamping
                // brings points beyond the image back to its border.
                at += ets_Double2DVec( edges[i].normal ) *= toneDownLength();
                at = { std::clamp( at.x, 0.0, image.width() - 1.0 ), std::clamp( at.y, 0.0, image.height() - 1.0 ) };
            }
            const ets_Int2DVec pixel( at );
            if( rect.inside( pixel.x, pixel.y ) )
                mean.add( image.row( pixel.y )[pixel.x] );
        }
        // The grey level is 0 when no sample lies in the image.
        return mean.count ? mean.sum / mean.count : 0;
    };

    // The border that a pixel outside belongs to is the one that it is farthest from. It changes seldom along a row,
    // and the weight changes by the same factor from pixel to pixel until then.
    edges.erase( std::remove_if( edges.begin(), edges.end(), []( const Edge& edge ) { return edge.isPoint; } ),
                 edges.end() );
    ets_FloatPolygon region;
    region.import( polygonA );
    const auto work = [&]( auto& image )
    {
        const double gray = average( image );
        // Fewer than three edges enclose no area, and the image then stays as it is.
        for( int32 y = 0; edges.size() > 2 && y < image.height(); ++y )
        {
            // Where the polygon is concave, a pixel inside can lie in front of the line through
            // some edge. The distance alone would fade it.
            std::vector<bool> isInside( image.width() ); // also behind corners that point inwards
            for( const auto& columns : region.columnsInside( y, 0, image.width() ) )
                std::fill( isInside.begin() + columns.first, isInside.begin() + columns.second, true );
            const Edge* last = nullptr;
            double weight = 0, step = 0;
            for( int32 x = 0; x < image.width(); ++x )
            {
                const Edge* farthest = &edges[0];
                double distance = farthest->distance( x, y );
                for( const Edge& edge : edges )
                    if( const double other = edge.distance( x, y ); other > distance )
                    {
                        farthest = &edge;
                        distance = other;
                    }
                // The weight is not carried on across skipped pixels, so the next one outside must
                // compute it afresh.
                if( distance <= 0 || isInside[x] )
                {
                    last = nullptr;
                    continue;
                }
                // One column further the distance grows by normal.x. With factor 0.5 and a right
                // border at x = 20, pixel 21 gets 0.5 and the step 0.5, then 22 gets 0.25. Towards
                // a left border the step is 2.
                weight = farthest == last ? weight * step : std::pow( toneDecFactorE, distance );
                if( farthest != last )
                    step = std::pow( toneDecFactorE, farthest->normal.x );
                last = farthest;
                // Rounding in the repeated products could lift a weight near the border above 1.
                tone( image.row( y )[x], gray, std::min( weight, 1.0 ) );
            }
        }
    };
    withPixels( imageA, "suppress( const eim_Image& srcImageA, const ets_IntPolygon& polygonA, eim_Image& dstImageA )",
                work );
}
