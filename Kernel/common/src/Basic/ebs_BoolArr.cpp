/*
 * Hands the array's elements to ebs_elements, with true as third argument.
 */
#include "ebs_BoolArr.h"

#include "ebs_Elements.h"

void ebs_BoolArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this, true );
}
