#pragma once

#include "ert_Types.h"

// The count of references to an object. It starts at 1 and belongs to the object: copies and assignments leave it out.
class ert_RefCounter
{
public:
    ert_RefCounter() = default;
    ert_RefCounter( const ert_RefCounter& ) {}
    ert_RefCounter& operator=( const ert_RefCounter& ) { return *this; }
    virtual ~ert_RefCounter() = default;

    int32 refCount() const { return countE; }
    void own() { ++countE; }
    int32 disown() { return --countE; } // never deletes

private:
    int32 countE = 1;
};
