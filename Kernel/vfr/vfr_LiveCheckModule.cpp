#include "vfr_LiveCheckModule.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"
#include "ebs_ObjectSet.h"
#include "ets_VectorMap.h"

void vfr_LiveCheckModule::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 101 );
    f.value( settingsE );
    f( "analyzer ref = ", analyzerE );
    f( "buf size = ", bufSizeE );
    if( version > 100 )
        f( "fermi factor = ", fermiFactorE );
    f.check( bufSizeE >= 2, "a face varies over two pictures at least" );
    if( f.reading() )
    {
        // What a map makes of a picture may be as long as all jets.
        const auto* const graph = settingsE.refGraph.as<egp_SpatialGraph>();
        const double jets = double( settingsE.gaborParam.size() ) * ( graph ? graph->nodeCount() : 1 );
        f.in().allows( ebs_saturate<int64>( 2.0 * bufSizeE * ( sizeof( ets_FloatVec ) + jets * sizeof( float ) ) ) );
    }
}

void vfr_LiveCheckModule::collectivate()
{
    settingsE.refGraph.collectivate();
    analyzerE.collectivate();
}

ebs_ObjectPtr vfr_LiveCheckModule::execute( const ebs_String& commandA, const ebs_ObjectList& objectListA )
{
    if( !isCommand( commandA ) )
        return epi_Module::execute( commandA, objectListA );
    resetState();
    return {};
}

const void* vfr_LiveCheckModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    if( !isCommand( commandA ) )
        return epi_Module::execute( commandA, argPtrA );
    resetState();
    return nullptr;
}

// The mean squared distance from the mean.
float vfr_LiveCheckModule::variation( const Views& viewsA )
{
    ets_FloatVec mean;
    for( const ets_FloatVec& view : viewsA )
        mean += view;
    mean *= float( 1.0 / double( viewsA.size() ) );
    float sum = 0;
    for( const ets_FloatVec& view : viewsA )
        sum += ets_floatVecDiff( view, mean ).sqrNorm();
    return sum / float( viewsA.size() - 1 );
}

// 0 until there are enough pictures.
float vfr_LiveCheckModule::liveness( const ebs_ObjectSet& mapsA, const ets_FloatVec& magnitudesA ) const
{
    Sequence& sequence = *sequenceE;
    for( int32 i = 0; i < 2; ++i )
    {
        sequence.views[i].resize( bufSizeE );
        mapsA.objectRef( i ).object<ets_VectorMap>().map( magnitudesA,
                                                          sequence.views[i][sequence.pictureCount % bufSizeE] );
    }
    if( sequence.pictureCount < bufSizeE - 1 )
        return 0;
    const double difference = variation( sequence.views[1] ) - variation( sequence.views[0] );
    return float( 1 / ( std::exp( difference * fermiFactorE ) + 1 ) );
}

void vfr_LiveCheckModule::inProcess() const
{
    settingsE.extract( dcr(), *faceE );
    ets_FloatVec magnitudes;
    magnitudes.import( faceE->jets.elements() );
    magnitudes.normalize();
    dcr().confidence( analyzerE ? liveness( analyzerE.object<ebs_ObjectSet>(), magnitudes ) : 0 );
    ++sequenceE->pictureCount;
}
