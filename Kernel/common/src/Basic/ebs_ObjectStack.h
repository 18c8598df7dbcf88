#pragma once

#include "ebs_ObjectArr.h"

// Scratch objects that are used again. What is popped stays above the top, and a push takes it if it is of the kind
// that is asked for. Everything pushed must be popped; ebs_ScratchObject does.
class ebs_ObjectStack : public ebs_Object
{
    K_OBJECT( ebs_ObjectStack )
    ~ebs_ObjectStack() override;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<ebs_ObjectStack>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void collectivate() override { arrE.collectivate(); }
    void free() override;

    ebs_Object& push( const ebs_ClassId& cidA );
    ebs_ObjectRef& pop();
    void pop( int32 sizeA );
    int32 size() const { return sizeE; }

private:
    int32 sizeE = 0;
    int32 lookAheadStepsE = 8; // how many unused objects a push looks at
    ebs_ObjectArr arrE;        // last: the old objects may hold the stack that is assigned
};

// An object of a stack for as long as this lives.
template<class T>
class ebs_ScratchObject
{
public:
    explicit ebs_ScratchObject( ebs_ObjectStack& stackA )
        : stackE( stackA ), objectE( *ebs_as<T>( &stackA.push( T::record() ) ) )
    {
    }
    ebs_ScratchObject( const ebs_ScratchObject& ) = delete;
    ~ebs_ScratchObject() { stackE.pop(); }
    T& operator*() const { return objectE; }
    T* operator->() const { return &objectE; }

private:
    ebs_ObjectStack& stackE;
    T& objectE;
};
