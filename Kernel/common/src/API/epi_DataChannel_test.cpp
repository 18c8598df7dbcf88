/*
 * Checks order, capacity and copying of the channel by sending one carrier through it repeatedly.
 * The first test overfills a channel, drains it and then offers it an unapproved carrier. The
 * second compares image addresses to tell a shared record from a copied one.
 */
#include "epi_DataChannel.h"

#include "epi_converterTesting.h"

using epi_DataChannelTest = epi_ConverterTest;

TEST_F( epi_DataChannelTest, ChannelGivesOutTheOldestCarrier )
{
    epi_DataChannel channel;
    channel.setMaxBufferSize( 2 );
    carrier.setApproved( true );
    for( const int32 id : { 1, 2, 3 } )
    {
        carrier.imageID( id );
        carrier >> channel;
    }
    EXPECT_TRUE( channel.isFull() );
    // Taken while two carriers wait; draining the original must leave both in the copy.
    const epi_DataChannel copy = channel;
    for( const int32 id : { 1, 2 } )
    {
        const epi_CommonDCR oldest = channel.output();
        EXPECT_TRUE( oldest.isApproved() );
        EXPECT_EQ( oldest.imageID(), id );
    }
    EXPECT_FALSE( channel.output().isApproved() );
    EXPECT_EQ( copy.bufferSize(), 2 );

    // input() stops at an unapproved carrier before inProcess(), so nothing is queued.
    carrier.setApproved( false );
    carrier >> channel;
    EXPECT_TRUE( channel.isEmpty() );
}

TEST_F( epi_DataChannelTest, ChannelCopiesRecordsUnlessToldOtherwise )
{
    carrier.setApproved( true );
    for( const char* const suppressCopy : { "false", "true" } )
    {
        auto channel =
            configured<epi_DataChannel>( { { "max buffer size =", "1" }, { "suppress copy =", suppressCopy } } );
        carrier >> channel;
        const epi_CommonDCR queued = channel.output();
        EXPECT_EQ( &queued.object( epi_MAIN_BYTE_IMAGE ) == &carrier.object( epi_MAIN_BYTE_IMAGE ),
                   suppressCopy == std::string( "true" ) );
    }
}
