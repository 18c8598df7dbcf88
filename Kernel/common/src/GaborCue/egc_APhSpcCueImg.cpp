/*
 * Keeps a picture as a pyramid of four levels, from which jets are computed when they are asked
 * for. create() has to run before that, as it fits the trafo to the width of the picture;
 * transform() does no more than call it.
 */
#include "egc_APhSpcCueImg.h"

#include "ebs_Fields.h"
#include "egc_APhCompactCueArr.h"
#include "egc_extractCues.h"

static constexpr int32 levels = 4;

void egc_APhSpcCueImg::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

void egc_APhSpcCueImg::create( const eim_Image& imageA, const egc_GaborParam& gaborParamA )
{
    auto& [image, trafo] = *pictureE;
    image = imageA;
    // A picture that already has four levels is used as it is.
    if( image.levels() != levels )
        image.setLevels( levels );
    trafo.init( gaborParamA, image.width(), levels - 1 );
}

bool egc_APhSpcCueImg::acceptsCueClass( const ebs_ClassId& classIdA ) const
{
    return classIdA.isKindOf( egc_APhCue::record() );
}
const ebs_ClassId& egc_APhSpcCueImg::collectionClassId() const
{
    return egc_APhHomCueArr::record();
}

evc_CueCollection& egc_APhSpcCueImg::extractCues( const ege_Cluster2D& clusterA,
                                                  evc_CueCollection& outCueCollectionA ) const
{
    // The jets are computed here, one cluster of points at a time, for any of the three array
    // classes.
    return egc_extractCues<egc_APhHomCueArr, egc_AbsHomCueArr, egc_APhCompactCueArr>(
        *this, pictureE->trafo.gaborParam(), clusterA, outCueCollectionA );
}

void egc_APhSpcTrf::fields( ebs_Fields& f )
{
    trfFields( f );
}

evc_CueImage& egc_APhSpcTrf::transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const
{
    checked<egc_APhSpcCueImg>( outCueImageA, "const eim_Image&" ).create( imageA, gaborParam() );
    return outCueImageA;
}
