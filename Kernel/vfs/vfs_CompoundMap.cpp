/*
 * Builds vector maps out of other maps. vfs_SplitMap and vfs_LocalMapArr map ranges of the input
 * and append the parts, vfs_BiMap blends two maps by a weight that it computes from the input, and
 * vfs_KernelMap weighs its maps by how the input relates to prototypes. fields() checks what can
 * be known without an input, and map() checks the rest. The output is replaced only after the
 * input was read for the last time, so both may be the same vector.
 */
#include "vfs_CompoundMap.h"

#include "ebs_Fields.h"
#include "ets_ScalarMap.h"

#include <numeric>

// Appends what a map, if there is one, makes of a range of the vector.
static void appendMapped( const ebs_ObjectRef& mapA, const ets_FloatVec& inVecA, int32 offsA, int32 sizeA,
                          ets_FloatVec& outVecA )
{
    // Without a map the range adds nothing, which makes the output shorter.
    if( !mapA )
        return;
    ets_FloatVec range, mapped;
    range.borrow( inVecA.data() + offsA, sizeA );
    mapA.object<ets_VectorMap>().map( range, mapped );
    outVecA.append( mapped );
}

static ets_FloatVec emptyVec( int32 roomA )
{
    ets_FloatVec vec;
    // Grows to the length of the last result and goes back to 0, so that the appends begin at the
    // front and may find their room already taken.
    vec.size( roomA );
    vec.size( 0 );
    return vec;
}

void vfs_SplitMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "offs 1 = ", offs1E );
    f( "size 1 = ", size1E );
    f( "offs 2 = ", offs2E );
    f( "size 2 = ", size2E );
    f( "map 1 = ", map1E );
    f( "map 2 = ", map2E );
    // Only the lower bounds can be checked here; map() compares the ends with the vector. Ranges
    // may overlap or leave gaps.
    f.check( std::min( { offs1E, size1E, offs2E, size2E } ) >= 0, "a range begins and ends within the vector" );
}

void vfs_SplitMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    // Added as int64, since an offset and a size of 2000000000 each would overflow int32. Elements
    // behind both ranges are allowed and ignored.
    if( std::max( int64( offs1E ) + size1E, int64( offs2E ) + size2E ) > inVecA.size() )
        ert_raiseError( "const ets_VectorMap& vfs_SplitMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const:\ninput vector size too small" );
    ets_FloatVec result = emptyVec( *outSizeE );
    appendMapped( map1E, inVecA, offs1E, size1E, result );
    appendMapped( map2E, inVecA, offs2E, size2E, result );
    *outSizeE = result.size();
    outVecA.swap( result );
}

void vfs_LocalMapArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "size arr = ", sizeArrE );
    f( "map arr =  ", mapArrE );
    f.check( sizeArrE.countLess( 0 ) == 0 && sizeArrE.size() == mapArrE.size(),
             "each map needs the size of its range" );
}

void vfs_LocalMapArr::free()
{
    sizeArrE.free();
    mapArrE.free();
}

void vfs_LocalMapArr::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    const int64 sum = std::accumulate( sizeArrE.begin(), sizeArrE.end(), int64( 0 ) );
    // The ranges must cover the input exactly: sizes of 3 and 5 need 8 elements. This also keeps
    // offs below within int32.
    if( sum != inVecA.size() )
        ert_raiseError( "%s:\n input vector size (%i) differs from local size sum (%lli)",
                        "const ets_VectorMap& vfs_LocalMapArr::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA "
                        ") const",
                        inVecA.size(), sum );
    ets_FloatVec result = emptyVec( *outSizeE );
    int32 offs = 0;
    for( int32 i = 0; i < sizeArrE.size(); ++i )
    {
        // A missing map adds nothing, but its range still counts for the offset of the next one.
        appendMapped( mapArrE[i], inVecA, offs, sizeArrE[i], result );
        offs += sizeArrE[i];
    }
    *outSizeE = result.size();
    outVecA.swap( result );
}

// What a map makes of the vector; the vector itself when there is none.
static ets_FloatVec premapped( const ebs_ObjectRef& mapA, const ets_FloatVec& inVecA )
{
    return mapA ? mapA.object<ets_VectorMap>().map( inVecA ) : inVecA;
}

void vfs_BiMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "scalar map = ", scalarMapE );
    f( "map Q =      ", mapQE );
    f( "map R =      ", mapRE );
    f( "weight pre map = ", weightPreMapE );
    f( "main pre map =   ", mainPreMapE );
}

void vfs_BiMap::free()
{
    scalarMapE.release();
    mapQE.release();
    mapRE.release();
}

