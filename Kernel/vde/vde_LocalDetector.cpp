#include "vde_LocalDetector.h"

#include "eim_ByteImage.h"
#include "vde_Forwarding.h"

float vde_LocalDetector::process( const eim_Image& imageA, const egp_SpatialGraph& inGraphA,
                                  egp_SpatialGraph& outGraphA ) const
{
    const char* const signature = "float vde_LocalDetector::process( const eim_Image& imageA, const egp_SpatialGraph& "
                                  "inGraphA, egp_SpatialGraph& outGraphA ) const";
    const auto* const byteImage = ebs_as<eim_ByteImage>( &imageA );
    if( !byteImage )
        ert_raiseError( "%s:\n%s is not handled in %s", signature, imageA.classId().name(), classId().name() );
    const vde_Forwarding forwarding( isForwardingE );
    if( forwarding.isBack() )
        ert_raiseError( "%s:\nFunction is not implemented in %s", signature, classId().name() );
    return process( *byteImage, inGraphA, outGraphA );
}
float vde_LocalDetector::process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                                  egp_SpatialGraph& outGraphA ) const
{
    return process( static_cast<const eim_Image&>( imageA ), inGraphA, outGraphA );
}
