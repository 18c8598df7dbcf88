/*
 * Checks who sees a change to a carrier: carriers that share a record set, those that copied it,
 * and branches that have the same objects in a set of their own. Object addresses are compared to
 * tell sharing from copying. Further tests cover refused ids and classes, the ways an image gets
 * in and out, and the conversion of data with old record ids.
 */
#include "epi_CommonDCR.h"

#include "egp_SpatialGraph.h"
#include "eim_FloatImage.h"
#include "eim_RGBByteImage.h"
#include "eim_SegmLCByteImage.h"
#include "eim_testing.h"
#include "eim_UVByteImage.h"
#include "epi_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using epi_CommonDCRTest = exa_CarrierTest;

TEST_F( epi_CommonDCRTest, CarrierIsSharedOrCopied )
{
    epi_CommonDCR shared = carrier, copied;
    // The cast picks the assignment from an ebs_Object, which copies. Without it the carrier would
    // share the records, as it does further down.
    copied = static_cast<const ebs_Object&>( carrier );
    carrier.set( epi_TOOLKIT_IMAGE, ebs_IntObj( 2 ) );
    carrier.confidence( 0.5f );
    EXPECT_EQ( shared.confidence(), 0.5f );
    EXPECT_TRUE( copied.isApproved() );
    EXPECT_THAT( raised( [&] { copied.confidence(); } ), HasSubstr( "no image info or confidence object available" ) );

    shared.copy( carrier ); // which holds the same records
    // Both had one set until now. The copy moved this carrier to a new set and left the temporary
    // record behind, so the id set next no longer reaches the other one.
    EXPECT_FALSE( shared.contains( epi_TOOLKIT_IMAGE ) );
    shared.imageID( 7 );
    EXPECT_EQ( carrier.imageID(), 1 );
    shared.remove( epi_IMAGE_ID );
    EXPECT_EQ( shared.imageID(), 7 ); // from the image information

    copied = carrier;
    copied.free();
    EXPECT_EQ( written( copied ), "epi_CommonDCR status = 0X1000000\nebs_ObjectSet end_of_list\n" );
    EXPECT_EQ( carrier.imageID(), 1 );
}

TEST_F( epi_CommonDCRTest, CarrierWritesToNoObjectOfOthers )
{
    // The hold raises the count of the object to two, so change() has to work on a copy and the
    // held value stays 1.
    const auto held = carrier.hold<ebs_IntObj>( epi_IMAGE_ID );
    carrier.change<ebs_IntObj>( epi_IMAGE_ID ) = ebs_IntObj( 2 );
    EXPECT_EQ( held->value(), 1 );

    carrier.setApproved( false );
    epi_CommonDCR branch = carrier.branch();
    EXPECT_TRUE( branch.isApproved() );
    EXPECT_EQ( &branch.object( epi_IMAGE_ID ), &carrier.object( epi_IMAGE_ID ) );
    branch.set<ebs_IntObj>( epi_IMAGE_ID ) = ebs_IntObj( 3 );
    branch.set( epi_USER1, ebs_IntObj( 4 ) );
    EXPECT_EQ( carrier.imageID(), 2 );
    EXPECT_FALSE( carrier.contains( epi_USER1 ) );

    // After the write above, the branch alone has this object, and change() gives it out without
    // another copy.
    const ebs_Object* const own = &branch.object( epi_IMAGE_ID );
    EXPECT_EQ( &branch.change<ebs_IntObj>( epi_IMAGE_ID ), own );
    EXPECT_THAT( raised( [&] { branch.change<ebs_IntObj>( epi_AGE ); } ), HasSubstr( "is not contained" ) );
}

TEST_F( epi_CommonDCRTest, CarrierChecksItsRecords )
{
    EXPECT_EQ( raised( [&] { carrier.set( epi_UNUSED ); } ),
               "ert_Error ebs_ObjectRef& epi_CommonDCR::set( uint32 dcrIdA ): attempt to set drc id epi_UNUSED" );
    EXPECT_THAT( raised( [&] { carrier.object( epi_AGE ); } ), HasSubstr( "id '45083' is not contained" ) );
    EXPECT_THAT( raised( [&] { carrier.record<ebs_StringObj>( epi_IMAGE_ID ); } ), HasSubstr( "cannot cast" ) );
    EXPECT_EQ( carrier.find<ebs_StringObj>( epi_IMAGE_ID ), nullptr );
    const ebs_Object* const old = &carrier.object( epi_IMAGE_ID );
    // The same class keeps the object, whereas the next line asks for another class and gets a
    // new, empty one.
    EXPECT_EQ( &carrier.set<ebs_IntObj>( epi_IMAGE_ID ), old );
    EXPECT_EQ( carrier.set<ebs_StringObj>( epi_IMAGE_ID ).value(), "" );
}

