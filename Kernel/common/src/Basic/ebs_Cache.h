#pragma once

// Members that are no fields. Both give a changeable T in constant functions, so two threads must not call even those
// on one object at once: each takes a copy of its own.

// What is computed from the fields, or a work buffer. It begins afresh when the object is copied, assigned to or read;
// whoever sets a field clears it.
template<class T>
class ebs_Cache
{
public:
    ebs_Cache() = default;
    ebs_Cache( const ebs_Cache& ) {}
    ebs_Cache& operator=( const ebs_Cache& )
    {
        clear();
        return *this;
    }
    void clear() { valueE = T(); }
    T& operator*() const { return valueE; }
    T* operator->() const { return &valueE; }

private:
    mutable T valueE{};
};

// What is remembered from call to call. A copy begins afresh, but assignment and reading leave it. If its size or
// meaning hangs on a field, it is a cache.
template<class T>
class ebs_State
{
public:
    ebs_State() = default;
    ebs_State( const ebs_State& ) {}
    ebs_State& operator=( const ebs_State& ) { return *this; }
    void clear() { valueE = T(); }
    T& operator*() const { return valueE; }
    T* operator->() const { return &valueE; }

private:
    mutable T valueE{};
};
