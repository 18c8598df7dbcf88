/*
 * Implements the references through which one object of any class is held, read and written,
 * either directly or by the name of a file that is loaded on first use. Reading looks at what
 * comes next: a quote begins a file name, and otherwise the class tells whether a reference or a
 * bare object follows. ebs_ObjectPtr::load() then creates an object of that class and lets it read
 * itself. Files may name other files and objects may hold references, so these functions call each
 * other in turn, and depth guards end a circle.
 */
#include "ebs_ObjectRef.h"

#include "ebs_Fields.h"
#include "ebs_FileName.h"
#include "esm_FileName.h"
#include "esm_FileStream.h"

#include <unistd.h>

// Written in front of each ebs_ObjectRef; on reading it tells a wrapped object from a bare one.
static const ebs_ClassId& refId()
{
    return ebs_classIdRecord( 23 );
}
static const ebs_ClassId& fileRefId()
{
    return ebs_classIdRecord( 24 );
}

// The next 64 bytes, for messages.
static ebs_String nextBytes( esm_InStream& inA )
{
    // One byte more than is read, so the text always ends in a zero.
    char bytes[65] = {};
    inA.readBytes( bytes, sizeof bytes - 1 );
    return bytes;
}

// What stands between the identity of a reference and its object: false when none follows.
static bool readsObject( esm_InStream& inA )
{
    // Text says "to" and then NULL or the object; binary data has a single bool in that place.
    if( inA.isText() )
    {
        inA.expect( "to" );
        return !inA.accept( "NULL" );
    }
    bool holdsObject;
    inA.read( holdsObject );
    return holdsObject;
}

[[noreturn]] static void refuseFormat( esm_InStream& inA )
{
    const char* const file = inA.fileName();
    const char* const signature = "esm_InStream& ebs_ObjectFRPtr::load( esm_InStream& inA ) const";
    if( !inA.isText() && file )
        ert_raiseError( "%s: could not detect format of binary file '%s'", signature, file );
    if( !inA.isText() )
        ert_raiseError( "%s: could not detect stream format", signature );
    // This takes the line off the stream, which does no harm as the function never returns.
    char line[255];
    inA.readToken( line, sizeof line, "\n" );
    if( file )
        ert_raiseError( "%s: Could not detect format of ascii file '%s'\nCurrent line read:\n%s", signature, file,
                        line );
    ert_raiseError( "%s: Could not detect format of ascii stream\nCurrent line read:\n%s", signature, line );
}

esm_InStream& ebs_ObjectPtr::load( esm_InStream& inA )
{
    const ebs_DepthGuard guard( inA );
    ebs_ClassId classId;
    // Only peeked at: the identity stays in the stream for the read() of the object created below.
    classId.peek( inA );
    if( classId.id() == 0 )
        refuseFormat( inA );
    // Filled completely before it replaces the old object, which therefore stays when reading
    // raises an error.
    ebs_ObjectPtr object;
    // A reference to a file is followed at once, and only its object is kept, not the name.
    if( classId.id() == fileRefId().id() )
    {
        ebs_ObjectFRef file;
        object = file.read( inA ).pointer().object();
    }
    else
        object.create( classId )->read( inA );
    *this = object;
    return inA;
}

ebs_Object& ebs_ObjectRef::operator=( const ebs_Object& objectA )
{
    pointerE = objectA.clone(); // before the old object goes: this one may be a part of it
    return *pointerE;
}

ebs_ObjectRef& ebs_ObjectRef::operator=( const ebs_ObjectRef& otherA )
{
    if( &otherA != this )
        pointerE = otherA ? otherA.pointerE->clone() : ebs_ObjectPtr();
    return *this;
}

ebs_ObjectRef& ebs_ObjectRef::operator=( ebs_ObjectRef&& otherA ) noexcept
{
    // The extra pointer keeps the object alive while otherA is emptied. So moving a reference to
    // itself changes nothing, and otherA may lie inside the object that is replaced.
    const ebs_ObjectPtr object = otherA.pointerE;
    otherA.release();
    pointerE = object;
    return *this;
}

ebs_ObjectRef& ebs_ObjectRef::operator=( const ebs_ObjectFRef& otherA )
{
    // get() loads the file if need be; the name is not taken along.
    const ebs_Object* const object = otherA.get();
    pointerE = object ? object->clone() : ebs_ObjectPtr();
    return *this;
}

ebs_Object& ebs_ObjectRef::create( const ebs_ClassId& classIdA )
{
    return *pointerE.create( classIdA );
}

bool ebs_ObjectRef::operator==( const ebs_ObjectRef& otherA ) const
{
    // Covers the same object held twice as well as two empty references. Past this point an empty
    // otherA means unequal, and it must not be dereferenced.
    if( get() == otherA.get() )
        return true;
    return otherA && *this == *otherA.get();
}

