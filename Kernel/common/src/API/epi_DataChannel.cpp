/*
 * Queues carriers and hands them back in order of arrival. input() fills the base class's carrier,
 * from which inProcess() appends to the queue; output() has outProcess() move the front entry to
 * outE. Both work on one queue, whose limit must be set first, as it starts at 0.
 */
#include "epi_DataChannel.h"

#include "ebs_Fields.h"

void epi_DataChannel::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    int32 size = bufferSize();
    f( "max buffer size = ", maxBufferSizeE );
    f( "buffer size =     ", size );
    f( "suppress copy =   ", suppressCopyE );
    // Comes before the loop, so a stored size of 3 with a limit of 2 creates no carriers.
    f.check( size >= 0 && size <= maxBufferSizeE, "the buffer cannot hold more carriers than its size" );
    if( f.reading() )
        queueE.clear();
    for( int32 i = 0; i < size; ++i )
    {
        if( f.reading() )
            queueE.append().create( epi_CommonDCR::record() );
        f.value( *queueE.at( i ) );
    }
}

void epi_DataChannel::free()
{
    setMaxBufferSize( 0 );
    suppressCopyE = false;
}

void epi_DataChannel::setMaxBufferSize( int32 sizeA )
{
    if( sizeA == maxBufferSizeE )
        return;
    maxBufferSizeE = std::max( sizeA, 0 );
    clear();
}

void epi_DataChannel::inProcess() const
{
    if( isFull() )
        return;
    // Plain dcr() would give outE here.
    epi_CommonDCR& in = epi_Module::dcr();
    epi_CommonDCR& last = *ebs_as<epi_CommonDCR>( &queueE.append().create( epi_CommonDCR::record() ) );
    if( suppressCopyE )
    {
        last.share( in );
        in.free();
    }
    else
        last.copy( in );
}

void epi_DataChannel::outProcess() const
{
    // Comes before the return, or an empty channel would give out its last carrier as approved
    // again.
    outE->setApproved( false );
    if( isEmpty() )
        return;
    outE->share( *queueE[0].as<epi_CommonDCR>() );
    outE->setApproved( true );
    queueE.remove( 0 );
}
