#pragma once

// The base of the vision library's classes. A class declares its id and its fields; registration, both stored forms,
// copying, the check of outside bytes and the tests follow from that:
//
//     #include "ebs_Object.h"
//
//     class ebs_Sample : public ebs_Object
//     {
//         K_OBJECT( ebs_Sample )                    // or K_OBJECT( ebs_Sample, Base ); public from here on
//         void fields( ebs_Fields& f ) override;    // the stored form
//         float weight() const;
//
//     private:
//         float sigmaE = 1;                         // members are values with defaults
//         ebs_StringObj nameE;
//         ebs_Cache<float> weightE;                 // computed from the fields: begins afresh when they change
//     };
//
//     #include "ebs_Fields.h"
//
//     void ebs_Sample::fields( ebs_Fields& f )      // reads or writes, as text or binary
//     {
//         const int32 version = f.version( record(), 101 );
//         f( "sigma = ", sigmaE );
//         if( version > 100 ) f( "name =  ", nameE );
//         f.check( sigmaE > 0, "sigma must be positive" );
//     }
//
// (exa_Sample.h is this class, compiled; exa_Signal beside it shows views, sealed fields and blocks.) Then it gets its
// header and a row in the module's list (ebs_ClassList.h) and a text in samples.txt (ebs_ClassTest.h). Members end in
// E, parameters in A. Where data size memory, see esm_InStream; numbers that are rounded or printed, see ebs_Number.h.

#include "ebs_Cache.h"
#include "ebs_ClassId.h"
#include "ert_TmplPtr.h"
#include "esm_IOType.h"

class ebs_ByteArr;
class ebs_Fields;
class ebs_ObjectPtr;
class ebs_String;

class ebs_Object : public virtual ert_RefCounter
{
public:
    ebs_Object() = default;
    ebs_Object( const ebs_Object& ) noexcept : ert_RefCounter() {}

    static const ebs_ClassId& record();
    virtual ebs_Object& operator=( const ebs_Object& ) { return *this; }
    virtual bool operator==( const ebs_Object& objectA ) const { return classId().id() == objectA.classId().id(); }
    virtual const ebs_ClassId& classId() const { return record(); }
    virtual esm_OutStream& write( esm_OutStream& outA ) const; // the identity of the class, then the fields
    virtual esm_InStream& read( esm_InStream& inA );
    virtual ebs_Object& copy( const ebs_Object& objectA ) { return *this = objectA; } // a deep one
    virtual void collectivate() {} // takes in what it holds as references to files
    virtual void free() {}         // releases the contents
    virtual void reset() {}        // forgets what it remembers between runs
    virtual ebs_ObjectPtr clone() const;
    virtual void fields( ebs_Fields& ) {}

    bool operator!=( const ebs_Object& objectA ) const { return !( *this == objectA ); }
    bool isKindOf( const ebs_ClassId& cidA ) const { return classId().isKindOf( cidA ); }

    void load( const char* fileNameA );
    void writeToMem( ebs_ByteArr& bytesA, esm_IOType ioTypeA ) const;
    void toString( ebs_String& textA ) const;
    void fromString( const ebs_String& textA );

protected:
    // Takes over an object of a foreign class, if it can.
    bool convert( const ebs_Object& ) { return false; }
};

esm_OutStream& operator<<( esm_OutStream& outA, const ebs_Object& objectA );
esm_InStream& operator>>( esm_InStream& inA, ebs_Object& objectA );

class ebs_ObjectPtr : public ert_TmplPtr<ebs_Object>
{
public:
    using ert_TmplPtr<ebs_Object>::ert_TmplPtr;
    using ert_TmplPtr<ebs_Object>::operator=;
    ebs_ObjectPtr& create( const ebs_ClassId& classIdA );
    esm_InStream& load( esm_InStream& inA ); // one object of whatever class comes next
};

// The object as a T, or none when it is not one. It follows the C++ bases; isKindOf() knows the registered ones.
template<class T>
T* ebs_as( ebs_Object* objectA )
{
    return dynamic_cast<T*>( objectA );
}
template<class T>
const T* ebs_as( const ebs_Object* objectA )
{
    return dynamic_cast<const T*>( objectA );
}

[[noreturn]] void ebs_refuse( const ebs_ClassId& classIdA, const ebs_Object& objectA,
                              const char* functionA = "operator=" );

