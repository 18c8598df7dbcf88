/*
 * Joins the object base and the bitmap base, overriding what both of them declare so that each
 * call has one answer; freeing assigns an empty bitmap and so resets the layout too.
 */
#pragma once

#include "ebs_Object.h"
#include "egr_Bitmap.h"

// A bitmap as an object.
class egr_BitmapObj : public ebs_Object, public egr_Bitmap
{
    K_OBJECT( egr_BitmapObj )
    using egr_Bitmap::operator==;
    bool operator==( const ebs_Object& objectA ) const override;
    esm_OutStream& write( esm_OutStream& outA ) const override; // picture files hold no identity
    esm_InStream& read( esm_InStream& inA ) override;
    void fields( ebs_Fields& f ) override { egr_Bitmap::fields( f ); }
    void free() override { egr_Bitmap::operator=( egr_Bitmap() ); }
};
