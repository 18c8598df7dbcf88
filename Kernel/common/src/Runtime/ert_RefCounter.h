#pragma once

#include "ert_Types.h"

// The count of references to an object. It starts at 1 and belongs to the object: copies and assignments leave it out.
class ert_RefCounter
{
public:
    ert_RefCounter() = default;
    ert_RefCounter( const ert_RefCounter& ) noexcept {}
    ert_RefCounter& operator=( const ert_RefCounter& ) { return *this; }
    virtual ~ert_RefCounter() = default;

    int32 refCount() const { return moreE + 1; }
    void own() const { ++moreE; }                // who only reads an object may hold it too
    int32 disown() const { return --moreE + 1; } // never deletes

private:
    // The references beyond the first. This must begin at 0: a copy constructor that begins with a defaulted one, as in
    // "C( const C& ) : C()", sets the virtual bases to zeros after they were constructed.
    mutable int32 moreE = 0;
};
