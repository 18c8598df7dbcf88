/*
 * Splits the circle into sectors for n features and makes, turns, mirrors or looks up the features
 * that serve them. vpf_rollSectors gives an index and a number of quarters, which vpf_turned takes
 * to produce the feature for that angle.
 */
#include "vpf_RollSectors.h"

#include "ebs_ObjectCollection.h"
#include "egp_SpatialGraph.h"

std::vector<vpf_RollSector> vpf_rollSectors( int32 countA, float startA, float widthA )
{
    const float step = float( 90.0 / countA );
    // Half a step more on both sides lets the nearest sector cover a range between two angles.
    // With one feature, start 0 and width 0 give -45 to 45, so just angle 0 remains.
    const float low = startA - step * 0.5f, high = startA + widthA + step * 0.5f;
    const auto isWithin = [=]( float angleA ) { return low < angleA && angleA < high; };
    std::vector<vpf_RollSector> sectors;
    for( int32 i = 0; i < 4 * countA; ++i )
    {
        const float angle = float( i - 2 * countA ) * step;
        // A range of 150 to 210 with one feature becomes 105 to 255 and takes -180 as 180. In a
        // full circle -180 fits twice but is added once.
        if( isWithin( angle ) || isWithin( angle + 360 ) || isWithin( angle - 360 ) )
            sectors.push_back( { angle, i % countA, i / countA - 2 } );
    }
    return sectors;
}

vpf_FeaturePtr vpf_turned( const ebs_ObjectPtr& featureA, int32 quartersA )
{
    // Also catches a null pointer, before it is cloned.
    if( !ebs_as<vpf_Feature>( featureA ) )
        ert_raiseError( "a feature for one angle of roll is %s instead of a vpf_Feature",
                        featureA ? featureA->classId().name() : "missing" );
    // Turning changes the object, so a clone keeps the caller's feature as it was.
    const ebs_ObjectPtr object = quartersA == 0 ? featureA : featureA->clone();
    const vpf_FeaturePtr feature = ebs_as<vpf_Feature>( object );
    for( int32 i = quartersA; i > 0; --i )
        feature->rotateRight90();
    for( int32 i = quartersA; i < 0; ++i )
        feature->rotateLeft90();
    return feature;
}

void vpf_mirrorGraph( egp_SpatialGraph& graphA, int32 patchWidthA )
{
    for( int32 i = 0; i < graphA.nodeCount(); ++i )
    {
        egp_SpatialNode& node = graphA.node( i );
        node.position.x = float( patchWidthA ) - node.position.x;
        // The lowest bit tells the two of a pair apart, so flipping it exchanges 0 with 1 and 240
        // with 241.
        if( node.id == 0 || node.id == 1 || node.id == 240 || node.id == 241 )
            node.id ^= 1;
    }
}

const vpf_Feature* vpf_firstFeature( const ebs_ObjectRef& refA )
{
    const auto* const collection = refA.as<ebs_ObjectCollection>();
    if( !collection )
        return refA.as<vpf_Feature>();
    return collection->size() > 0 ? ebs_as<vpf_Feature>( collection->at( 0 ) ) : nullptr;
}
const vpf_Feature& vpf_mainFeature( const ebs_ObjectRef& refA, const char* functionA )
{
    const vpf_Feature* const feature = vpf_firstFeature( refA );
    if( !feature )
        ert_raiseError( "%s:\nmain feature missing", functionA );
    return *feature;
}
