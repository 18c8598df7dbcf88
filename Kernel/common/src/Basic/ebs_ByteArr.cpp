#include "ebs_ByteArr.h"

#include "ebs_Elements.h"

void ebs_ByteArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