// The assignment from any object: an object of the class is copied, a foreign one is converted or refused.
template<class C>
void ebs_assign( C& selfA, const ebs_Object& objectA, bool ( C::*convertA )( const ebs_Object& ) )
{
    if( const C* same = ebs_as<C>( &objectA ) )
        selfA.C::operator=( *same );
    else if( !( selfA.*convertA )( objectA ) )
        ebs_refuse( C::record(), objectA );
}
// A conversion inherited from a base would fill the base's part only.
template<class C, class B>
void ebs_assign( C& selfA, const ebs_Object& objectA, bool ( B::* )( const ebs_Object& ) )
{
    if( const C* same = ebs_as<C>( &objectA ) )
        selfA.C::operator=( *same );
    else
        ebs_refuse( C::record(), objectA );
}

// For a convert() with several sources: imports the object as the first of these classes that it is.
template<class... Sources, class Target>
bool ebs_import( Target& targetA, const ebs_Object& objectA )
{
    const auto imports = [&targetA]( const auto* sourceA )
    {
        if( sourceA )
            targetA.import( *sourceA );
        return sourceA != nullptr;
    };
    return ( imports( ebs_as<Sources>( &objectA ) ) || ... );
}

// K_OBJECT( C ) or K_OBJECT( C, B ): identity, copies and moves of class C, whose base is B or ebs_Object. An
// assignment through any base copies the whole object. What is moved from waits for a new value. K_COPIED is for a
// class that writes its own copy constructor, and copies where it could move; K_IDENTITY leaves the assignments to the
// class, too.
#define K_OBJECT( ... ) K_CHOOSE( __VA_ARGS__, K_OBJECT_OVER, K_OBJECT_ROOT )( __VA_ARGS__ )
#define K_COPIED( ... ) K_CHOOSE( __VA_ARGS__, K_COPIED_OVER, K_COPIED_ROOT )( __VA_ARGS__ )
#define K_IDENTITY( ... ) K_CHOOSE( __VA_ARGS__, K_IDENTITY_OVER, K_IDENTITY_ROOT )( __VA_ARGS__ )
#define K_CHOOSE( first, second, chosen, ... ) chosen

#define K_IDENTITY_ROOT( C )                                                                                           \
public:                                                                                                                \
    using Self = C;                                                                                                    \
    using Base = ebs_Object;                                                                                           \
    static const ebs_ClassId& record();                                                                                \
    const ebs_ClassId& classId() const override                                                                        \
    {                                                                                                                  \
        return record();                                                                                               \
    }

#define K_IDENTITY_OVER( C, B )                                                                                        \
public:                                                                                                                \
    using Self = C;                                                                                                    \
    using Base = B;                                                                                                    \
    static const ebs_ClassId& record();                                                                                \
    using B::classId;                                                                                                  \
    const ebs_ClassId& classId() const override                                                                        \
    {                                                                                                                  \
        return record();                                                                                               \
    }                                                                                                                  \
    B& operator=( B&& objectA ) override                                                                               \
    {                                                                                                                  \
        return *this = static_cast<const B&>( objectA );                                                               \
    }

#define K_ASSIGNED( C )                                                                                                \
    virtual C& operator=( const C& ) = default;                                                                        \
    ebs_Object& operator=( const ebs_Object& objectA ) override                                                        \
    {                                                                                                                  \
        ebs_assign( *this, objectA, &C::convert );                                                                     \
        return *this;                                                                                                  \
    }

#define K_ASSIGNED_OVER( B )                                                                                           \
    using B::operator=;                                                                                                \
    B& operator=( const B& objectA ) override                                                                          \
    {                                                                                                                  \
        static_cast<ebs_Object&>( *this ) = static_cast<const ebs_Object&>( objectA );                                 \
        return *this;                                                                                                  \
    }

// The default constructor is a template so that the class may write its own one beside it.
#define K_MOVED( C )                                                                                                   \
    template<int = 0>                                                                                                  \
    C()                                                                                                                \
    {                                                                                                                  \
    }                                                                                                                  \
    C( const C& ) = default;                                                                                           \
    C( C&& ) = default;                                                                                                \
    virtual C& operator=( C&& ) = default;

#define K_UNMOVED( C )                                                                                                 \
    virtual C& operator=( C&& objectA )                                                                                \
    {                                                                                                                  \
        return *this = static_cast<const C&>( objectA );                                                               \
    }

#define K_OBJECT_ROOT( C ) K_IDENTITY_ROOT( C ) K_ASSIGNED( C ) K_MOVED( C )
#define K_OBJECT_OVER( C, B ) K_IDENTITY_OVER( C, B ) K_ASSIGNED( C ) K_ASSIGNED_OVER( B ) K_MOVED( C )
#define K_COPIED_ROOT( C ) K_IDENTITY_ROOT( C ) K_ASSIGNED( C ) K_UNMOVED( C )
#define K_COPIED_OVER( C, B ) K_IDENTITY_OVER( C, B ) K_ASSIGNED( C ) K_ASSIGNED_OVER( B ) K_UNMOVED( C )
