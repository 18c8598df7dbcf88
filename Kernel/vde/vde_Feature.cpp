/*
 * Holds the parts of cascade features that depend on no template: storing poses, opinions and
 * places, adapting a pose when its feature is turned or mirrored, and moving a patch over its
 * image. A patch keeps its position and its two table pointers in step, so they have to change
 * together.
 */
#include "vde_Feature.h"

#include "ebs_Fields.h"

#include <algorithm>

void vde_PoseSpecs::poseFields( ebs_Fields& f )
{
    f( "tilt =      ", tilt );
    f( "pan =       ", pan );
    f( "roll =      ", roll );
    f( "tilt dev =  ", tiltDev );
    f( "pan dev =   ", panDev );
    f( "roll dev =  ", rollDev );
    f( "trans dev = ", transDev );
    f( "scale dev = ", scaleDev );
    for( const float value : { tilt, pan, roll, tiltDev, panDev, rollDev, transDev } )
        f.check( std::isfinite( value ), "a pose has finite angles" );
}

void vde_PoseSpecs::rollBy( float angleA )
{
    roll = ebs_wrapAngle( roll + angleA );
}

void vde_PoseSpecs::mirror( float angleA )
{
    pan = -pan;
    // Top and bottom swapped equals left and right swapped plus half a turn. The sign decides the
    // direction, which keeps the result within half a turn: 30 becomes 150, and -30 becomes -150.
    roll = angleA == 0 ? -roll : roll > 0 ? 180 - roll : -180 - roll;
}

float vde_PoseSpecs::rollOverlap( float startA, float widthA ) const
{
    const float first = ebs_wrapAngle( roll - rollDev ), start = ebs_wrapAngle( startA );
    float overlap = -360;
    // Tries the other range one turn earlier and later too, so that ranges meet across 180
    // degrees. Roll 170 with deviation 20 spans 150 to 190; a range from -175 with width 20 is
    // also 185 to 205, which gives 5.
    for( const float turn : { -360, 0, 360 } )
        overlap = std::max( overlap,
                            std::min( first + 2 * rollDev, start + turn + widthA ) - std::max( first, start + turn ) );
    return overlap;
}

bool vde_PoseSpecs::covers( float tiltA, float panA, float rollA, float tolA ) const
{
    return std::fabs( tiltA - tilt ) <= tolA + tiltDev && std::fabs( panA - pan ) <= tolA + panDev &&
           std::fabs( rollA - roll ) <= tolA + rollDev;
}

void vde_Opinion::opinionFields( ebs_Fields& f )
{
    f( "activity =   ", activity );
    f( "stage =      ", stage );
    f( "stages =     ", stages );
    f( "status =     ", status );
    f( "confidence = ", confidence );
}

void vde_Patch::placeFields( ebs_Fields& f )
{
    f( "width =     ", width );
    f( "height =    ", height );
    f( "img width = ", imgWidth );
    f( "img height = ", imgHeight );
    f( "int width = ", intWidth );
    f( "x =         ", x );
    f( "y =         ", y );
    // The pointers are not stored, and old ones would belong to another place. check() fails until
    // new ones are set.
    if( f.reading() )
        sums = squares = nullptr;
}

bool vde_Patch::moveBy( int32 dxA, int32 dyA, int32 sumsPerCornerA )
{
    // In 64 bits a large step cannot overflow before it is compared. A refused move changes
    // nothing.
    const int64 newX = int64( x ) + dxA, newY = int64( y ) + dyA;
    if( newX < 0 || newX + width > imgWidth || newY < 0 || newY + height > imgHeight )
        return false;
    x = int32( newX );
    y = int32( newY );
    // With 1 sum per corner and rows of 101 entries, 2 right and 3 down are 2 + 303 = 305 entries.
    const int64 entries = int64( sumsPerCornerA ) * dxA + int64( intWidth ) * dyA;
    sums += entries;
    squares += entries;
    return true;
}

void vde_Patch::check( int32 widthA, int32 heightA ) const
{
    if( !sums || !squares )
        ert_raiseError( "vde_Patch: the patch belongs to no image" );
    // The larger of patch and feature counts: at x = 80 in an image 100 wide, 20 pixels fit but 24
    // do not.
    if( x + std::max( width, widthA ) > imgWidth || y + std::max( height, heightA ) > imgHeight )
        ert_raiseError( "vde_Patch: %i x %i pixels at (%i, %i) reach beyond an image of %i x %i",
                        std::max( width, widthA ), std::max( height, heightA ), x, y, imgWidth, imgHeight );
}

bool vde_readPair( esm_InStream& inA, int32& firstA, int32& secondA )
{
    // Without the bracket the caller may try another form; after it, the rest of the pair is
    // required.
    if( !inA.isText() || !inA.accept( "(" ) )
        return false;
    inA.read( firstA );
    inA.expect( "," );
    inA.read( secondA );
    inA.expect( ")" );
    return true;
}