void ebs_ObjectRef::refuse( const ebs_ClassId& cidA, bool isConstA ) const
{
    const char* const signature = isConstA ? "const ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA ) const"
                                           : "ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA )";
    // Has to come first, since the message below asks the object for its class.
    if( !pointerE )
        ert_raiseError( "%s: cidA = %s no object is referenced", signature, cidA.name() );
    ert_raiseError( "%s: cannot cast '%s&' to '%s&'", signature, pointerE->classId().name(), cidA.name() );
}

const ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA ) const
{
    if( !pointerE || !pointerE->isKindOf( cidA ) )
        refuse( cidA, true );
    return *pointerE;
}

ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA )
{
    if( !pointerE || !pointerE->isKindOf( cidA ) )
        refuse( cidA, false );
    return *pointerE;
}

// An integer 5 gives "ebs_ObjectRef to ebs_IntObj 5 " and an empty reference "ebs_ObjectRef to
// NULL ". In binary data a bool stands in place of the words.
esm_OutStream& ebs_ObjectRef::write( esm_OutStream& outA ) const
{
    refId().write( outA );
    if( outA.isText() )
        outA.write( pointerE ? "to " : "to NULL " );
    else
        outA.write( bool( pointerE ) );
    return pointerE ? pointerE->write( outA ) : outA;
}

ebs_ObjectRef& ebs_ObjectRef::read( esm_InStream& inA )
{
    const ebs_DepthGuard guard( inA );
    if( inA.isText() && inA.isNext( "\"" ) )
    {
        // Serves only to work out the path, which for names with "./" depends on the directory of
        // this stream. The file is read as a reference again, so it may itself name another one.
        ebs_ObjectFRPtr file;
        ebs_String name;
        name.read( inA );
        file.setFileName( name, inA );
        load( file.path().text() );
        return *this;
    }
    release();
    if( inA.isText() && inA.accept( "NULL" ) )
        return *this;

    ebs_ClassId classId;
    classId.peek( inA );
    if( classId.id() == 0 )
        inA.parseError( "ebs_ObjectRef& ebs_ObjectRef::read( esm_InStream& inA ):\nCould not detect class ID.\nUnknown "
                        "data format.\n...reading:\n%s",
                        nextBytes( inA ).text() );
    // The identity is consumed only if it is that of a reference. "ebs_ObjectRef to ebs_IntObj 5"
    // thus ends up at the same place in the stream as a bare "ebs_IntObj 5".
    if( classId.id() == refId().id() )
        classId.read( inA );
    // For a bare object the first test settles it, and no "to" is expected.
    if( classId.id() != refId().id() || readsObject( inA ) )
        pointerE.load( inA );
    return *this;
}

void ebs_ObjectRef::load( const char* fileNameA )
{
    esm_InFStream in( fileNameA, esm_IO_AUTO );
    read( in );
}

void ebs_ObjectRef::collectivate()
{
    if( pointerE )
        pointerE->collectivate();
}

// Leaves an object that is already loaded in place, and object() goes on giving that one until
// load() or unload() is called. resolve() relies on this. The base directory goes, since it
// belonged to the former name.
void ebs_ObjectFRPtr::setFileName( const ebs_String& nameA )
{
    fileNameE = nameA;
    fileNameE.normaliseSlashes();
    baseDirE.clear();
}

void ebs_ObjectFRPtr::setFileName( const ebs_String& nameA, const esm_InStream& inA )
{
    setFileName( nameA );
    // Other names keep no directory and are sought along ZUK_PATH when they are loaded.
    if( !inA.dirName() || fileNameE.substring( 0, 2 ) != "./" )
        return;
    baseDirE = inA.dirName();
    baseDirE.normalizePath(); // the directory may have changed when the file is loaded
}

void ebs_ObjectFRPtr::setFile( const char* fileNameA )
{
    setFileName( fileNameA );
    // Loads at once, as an object from before would otherwise hide the new file.
    load();
}

ebs_String ebs_ObjectFRPtr::path() const
{
    // Skips the dot and keeps the slash: "/data" and "./sub/m.txt" give "/data/sub/m.txt".
    if( baseDirE.length() )
        return baseDirE + ( fileNameE.text() + 1 );
    return ebs_searchFile( fileNameE, "ZUK_PATH", R_OK );
}

bool ebs_ObjectFRPtr::isAccessible() const
{
    return objectE || ( fileNameE.length() && esm_fileAccessible( path(), R_OK ) );
}

const ebs_ObjectPtr& ebs_ObjectFRPtr::object() const
{
    // An empty file leaves no object behind, so each further call opens it again.
    if( !objectE && fileNameE.length() )
        load();
    return objectE;
}

void ebs_ObjectFRPtr::load() const
{
    const ebs_String file = path();
    uint32 classId;
    // If the extension stands for a class, an object of that class loads the file by itself.
    // Otherwise the class has to be found in the data.
    if( ebs_findClassId( ebs_extensionType( ebs_fileExtension( file ) ), &classId ) )
    {
        ebs_ObjectPtr object;
        object.create( ebs_classIdRecord( classId ) )->load( file.text() );
        objectE = object;
        return;
    }
    esm_InFStream in( file, esm_IO_AUTO );
    // An empty file means no object; load() would refuse it for want of a class.
    if( in.eof() )
        objectE.release();
    else
        load( in );
}

