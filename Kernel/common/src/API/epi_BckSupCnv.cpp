/*
 * Tones down what lies outside the face in an image and notes that in the image information.
 * inProcess() reads image and information, lets region() choose the polygon, and writes both under
 * the output ids. If the information already has the note, the image is just passed on unless
 * epi_ENFORCE is set.
 */
#include "epi_BckSupCnv.h"

#include "ebs_Fields.h"
#include "eim_ByteImage.h"
#include "eim_ImageInfo.h"
#include "eim_relativeRect.h"

void epi_BckSupCnv::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    f.version( record(), 200, ebs_NAMED );
    f( "action type =        ", actionTypeE );
    f( "image section type = ", imageSectionTypeE );
    f.line( "background suppression:" );
    f( "", backgroundSuppressionE );
    f( "in image id =       ", inImageIdE );
    f( "in image info id =  ", inImageInfoIdE );
    f( "out image id =      ", outImageIdE );
    f( "out image info id = ", outImageInfoIdE );
    f.line( "sub bounding box:" );
    f( "", subBoundingBoxE );
    endFields( f, record() );
}

ets_IntPolygon epi_BckSupCnv::region( const eim_Image& imageA, const eim_ImageInfo& infoA ) const
{
    switch( imageSectionTypeE )
    {
    case epi_WHOLE_IMAGE:
        return ets_IntPolygon( eim_relativeRect( imageA.rect(), subBoundingBoxE ) );
    case epi_BOUNDING_POLYGON:
        // The polygon is taken as it is; subBoundingBoxE has an effect in the other two cases
        // only.
        return ets_IntPolygon( infoA.boundingPolygon );
    case epi_BOUNDING_BOX:
        return ets_IntPolygon( eim_relativeFloatRect( infoA.boundingBox, subBoundingBoxE ) );
    default:
        ert_raiseError( "void epi_BckSupCnv::inProcess() const: unhandled image section type %s",
                        ebs_names( imageSectionTypeE ).name( imageSectionTypeE ) );
    }
}

void epi_BckSupCnv::inProcess() const
{
    const auto& in = dcr().record<eim_Image>( inImageIdE );
    eim_ImageInfo info;
    if( inImageInfoIdE != epi_UNUSED )
        info = dcr().record<eim_ImageInfo>( inImageInfoIdE );
    // With equal ids, in and out can be one and the same object, so suppress() must be able to
    // work in place.
    eim_ByteImage& out = epi_shadedImage( dcr(), inImageIdE, outImageIdE );
    if( actionTypeE == epi_ENFORCE || !info.backgroundSuppression )
    {
        backgroundSuppressionE.suppress( in, region( in, info ), out );
        info.backgroundSuppression = true;
    }
    else
        out = in;
    if( outImageInfoIdE != epi_UNUSED )
        dcr().set( outImageInfoIdE, info );
}
