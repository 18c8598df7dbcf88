#pragma once

#include "ebs_Object.h"
#include "ebs_String.h"

// A string that can stand wherever an object is expected.
class ebs_StringObj : public ebs_Object
{
    K_OBJECT( ebs_StringObj )
    ebs_StringObj( const ebs_String& valueA = "" ) : valueE( valueA ) {}
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { valueE.clear(); }

    const ebs_String& value() const { return valueE; }

private:
    ebs_String valueE;
};
