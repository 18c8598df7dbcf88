/*
 * Turns feature vectors into others: shifts, scales, cuts, multiplies out, averages, projects or
 * takes a spectrum, and combines such maps in a chain or side by side. In each class fields()
 * handles the stored settings and map() applies them without changing the object. Input and output
 * of map() may be one vector, as the chain passes it so; results are therefore finished before
 * outVecA is overwritten, or made by changing a copy in place. The size checks raise errors that
 * open with signatureOf().
 */
#include "vop_VectorMap.h"

#include "ebs_Fields.h"
#include "egc_FFT2D.h"
#include "eim_FloatImage.h"
#include "ets_CompactVec.h"
#include "ets_FloatMat.h"

#include <cmath>

static ebs_String signatureOf( const ets_VectorMap& mapA ) // of map(), for errors
{
    return ebs_String( "const ets_VectorMap& %s::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const",
                       mapA.classId().name() );
}

void vop_AddVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f( "vec = ", vecE );
}

void vop_AddVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    outVecA += vecE;
}

void vop_ScaleVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f( "factor = ", factorE );
}

void vop_ScaleVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    outVecA *= factorE;
}

void vop_L2NormVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
}

void vop_L2NormVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    // Summed in double, as the square of a very large or tiny float would leave the range of
    // float.
    double squares = 0;
    for( const float value : outVecA )
        squares += double( value ) * value;
    const double norm = std::sqrt( squares );
    // Keeps a zero vector from a division by zero. At this limit 1 / norm is about 1e30, which a
    // float still holds.
    if( norm > 1e-30 )
        outVecA *= float( 1 / norm );
}

void vop_SubVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    f( "offs = ", offsE );
    f( "size = ", sizeE );
    f.check( offsE >= 0 && sizeE >= -1, "the range must not begin or end before the vector" );
}

void vop_SubVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // With three elements, offs 3 leaves size 0 and an empty result; offs 4 is also cut to size 0
    // but fails the check below, as 4 + 0 > 3.
    const int32 size = sizeE == -1 ? std::max( inVecA.size() - offsE, 0 ) : sizeE;
    if( int64( offsE ) + size > inVecA.size() )
        ert_raiseError( "%s:\noffs(%i) + size(%i) > inVecA.size()(%i)", signatureOf( *this ).text(), offsE, size,
                        inVecA.size() );
    outVecA = inVecA.subVec( size, offsE );
}

// Appends a product, and then those of it and up to so many elements from the first on.
static void appendProducts( float productA, const ets_FloatVec& inVecA, int32 firstA, int32 factorsA,
                            ets_FloatVec& outVecA )
{
    outVecA.append( productA );
    // Goes on from i itself, so that squares occur, and never back, so that ab does not come again
    // as ba. For ( 2, 3 ) and two factors the order is 1, 2, 4, 6, 3, 9.
    for( int32 i = firstA; factorsA && i < inVecA.size(); ++i )
        appendProducts( productA * inVecA[i], inVecA, i, factorsA - 1, outVecA );
}

static void products( const ets_FloatVec& inVecA, int32 factorsA, ets_FloatVec& outVecA )
{
    const ets_FloatVec in = inVecA; // it may be the same vector
    outVecA.size( 0 );
    appendProducts( 1, in, 0, factorsA, outVecA );
}

void vop_SquVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
}

void vop_SquVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // n elements give ( n + 1 ) * ( n + 2 ) / 2 products, thus 6 for 2 elements.
    products( inVecA, 2, outVecA );
}

void vop_CubVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
}

void vop_CubVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    products( inVecA, 3, outVecA );
}

void vop_PairAvgVecMap::fields( ebs_Fields& f )
{
    const int32 version = f.version( classId(), 101 );
    f( "offs = ", offsE );
    // Version 1.00 has no such field; phsAvgE then keeps its value.
    if( version > 100 )
        f( "phs avg = ", phsAvgE );
    f.check( offsE >= -1, "the distance of a pair must not be negative" );
}

// Angles that are closer across the cut at pi are averaged there.
float vop_PairAvgVecMap::average( float aA, float bA ) const
{
    const float pi = 3.1415927f, mean = ( aA + bA ) * 0.5f;
    // 3 and -2 are 5 apart, more than pi, so their mean 0.5 is moved by pi to -2.64, the middle of
    // the short way round.
    if( !phsAvgE || std::abs( double( aA ) - bA ) <= M_PI )
        return mean;
    return mean < 0 ? mean + pi : mean - pi;
}

void vop_PairAvgVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    if( offsE == 0 )
        ert_raiseError( "%s:\noffsE == 0", signatureOf( *this ).text() );
    const int32 half = inVecA.size() / 2;
    const int32 distance = offsE == -1 ? half : offsE;
    // A distance beyond half leaves fewer pairs: 8 elements at 6 give 2. Beyond the whole vector
    // count is negative and the result empty.
    const int32 count = distance > half ? inVecA.size() - distance : half;
    ets_FloatVec averages;
    for( int32 i = 0; i < count; ++i )
    {
        // At distance 2, i = 0, 1, 2, 3 give first = 0, 1, 4, 5 with the partners 2, 3, 6, 7. If
        // half is 0 and serves as the distance, count is 0 too and nothing is divided.
        const int64 first = int64( i / distance ) * distance + i; // blocks of first elements and their partners
        if( first + distance >= inVecA.size() )
            ert_raiseError( "%s:\n%i elements are no pairs at a distance of %i", signatureOf( *this ).text(),
                            inVecA.size(), distance );
        averages.append( average( inVecA[int32( first )], inVecA[int32( first ) + distance] ) );
    }
    outVecA = averages;
}

