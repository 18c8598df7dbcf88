/*
 * Streams an array of 16-bit numbers and adds them up.
 */
#include "ebs_ShortArr.h"

#include "ebs_Elements.h"

#include <numeric>

void ebs_ShortArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

int32 ebs_ShortArr::sum() const
{
    // The 0 makes the total an int: 30000 + 30000 gives 60000, which int16 cannot hold.
    return std::accumulate( begin(), end(), 0 );
}
