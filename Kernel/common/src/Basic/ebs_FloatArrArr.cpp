#include "ebs_FloatArrArr.h"

#include "ebs_Elements.h"

void ebs_FloatArrArr::fields( ebs_Fields& f )
{
    if( f.text() && !f.reading() )
        ebs_writeElements( f, *this, " (\n", ", \n" ); // a line for each row
    else
        ebs_elements( f, *this );
}

void ebs_FloatArrArrArr::fields( ebs_Fields& f )
{
    ebs_elements( f, *this );
}
