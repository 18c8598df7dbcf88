/*
 * Wraps one bool, integer or floating-point value as an ebs_Object, so that a plain value can be
 * compared, assigned and streamed through the object interface. The template holds the value and
 * declares the shared behaviour. Each concrete class fixes the type, defaults to zero or false and
 * hands its fields() on to the template.
 */
#pragma once

#include "ebs_Object.h"

// Numbers and flags that can stand wherever an object is expected.
template<class Type>
class ebs_ScalarObj : public ebs_Object
{
public:
    // Explicit here, while the concrete classes convert implicitly: an int32 can be passed where a
    // const ebs_IntObj& is expected.
    explicit ebs_ScalarObj( Type valueA ) : valueE( valueA ) {}
    Type value() const { return valueE; }
    using ebs_Object::operator=;
    bool operator==( const ebs_Object& objectA ) const override;
    void fields( ebs_Fields& f ) override;

protected:
    Type valueE;
};

class ebs_BoolObj : public ebs_ScalarObj<bool>
{
    K_OBJECT( ebs_BoolObj )
    ebs_BoolObj( bool valueA = false ) : ebs_ScalarObj( valueA ) {}
    void fields( ebs_Fields& f ) override { ebs_ScalarObj::fields( f ); }
};

class ebs_IntObj : public ebs_ScalarObj<int32>
{
    K_OBJECT( ebs_IntObj )
    ebs_IntObj( int32 valueA = 0 ) : ebs_ScalarObj( valueA ) {}
    void fields( ebs_Fields& f ) override { ebs_ScalarObj::fields( f ); }
};

class ebs_Int64Obj : public ebs_ScalarObj<int64>
{
    K_OBJECT( ebs_Int64Obj )
    ebs_Int64Obj( int64 valueA = 0 ) : ebs_ScalarObj( valueA ) {}
    void fields( ebs_Fields& f ) override { ebs_ScalarObj::fields( f ); }

protected:
    bool convert( const ebs_Object& objectA );
};

class ebs_FloatObj : public ebs_ScalarObj<float>
{
    K_OBJECT( ebs_FloatObj )
    ebs_FloatObj( float valueA = 0 ) : ebs_ScalarObj( valueA ) {}
    void fields( ebs_Fields& f ) override { ebs_ScalarObj::fields( f ); }
};

class ebs_DoubleObj : public ebs_ScalarObj<double>
{
    K_OBJECT( ebs_DoubleObj )
    ebs_DoubleObj( double valueA = 0 ) : ebs_ScalarObj( valueA ) {}
    void fields( ebs_Fields& f ) override { ebs_ScalarObj::fields( f ); }
};
