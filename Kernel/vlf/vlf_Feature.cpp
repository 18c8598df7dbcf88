/*
 * Holds what features on grey images share: pose specs, a patch that moves over an image and its
 * integral images, and the opinion on a patch. attach points a patch at its data, and move then
 * shifts it without computing the sums again.
 */
#include "vlf_Feature.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "eim_Scaling.h"

void vlf_Specs::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    poseFields( f );
    if( version > 100 )
        f( "ref distance = ", refDistance );
}

void vlf_Specs::mirror( float angleA )
{
    if( angleA != 0 && angleA != 90 )
        ert_raiseError( "%s:\nonly angle values 0, 90 are allowed", "void vlf_Specs::mirror( float angleA )" );
    vde_PoseSpecs::mirror( angleA );
}

vlf_Patch::vlf_Patch( int32 widthA, int32 heightA, int32 imgWidthA, int32 imgHeightA, int32 intWidthA )
{
    width = widthA;
    height = heightA;
    imgWidth = imgWidthA;
    imgHeight = imgHeightA;
    intWidth = intWidthA;
}

void vlf_Patch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    placeFields( f );
    f( "stride =    ", stride );
    // Pointers are not stored, so a patch that was read has no pixels until attach is called.
    if( f.reading() )
        pixels = nullptr;
}

void vlf_Patch::attach( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA )
{
    // Comes first, since the width of the sums is used below. The patch only points into the three
    // images, so they have to outlive it and keep their buffers.
    eim_integrate( imageA, sumsA, squaresA );
    *this = vlf_Patch( imageA.width(), imageA.height(), imageA.width(), imageA.height(), sumsA.width() );
    pixels = imageA.data();
    sums = reinterpret_cast<const uint32*>( sumsA.data() );
    squares = reinterpret_cast<const uint32*>( squaresA.data() );
}

bool vlf_Patch::move( int32 dxA, int32 dyA )
{
    // A refused move returns before the pixel pointer is touched, so it stays in step with the
    // place.
    if( !moveBy( dxA, dyA, sumsPerCorner ) )
        return false;
    pixels += dxA + int64( imgWidth ) * dyA;
    return true;
}

void vlf_Opinion::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    opinionFields( f );
    f( "hit = ", hit );
}

double vlf_Opinion::score() const
{
    // A patch rejected in stage 3 with confidence 0 scores 3.5.
    return ( status > 0 ? stages : stage ) + 0.5 + 0.5 * ebs_tanhHalf( confidence * 0.001f );
}
int32 vlf_Opinion::missing( int32 stagesA ) const
{
    return int32( std::max<int64>( int64( stagesA ) - stage, 0 ) );
}
float vlf_Opinion::weight( int32 stagesA, float baseA ) const
{
    // With a base of 0.5, a rejection at stage 7 of 10 leaves an eighth of the confidence.
    return status == -1 ? float( std::pow( baseA, missing( stagesA ) ) * confidence ) : confidence;
}

esm_InStream& vlf_PatchSize::read( esm_InStream& inA )
{
    // Text that is not a pair is read as an ordinary object.
    return vde_readPair( inA, width, height ) ? inA : ebs_Object::read( inA );
}

void vlf_PatchSize::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "width =           ", width );
    f( "height =          ", height );
}
