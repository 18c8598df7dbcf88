#include "egc_DispGraphImageRelator.h"

#include "ebs_Fields.h"
#include "egc_APhSpcCueImg.h"
#include "egc_CueGraph.h"
#include "ege_Cluster2D.h"

#include <tuple>

void egc_DispGraphImageRelator::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100 );
    f( "fast disp fraction = ", fastDispFractionE );
    f( "ignore high levels = ", ignoreHighLevelsE );
    f( "ignore low levels =  ", ignoreLowLevelsE );
    f( "cached positions =   ", cachedPositionsE );
}

bool egc_DispGraphImageRelator::operator==( const ebs_Object& objectA ) const
{
    const auto valuesOf = []( const egc_DispGraphImageRelator& relatorA )
    {
        return std::tie( relatorA.fastDispFractionE, relatorA.ignoreHighLevelsE, relatorA.ignoreLowLevelsE,
                         relatorA.cachedPositionsE );
    };
    return Base::operator==( objectA ) &&
           valuesOf( *this ) == valuesOf( static_cast<const egc_DispGraphImageRelator&>( objectA ) );
}

bool egc_DispGraphImageRelator::acceptsCue1( const evc_Cue& cueA ) const
{
    return ebs_as<egc_APhBunchGraph>( &cueA );
}

template<class Part, class Cue>
static const Part& partOf( const Cue& cueA )
{
    const auto* const part = ebs_as<Part>( &cueA );
    if( !part )
        ert_raiseError( "egc_DispGraphImageRelator: %s in place of %s", cueA.classId().name(), Part::record().name() );
    return *part;
}

float egc_DispGraphImageRelator::compare( const evc_CueGraph& graphA, int32 nodeA, const evc_CueImage& imageA,
                                          const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const
{
    const auto& bunches = partOf<egc_APhBunchCueArr>( graphA.cueCollection() );
    const egc_APhBunchCue& bunch = bunches.cue( nodeA );
    const bool isFast = fastDispFractionE != 1;
    Work& work = *workE;
    if( ignoreHighLevelsE < 1 && ignoreLowLevelsE < 1 )
    {
        const auto& jet = partOf<egc_APhCue>( imageA.cue( posA.x, posA.y ) );
        return isFast ? bunch.fractionDisp( jet, fastDispFractionE, vecA, work.rankedSimArr, work.rankArr )
                      : bunch.bestDisp( jet, vecA );
    }
    const int32 start = bunches.gaborParam().highLevelBeginIndex( ignoreHighLevelsE );
    const int32 count = std::max( bunches.gaborParam().lowLevelEndIndex( ignoreLowLevelsE ) - start, 0 );
    const auto* const image = ebs_as<egc_APhSpcCueImg>( &imageA ); // computes only what is needed
    const auto& jet =
        image ? image->partOfCue( posA, start, count ) : partOf<egc_APhCue>( imageA.cue( posA.x, posA.y ) );
    return isFast ? bunch.fractionDisp( jet, fastDispFractionE, start, count, vecA, work.rankedSimArr, work.rankArr )
                  : bunch.bestDisp( jet, start, count, vecA );
}

float egc_DispGraphImageRelator::sim( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA,
                                      const evc_CueImage& imageA ) const
{
    return disp( graphA, clusterA, imageA, workE->vecArr, workE->simArr );
}

float egc_DispGraphImageRelator::disp( const evc_CueGraph& graphA, const ege_Cluster2D& clusterA,
                                       const evc_CueImage& imageA, ets_Float2DVecArr& vecArrA,
                                       ebs_FloatArr& simArrA ) const
{
    const bool isHeld = &graphA == *graphE && &imageA == *imageE;
    const auto dispOfNode = [&]( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA )
    { return isHeld ? disp( nodeA, posA, vecA ) : compare( graphA, nodeA, imageA, posA, vecA ); };
    return eachNode( graphA, clusterA, dispOfNode, vecArrA, simArrA );
}

void egc_DispGraphImageRelator::assign( const evc_CueGraphPtr& cueGraphPtrA ) const
{
    if( cueGraphPtrA && !acceptsCue1( *cueGraphPtrA ) )
        ert_raiseError( "void egc_DispGraphImageRelator::assign( const evc_CueGraphPtr& cueGraphPtrA ) const: cannot "
                        "assign graph '%s' to '%s' for",
                        cueGraphPtrA->classId().name(), classId().name() );
    Base::assign( cueGraphPtrA );
    resultsE->clear();
}

void egc_DispGraphImageRelator::assign( const evc_CueImagePtr& cueImagePtrA ) const
{
    Base::assign( cueImagePtrA );
    resultsE->clear();
}

float egc_DispGraphImageRelator::sim( int32 nodeA, const ets_Float2DVec& posA ) const
{
    ets_Float2DVec vec;
    return disp( nodeA, posA, vec );
}

float egc_DispGraphImageRelator::disp( int32 nodeA, const ets_Float2DVec& posA, ets_Float2DVec& vecA ) const
{
    graph().cueCollection().checkCount( nodeA + 1 );
    if( cachedPositionsE < 1 )
        return compare( graph(), nodeA, image(), posA, vecA );
    resultsE->resize( size_t( graph().cueCollection().count() ) );
    std::vector<Result>& results = ( *resultsE )[size_t( nodeA )];
    const auto known = std::find_if( results.begin(), results.end(),
                                     [&]( const Result& resultA ) { return resultA.position == posA; } );
    if( known != results.end() )
    {
        vecA = known->vec;
        return known->sim;
    }
    const float sim = compare( graph(), nodeA, image(), posA, vecA );
    if( results.size() == size_t( cachedPositionsE ) )
        results.pop_back(); // the last place takes all that comes later
    results.push_back( { posA, vecA, sim } );
    return sim;
}
