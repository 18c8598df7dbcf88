/*
 * Stores both kinds of array by handing them to ebs_elements().
 */
#include "ebs_ComplexArr.h"

#include "ebs_Elements.h"

void ebs_ComplexArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}

void ebs_AbsPhaseArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