esm_InStream& ebs_ObjectFRPtr::load( esm_InStream& inA ) const
{
    return objectE.load( inA );
}

void ebs_ObjectFRPtr::unload()
{
    // Without a name the object could not be had again, so it stays.
    if( fileNameE.length() )
        objectE.release();
}

void ebs_ObjectFRPtr::resolve()
{
    const ebs_DepthGuard guard; // a list of files may name itself
    // Must come before the name is cleared, because it may still have to load the file.
    const ebs_ObjectPtr whole = object();
    setFileName( "" );
    if( whole )
        whole->collectivate();
}

esm_OutStream& ebs_ObjectFRPtr::write( esm_OutStream& outA ) const
{
    fileNameE.writeRaw( outA );
    outA.write( "\n" );
    return outA;
}

esm_InStream& ebs_ObjectFRPtr::read( esm_InStream& inA )
{
    if( inA.isText() )
        inA.skipBlanks();
    // The line is read before the pointer is reset. The reset is needed because setFileName()
    // alone would keep the object of the former file.
    ebs_String name;
    name.readLine( inA );
    *this = ebs_ObjectFRPtr();
    setFileName( name );
    return inA;
}

ebs_Object& ebs_ObjectFRef::operator=( const ebs_Object& objectA )
{
    // The pointer is replaced as a whole, so a file name held before is gone too.
    pointerE = objectA.clone();
    return *get();
}

ebs_ObjectFRef& ebs_ObjectFRef::operator=( const ebs_ObjectFRef& otherA )
{
    if( &otherA != this )
        pointerE = otherA.pointerE.clone();
    return *this;
}

ebs_ObjectFRef& ebs_ObjectFRef::operator=( const ebs_ObjectRef& otherA )
{
    pointerE = otherA ? otherA.get()->clone() : ebs_ObjectPtr();
    return *this;
}

ebs_ObjectFRPtr ebs_ObjectFRPtr::clone() const
{
    // The plain copy still shares the object, so one that is loaded gets replaced by a clone. One
    // that is not loaded stays so, and each side later loads the file for itself.
    ebs_ObjectFRPtr copy = *this;
    if( objectE )
        copy.objectE = objectE->clone();
    return copy;
}

esm_OutStream& ebs_ObjectFRef::write( esm_OutStream& outA ) const
{
    const ebs_String& fileName = pointerE.fileName();
    // The name wins over the object: changes made to a loaded object are not written while the
    // name is set.
    const bool isFile = fileName.length();
    fileRefId().write( outA );
    if( outA.isText() )
        outA.write( pointerE.isSet() ? "to " : "to NULL " );
    else
        outA.write( pointerE.isSet() );
    if( !pointerE.isSet() )
        return outA;
    if( !outA.isText() )
        outA.write( isFile );
    // get() cannot be empty here: the reference is set and has no file name, so it holds an
    // object.
    return isFile ? fileName.write( outA ) : get()->write( outA );
}

ebs_ObjectFRef& ebs_ObjectFRef::read( esm_InStream& inA )
{
    // Nothing of the old reference remains, even when NULL follows or reading fails.
    pointerE = ebs_ObjectFRPtr();
    if( inA.isText() && inA.isNext( "\"" ) )
        return readFileName( inA );

    ebs_ClassId classId;
    classId.peek( inA );
    if( classId.id() == 0 )
        ert_raiseError( "ebs_ObjectFRef& ebs_ObjectFRef::read( esm_InStream& inA ): unknown file format\n"
                        "...reading:\n%s",
                        nextBytes( inA ).text() );
    // ebs_ObjectRef reads its own identity, which has only been peeked at. Its object is then
    // shared instead of cloned, as the temporary goes away.
    if( classId.id() == refId().id() )
    {
        ebs_ObjectRef object;
        pointerE = object.read( inA ).pointer();
        return *this;
    }
    if( classId.id() == fileRefId().id() )
    {
        classId.read( inA );
        if( !readsObject( inA ) )
            return *this;
        // Text shows a file name by its quote, binary data by a bool of its own. When neither
        // holds, the object itself follows and is loaded below, just like a bare one.
        bool isFile = inA.isText() && inA.isNext( "\"" );
        if( !inA.isText() )
            inA.read( isFile );
        if( isFile )
            return readFileName( inA );
    }
    pointerE.load( inA );
    return *this;
}

// Notes the name and the directory of the stream; the file is not opened.
ebs_ObjectFRef& ebs_ObjectFRef::readFileName( esm_InStream& inA )
{
    ebs_String name;
    name.read( inA );
    pointerE.setFileName( name, inA );
    return *this;
}
