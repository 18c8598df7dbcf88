#include "ebs_ObjectSet.h"

#include "ebs_Fields.h"
#include "ebs_IntArr.h"
#include "ebs_ObjectCopies.h"

bool ebs_ObjectSet::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<ebs_ObjectSet>( &objectA );
    if( !other || other->size() != size() )
        return false;
    for( int32 i = 0; i < size(); ++i )
        if( other->id( i ) != id( i ) )
            return false;
    return holdsEqual( other );
}

ebs_Object& ebs_ObjectSet::copy( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<ebs_ObjectSet>( &objectA );
    if( !other )
        ebs_refuse( record(), objectA, "copy" );
    ebs_ObjectSet copies;
    for( int32 i = 0; i < other->size(); ++i )
        copies.insert( i, other->id( i ) ).share( ebs_deepCopy( other->at( i ) ) );
    elementsE.swap( copies.elementsE );
    return *this;
}

void ebs_ObjectSet::share( const ebs_ObjectSet& otherA )
{
    ebs_ObjectSet shared;
    for( int32 i = 0; i < otherA.size(); ++i )
        shared.insert( i, otherA.id( i ) ).share( otherA.element( i ) );
    elementsE.swap( shared.elementsE );
}

int32 ebs_ObjectSet::place( int32 idA ) const
{
    int32 first = 0;
    for( int32 last = size(); first < last; )
    {
        const int32 middle = first + ( last - first ) / 2;
        if( id( middle ) < idA )
            first = middle + 1;
        else
            last = middle;
    }
    return first;
}

int32 ebs_ObjectSet::index( int32 idA ) const
{
    const int32 i = place( idA );
    return i < size() && id( i ) == idA ? i : size();
}

int32 ebs_ObjectSet::position( int32 idA ) const
{
    const int32 i = index( idA );
    if( i == size() )
        ert_raiseError( "const ebs_ObjectRef& ebs_ObjectSet::objectRef( int32 idA ) const: id '%i' is not contained",
                        idA );
    return i;
}

const ebs_ObjectRef& ebs_ObjectSet::objectRef( int32 idA ) const
{
    return elementsE[position( idA )].object;
}

ebs_ObjectRef& ebs_ObjectSet::objectRef( int32 idA )
{
    if( !contains( idA ) )
        ert_raiseError( "ebs_ObjectRef& ebs_ObjectSet::objectRef( int32 idA ): id '%i' is not contained", idA );
    return elementsE[index( idA )].object;
}

ebs_ObjectRef& ebs_ObjectSet::insert( int32 placeA, int32 idA )
{
    Element& element = elementsE.insert( placeA );
    element.id = idA;
    return element.object;
}

ebs_ObjectRef& ebs_ObjectSet::set( int32 idA )
{
    const int32 i = place( idA );
    return i < size() && id( i ) == idA ? elementsE[i].object : insert( i, idA );
}

ebs_Object& ebs_ObjectSet::set( int32 idA, const ebs_Object& objectA )
{
    ebs_ObjectRef& ref = set( idA );
    if( ref && ref.get()->isKindOf( objectA.classId() ) )
        return *ref.get() = objectA;
    return ref = objectA;
}

ebs_Object& ebs_ObjectSet::set( int32 idA, const ebs_ClassId& cidA )
{
    ebs_ObjectRef& ref = set( idA );
    return ref && ref.get()->isKindOf( cidA ) ? *ref.get() : ref.create( cidA );
}

int32 ebs_ObjectSet::addId( int32 idA )
{
    if( contains( idA ) )
        ert_raiseError( "int32 ebs_ObjectSet::addId( int32 idA ): id = %i is already in use", idA );
    const int32 i = place( idA );
    insert( i, idA );
    return i;
}

int32 ebs_ObjectSet::removeId( int32 idA )
{
    if( !contains( idA ) )
        return -1;
    const int32 i = index( idA );
    elementsE.remove( i );
    return i;
}

void ebs_ObjectSet::fields( ebs_Fields& f )
{
    if( f.reading() )
    {
        free();
        f.text() ? readText( f.in() ) : readBinary( f.in() );
        return;
    }
    if( !f.text() )
    {
        writeBinary( f.out() );
        return;
    }
    for( int32 i = 0; i < size(); ++i )
    {
        f( "id = ", elementsE[i].id );
        f.value( elementsE[i].object );
        f.out().write( "\n" );
    }
    f.line( "end_of_list" );
}

void ebs_ObjectSet::readText( esm_InStream& inA )
{
    const char* const end = inA.accept( "{" ) ? "}" : "end_of_list";
    while( !inA.accept( end ) && !inA.eof() )
    {
        int32 id;
        inA.expect( "id =" );
        inA.read( id );
        add( id ).read( inA );
    }
}

// The two older binary types tell no count behind the ids.
static bool tellsCount( esm_IOType ioTypeA )
{
    return ioTypeA != esm_IO_BINARY_V1 && ioTypeA != esm_IO_BINARY_V2;
}

void ebs_ObjectSet::writeBinary( esm_OutStream& outA ) const
{
    ebs_IntArr ids;
    ids.size( size() );
    for( int32 i = 0; i < size(); ++i )
        ids[i] = id( i );
    ids.write( outA );
    if( tellsCount( outA.ioType() ) )
        outA.write( size() );
    for( int32 i = 0; i < size(); ++i )
        elementsE[i].object.write( outA );
}

void ebs_ObjectSet::readBinary( esm_InStream& inA )
{
    ebs_IntArr ids;
    ids.read( inA );
    if( tellsCount( inA.ioType() ) )
    {
        int32 count;
        inA.read( count );
    }
    for( const int32 id : ids )
    {
        if( size() && id <= this->id( size() - 1 ) )
            inA.parseError( "the ids of a set must ascend" );
        insert( size(), id ).read( inA );
    }
}
