#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"
#include "esm_InStream.h"

class ebs_ObjectFRef;

// Holds one object of any class, or none. It is a value: copying it copies the object, and only share() does not.
class ebs_ObjectRef
{
public:
    ebs_ObjectRef() = default;
    explicit ebs_ObjectRef( const ebs_ClassId& classIdA ) { create( classIdA ); }
    explicit ebs_ObjectRef( const ebs_Object& objectA ) : pointerE( objectA.clone() ) {}
    ebs_ObjectRef( const ebs_ObjectRef& otherA ) { *this = otherA; }
    ebs_ObjectRef( ebs_ObjectRef&& otherA ) noexcept { *this = std::move( otherA ); }
    virtual ~ebs_ObjectRef() = default;

    ebs_Object& operator=( const ebs_Object& objectA );
    ebs_ObjectRef& operator=( const ebs_ObjectRef& otherA );
    ebs_ObjectRef& operator=( ebs_ObjectRef&& otherA ) noexcept;
    ebs_ObjectRef& operator=( const ebs_ObjectFRef& otherA );
    ebs_Object& create( const ebs_ClassId& classIdA ); // a new object
    void share( ebs_Object* objectA ) { pointerE = objectA; }
    void release() { pointerE.release(); }

    virtual bool operator==( const ebs_Object& objectA ) const { return pointerE && *pointerE == objectA; }
    bool operator==( const ebs_ObjectRef& otherA ) const; // two empty ones are equal
    bool operator!=( const ebs_ObjectRef& otherA ) const { return !( *this == otherA ); }

    explicit operator bool() const { return pointerE; }
    const ebs_Object* get() const { return pointerE; } // none when it is empty
    ebs_Object* get() { return pointerE; }
    const ebs_ObjectPtr& pointer() const { return pointerE; } // to share the object

    template<class T>
    const T* as() const // none when it is empty or holds another class
    {
        return ebs_as<T>( get() );
    }
    template<class T>
    T* as()
    {
        return ebs_as<T>( get() );
    }

    // The object, which must be there and be of that kind.
    const ebs_Object& object( const ebs_ClassId& cidA ) const;
    ebs_Object& object( const ebs_ClassId& cidA );
    template<class T>
    const T& object() const
    {
        const T* const found = as<T>();
        return found ? *found : ( refuse( T::record(), true ), *found );
    }
    template<class T>
    T& object()
    {
        T* const found = as<T>();
        return found ? *found : ( refuse( T::record(), false ), *found );
    }

    esm_OutStream& write( esm_OutStream& outA ) const;
    ebs_ObjectRef& read( esm_InStream& inA ); // text may name a file instead
    void load( const char* fileNameA );
    void collectivate();

private:
    [[noreturn]] void refuse( const ebs_ClassId& cidA, bool isConstA ) const;

    ebs_ObjectPtr pointerE;
};

// Appends references from text to an array or a list, up to a brace or a word; or to the end of the data.
template<class Refs>
void ebs_readRefs( esm_InStream& inA, Refs& refsA, const char* endA )
{
    while( !inA.accept( endA ) && !inA.eof() )
        refsA.append().read( inA );
}

// A shared pointer that may stand for a file, whose object is loaded when it is first asked for. Names that begin with
// "./" are sought beside the data that told them, others along ZUK_PATH.
class ebs_ObjectFRPtr
{
public:
    ebs_ObjectFRPtr() = default;
    ebs_ObjectFRPtr( const ebs_ObjectPtr& objectA ) : objectE( objectA ) {}
    virtual ~ebs_ObjectFRPtr() = default;

    const ebs_String& fileName() const { return fileNameE; }
    void setFileName( const ebs_String& nameA );
    void setFileName( const ebs_String& nameA, const esm_InStream& inA ); // which told the name
    void setFile( const char* fileNameA );                                // and loads it
    ebs_String path() const;                                              // of the file
    bool isSet() const { return objectE || fileNameE.length(); }
    bool isAccessible() const;     // the object is there or its file can be read
    ebs_ObjectFRPtr clone() const; // with an object of its own; loads nothing

    const ebs_ObjectPtr& object() const;                   // none when nothing is set or the file is empty
    void load() const;                                     // from the file
    virtual esm_InStream& load( esm_InStream& inA ) const; // one object of whatever class comes next
    void unload();                                         // what can be loaded again
    void resolve();                                        // takes the object in and forgets the file

    virtual esm_OutStream& write( esm_OutStream& outA ) const; // the name of the file on a line
    virtual esm_InStream& read( esm_InStream& inA );

private:
    ebs_String fileNameE;
    ebs_String baseDirE;
    mutable ebs_ObjectPtr objectE;
};

// As ebs_ObjectRef, but it keeps the name of a file: copied and written as that, it loads nothing.
class ebs_ObjectFRef
{
public:
    ebs_ObjectFRef() = default;
    ebs_ObjectFRef( const ebs_ObjectFRef& otherA ) { *this = otherA; }
    virtual ~ebs_ObjectFRef() = default;

    ebs_Object& operator=( const ebs_Object& objectA );
    ebs_ObjectFRef& operator=( const ebs_ObjectFRef& otherA );
    ebs_ObjectFRef& operator=( const ebs_ObjectRef& otherA );
    virtual bool operator==( const ebs_Object& objectA ) const { return get() && *get() == objectA; }

    const ebs_Object* get() const { return pointerE.object(); }
    ebs_Object* get() { return pointerE.object(); }
    const ebs_ObjectFRPtr& pointer() const { return pointerE; }
    ebs_ObjectFRPtr& pointer() { return pointerE; }

    virtual esm_OutStream& write( esm_OutStream& outA ) const;
    ebs_ObjectFRef& read( esm_InStream& inA );

private:
    ebs_ObjectFRef& readFileName( esm_InStream& inA );

    ebs_ObjectFRPtr pointerE;
};
