/*
 * Lets a pointer to a general object be assigned to a surface pointer through a checked cast: an
 * object of another class raises an error, a null pointer doesn't.
 */
#include "egr_Graphics.h"

egr_GraphicsPtr& egr_GraphicsPtr::operator=( const ebs_ObjectPtr& objectPtrA )
{
    egr_Graphics* const graphics = ebs_as<egr_Graphics>( static_cast<ebs_Object*>( objectPtrA ) );
    if( objectPtrA && !graphics )
        ert_raiseError(
            "egr_GraphicsPtr& egr_GraphicsPtr::operator=( const ebs_ObjectPtr& objectPtrA ): cannot convert "
            "class '%s*' to '%s*'",
            objectPtrA->classId().name(), egr_Graphics::record().name() );
    *this = graphics;
    return *this;
}
