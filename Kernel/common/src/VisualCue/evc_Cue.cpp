#include "evc_Cue.h"

#include "ebs_ObjectCollection.h"
#include "evc_Relator.h"

void evc_Cue::score( float )
{
    ert_raiseError( "%s:\nFunction is not available for %s.\n", "void evc_Cue::score( float scoreA )",
                    classId().name() );
}

int32 evc_Cue::exportArr( uint32*, int32 ) const
{
    ert_raiseNotImplementedError(
        "int32 evc_Cue::exportArr( uint32* arrA, int32 arrSizeA ) const:\nFunction is not implemented in '%s'\n",
        classId().name() );
}

int32 evc_Cue::importArr( const uint32*, int32 )
{
    ert_raiseNotImplementedError(
        "int32 evc_Cue::importArr( const uint32* arrA, int32 arrSizeA ):\nFunction is not implemented in '%s'\n",
        classId().name() );
}

float evc_Cue::sim( const evc_Cue& cueA ) const
{
    ert_raiseNotImplementedError( "float evc_Cue::sim( const evc_Cue& cueA ) const: cue '%s' cannot compute similarity "
                                  "to '%s'; function is not implemented",
                                  classId().name(), cueA.classId().name() );
}

float evc_Cue::sim( const evc_Cue& cueA, const evc_Relator& relatorA ) const
{
    return relatorA.sim( *this, cueA );
}

float evc_Cue::disp( const evc_Cue& cueA, ets_Float2DVec& ) const
{
    ert_raiseNotImplementedError( "float evc_Cue::disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const: cue '%s' "
                                  "cannot compute disparity to '%s'; function is not implemented",
                                  classId().name(), cueA.classId().name() );
}

void evc_Cue::vec( const evc_Cue& cueA, ets_FloatVec& ) const
{
    ert_raiseNotImplementedError( "void evc_Cue::vec( const evc_Cue& cueA, ets_FloatVec& vecA ) const: cue '%s' cannot "
                                  "compute vector relation to '%s'; function is not implemented",
                                  classId().name(), cueA.classId().name() );
}

ebs_ObjectPtr evc_Cue::createTrafo( int32 ) const
{
    return {};
}

evc_CuePtr& evc_CuePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( evc_Cue::record() ) )
        ert_raiseError( "evc_CuePtr& evc_CuePtr::create( const ebs_ClassId& classIdA ): classIdA '%s' is not a cue",
                        classIdA.name() );
    ebs_ObjectPtr object;
    *this = ebs_as<evc_Cue>( static_cast<ebs_Object*>( object.create( classIdA ) ) );
    return *this;
}

const evc_Cue& evc_cueAt( const ebs_ObjectCollection& cueArrA, int32 positionA )
{
    const ebs_Object* const object = cueArrA.at( positionA );
    if( const auto* const cue = ebs_as<evc_Cue>( object ) )
        return *cue;
    ert_raiseError( "evc_Cue: place %i of the collection holds '%s' and no cue", positionA,
                    object ? object->classId().name() : "ebs_NoClass" );
}

std::vector<const evc_Cue*> evc_cues( const ebs_ObjectCollection& cueArrA )
{
    std::vector<const evc_Cue*> cues;
    for( int32 i = 0; i < cueArrA.size(); ++i )
        cues.push_back( &evc_cueAt( cueArrA, i ) );
    return cues;
}
