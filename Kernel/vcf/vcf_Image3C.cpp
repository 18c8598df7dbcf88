#include "vcf_Image3C.h"

#include "ebs_Fields.h"
#include "eim_RGBByteImage.h"
#include "eim_Scaling.h"
#include "eim_SegmLCByteImage.h"

void vcf_Image3C::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =  ", width );
    f( "height = ", height );
    f( "data =   ", data );
    f( "color format = ", colorFormat );
    f.check( width >= 0 && height >= 0 && 3 * int64( width ) * height == data.size(), "each pixel has three bytes" );
}

void vcf_Image3C::free()
{
    data.clear();
    width = height = 0;
}

void vcf_Image3C::size( int64 widthA, int64 heightA )
{
    const int32 bytes = data.checkedSize( 3 * widthA * heightA );
    width = data.checkedSize( widthA );
    height = data.checkedSize( heightA );
    data.size( bytes );
}

bool vcf_Image3C::convert( const ebs_Object& objectA )
{
    const char* const signature = "ebs_Object& vcf_Image3C::operator=( const ebs_Object& objectA )";
    if( const auto* const colors = ebs_as<eim_RGBByteImage>( &objectA ) )
    {
        size( colors->width(), colors->height() );
        uint8* out = data.data();
        for( const ebs_RGBByte& pixel : *colors )
            for( const uint8 value : { pixel.r, pixel.g, pixel.b } )
                *out++ = value;
        return true;
    }
    const auto* const image = ebs_as<eim_SegmLCByteImage>( &objectA );
    if( !image )
        ert_raiseError( "%s:\ncannot convert class '%s&' into '%s&'", signature, objectA.classId().name(),
                        record().name() );
    if( image->log2SizeRatio() != 0 )
        ert_raiseError( "%s:\neim_SegmLCByteImage::log2SizeRatio != 0", signature );
    size( image->width(), image->height() );
    uint8* out = data.data();
    for( int32 y = 0; y < height; ++y )
        for( int32 x = 0; x < width; ++x )
        {
            const ebs_UVByte& color = image->uvAt( x, y );
            for( const uint8 value : { image->yPlane()->row( y )[x], color.u, color.v } )
                *out++ = value;
        }
    return true;
}

// A part of a picture whose planes are of one size.
struct Part
{
    const uint8* grey( int32 yA ) const { return image.yPlane()->row( rect.vecMin.y + yA ) + rect.vecMin.x; }
    const ebs_UVByte* color( int32 yA ) const { return image.uvPlane()->row( rect.vecMin.y + yA ) + rect.vecMin.x; }

    const eim_SegmLCByteImage& image;
    ets_IntRect rect;
};

// Where a picture goes within another one.
struct Place
{
    uint8* row( int32 yA ) const { return first + yA * stride; }

    uint8* first;
    int64 stride;
    int32 width;
    int32 height;
};

// In steps of up to a pixel, which are numbers of 16 bits behind the point, as the positions. Pixels are wide as the
// steps: the first one shows what lies around half a step.
static void interpolate( const Part& partA, int64 stepA, const Place& placeA, ebs_IntArr& bufferA )
{
    const int32 width = partA.rect.width(), last = partA.rect.height() - 1;
    bufferA.size( 3 * ( width + 2 ) ); // a row between two, whose first and last pixels repeat
    const int64 start = ( stepA - 65536 ) >> 1;
    int64 yPos = start;
    for( int32 y = 0; y < placeA.height; ++y, yPos += stepA )
    {
        const int32 upper = int32( std::clamp<int64>( yPos >> 16, 0, last ) ), lower = std::min( upper + 1, last );
        const int32 fraction = yPos < 0 ? 0 : int32( ( ( yPos & 0xFFFF ) + 128 ) >> 8 );
        const uint8 *const grey = partA.grey( upper ), *const lowerGrey = partA.grey( lower );
        const ebs_UVByte *const color = partA.color( upper ), *const lowerColor = partA.color( lower );
        const auto between = [=]( int32 upperA, int32 lowerA )
        { return ( 256 - fraction ) * upperA + fraction * lowerA; };
        int32* const row = bufferA.data();
        for( int32 x = 0; x < width; ++x )
        {
            row[3 * x + 3] = between( grey[x], lowerGrey[x] );
            row[3 * x + 4] = between( color[x].u, lowerColor[x].u );
            row[3 * x + 5] = between( color[x].v, lowerColor[x].v );
        }
        std::copy_n( row + 3, 3, row );
        std::copy_n( row + 3 * width, 3, row + 3 * width + 3 );

        uint8* out = placeA.row( y );
        int64 xPos = start + 65536;
        for( int32 x = 0; x < placeA.width; ++x, xPos += stepA )
        {
            const int32* const left = row + 3 * std::min<int64>( xPos >> 16, width );
            const int32 share = int32( ( ( xPos & 0xFFFF ) + 128 ) >> 8 );
            for( int32 channel = 0; channel < 3; ++channel )
                *out++ = uint8( ( left[channel] * ( 256 - share ) + left[channel + 3] * share + 32768 ) >> 16 );
        }
    }
}

