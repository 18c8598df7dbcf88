/*
 * Reads, writes, converts and copies the two lists, one holding its objects directly and one that
 * may hold names of files instead. Both share the templates below: read() looks at the class that
 * comes next and either reads the list's own format, which fields() describes, or takes over
 * another object by assignment, which leads to convert(). Conversions and copies are built in a
 * separate list and swapped in at the end, so the source may be part of the old contents, and
 * those stay if something is raised on the way.
 */
#include "ebs_ObjectList.h"

#include "ebs_Fields.h"
#include "ebs_FileName.h"
#include "ebs_ObjectArr.h"
#include "ebs_ObjectCopies.h"
#include "ebs_StringList.h"

#include <unistd.h>

// Both lists: their elements on lines of their own, or the name of a file that holds the list.
template<class List>
static void listElements( ebs_Fields& f, List& listA, bool allowsBracesA )
{
    if( !f.reading() )
    {
        // Binary data begins with the count; text has none and is closed by a word instead.
        if( !f.text() )
            f.out().write( listA.size() );
        for( int32 i = 0; i < listA.size(); ++i )
        {
            f.out().write( f.text() ? "\n" : "" );
            listA[i].write( f.out() );
        }
        f.out().write( f.text() ? "\nend_of_list\n" : "" );
        return;
    }

    // Text comes as "load" with the name of a file, as elements in braces where these are allowed,
    // or as elements up to end_of_list. The last two may also simply end with the data.
    listA.clear();
    if( !f.text() )
        for( int32 left = f.in().count( ebs_leastBytes<ebs_ObjectRef> ); left > 0; --left )
            listA.append().read( f.in() );
    else if( f.in().accept( "load" ) )
    {
        ebs_String file;
        file.read( f.in() );
        listA.load( ebs_searchFile( file, "ZUK_PATH", R_OK ).text() );
    }
    else
        ebs_readRefs( f.in(), listA, allowsBracesA && f.in().accept( "{" ) ? "}" : "end_of_list" );
}

// A stream may hold a list of that class, another object that it can take over, or nothing but names of files.
template<class List>
static esm_InStream& readList( esm_InStream& inA, List& listA )
{
    // Lists can hold lists, and files can name further files, so each level counts towards the
    // limit on nesting.
    const ebs_DepthGuard guard( inA );
    ebs_ClassId classId;
    classId.peek( inA );
    // The base class is named outright, because a virtual call to read() would come straight back
    // here.
    if( classId.isKindOf( List::record() ) )
        return listA.ebs_Object::read( inA );

    // Without a class the data is taken as one file name per line. A blank line counts too and
    // becomes an empty element.
    if( classId.id() == 0 )
    {
        ebs_StringList files;
        files.readLines( inA );
        listA = ebs_StringListObj( files );
        return inA;
    }
    ebs_ObjectRef other;
    other.read( inA );
    if( other )
        listA = *other.get();
    else
        listA.clear();
    return inA;
}

bool ebs_ObjectList::operator==( const ebs_Object& objectA ) const
{
    return holdsEqual( ebs_as<ebs_ObjectList>( &objectA ) );
}

bool ebs_ObjectList::convert( const ebs_Object& objectA )
{
    // Names take two steps: the file list keeps them, then assign() asks it for each object, which
    // loads the files.
    if( const auto* const files = ebs_as<ebs_StringListObj>( &objectA ) )
        return convert( ebs_ObjectFList( *files ) );
    const bool isKnown = ebs_as<ebs_ObjectArr>( &objectA ) || ebs_as<ebs_ObjectFList>( &objectA );
    if( isKnown )
        assign( *ebs_as<ebs_ObjectCollection>( &objectA ), ebs_CLONE );
    return isKnown;
}

esm_InStream& ebs_ObjectList::read( esm_InStream& inA )
{
    return readList( inA, *this );
}

void ebs_ObjectList::fields( ebs_Fields& f )
{
    listElements( f, *this, true );
}

