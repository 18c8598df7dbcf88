#pragma once

#include "ebs_Object.h"

// A number that can stand wherever an object is expected.
class ebs_IntObj : public ebs_Object
{
    K_OBJECT( ebs_IntObj )
    ebs_IntObj( int32 valueA = 0 ) : valueE( valueA ) {}
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

    int32 value() const { return valueE; }

private:
    int32 valueE;
};
