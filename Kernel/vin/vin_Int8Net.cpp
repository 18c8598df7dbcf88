#include "vin_Int8Net.h"

void vin_Int8Net::fwdMap( const vin_Offset&, const vin_Offset&, const vin_Int8Image&, vin_Int8Image&,
                          ebs_ObjectStack& ) const
{
    ert_raiseError( "%s:Function is not available in %s\n",
                    "void vin_Int8Net::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& "
                    "fImgA, vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const",
                    classId().name() );
}

float vin_Int8Net::activity( const vin_Int8Image& fImgA ) const
{
    vin_Int8Image result;
    result.init( rArea().w, rArea().h, 0, 0 );
    if( !result.size() )
        ert_raiseError( "%s:\nnetwork has no output",
                        "float vin_Int8Net::activity( const vin_Int8Image& fImgA ) const" );
    ebs_ObjectStack stack;
    fwdMap( fImgA, result, stack );
    return float( std::ldexp( result[0], result.exp() ) );
}

void vin_Int8NetStack::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block( [&] { f( "layer arr = ", layerArrE ); } );
}

void vin_Int8NetStack::fwdMap( const vin_Offset& fOffA, const vin_Offset& rOffA, const vin_Int8Image& fImgA,
                               vin_Int8Image& rImgA, ebs_ObjectStack& stackA ) const
{
    const ebs_ScratchObject<vin_Int8Image> even( stackA ), odd( stackA );
    pass( fOffA, rOffA, fImgA, rImgA, *even, *odd, stackA );
}
