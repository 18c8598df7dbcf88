/*
 * Streams rows through ebs_elementLines(), arrays of rows through ebs_elements().
 */
#include "ebs_FloatArrArr.h"

#include "ebs_Elements.h"

void ebs_FloatArrArr::fields( ebs_Fields& f )
{
    ebs_elementLines( f, *this );
}

void ebs_FloatArrArrArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
