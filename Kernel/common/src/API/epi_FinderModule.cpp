/*
 * Gives finder modules their command handling and the steps for giving out one carrier for each
 * object. A derived class lists its commands in commands(), which both isCommand() and execute()
 * search by name. For results it calls holdRecords() once for an image, then beginResult() and
 * setResult() for each object. The held carrier is the common start of them all.
 */
#include "epi_FinderModule.h"

#include "egp_SpatialGraph.h"
#include "ets_FloatRect.h"
#include "ets_IntRect.h"

bool epi_FinderModule::isCommand( const ebs_String& commandA ) const
{
    for( const Command& command : const_cast<epi_FinderModule*>( this )->commands() ) // which only tells them
        if( commandA == command.name )
            return command.isAllowed;
    return false;
}

const void* epi_FinderModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    // A command that is not allowed, or comes without an argument, ends in the base class, which
    // raises an error.
    for( const Command& command : commands() )
        if( commandA == command.name && command.isAllowed && argPtrA )
        {
            command.run( argPtrA );
            return nullptr;
        }
    return epi_Module::execute( commandA, argPtrA );
}

ets_IntRect epi_FinderModule::regionOf( const void* argPtrA ) const
{
    // The argument must point to four int32 values. Equal corners pass, as in 5, 5, 5, 5.
    const auto* const corners = static_cast<const int32*>( argPtrA );
    const ets_IntRect region( corners[0], corners[1], corners[2], corners[3] );
    if( region.vecMin.x > region.vecMax.x || region.vecMin.y > region.vecMax.y )
        ert_raiseError( "const void* %s::execute( const ebs_String& commandA, const void* argPtrA ):\n"
                        "Invalid scan region: xMin = %i, yMin = %i, xMax = %i, yMax = %i",
                        classId().name(), corners[0], corners[1], corners[2], corners[3] );
    return region;
}

void epi_FinderModule::holdRecords() const
{
    *heldE = dcr().branch();
    epi_removeResultRecords( heldE->records() );
}

void epi_FinderModule::beginResult() const
{
    // Starting anew from the held carrier keeps the results of one object out of the next.
    dcr() = heldE->branch();
}

void epi_FinderModule::setResult( float activityA, const ets_FloatRect& boxA, const ebs_FloatArr& poseA,
                                  const egp_SpatialGraph& graphA ) const
{
    dcr().setApproved( activityA > 0 );
    dcr().set( epi_TOOLKIT_BOUNDING_BOX, boxA );
    dcr().set( epi_FACE_POSE_INFO, poseA );
    dcr().set( epi_MAIN_SPATIAL_GRAPH, graphA );
    dcr().set( epi_TOOLKIT_GRAPH, graphA );
}
