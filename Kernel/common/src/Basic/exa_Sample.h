#pragma once

#include "ebs_ByteArr.h"
#include "ebs_Names.h"
#include "ebs_Object.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"

// A library of sample classes, which the tests of the base write, read and copy.

// As ebs_Object.h shows it.
class exa_Sample : public ebs_Object
{
    K_OBJECT( exa_Sample )
    void fields( ebs_Fields& f ) override;
    float weight() const;

private:
    float sigmaE = 1;
    ebs_StringObj nameE;
    ebs_Cache<float> weightE;
};

enum exa_Colour
{
    exa_RED,
    exa_BLUE = 5
};
const ebs_Names& ebs_names( exa_Colour );

// An interface, whose equality is of its kind.
class exa_Shape : public ebs_Object
{
    K_OBJECT( exa_Shape )
    virtual float area() const = 0;
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<exa_Shape>( &objectA ); }
};

// A block, and a foreign class that it converts.
class exa_Circle : public exa_Shape
{
    K_OBJECT( exa_Circle, exa_Shape )
    float area() const override { return 3 * radiusE * radiusE; }
    void fields( ebs_Fields& f ) override;

protected:
    bool convert( const ebs_Object& objectA );
    float radiusE = 0;
    exa_Colour colourE = exa_RED;
};

// A concrete base with a version of its own.
class exa_Ring : public exa_Circle
{
    K_OBJECT( exa_Ring, exa_Circle )
    void fields( ebs_Fields& f ) override;
    int32 calls() const { return ++*callsE; }

private:
    bool isClosedE = false;
    ebs_ByteArr marksE;
    ebs_State<int32> callsE;
};

// An array that is an object.
class exa_Circles : public ert_TmplArr<exa_Circle>, public ebs_Object
{
    K_OBJECT( exa_Circles )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }
};
