/*
 * Raises an error for plane objects without painting of their own.
 */
#include "ege_Object2D.h"

void ege_Object2D::paint( const egr_Graphics&, int32, int32 ) const
{
    ert_raiseNotImplementedError( "ege_Object2D::paint( egr_Graphics&, int32, int32 ): not implemented" );
}
