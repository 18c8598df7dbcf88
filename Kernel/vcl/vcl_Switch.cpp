#include "vcl_Switch.h"

#include "eim_ByteImage.h"

int32 vcl_Switch::process( const egp_SpatialGraph& ) const
{
    ert_raiseError( "%s:\nfunction is not available in %s",
                    "int32 vcl_Switch::process( const egp_SpatialGraph& graphA ) const", classId().name() );
}
int32 vcl_Switch::process( const eim_Image&, const egp_SpatialGraph& graphA ) const
{
    return process( graphA );
}
int32 vcl_Switch::process( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA ) const
{
    return process( static_cast<const eim_Image&>( imageA ), graphA );
}
