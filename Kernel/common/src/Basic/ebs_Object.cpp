/*
 * Stores, restores, clones and creates objects of any registered class. Files, memory and text all
 * lead to the virtual write() and read(), which handle the class id first and then hand the stream
 * to fields(), one function for both directions. A class therefore describes its stored form once,
 * and the order of its fields is the format.
 */
#include "ebs_Object.h"

#include "ebs_ByteArr.h"
#include "ebs_Fields.h"
#include "esm_FileStream.h"
#include "esm_MemStream.h"

esm_OutStream& ebs_Object::write( esm_OutStream& outA ) const
{
    classId().write( outA );
    ebs_Fields f( outA );
    const_cast<ebs_Object*>( this )->fields( f ); // which only changes what it reads
    return outA;
}

// The stored class need only be some kind of ebs_Object. This object keeps its own class and reads
// with its own fields().
esm_InStream& ebs_Object::read( esm_InStream& inA )
{
    ebs_ClassId dataId;
    dataId.read( inA );
    if( !dataId.isKindOf( ebs_Object::record() ) )
        inA.parseError(
            "esm_InStream& ebs_Object(%s)::read( esm_InStream& inA ): reading file of class '%s' which is not "
            "an object",
            classId().name(), dataId.name() );
    *this = static_cast<const ebs_Object&>( *this ); // empties the caches
    ebs_Fields f( inA );
    fields( f );
    return inA;
}

ebs_ObjectPtr ebs_Object::clone() const
{
    // Creating by classId() and assigning through the virtual operator give the full derived
    // object, even when called through a base.
    ebs_ObjectPtr object;
    *object.create( classId() ) = *this;
    return object;
}

void ebs_Object::load( const char* fileNameA )
{
    esm_InFStream in( fileNameA, esm_IO_AUTO );
    read( in );
}

void ebs_Object::writeToMem( ebs_ByteArr& bytesA, esm_IOType ioTypeA ) const
{
    // The object is written aside first, so bytesA stays as it was until write() has returned.
    esm_OutMemStream out( ioTypeA );
    write( out );
    bytesA.clear();
    bytesA.size( int32( out.length() ) );
    std::copy_n( out.data(), bytesA.size(), bytesA.data() );
}

void ebs_Object::toString( ebs_String& textA ) const
{
    ebs_ByteArr bytes;
    writeToMem( bytes, esm_IO_ASCII );
    // The zero ends the text, since the bytes are next read as a C string.
    bytes.append( 0 );
    textA = reinterpret_cast<const char*>( bytes.data() );
}

void ebs_Object::fromString( const ebs_String& textA )
{
    esm_InMemStream in( textA.text(), textA.length() + 1, esm_IO_ASCII );
    read( in );
}

esm_OutStream& operator<<( esm_OutStream& outA, const ebs_Object& objectA )
{
    return objectA.write( outA );
}
esm_InStream& operator>>( esm_InStream& inA, ebs_Object& objectA )
{
    return objectA.read( inA );
}

ebs_ObjectPtr& ebs_ObjectPtr::create( const ebs_ClassId& classIdA )
{
    // Checked before anything is created, because the pointer is to hold an ebs_Object.
    if( !classIdA.isKindOf( ebs_Object::record() ) )
        ert_raiseError( "ebs_ObjectPtr& ebs_ObjectPtr::create( const ebs_ClassId& classIdA ): '%s' is not derived from "
                        "ebs_Object",
                        classIdA.name() );
    adopt( classIdA.create() );
    return *this;
}

// Never returns, so an assignment that cannot convert its source ends here. functionA names the
// refused operation in the message, such as "copy".
void ebs_refuse( const ebs_ClassId& classIdA, const ebs_Object& objectA, const char* functionA )
{
    const char* const name = classIdA.name();
    ert_raiseError( "ebs_Object& %s::%s( const ebs_Object& objectA )%s: cannot convert class '%s&' into '%s&'", name,
                    functionA, classIdA.isTerse() ? "" : " ", objectA.classId().name(), name );
}