// The sums of a row's pixels over each step, in 1 / 256. A pixel between two steps is split.
static void sumRow( const Part& partA, int32 yA, int64 stepA, int32 widthA, int32* sumsA )
{
    const uint8* const grey = partA.grey( yA );
    const ebs_UVByte* const color = partA.color( yA );
    int32 carry[3] = {}, column = 0;
    int64 end = 0;
    for( int32 x = 0; x < widthA; ++x )
    {
        end += stepA;
        const int32 last = int32( std::min<int64>( end >> 16, partA.rect.width() - 1 ) );
        int32 sums[3] = {};
        for( ; column < last; ++column )
        {
            sums[0] += grey[column];
            sums[1] += color[column].u;
            sums[2] += color[column].v;
        }
        const int32 share = int32( ( last * 65536ll - end + 128 ) >> 8 ); // of the last pixel, below 0
        const int32 split[3] = { share * grey[last], share * color[last].u, share * color[last].v };
        for( int32 channel = 0; channel < 3; ++channel )
        {
            *sumsA++ = 256 * sums[channel] + carry[channel] - split[channel];
            carry[channel] = split[channel];
        }
    }
}

// In larger steps: the means of what they pass over.
static void average( const Part& partA, int64 stepA, const Place& placeA, int32 normA, ebs_IntArr& bufferA )
{
    const int32 count = 3 * placeA.width;
    bufferA.size( 3 * count );
    int32 *const row = bufferA.data(), *const sums = row + count, *const carry = sums + count;
    std::fill_n( carry, count, 0 );
    int64 end = 0;
    int32 next = 0;
    for( int32 y = 0; y < placeA.height; ++y )
    {
        end += stepA;
        const int32 last = int32( std::min<int64>( end >> 16, partA.rect.height() - 1 ) );
        std::copy_n( carry, count, sums );
        for( ; next <= last; ++next )
        {
            sumRow( partA, next, stepA, placeA.width, row );
            for( int32 i = 0; next < last && i < count; ++i )
                sums[i] += row[i];
        }
        --next; // the last row is split, too
        const int64 share = ( last * 65536ll - end + 128 ) >> 8;
        uint8* const out = placeA.row( y );
        for( int32 i = 0; i < count; ++i )
        {
            carry[i] = int32( ( share * row[i] + 128 ) >> 8 );
            const int64 mean = ( int64( normA ) * ( sums[i] - carry[i] ) + ( 1 << 23 ) ) >> 24;
            out[i] = uint8( std::min<int64>( mean, 255 ) );
        }
    }
}

