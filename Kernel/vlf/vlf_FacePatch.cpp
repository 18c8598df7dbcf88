/*
 * Cuts a patch with a border out of an image and averages a feature's confidence over the places
 * within that border. cut has to come first: it fills the work image and its integral images, on
 * which confidence then moves a patch about.
 */
#include "vlf_FacePatch.h"

#include "ebs_Fields.h"
#include "vde_ImageTrafo.h"

void vlf_FacePatch::check( ebs_Fields& f ) const
{
    f.check( size.width >= 0 && size.width < 256 && size.height >= 0 && size.height < 256 && border >= 0 && border < 64,
             "a patch cannot have this size" );
}

void vlf_FacePatch::cut( const eim_Image& imageA, const egp_SpatialGraph& graphA, const char* signatureA ) const
{
    if( !ebs_as<eim_ByteImage>( &imageA ) )
        ert_raiseError( "%s:\nimageA must be eim_ByteImage", signatureA );
    if( !trafo )
        ert_raiseError( "%s:\npatch trafo missing", signatureA );
    const auto* const trafo = this->trafo.as<vde_ImageTrafo>();
    if( !trafo )
        ert_raiseError( "%s:\ninvalid patch trafo", signatureA );
    const int32 width = size.width + 2 * border, height = size.height + 2 * border;
    eim_ByteImage& image = workE->image;
    image.size( width, height );
    trafo->process( imageA, graphA, image );
    // The trafo gets the image to write to and may have changed its size, on which the places in
    // confidence depend.
    if( image.width() != width || image.height() != height )
        ert_raiseError( "%s:\nthe patch trafo gives %i x %i pixels instead of %i x %i", signatureA, image.width(),
                        image.height(), width, height );
    workE->patch.attach( image, workE->sums, workE->squares );
    // attach covers the whole image. Set back to the inner size, the patch has room to move: 24
    // pixels with a border of 2 lie in 28 and can start at 0 to 4.
    workE->patch.width = size.width;
    workE->patch.height = size.height;
}

float vlf_FacePatch::confidence( const vlf_Feature& featureA ) const
{
    const int32 count = 2 * border + 1, stages = featureA.activeStages();
    // A copy, so that the patch kept from cut stays at its place for the next call.
    vlf_Patch patch = workE->patch;
    float sum = 0;
    for( int32 y = 0; y < count; ++y )
        for( int32 x = 0; x < count; ++x )
        {
            patch.moveTo( x, y );
            vlf_Opinion opinion = vlf_Feature::unjudged();
            featureA.evaluate( patch, opinion );
            sum += opinion.weight( stages, stageBase );
        }
    return sum / float( count * count );
}