ebs_Object& ebs_ObjectList::copy( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<ebs_ObjectList>( &objectA );
    if( !other )
        ebs_refuse( record(), objectA, "copy" );
    // share() takes the fresh copy as it is, where assigning to the element would clone it once
    // more.
    ert_TmplList copies;
    for( int32 i = 0; i < other->size(); ++i )
        copies.append().share( ebs_deepCopy( other->at( i ) ) );
    swap( copies );
    return *this;
}

// An object already there is assigned to and keeps its address, so it must be able to take over
// objectA. An empty element gets a clone.
ebs_Object& ebs_ObjectList::setElement( int32 positionA, const ebs_Object& objectA )
{
    ebs_ObjectRef& ref = ( *this )[positionA];
    return ref ? *ref.get() = objectA : ref = objectA;
}

int32 ebs_ObjectList::index( const ebs_Object& objectA ) const
{
    int32 i = 0;
    // Compares addresses, not values, and gives size() when the object is not in the list.
    while( i < size() && at( i ) != &objectA )
        ++i;
    return i;
}

void ebs_ObjectList::assign( const ebs_ObjectCollection& collectionA, ebs_AssignMode modeA )
{
    // The template argument makes the temporary in ebs_assignRefs a bare list of references rather
    // than a whole ebs_ObjectList.
    if( &collectionA != this )
        ebs_assignRefs<ert_TmplList>( *this, collectionA, modeA );
}

bool ebs_ObjectFList::operator==( const ebs_Object& objectA ) const
{
    return holdsEqual( ebs_as<ebs_ObjectFList>( &objectA ) );
}

bool ebs_ObjectFList::convert( const ebs_Object& objectA )
{
    // Objects from a list are cloned, whereas names are only noted: no file is opened until its
    // element is asked for.
    ert_TmplList entries;
    if( const auto* const list = ebs_as<ebs_ObjectList>( &objectA ) )
        for( int32 i = 0; i < list->size(); ++i )
            entries.append() = ( *list )[i];
    else if( const auto* const files = ebs_as<ebs_StringListObj>( &objectA ) )
        for( int32 i = 0; i < files->value().size(); ++i )
            entries.append().pointer().setFileName( files->value()[i] );
    else
        return false;
    swap( entries );
    return true;
}

esm_InStream& ebs_ObjectFList::read( esm_InStream& inA )
{
    return readList( inA, *this );
}

void ebs_ObjectFList::fields( ebs_Fields& f )
{
    listElements( f, *this, false );
}

ebs_Object& ebs_ObjectFList::copy( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<ebs_ObjectFList>( &objectA );
    if( !other )
        ebs_refuse( record(), objectA, "copy" );
    // Asking for the elements loads their files, and the new pointers get objects without names,
    // so this copy no longer depends on any file.
    ert_TmplList copies;
    for( int32 i = 0; i < other->size(); ++i )
        copies.append().pointer() = ebs_deepCopy( other->at( i ) );
    swap( copies );
    return *this;
}

void ebs_ObjectFList::collectivate()
{
    for( int32 i = 0; i < size(); ++i )
        ( *this )[i].pointer().resolve();
}

ebs_Object& ebs_ObjectFList::setElement( int32 positionA, const ebs_Object& objectA )
{
    ebs_ObjectFRef& ref = ( *this )[positionA];
    // get() loads the file first. The change is then made to the loaded object while the name
    // stays, so unloading the element drops the change.
    return ref.get() ? *ref.get() = objectA : ref = objectA;
}

ebs_ObjectPtr ebs_ObjectFList::objectPtr( int32 indexA ) const
{
    // Works on a copy of the pointer: an object loaded here is kept by the caller alone, while one
    // loaded earlier is shared.
    return ebs_ObjectFRPtr( ( *this )[indexA].pointer() ).object();
}

void ebs_ObjectFList::unloadElement( int32 positionA, bool recursiveA )
{
    ebs_ObjectFRPtr& pointer = ( *this )[positionA].pointer();
    // An element without a file cannot be loaded again, so it is left to the base class, which may
    // go on into the object.
    if( pointer.fileName().length() )
        pointer.unload();
    else
        ebs_ObjectCollection::unloadElement( positionA, recursiveA );
}
