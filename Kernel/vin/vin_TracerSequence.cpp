#include "vin_TracerSequence.h"

#include "ebs_Fields.h"

void vin_TracerSequence::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f.block(
        [&]
        {
            f( "tracer arr =    ", tracerArrE );
            f( "ref graph ref = ", refGraphE );
            f( "specs ref =     ", specsE );
            f( "sample size =   ", sampleSizeE );
            if( f.text() || version > 100 )
                f( "shared data =   ", sharedDataE );
        } );
}

void vin_TracerSequence::free()
{
    tracerArrE.free();
    refGraphE.release();
    specsE.release();
}

// Before each use, and before others attach theirs: a copy must not work with the networks of the original.
void vin_TracerSequence::attachOwnData() const
{
    if( *hasOwnDataE )
        return;
    *hasOwnDataE = true;
    if( sharedDataE )
        attachSharedData( *sharedDataE.get() );
}

int32 vin_TracerSequence::evaluate( const eim_ByteImage& imageA, vlf_WayPoint& wayPointA ) const
{
    attachOwnData();
    for( int32 i = 0; i < tracerArrE.size(); ++i )
        if( tracer( i ).evaluate( imageA, wayPointA ) != 0 )
            break;
    return wayPointA.status;
}

void vin_TracerSequence::initTiling( const eim_ByteImage& srcA, int32 x0A, int32 y0A, int32 xStepA, int32 yStepA,
                                     int32 xStepsA, int32 yStepsA ) const
{
    attachOwnData();
    for( int32 i = 0; i < tracerArrE.size(); ++i )
        tracer( i ).initTiling( srcA, x0A, y0A, xStepA, yStepA, xStepsA, yStepsA );
}

void vin_TracerSequence::attachSharedData( const ebs_Object& dataA ) const
{
    attachOwnData();
    for( int32 i = 0; i < tracerArrE.size(); ++i )
        tracer( i ).attachSharedData( dataA );
}

void vin_TracerSequence::detachSharedData( const ebs_Object& dataA ) const
{
    for( int32 i = 0; i < tracerArrE.size(); ++i )
        tracer( i ).detachSharedData( dataA );
}
