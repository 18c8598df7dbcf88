/*
 * Joins an array of 64-bit integers with ebs_Object, so that it can be streamed, compared and
 * assigned through the object interface.
 */
#pragma once

#include "ebs_NumberArr.h"
#include "ebs_Object.h"

class ebs_IntArr;

class ebs_Int64Arr : public ebs_NumberArr<int64>, public ebs_Object
{
    K_OBJECT( ebs_Int64Arr )
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    void import( const ebs_IntArr& arrA );

protected:
    bool convert( const ebs_Object& objectA );
};
