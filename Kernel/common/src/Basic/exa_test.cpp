#include "ebs_Fields.h"
#include "ebs_lib.h"
#include "exa_Sample.h"

#define K_LIBRARY exa
#define K_TYPE 5 // a place without a library
#include "ebs_ClassList.h"
K_START( exa_initLib, ebs_initLibrary )

#define K_INIT exa_initLib
#include "ebs_ClassTest.h"

void exa_Sample::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "sigma = ", sigmaE );
    if( version > 100 )
        f( "name =  ", nameE );
    f.check( sigmaE > 0, "sigma must be positive" );
}

float exa_Sample::weight() const
{
    if( *weightE == 0 )
        *weightE = 1 / ( sigmaE * sigmaE );
    return *weightE;
}

const ebs_Names& ebs_names( exa_Colour )
{
    static const ebs_Names names( "const char* exa_name( exa_Colour colourA ): unhandled type value '%i'",
                                  "exa_Colour exa_colour( const char* nameA ): could not parse '%s'",
                                  { { exa_RED, "exa_RED" }, { exa_BLUE, "exa_BLUE" }, { exa_BLUE, "Blue" } } );
    return names;
}

void exa_Circle::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f.block(
        [&]
        {
            f( "radius = ", radiusE );
            f( "colour = ", colourE );
        } );
}

bool exa_Circle::convert( const ebs_Object& objectA )
{
    const ebs_IntObj* radius = ebs_as<ebs_IntObj>( &objectA );
    if( radius )
        radiusE = float( radius->value() );
    return radius;
}

void exa_Ring::fields( ebs_Fields& f )
{
    exa_Circle::fields( f );
    f.version( record(), 203, "ring version =  ", ebs_VALUE );
    f.line( "marks:" );
    f( "closed = ", isClosedE );
    f.optional( "bytes =  ", marksE );
}

void exa_Circles::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE );
    f.list( *this );
}
