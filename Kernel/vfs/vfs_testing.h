#pragma once

#include "ebs_testing.h"
#include "ets_FloatVec.h"
#include "ets_VectorMap.h"
#include "vfs_lib.h"

#include <gmock/gmock.h>
#include <vector>

// What tests of maps share.
namespace vfs_testing
{

using Values = std::vector<float>;

inline ets_FloatVec vecOf( const Values& valuesA )
{
    ets_FloatVec vec;
    for( const float value : valuesA )
        vec.append( value );
    return vec;
}

// What a map, told by its text, makes of a vector. The result takes the place of the input.
inline Values mapped( const std::string& mapA, const Values& valuesA )
{
    const ebs_ObjectRef map = ebs_testing::objectOf( mapA );
    ets_FloatVec vec = vecOf( valuesA );
    map.object<ets_VectorMap>().map( vec, vec );
    return Values( vec.begin(), vec.end() );
}

inline std::string text( const Values& valuesA ) // as data hold a vector
{
    return ebs_testing::written( vecOf( valuesA ) );
}

inline auto isNear( const Values& valuesA )
{
    return testing::Pointwise( testing::FloatNear( 1e-5f ), valuesA );
}

} // namespace vfs_testing
