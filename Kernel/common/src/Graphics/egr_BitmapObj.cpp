/*
 * The stream's io type decides between a picture file, left to the bitmap base, and the object
 * form, left to the object base; equality holds only against another bitmap object.
 */
#include "egr_BitmapObj.h"

#include "esm_InStream.h"
#include "esm_OutStream.h"

bool egr_BitmapObj::operator==( const ebs_Object& objectA ) const
{
    const auto* const other = ebs_as<egr_BitmapObj>( &objectA );
    return other && egr_Bitmap::operator==( *other );
}

esm_OutStream& egr_BitmapObj::write( esm_OutStream& outA ) const
{
    return egr_isPictureType( outA.ioType() ) ? egr_Bitmap::write( outA ) : ebs_Object::write( outA );
}

esm_InStream& egr_BitmapObj::read( esm_InStream& inA )
{
    return egr_isPictureType( inA.ioType() ) ? egr_Bitmap::read( inA ) : ebs_Object::read( inA );
}
