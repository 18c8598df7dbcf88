/*
 * Finds the Gabor parameters of a graph in its cues and creates the transform whose jets can be
 * compared with them. Both graphs use gaborParamOf(), which raises an error if the collection is
 * not of the class the graph expects.
 */
#include "egc_CueGraph.h"

#include "ebs_Fields.h"
#include "egc_AbsNetCue.h"
#include "egc_APhBunchCue.h"
#include "egc_createTrafo.h"

void egc_APhBunchGraph::fields( ebs_Fields& f )
{
    // The fields of the base come first when writing and when reading, so this order is part of
    // the stored form.
    Base::fields( f );
    f.version( record(), 100 );
}
void egc_AbsNetGraph::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100 );
}

template<class CueArr>
static const egc_GaborParam& gaborParamOf( const evc_CueGraph& graphA )
{
    const evc_CueCollection& cues = graphA.cueCollection();
    const auto* const cueArr = ebs_as<CueArr>( &cues );
    if( !cueArr )
        ert_raiseError( "const egc_GaborParam& %s::gaborParam() const: cannot extract gabor parameter form cue data "
                        "collection '%s'",
                        graphA.classId().name(), cues.classId().name() );
    return cueArr->gaborParam();
}
const egc_GaborParam& egc_APhBunchGraph::gaborParam() const
{
    return gaborParamOf<egc_APhBunchCueArr>( *this );
}
const egc_GaborParam& egc_AbsNetGraph::gaborParam() const
{
    return gaborParamOf<egc_AbsNetCueArr>( *this );
}

ebs_ObjectPtr egc_APhBunchGraph::createTrafo( int32 precisionA ) const
{
    return egc_createTrafo( egc_APhCue::record(), gaborParam(), precisionA );
}
ebs_ObjectPtr egc_AbsNetGraph::createTrafo( int32 precisionA ) const
{
    // Networks answer to magnitudes only, so no phases are asked for.
    return egc_createTrafo( egc_AbsCue::record(), gaborParam(), precisionA );
}