void vop_PrjVecMap::fields( ebs_Fields& f )
{
    const int32 version = f.version( classId(), 101 );
    f( "sub space =      ", subSpaceE );
    f( "into sub space = ", intoSubSpaceE );
    f( "adj vec =        ", adjVecE );
    if( version > 100 )
        return;
    int32 dimension = -1;
    // Version 1.00 ends with this field, so it has to be read even though only -1 is accepted.
    f( "sub space dim = ", dimension );
    if( dimension != -1 )
        ert_raiseError( "esm_InStream& %s::read( esm_InStream& inA ):subSpaceDim != -1 no longer supported",
                        classId().name() );
}

void vop_PrjVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    const auto* const dense = subSpaceE.as<ets_FloatMat>();
    const auto* const compact = subSpaceE.as<ets_CompactMat>();
    if( !dense && !compact )
        ert_raiseError( "%s:\ninvalid sub-space object '%s'", signatureOf( *this ).text(),
                        subSpaceE ? subSpaceE.get()->classId().name() : "ebs_NoClass" );
    const int32 width = dense ? dense->width() : compact->width(), height = dense ? dense->height() : compact->height();
    // A matrix without rows fits any vector, as there are no axes to project on.
    if( height && width != inVecA.size() )
        ert_raiseError( "%s:\na vector of %i elements does not fit a space of %i", signatureOf( *this ).text(),
                        inVecA.size(), width );
    ets_FloatMat unpacked;
    if( compact )
        unpacked.import( *compact ); // not before its width is known to be sound
    const ets_FloatMat& axes = dense ? *dense : unpacked;

    // Worked out before outVecA changes, as that may be inVecA.
    const ets_FloatVec places = ets_floatMatVecProduct( axes, inVecA );
    if( intoSubSpaceE )
        outVecA = places;
    else
    {
        outVecA = inVecA;
        // Takes away the share along each axis, which needs orthonormal rows: ( 2, 5 ) less 2 * (
        // 1, 0 ) is ( 0, 5 ).
        for( int32 i = 0; i < axes.height(); ++i )
            outVecA -= ets_floatVecScaled( axes[i], places[i] );
    }
    outVecA += adjVecE;
}

void vop_Fd2AbsVecMap::fields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    // The field is optional, so an earlier width must not survive the reading of a text without
    // it.
    if( f.reading() )
        widthE = -1;
    if( f.reading() || !f.text() || widthE != -1 )
        f.optional( "width = ", widthE );
    f( "f min = ", fMinE );
    f( "f max = ", fMaxE );
}

void vop_Fd2AbsVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // 1024 elements give 32; 3 give 2 and are refused, as 2 * 2 is not 3.
    const int32 width = widthE == -1 ? int32( std::lrint( std::sqrt( double( inVecA.size() ) ) ) ) : widthE;
    if( width < 1 || int64( width ) * width != inVecA.size() )
        ert_raiseError( "%s:\n%i elements are no square picture of width %i", signatureOf( *this ).text(),
                        inVecA.size(), width );
    eim_FloatImage image;
    image.size( width, width );
    std::copy( inVecA.begin(), inVecA.end(), image.begin() );
    // The transform takes the picture as periodic, so jumps between opposite borders would show up
    // as frequencies.
    egc_softWindow( image );
    egc_FFT2D().forward( image, image );
    outVecA.size( 0 );
    egc_appendRing( image, fMinE, fMaxE, outVecA );
    outVecA.normalize();
}

void vop_VecMapArr::mapFields( ebs_Fields& f )
{
    f.version( classId(), 100 );
    // A text may hold the bare members up to end_of_list instead of the named array; what comes
    // next decides.
    if( !f.reading() || !f.text() || f.in().isNext( "vec map arr" ) )
        f( "vec map arr = ", vecMapArrE );
    else
    {
        vecMapArrE.size( 0 );
        ebs_readRefs( f.in(), vecMapArrE, "end_of_list" );
    }
}

void vop_VecMapArrChnVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    // Each map reads and writes the same vector: ( 2, 5 ) doubled is ( 4, 10 ), and its first
    // element ( 4 ). Without members the vector stays as it is.
    for( const ebs_ObjectRef& ref : vecMapArrE )
        ref.object<ets_VectorMap>().map( outVecA, outVecA );
}

void vop_VecMapPrlArrVecMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // Each member must see the untouched inVecA, so nothing goes to outVecA before the end.
    ets_FloatVec all;
    for( const ebs_ObjectRef& ref : vecMapArrE )
        for( const float value : ref.object<ets_VectorMap>().map( inVecA ) )
            all.append( value );
    outVecA = all;
}
