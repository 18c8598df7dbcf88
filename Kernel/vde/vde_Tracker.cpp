/*
 * Stores tracks, and gives trackers defaults that refuse each setting and ignore shared data. A
 * derived tracker overrides just the setters it supports; for the others the answer of false tells
 * the caller that nothing was taken.
 */
#include "vde_Tracker.h"

#include "ebs_Fields.h"

void vde_TrackInfo::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "graph = ", graph );
    f( "id =    ", id );
    f( "conf = ", conf );
}

void vde_TrackInfoArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.list( *this );
}

bool vde_Tracker::setRegion( const ets_IntRect& )
{
    return false;
}
bool vde_Tracker::setScaleRange( float, float )
{
    return false;
}
bool vde_Tracker::setRollRange( float, float )
{
    return false;
}
bool vde_Tracker::setPanRange( float, float )
{
    return false;
}
bool vde_Tracker::setTiltRange( float, float )
{
    return false;
}
bool vde_Tracker::setSensitivity( float )
{
    return false;
}
bool vde_Tracker::setSmoothness( float )
{
    return false;
}
bool vde_Tracker::setQuality( float )
{
    return false;
}
// Does not keep the pointer, so there is nothing to release below.
void vde_Tracker::setSharedData( ebs_Object* ) {}
void vde_Tracker::releaseSharedData( ebs_Object* ) {}