void vfs_BiMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    const char* const signature =
        "const ets_VectorMap& vfs_BiMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const";
    const auto* const scalarMap = scalarMapE.as<ets_ScalarMap>();
    if( !scalarMap )
        ert_raiseError( "%s:\nMissing or incorrect scalar map", signature );
    const auto* const mapQ = mapQE.as<ets_VectorMap>();
    if( !mapQ )
        ert_raiseError( "%s:\nMissing or incorrect vector map 1", signature );
    const auto* const mapR = mapRE.as<ets_VectorMap>();
    if( !mapR )
        ert_raiseError( "%s:\nMissing or incorrect vector map 2", signature );

    // The weight is the share of map Q, and R gets the rest: with 0.25, an 8 from Q and a 4 from R
    // give 2 + 3 = 5. It is not clamped, so a scalar map that leaves 0 to 1 makes one share
    // negative.
    const float weight = scalarMap->map( premapped( weightPreMapE, inVecA ) );
    const ets_FloatVec main = premapped( mainPreMapE, inVecA );
    outVecA = ets_floatVecSum( ets_floatVecScaled( mapQ->map( main ), weight ),
                               ets_floatVecScaled( mapR->map( main ), 1 - weight ) );
}

void vfs_KernelMap::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "vec arr =    ", vecArrE );
    f( "kernel arr = ", kernelArrE );
    f( "map arr = ", mapArrE );
    f( "spheric = ", sphericE );
    f( "additive = ", additiveE );
    f( "main pre map =   ", mainPreMapE );
    f( "weight pre map = ", weightPreMapE );
    f( "fixed map =      ", fixedMapE );
    f( "fixed weight =   ", fixedWeightE );
    f( "bypass weight = ", bypassWeightE );
    // There may be more prototypes than maps, and the surplus is not used. Without maps no kernel
    // is needed, as only the fixed map and the bypass can add parts.
    f.check( mapArrE.size() == 0 || ( mapArrE.size() <= vecArrE.size() && kernelArrE.size() > 0 ),
             "each map needs a prototype and a kernel" );
    // weights() relies on this, as it compares the input with the length of the first prototype
    // only.
    for( const ets_FloatVec& prototype : std::as_const( vecArrE ) )
        f.check( prototype.size() == std::as_const( vecArrE )[0].size(), "the prototypes must be equally long" );
}

void vfs_KernelMap::free()
{
    vecArrE.free();
    kernelArrE.free();
    mapArrE.free();
}

ebs_FloatArr vfs_KernelMap::weights( const ets_FloatVec& inVecA ) const
{
    const ets_FloatVec vec = premapped( weightPreMapE, inVecA );
    ebs_FloatArr weights;
    weights.size( mapArrE.size() );
    // Without maps there may be no prototype to look at, so the length is then not checked.
    if( weights.size() && vec.size() != vecArrE[0].size() )
        ert_raiseError( "%s:\ninput vector size (%i) differs from that of the prototypes (%i)",
                        "const ets_VectorMap& vfs_KernelMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) "
                        "const",
                        vec.size(), vecArrE[0].size() );
    for( int32 i = 0; i < weights.size(); ++i )
    {
        // The last kernel serves all further maps: with two kernels and four maps, the kernels
        // used are 0, 1, 1, 1.
        const ebs_ObjectRef& kernel = kernelArrE[std::min( i, kernelArrE.size() - 1 )];
        weights[i] = kernel.object<ets_ScalarRelation>().relation( vec, vecArrE[i] );
    }
    return weights;
}

void vfs_KernelMap::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    const ebs_FloatArr weights = this->weights( inVecA );
    // The fixed weight counts only if there is a fixed map. Weights of 1 and 2 with a fixed weight
    // of 1 and no bypass sum to 4, so the shares are 0.25, 0.5 and 0.25.
    const double sum =
        std::accumulate( weights.begin(), weights.end(), 0.0 ) + ( fixedMapE ? fixedWeightE : 0 ) + bypassWeightE;
    // With a sum of 0 or less, the parts are multiplied by 0 instead of dividing by it.
    const float norm = sum > 0 ? float( 1 / sum ) : 0;

    const ets_FloatVec main = premapped( mainPreMapE, inVecA );
    ets_FloatVec result;
    const auto add = [&]( ets_FloatVec partA, float weightA )
    {
        partA *= norm * weightA;
        // Added up, parts of 4 elements leave 4; appended, three of them give 12, in the order of
        // the calls below: maps, fixed map, bypass.
        if( additiveE )
            result += partA;
        else
            result.append( partA );
    };
    const auto addMapped = [&]( const ebs_ObjectRef& mapA, float weightA )
    {
        ets_FloatVec part = mapA.object<ets_VectorMap>().map( main );
        // Normalized before it is weighted, so that the size of a map's output doesn't change its
        // share.
        if( sphericE )
            part.normalize();
        add( part, weightA );
    };
    for( int32 i = 0; i < mapArrE.size(); ++i )
        addMapped( mapArrE[i], weights[i] );
    if( fixedMapE )
        addMapped( fixedMapE, fixedWeightE );
    // The bypass hands on the vector after the main pre map, without normalizing it as a part.
    if( bypassWeightE > 0 )
        add( main, bypassWeightE );
    if( sphericE )
        result.normalize();
    outVecA.swap( result );
}
