#pragma once

#include "ert_RefCounter.h"

// A shared pointer to an object that counts its references. Locals and members may be shared too: their own count keeps
// a pointer from deleting them.
template<class T>
class ert_TmplPtr
{
public:
    ert_TmplPtr() = default;
    ert_TmplPtr( T* objectA ) { *this = objectA; }
    ert_TmplPtr( const ert_TmplPtr& otherA ) : ert_TmplPtr( otherA.objectE ) {}
    virtual ~ert_TmplPtr() { release(); }

    ert_TmplPtr& operator=( const ert_TmplPtr& otherA ) { return *this = otherA.objectE; }
    ert_TmplPtr& operator=( T* objectA )
    {
        if( objectA == objectE )
            return *this;
        if( objectA )
            objectA->own(); // first: the old object may be all that keeps it alive
        release();
        objectE = objectA;
        return *this;
    }

    // Takes over an object fresh from new, whose one count nobody holds yet.
    void adopt( T* newObjectA )
    {
        newObjectA->disown();
        *this = newObjectA;
    }

    void release()
    {
        T* object = objectE;
        objectE = nullptr;
        if( object && object->disown() == 0 )
            delete object;
    }

    T* operator->() const { return objectE; }
    operator T*() const { return objectE; }

private:
    T* objectE = nullptr;
};
