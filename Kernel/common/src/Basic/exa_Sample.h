#pragma once

#include "ebs_ByteArr.h"
#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "ebs_Names.h"
#include "ebs_Object.h"
#include "ebs_ObjectCollection.h"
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

// Views, sealed fields and blocks.
class exa_Signal : public ebs_Object
{
    K_OBJECT( exa_Signal )

    // Shows a part of another signal, which outlives this one and keeps its samples. Constant functions read it where
    // it is; the first one that changes a sample works on a copy.
    void show( const exa_Signal& otherA, int32 beginA, int32 endA )
    {
        samplesE.borrow( otherA.samplesE.data() + beginA, endA - beginA );
        rangeE = { otherA.rangeE.begin + beginA, otherA.rangeE.begin + endA };
    }
    void amplify( float factorA )
    {
        for( float& sample : samplesE )
            sample *= factorA;
    }
    float sum() const { return samplesE.sum(); }

    // Binary data guard the fields by a checksum. In text they stand between braces, and so do those of the range.
    void fields( ebs_Fields& f ) override
    {
        f.version( record(), 100 );
        f.sealed( "esm_InStream& exa_Signal::read( esm_InStream& inA )",
                  [&]
                  {
                      f.block(
                          [&]
                          {
                              f( "range =   ", rangeE );
                              f.line( "as measured:" );
                              f( "samples = ", samplesE );
                          } );
                  } );
    }

private:
    // A value that only classes hold needs no identity.
    struct Range
    {
        void fields( ebs_Fields& f )
        {
            f.block(
                [&]
                {
                    f( "begin = ", begin );
                    f( "end =   ", end );
                } );
        }
        int32 begin = 0;
        int32 end = 0;
    };

    Range rangeE;
    ebs_FloatArr samplesE;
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

// One that takes over other collections, which its text may therefore hold.
class exa_Rings : public ert_TmplArr<exa_Ring>, public ebs_Object
{
    K_OBJECT( exa_Rings )
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

protected:
    bool convert( const ebs_Object& objectA );
};

// Fields that share a line.
class exa_Mark : public ebs_Object
{
    K_OBJECT( exa_Mark )
    void fields( ebs_Fields& f ) override;

private:
    float xE = 0;
    float yE = 0;
    float radiusE = 0;
    int32 levelsE = 0;
    ebs_ObjectRef shapeE;
};
