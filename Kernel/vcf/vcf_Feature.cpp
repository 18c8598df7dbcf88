#include "vcf_Feature.h"

#include "ebs_Fields.h"

// Written as a number; people may write a name.
struct ColorFormat
{
    void fields( ebs_Fields& f )
    {
        const auto isNamed = [&]( const char* nameA ) { return f.reading() && f.text() && f.in().accept( nameA ); };
        if( isNamed( "vcf_YRGB" ) )
            value = vcf_YRGB;
        else if( isNamed( "vcf_YUV0" ) )
            value = vcf_YUV0;
        else
            f.value( value );
    }

    int32& value;
};

void vcf_Specs::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    poseFields( f );
    ColorFormat format = { colorFormat };
    f( "color format = ", format );
}

void vcf_Patch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    placeFields( f );
}

void vcf_Opinion::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    opinionFields( f );
}

esm_InStream& vcf_PatchSize::read( esm_InStream& inA )
{
    return vde_readPair( inA, width, height ) ? inA : ebs_Object::read( inA );
}

void vcf_PatchSize::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =  ", width );
    f( "height = ", height );
}

void vcf_PatchBuf::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "lin = ", lin );
    f( "sqr = ", sqr );
}
