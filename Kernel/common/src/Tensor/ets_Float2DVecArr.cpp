/*
 * Stores, reads and converts the arrays of vectors and matrices. Reading index arrays first looks
 * for an old title and then takes either the bare elements or the regular object form. Conversions
 * share one helper that resizes the target and fills it element by element.
 */
#include "ets_Float2DVecArr.h"

#include "ebs_Elements.h"

void ets_Float2DVecArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
void ets_Float3DVecArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
    f.line( "" );
}
void ets_Float3DMatArr::fields( ebs_Fields& f )
{
    f.list( *this );
}
void ets_Int2DVecArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
void ets_Int3DVecArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

// Old data have a title in place of the identity, or a zero in binary data.
static bool acceptOldTitle( esm_InStream& inA, const char* titleA )
{
    if( inA.isText() )
        return inA.accept( titleA );
    // Starts at 1, so that a zero has to come from the stream.
    int32 title = 1;
    inA.peekRaw( &title, sizeof title, 1 );
    // Only a zero is taken out of the stream; another value was merely peeked at and is left for
    // ebs_Object::read().
    if( title == 0 )
        inA.read( title );
    return title == 0;
}

esm_InStream& ets_Int2DVecArr::read( esm_InStream& inA )
{
    if( !acceptOldTitle( inA, "Int2DVec array" ) )
        return ebs_Object::read( inA );
    ebs_Fields f( inA );
    fields( f );
    return inA;
}
esm_InStream& ets_Int3DVecArr::read( esm_InStream& inA )
{
    if( !acceptOldTitle( inA, "Int3DVec array" ) )
        return ebs_Object::read( inA );
    ebs_Fields f( inA );
    fields( f );
    return inA;
}

template<class Target, class Source, class Convert>
static void convertEach( Target& targetA, const Source& sourceA, const Convert& convertA )
{
    // std::transform() writes through begin() and adds no elements, so the size has to be set
    // first.
    targetA.size( sourceA.size() );
    std::transform( sourceA.begin(), sourceA.end(), targetA.begin(), convertA );
}

void ets_Float2DVecArr::import( const ets_Int2DVecArr& arrA )
{
    convertEach( *this, arrA, []( const ets_Int2DVec& vecA ) { return ets_Float2DVec( vecA ); } );
}
void ets_Float2DVecArr::import( const ets_Float3DVecArr& arrA )
{
    convertEach( *this, arrA, ets_xy );
}
void ets_Int2DVecArr::import( const ets_Float2DVecArr& arrA )
{
    // Uses the truncating constructor, so -2.7 becomes -2.
    convertEach( *this, arrA, []( const ets_Float2DVec& vecA ) { return ets_Int2DVec( vecA ); } );
}
bool ets_Float2DVecArr::convert( const ebs_Object& objectA )
{
    return ebs_import<ets_Int2DVecArr, ets_Float3DVecArr>( *this, objectA );
}

bool ets_Float2DVecArr::operator==( const ets_Float2DVecArr& arrA ) const
{
    // With both ends given, arrays of different lengths are unequal; points are compared by their
    // own tolerant ==.
    return std::equal( begin(), end(), arrA.begin(), arrA.end() );
}
