#pragma once

#include "ebs_ByteArr.h"
#include "ebs_lib.h"
#include "ebs_ObjectRef.h"
#include "ebs_String.h"
#include "esm_MemStream.h"

#include <gtest/gtest.h>
#include <string>

// What tests of the vision library share.
namespace ebs_testing
{

// What an operation that should fail says.
template<class Work>
std::string raised( const Work& workA )
{
    std::string text;
    return ert_attempt( workA, text ) ? "nothing" : text;
}

inline std::string written( const ebs_Object& objectA, esm_IOType ioTypeA = esm_IO_ASCII )
{
    ebs_ByteArr bytes;
    objectA.writeToMem( bytes, ioTypeA );
    return std::string( bytes.begin(), bytes.end() );
}

inline void read( ebs_Object& objectA, const std::string& bytesA )
{
    esm_InMemStream in( bytesA.data(), int64( bytesA.size() ), esm_IO_AUTO );
    objectA.read( in );
    EXPECT_TRUE( in.isText() || in.eof() ) << "bytes are left over";
}

// An object of any class, from its text.
inline ebs_ObjectRef objectOf( const std::string& textA )
{
    ebs_ObjectRef ref;
    esm_InMemStream in( textA.data(), int64( textA.size() ), esm_IO_ASCII );
    ref.read( in );
    return ref;
}

template<class Arr>
Arr arrOf( std::initializer_list<typename Arr::value_type> elementsA )
{
    Arr arr;
    arr.size( int32( elementsA.size() ) );
    std::copy( elementsA.begin(), elementsA.end(), arr.begin() );
    return arr;
}

// Tests that need a library to be started.
template<void ( *initA )()>
class Library : public testing::Test
{
protected:
    static void SetUpTestSuite() { initA(); }
};

} // namespace ebs_testing
