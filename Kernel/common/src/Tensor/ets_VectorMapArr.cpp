#include "ets_VectorMapArr.h"

#include "ebs_Fields.h"
#include "ebs_ObjectCollection.h"
#include "ets_FloatVec.h"

void ets_VectorMapArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "map arr ref = ", mapArrRefE );
}
void ets_VectorMap2DArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "map arr ref = ", mapArrRefE );
}
void ets_Normalizer::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
}

static bool takeCollection( ebs_ObjectRef& refA, const ebs_Object& objectA )
{
    const bool isCollection = ebs_as<ebs_ObjectCollection>( &objectA );
    if( isCollection )
        refA = objectA;
    return isCollection;
}
bool ets_VectorMapArr::convert( const ebs_Object& objectA )
{
    return takeCollection( mapArrRefE, objectA );
}
bool ets_VectorMap2DArr::convert( const ebs_Object& objectA )
{
    return takeCollection( mapArrRefE, objectA );
}

// Calls workA with each map. Data decide what the collection holds.
template<class Map, class Work>
static void forEachMap( const ebs_ObjectRef& refA, const Work& workA )
{
    if( !refA )
        return;
    const auto& maps = refA.object<ebs_ObjectCollection>();
    for( int32 i = 0; i < maps.size(); ++i )
    {
        const Map* const map = ebs_as<Map>( maps.at( i ) );
        if( !map )
            ert_raiseError( "%sArr: element %i is not of that kind", Map::record().name(), i );
        workA( *map );
    }
}

void ets_VectorMapArr::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    forEachMap<ets_VectorMap>( mapArrRefE, [&]( const ets_VectorMap& mapA ) { mapA.map( outVecA, outVecA ); } );
}

ets_Float2DVec ets_VectorMap2DArr::apply( const ets_Float2DVec& vecA ) const
{
    ets_Float2DVec vec = vecA;
    forEachMap<ets_VectorMap2D>( mapArrRefE, [&]( const ets_VectorMap2D& mapA ) { vec = mapA.apply( vec ); } );
    return vec;
}

void ets_Normalizer::map( const ets_FloatVec& inVecA, ets_FloatVec& outVecA ) const
{
    outVecA = inVecA;
    outVecA.normalize();
}
