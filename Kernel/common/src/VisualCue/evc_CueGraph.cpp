#include "evc_CueGraph.h"

#include "ebs_Fields.h"

bool evc_CueGraph::operator==( const ebs_Object& objectA ) const
{
    if( !Base::operator==( objectA ) )
        return false;
    const auto& other = static_cast<const evc_CueGraph&>( objectA );
    return clusterE == other.clusterE && cueCollectionE == other.cueCollectionE && idArr == other.idArr &&
           groupBitFieldArr == other.groupBitFieldArr && connectionArr == other.connectionArr;
}

void evc_CueGraph::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 102, ebs_NAMED );
    if( version > 100 )
        f( "spatial tag = ", spatialTag );
    f( "cluster ref = ", clusterE );
    f( "cue collection ref = ", cueCollectionE );
    if( version > 101 )
        f( "integrator ref = ", integratorE );
    f( "id arr = ", idArr );
    f( "group bit field arr =  ", groupBitFieldArr );
    f( "connection arr = ", connectionArr );
    f( "cue image width = ", cueImageWidth );
    f( "cue image height = ", cueImageHeight );
}

void evc_CueGraph::collectivate()
{
    cueCollectionE.collectivate();
    clusterE.collectivate();
}

void evc_CueGraph::free()
{
    clusterE.release();
    cueCollectionE.release();
    idArr.free();
    groupBitFieldArr.free();
    connectionArr.free();
}

ebs_ObjectPtr evc_CueGraph::createTrafo( int32 ) const
{
    return cueCollection().createTrafo( 0 );
}
