/*
 * Compares, clears and streams the data that go with a picture. One fields method serves reading
 * and writing, in text and in binary, so its order of calls and its labels are the format. Time
 * and tag have a method of their own because their order differs between text and binary. A new
 * member has to go into the comparison as well as into fields.
 */
#include "eim_ImageInfo.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

bool eim_ImageInfo::operator==( const ebs_Object& objectA ) const
{
    // Null for an object of another class, which then counts as different.
    const auto* const other = ebs_as<eim_ImageInfo>( &objectA );
    return other && acquisitionTime.seconds() == other->acquisitionTime.seconds() && id == other->id &&
           sequenceNumber == other->sequenceNumber && sequenceCounter == other->sequenceCounter &&
           imageNumber == other->imageNumber && boundingBox == other->boundingBox &&
           boundingPolygon == other->boundingPolygon && principalMatrix == other->principalMatrix &&
           camera == other->camera && imageTag == other->imageTag && ebs_doubleEqual( confidence, other->confidence ) &&
           backgroundSuppression == other->backgroundSuppression &&
           histogramEqualization == other->histogramEqualization;
}

void eim_ImageInfo::free()
{
    // Numbers, camera and matrix keep their values.
    imageTag.clear();
    boundingPolygon.free();
}

// Binary data have them the other way round. In text both take the rest of their line.
void eim_ImageInfo::timeAndTag( ebs_Fields& f )
{
    if( !f.text() )
    {
        f.value( imageTag );
        f.value( acquisitionTime );
    }
    else if( f.reading() )
    {
        f.in().expect( "acquisition time =" );
        acquisitionTime.read( f.in() );
        f.in().expect( "image tag =" );
        // Drops the padding after the label, and with it any blanks that the tag began with.
        f.in().skipBlanks();
        imageTag.readLine( f.in() );
    }
    else
    {
        ebs_String line = imageTag;
        // A line break would end the tag for readLine and leave the rest to be taken for the next
        // field. Replacing it in a copy keeps the member as it is.
        line.replace( '\n', ' ' );
        f.out().write( "acquisition time = " );
        acquisitionTime.write( f.out() );
        f.out().write( "image tag =        " );
        line.writeRaw( f.out() );
        f.out().write( "\n" );
    }
}

void eim_ImageInfo::fields( ebs_Fields& f )
{
    f.version( record(), 200, "version = ", ebs_VALUE );
    timeAndTag( f );
    f( "id =               ", id );
    f( "sequence number =  ", sequenceNumber );
    f( "sequence counter = ", sequenceCounter );
    f( "image number =     ", imageNumber );
    f.line( "bounding box:" );
    boundingBox.fields( f );
    f.line( "" );
    f.line( "bounding polygon =" );
    f.value( boundingPolygon );
    f.line( "" );
    f.line( "camera param:" );
    f.value( camera );
    f.line( "" );
    f.line( "principal matrix:" );
    f.value( principalMatrix );
    f.line( "" );
    f( "confidence =  ", confidence );
    f( "background suppression =  ", backgroundSuppression );
    f( "histogram equalization =  ", histogramEqualization );
}