ets_Float3DVec vcf_Image3C::create( const eim_Image& sourceA, int32 levelA, int32 xA, int32 yA,
                                    const ets_IntRect& targetA, float scaleA, int32 colorFormatA, float softeningA,
                                    ebs_IntArr& bufferA )
{
    const char* const signature = "void vcf_Image3C::create( .... )";
    if( colorFormatA != vcf_YUV0 )
        ert_raiseError( "%s:\nunhandled color format", signature );
    const auto* const source = ebs_as<eim_SegmLCByteImage>( &sourceA );
    if( !source || source->log2SizeRatio() != 0 )
        ert_raiseError( "%s:\nunhandled image format", signature );
    colorFormat = 3; // the bytes are Y, U and V

    const ets_IntRect target( ( targetA.vecMin.x - xA ) >> levelA, ( targetA.vecMin.y - yA ) >> levelA,
                              ( targetA.vecMax.x - xA ) >> levelA, ( targetA.vecMax.y - yA ) >> levelA );
    const ets_IntRect shown = target.intersect( source->rect() );
    const float step = std::ldexp( scaleA, -levelA ), inverse = 1 / step;
    const auto rounded = [=]( int32 pixelsA ) { return ebs_round( inverse * float( pixelsA ) ); };
    const auto corner = [&]( int32 firstA, int32 borderA, int32 targetMinA ) {
        return float( firstA ) +
               ( borderA >= 1 ? -float( borderA ) * scaleA : std::ldexp( float( targetMinA ), levelA ) );
    };
    if( shown.isEmpty() )
    {
        size( rounded( target.width() ), rounded( target.height() ) );
        data.fill( 128 );
        return { corner( xA, 0, target.vecMin.x ), corner( yA, 0, target.vecMin.y ), scaleA };
    }

    const int32 left = rounded( shown.vecMin.x - target.vecMin.x ), top = rounded( shown.vecMin.y - target.vecMin.y );
    const int32 right = rounded( target.vecMax.x - shown.vecMax.x );
    const int32 bottom = rounded( target.vecMax.y - shown.vecMax.y );
    const int32 innerWidth = ebs_toInt32( inverse * float( shown.width() ) );
    const int32 innerHeight = ebs_toInt32( inverse * float( shown.height() ) );
    size( int64( left ) + innerWidth + right, int64( top ) + innerHeight + bottom );
    data.fill( 128 );
    const Place place = { data.data() + 3 * ( int64( top ) * width + left ), 3 * int64( width ), innerWidth,
                          innerHeight };
    const int32 fixedStep = ebs_round( step * 65536 );
    if( step <= 1 )
        interpolate( { *source, shown }, fixedStep, place, bufferA );
    else
        average( { *source, shown }, fixedStep, place, ebs_round( 65536 / ( step * step ) ), bufferA );
    eim_softenBorder( data.data(), width, height, 3, { left, top, left + innerWidth, top + innerHeight }, softeningA );
    return { corner( xA, left, target.vecMin.x ), corner( yA, top, target.vecMin.y ), scaleA };
}

void vcf_Image3C::buildIntegrals( eim_IntImage& sumsA, eim_IntImage& squaresA ) const
{
    constexpr int32 corner = vcf_Patch::sumsPerCorner;
    const int32 stride = corner * ( width + 1 );
    for( eim_IntImage* const table : { &sumsA, &squaresA } )
    {
        table->size( stride, height + 1 );
        std::fill_n( table->begin(), stride, 0 );
    }
    const uint8* in = data.data();
    for( int32 y = 0; y < height; ++y )
    {
        int32 *sums = sumsA.row( y + 1 ), *squares = squaresA.row( y + 1 );
        int32 rowSums[corner] = {}, rowSquares[corner] = {};
        std::fill_n( sums, corner, 0 );
        std::fill_n( squares, corner, 0 );
        for( int32 x = 0; x < width; ++x, in += 3 )
        {
            sums += corner;
            squares += corner;
            const int32 pixel[corner] = { in[0], in[1], in[2], 0 };
            for( int32 channel = 0; channel < corner; ++channel )
            {
                rowSums[channel] += pixel[channel];
                rowSquares[channel] += pixel[channel] * pixel[channel];
                sums[channel] = sums[channel - stride] + rowSums[channel];
                squares[channel] = squares[channel - stride] + rowSquares[channel];
            }
        }
    }
}
