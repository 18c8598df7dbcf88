/*
 * Filters a float image with two one-dimensional kernels, which arrive through fields(). process()
 * sends the input through convolveRows() into the cached rowsE and from there through
 * convolveColumns() into the output. Both passes clear their target first and then add one
 * weighted, shifted run of pixels per kernel element.
 */
#include "eim_Sep2DConvolution.h"

#include "ebs_Fields.h"

bool eim_Sep2DConvolution::operator==( const ebs_Object& ) const
{
    ert_raiseNotImplementedError( "eim_Sep2DConvolution::operator==( const ebs_Object& objectA ) const\n" );
}

void eim_Sep2DConvolution::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "x kernel = ", xKernelE );
    f( "y kernel = ", yKernelE );
}

void eim_Sep2DConvolution::free()
{
    xKernelE.free();
    yKernelE.free();
    rowsE.clear();
}

bool eim_Sep2DConvolution::isSupported( const ebs_ClassId& inClassIdA, const ebs_ClassId& outClassIdA ) const
{
    return inClassIdA.isKindOf( eim_FloatImage::record() ) && outClassIdA.isKindOf( eim_FloatImage::record() );
}

// Adds the weighted values to the sums, tap after tap, so that each sum is formed in the order of the kernel.
static void addWeighted( const float* valuesA, float weightA, int32 countA, float* sumsA )
{
    for( int32 i = 0; i < countA; ++i )
        sumsA[i] += weightA * valuesA[i];
}

static void convolveRows( const eim_FloatImage& inA, const ets_FloatVec& kernelA, eim_FloatImage& outA )
{
    const int32 width = inA.width(), center = kernelA.size() / 2;
    outA.size( width, inA.height() );
    outA.fill( 0 );
    // A kernel longer than the row ends the loop at once and leaves the zeros; otherwise each run
    // below has at least one pixel.
    for( int32 y = 0; kernelA.size() <= width && y < inA.height(); ++y )
        for( int32 i = 0; i < kernelA.size(); ++i )
        {
            // Element i weighs the pixel at distance i - center, without mirroring the kernel.
            // With width 4 and 3 elements, i = 2 gives shift 1, first 0 and end 3: columns 0 to 2
            // receive columns 1 to 3.
            const int32 shift = i - center, first = std::max( -shift, 0 ), end = std::min( width - shift, width );
            addWeighted( inA.row( y ) + first + shift, kernelA[i], end - first, outA.row( y ) + first );
        }
}

static void convolveColumns( const eim_FloatImage& inA, const ets_FloatVec& kernelA, eim_FloatImage& outA )
{
    const int32 height = inA.height(), center = kernelA.size() / 2;
    outA.size( inA.width(), height );
    outA.fill( 0 );
    // The bounds of i keep y + i - center within the image: for 3 elements, row 0 starts at i = 1.
    for( int32 y = 0; kernelA.size() <= height && y < height; ++y )
        for( int32 i = std::max( center - y, 0 ); i < std::min( kernelA.size(), height - y + center ); ++i )
            addWeighted( inA.row( y + i - center ), kernelA[i], inA.width(), outA.row( y ) );
}

void eim_Sep2DConvolution::process( const eim_Image& inImageA, eim_Image& outImageA ) const
{
    const char* const signature =
        "void eim_Sep2DConvolution::process( const eim_Image& inImageA, eim_Image& outImageA ) const";
    const auto* const in = ebs_as<eim_FloatImage>( &inImageA );
    auto* const out = ebs_as<eim_FloatImage>( &outImageA );
    if( !in )
        ert_raiseError( "%s:inImageA (%s) must be eim_FloatImage\n", signature, inImageA.classId().name() );
    if( !out )
        ert_raiseError( "%s:outImageA (%s) must be eim_FloatImage\n", signature, outImageA.classId().name() );
    // The input is fully read before the output is resized, so both may be the same image.
    convolveRows( *in, xKernelE, *rowsE );
    convolveColumns( *rowsE, yKernelE, *out );
}
