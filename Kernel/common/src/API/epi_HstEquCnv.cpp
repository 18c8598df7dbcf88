/*
 * Equalizes the histogram of an image in the carrier, over the whole image, a box or a polygon.
 * inProcess() decides from the image information whether there is work to do, and equalize() picks
 * the section. Image and information are then stored under the out ids, which by default are the
 * in ids.
 */
#include "epi_HstEquCnv.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "eim_ImageInfo.h"

void epi_HstEquCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 200, ebs_NAMED );
    f( "action type =           ", actionTypeE );
    f( "image section type =    ", imageSectionTypeE );
    f( "in image id =           ", inImageIdE );
    f( "in image info id =      ", inImageInfoIdE );
    f( "out image id =          ", outImageIdE );
    f( "out image info id =     ", outImageInfoIdE );
    f.line( "histogram equalization:" );
    f( "", histogramEqualizationE );
    endFields( f, record() );
}

void epi_HstEquCnv::equalize( const eim_Image& imageA, const eim_ImageInfo& infoA, eim_Image& outA ) const
{
    switch( imageSectionTypeE )
    {
    case epi_WHOLE_IMAGE:
        return histogramEqualizationE.process( imageA, imageA.rect(), outA );
    case epi_BOUNDING_BOX:
        return histogramEqualizationE.process( imageA, ets_IntRect( infoA.boundingBox ), outA );
    case epi_BOUNDING_POLYGON:
        return histogramEqualizationE.process( imageA, infoA.boundingPolygon, outA );
    default:
        ert_raiseError( "void epi_HstEquCnv::inProcess() const: unhandled image section type %s",
                        ebs_names( imageSectionTypeE ).name( imageSectionTypeE ) );
    }
}

void epi_HstEquCnv::inProcess() const
{
    const auto& in = dcr().record<eim_Image>( inImageIdE );
    // A copy, so that the flag can be set without touching the record that came in.
    eim_ImageInfo info = dcr().record<eim_ImageInfo>( inImageInfoIdE );
    // With equal ids the new image takes the place of the old one, whose reference stays valid for
    // reading.
    eim_ByteImage& out = epi_shadedImage( dcr(), inImageIdE, outImageIdE );
    if( actionTypeE == epi_ENFORCE || !info.histogramEqualization )
    {
        equalize( in, info, out );
        info.histogramEqualization = true;
    }
    else
        out = in;
    dcr().set( outImageInfoIdE, info );
}
