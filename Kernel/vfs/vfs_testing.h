#pragma once

#include "ets_testing.h"
#include "vfs_lib.h"

#include <gmock/gmock.h>

// What tests of maps share.
namespace vfs_testing
{

using namespace ets_testing;

inline std::string text( const Values& valuesA ) // as data hold a vector
{
    return ebs_testing::written( vecOf( valuesA ) );
}

inline auto isNear( const Values& valuesA )
{
    return testing::Pointwise( testing::FloatNear( 1e-5f ), valuesA );
}

} // namespace vfs_testing
