#include "vfr_VbfFaceFinder.h"

#include "eim_ByteImage.h"
#include "vbf_ScanDetector.h"

void vfr_VbfFaceFinder::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 101 );
    f( "detector =  ", detectorE );
    if( version > 100 )
        slantFields( f );
}

vbf_Detector& vfr_VbfFaceFinder::detector() const
{
    const char* const signature = "void vfr_VbfFaceFinder::inProcess() const";
    if( !detectorE )
        ert_raiseError( "%s:\ndetector is missing", signature );
    auto* const detector = ebs_as<vbf_Detector>( detectorE.pointer() );
    if( !detector )
        ert_raiseError( "%s:\nincorrect detector attached (%s); must inherit vbf_Detector\nYou might want to use "
                        "vfr_VdeFaceFinder instead of this class\n",
                        signature, detectorE.get()->classId().name() );
    return *detector;
}

std::vector<epi_FinderModule::Command> vfr_VbfFaceFinder::commands()
{
    std::vector<Command> commands = vfr_FinderModule::commands();
    commands.push_back( rangeCommand( [this]() -> vde_Detector& { return detector(); } ) );
    return commands;
}

void vfr_VbfFaceFinder::inProcess() const
{
    const vbf_Detector& detector = this->detector();
    holdRecords();
    const auto search = [&]( const eim_ByteImage& imageA, vde_DetInfoArr& infosA )
    {
        ets_Float3DVecArr places;
        ebs_FloatArr activities;
        detector.process( imageA, places, activities );
        infosA.clear();
        for( int32 i = 0; i < places.size(); ++i )
            infosA.append( { places[i], activities[i] } );
    };
    const auto& image = held().record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    vde_DetInfoArr infos;
    if( slantStepsE > 0 )
        infos = searchTurned( image,
                              [&]( const std::vector<eim_ByteImage>& imagesA )
                              {
                                  std::vector<vde_DetInfoArr> found( imagesA.size() );
                                  for( size_t i = 0; i < imagesA.size(); ++i )
                                      search( imagesA[i], found[i] );
                                  return found;
                              } );
    else
        search( image, infos );
    found().set( infos );
}

ets_Int2DVec vfr_VbfFaceFinder::patchSize() const
{
    return { detector().patchWidth(), detector().patchHeight() };
}

egp_SpatialGraph vfr_VbfFaceFinder::graphOf( const vde_DetInfo& infoA ) const
{
    const egp_SpatialGraph& refGraph = detector().refGraph();
    egp_SpatialGraph graph = posed( refGraph, infoA );
    graph.principalMat = ets_float3DMatProduct( graph.principalMat, refGraph.principalMat ); // it may show a profile
    return graph;
}