TEST_F( epi_CommonDCRTest, CarrierTakesAnImage )
{
    eim_ImagePtr image;
    image.adopt( new eim_ByteImage( 4, 3 ) );
    // Puts something under the chrominance id that the grey image has to clear away.
    carrier.set( epi_MAIN_UV_IMAGE );
    carrier.setApproved( false );
    image >> carrier;
    // A pointer is shared, so the addresses are equal; the image itself, put in further down, is
    // copied.
    EXPECT_EQ( &carrier.object( epi_MAIN_BYTE_IMAGE ), image );
    EXPECT_FALSE( carrier.contains( epi_MAIN_UV_IMAGE ) );
    EXPECT_TRUE( carrier.isApproved() );
    EXPECT_EQ( carrier.imageID(), 1 );
    *image >> carrier;
    EXPECT_NE( &carrier.object( epi_MAIN_BYTE_IMAGE ), image );
    EXPECT_EQ( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).width(), 4 );

    eim_RGBByteImage red;
    red.size( 2, 2 );
    std::fill_n( red.row( 0 ), 4, ebs_RGBByte{ 255, 0, 0 } );
    red >> carrier;
    EXPECT_EQ( carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ).width(), 2 );
    EXPECT_NE( carrier.record<eim_UVByteImage>( epi_MAIN_UV_IMAGE ).row( 0 )->v, 128 );
    EXPECT_THAT( raised( [&] { eim_FloatImage() >> carrier; } ), HasSubstr( "unhandled image type 'eim_FloatImage'" ) );
    EXPECT_THAT( raised( [&] { eim_ImagePtr() >> carrier; } ), HasSubstr( "cannot assign 'ebs_NoClass'" ) );
}

TEST_F( epi_CommonDCRTest, CarrierKeepsColorsInTheirPlaces )
{
    eim_RGBByteImage colors;
    colors.size( 6, 1 );
    // Two red pixels, two black ones and two green ones. The colours come in pairs, so halving the
    // chrominance loses nothing.
    for( int32 x = 0; x < 6; ++x )
        colors[x] = { uint8( x < 2 ? 255 : 0 ), uint8( x < 4 ? 0 : 255 ), 0 };
    eim_SegmLCByteImage coarse( colors ), part;
    coarse.log2SizeRatio( 1, UVSampleFast );
    // The part begins with the second red pixel, in the middle of a pair. If the shift were
    // ignored, the pairs would be cut at the wrong places and black and green would mix with their
    // neighbours.
    part.copy( coarse, { 1, 0, 6, 1 } ); // where the second pixel of a colour comes first
    part >> carrier;
    EXPECT_TRUE( eim_RGBByteImage( *epi_carrierImage( carrier, true ) ) == eim_RGBByteImage( part ) );
}

TEST_F( epi_CommonDCRTest, CarrierConvertsOldNumbers )
{
    ebs_ObjectSet old;
    old.set( 257, eim_testing::picture( 2, 2 ) );
    egp_SpatialGraph graph;
    for( const ets_Float3DVec& position : { ets_Float3DVec( 1, 2, 0 ), ets_Float3DVec( 5, 4, 0 ) } )
        graph.addNode().position = position;
    old.set( 1024, graph );
    old.set( 6669, ebs_IntObj( 3 ) );
    // Zero bytes in place of the status leave out the numbering mark, so the carrier reads the
    // records as old ones.
    std::string bytes = written( carrier, esm_IO_BINARY ).substr( 0, 6 ) + std::string( 4, 0 );
    bytes += written( old, esm_IO_BINARY );
    // Shares the set before the reading starts, to show that reading begins a new set and does not
    // overwrite this one.
    epi_CommonDCR sharing = carrier;
    read( carrier, bytes );
    EXPECT_TRUE( carrier.find<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) );
    EXPECT_TRUE( carrier.find<ebs_IntObj>( epi_USER3 ) );
    // No box was stored; it is derived from the two nodes at (1, 2) and (5, 4).
    EXPECT_TRUE( carrier.boundingBox() == ets_FloatRect( 1, 2, 5, 4 ) );
    EXPECT_TRUE( carrier.find<egp_SpatialGraph>( epi_TOOLKIT_GRAPH ) );
    EXPECT_EQ( written( carrier ).substr( 0, 33 ), "epi_CommonDCR status = 0X1000000\n" );
    EXPECT_EQ( sharing.imageID(), 1 ); // reading leaves it its records
}
