#pragma once

#include "ebs_Fields.h"

// Values that stand together: "( 1, 2 )"; in binary data one after the other.
template<class First, class... More>
void ets_tuple( ebs_Fields& f, First&& firstA, More&&... moreA )
{
    f.word( "( " );
    f.value( firstA );
    ( ( f.word( ", " ), f.value( moreA ) ), ... );
    f.word( " )" );
}
