#pragma once

#include "ert_Types.h"

class ebs_BranchId;
class ebs_LibId;
class ebs_Object;
class esm_InStream;
class esm_OutStream;

// A class id holds the branch in bits 22 to 31, the library in 12 to 21 and the class in 0 to 11. A library's type is
// the id without the class. Class 0 of every library stands for no class.
using ebs_BranchType = int32;
using ebs_LibType = int32;
using ebs_CreateFPtr = ebs_Object* (*)( uint32 classIdA );

// The record of a class. Those of the class lists live as long as the process; copies are values.
class ebs_ClassId
{
public:
    constexpr ebs_ClassId() = default;
    constexpr ebs_ClassId( uint32 idA, const char* nameA, const char* baseNameA, bool isTerseA = false )
        : idE( idA ), nameE( nameA ), baseNameE( baseNameA ), isTerseE( isTerseA )
    {
    }
    ebs_ClassId( const ebs_ClassId& ) = default;
    ebs_ClassId& operator=( const ebs_ClassId& ) = default;
    ebs_ClassId& operator=( uint32 idA );        // a registered one
    ebs_ClassId& operator=( const char* nameA ); // a registered one, or it fails

    uint32 id() const { return idE; }
    const char* name() const { return nameE; }
    bool isTerse() const { return isTerseE; } // whether its refusals have no blank before the colon
    bool isKindOf( uint32 idA ) const;
    bool isKindOf( const ebs_ClassId& cidA ) const { return isKindOf( cidA.idE ); }

    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA );
    void peek( esm_InStream& inA ); // the class of the object that follows; no class (id 0) when none is recognised
    bool isNext( esm_InStream& inA ) const; // whether an object of this kind follows

    ebs_Object* create() const; // the caller owns it
    ebs_ClassId& init( const ebs_LibId* libIdPtrA );

private:
    uint32 idE = 0;
    const char* nameE = nullptr;
    const char* baseNameE = nullptr;
    bool isTerseE = false;
    const ebs_ClassId* basePtrE = nullptr; // the last two when the library is registered
    const ebs_LibId* libIdPtrE = nullptr;
};

// The record of a library. Its tag is the second and third letter of its classes' names.
class ebs_LibId
{
public:
    constexpr ebs_LibId( int32 typeA, const char* nameA, const char* tagA )
        : typeE( typeA ), nameE( nameA ), tagE( tagA )
    {
    }
    ebs_LibId& init( int32 sizeA, ebs_ClassId* classIdArrA, ebs_CreateFPtr createFPtrA,
                     const ebs_BranchId* branchIdPtrA );

    int32 type() const { return typeE; }
    const char* name() const { return nameE; }
    const char* tag() const { return tagE; }
    int32 size() const { return sizeE; }
    const ebs_ClassId& classId( int32 indexA ) const { return classIdArrE[indexA]; }
    const ebs_ClassId* find( const char* nameA ) const;
    const ebs_ClassId& libId( const char* nameA ) const; // the class of that name
    ebs_Object* create( uint32 classIdA ) const { return createFPtrE( classIdA ); }

private:
    int32 typeE;
    const char* nameE;
    const char* tagE;
    int32 sizeE = 0;
    const ebs_ClassId* classIdArrE = nullptr;
    ebs_CreateFPtr createFPtrE = nullptr;
    const ebs_BranchId* branchIdPtrE = nullptr;
};

// The record of a branch. Its tag is the first letter of its classes' names.
class ebs_BranchId
{
public:
    constexpr ebs_BranchId( int32 typeA, const char* nameA, const char* tagA )
        : typeE( typeA ), nameE( nameA ), tagE( tagA )
    {
    }
    ebs_BranchId& init( int32 sizeA, const ebs_LibId* libIdArrA );

    int32 type() const { return typeE; }
    const char* name() const { return nameE; }
    const char* tag() const { return tagE; }
    int32 size() const { return sizeE; }
    const ebs_LibId& libId( int32 indexA ) const { return libIdArrE[indexA]; }
    const ebs_LibId* find( const char* tagA ) const;
    const ebs_LibId& libId( const char* tagA ) const;
    const ebs_ClassId& classId( const char* classNameA ) const;

private:
    int32 typeE;
    const char* nameE;
    const char* tagE;
    int32 sizeE = 0;
    const ebs_LibId* libIdArrE = nullptr;
};

const ebs_BranchId& ebs_branchId( int32 typeA );
const ebs_ClassId& ebs_classIdRecord( uint32 idA ); // of a registered id
bool ebs_isRegistered( uint32 idA );
const ebs_ClassId& ebs_classId( const char* classNameA ); // fails for a name that is not registered
bool ebs_findClassId( const char* classNameA, uint32* idA );

// Registration, once each. The libraries of the base classes come first.
void ebs_registerBranch( ebs_BranchType branchTypeA, const ebs_LibId* libIdArrA, uint32 sizeA );
void ebs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, ebs_CreateFPtr createFPtrA );

// What the create function of a library says about a class that it cannot create.
[[noreturn]] void ebs_refuseCreation( const char* functionA, const ebs_ClassId* classIdArrA, int32 sizeA,
                                      uint32 classIdA );
