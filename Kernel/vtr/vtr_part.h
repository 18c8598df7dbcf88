#pragma once

#include "ebs_ObjectRef.h"

// A part that a tracker runs; none when the reference is empty. An object of another class is refused.
template<class Part>
Part* vtr_part( const ebs_ObjectRef& refA )
{
    if( refA )
        refA.object<Part>();
    return ebs_as<Part>( refA.pointer() );
}
