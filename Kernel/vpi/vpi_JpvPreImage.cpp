#include "vpi_JpvPreImage.h"

#include "ebs_Number.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"

void vpi_JpvPreImage::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.sealed( "esm_InStream& vpi_JpvPreImage::read( esm_InStream& inA )",
              [&]
              {
                  dataFields( f );
                  paramFields( f );
              } );
}

void vpi_JpvPreImageCreator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "allow color =  ", allowColorE );
    codingE.fields( f );
}

void vpi_JpvPreImageCreator::createPreImage( const eim_Image& imageA, eim_PreImage& preImageA ) const
{
    const char* const signature = "void vpi_JpvPreImageCreator::createPreImage( const eim_Image& imageA, eim_PreImage& "
                                  "preImageA ) const";
    auto* const preImage = ebs_as<vpi_JpvPreImage>( &preImageA );
    if( !preImage )
        ert_raiseError( "%s:\nincorrect preImageA (%s)", signature, preImageA.classId().name() );
    if( ebs_as<eim_RGBByteImage>( &imageA ) )
    {
        createPreImage( eim_SegmLCByteImage( imageA ), preImageA );
        return;
    }
    const vpi_Planes planes( imageA, allowColorE, signature );
    if( !planes.y )
        ert_raiseError( "%s:\nunsupported imageA (%s)", signature, imageA.classId().name() );

    vpi_CodingParam<vpi_JpvParam> coding = codingE;
    coding.uvScale = std::min( coding.uvScale, 1.0f );
    eim_UVByteImage scaled;
    const bool isScaled = planes.uv && planes.uv->size() && coding.uvScale < 1;
    if( isScaled )
    {
        const auto side = [&]( int32 sizeA ) { return std::max( 1, ebs_round( float( sizeA ) * coding.uvScale ) ); };
        vpi_rescaleUV( scaled, *planes.uv, coding.uvScale, side( planes.uv->width() ), side( planes.uv->height() ) );
    }
    preImage->code( *planes.y, isScaled ? &scaled : planes.uv, coding );
}

void vpi_JpvPreImageCreator::createPreImage( const ebs_String& fileNameA, eim_PreImage& preImageA ) const
{
    eim_SegmLCByteImage image;
    image.load( fileNameA.text() );
    if( image.size() == 0 ) // some files that are not understood only give a warning
        ert_raiseError( "void vpi_JpvPreImageCreator::createPreImage( const ebs_String& fileNameA, eim_PreImage& "
                        "preImageA ) const:\nno picture in file '%s'",
                        fileNameA.text() );
    createPreImage( image, preImageA );
}
