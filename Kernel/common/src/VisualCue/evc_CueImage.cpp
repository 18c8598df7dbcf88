#include "evc_CueImage.h"

#include "ebs_FloatArr.h"
#include "ege_Cluster2D.h"
#include "ets_Float2DVecArr.h"
#include "evc_CueArr.h"

bool evc_CueImage::acceptsCueClass( const ebs_ClassId& classIdA ) const
{
    return classIdA.isKindOf( evc_Cue::record() );
}

const ebs_ClassId& evc_CueImage::collectionClassId() const
{
    return evc_CueArr::record();
}

evc_CueCollection& evc_CueImage::extractCues( const ege_Cluster2D& clusterA,
                                              evc_CueCollection& outCueCollectionA ) const
{
    auto* const cues = ebs_as<evc_CueArr>( &outCueCollectionA );
    if( !cues )
        ert_raiseError( "virtual evc_CueCollection& extractCues( const ege_Cluster2D& clusterA, evc_CueCollection& "
                        "outCueCollectionA ) const: cannot store extracted cues into '%s'",
                        outCueCollectionA.classId().name() );
    cues->arr().clear();
    cues->arr().size( clusterA.size() );
    for( int32 i = 0; i < clusterA.size(); ++i )
        cues->arr()[i] = cue( clusterA[i].x, clusterA[i].y );
    return outCueCollectionA;
}

// Sizes the array to the points and fills it with what compareA gives for each.
template<class Compare>
static void compareEach( const ege_Cluster2D& clusterA, const evc_CueCollection& cueArrA, ebs_FloatArr& simArrA,
                         const Compare& compareA )
{
    cueArrA.checkCount( clusterA.size() );
    simArrA.size( clusterA.size() );
    for( int32 i = 0; i < clusterA.size(); ++i )
        simArrA[i] = compareA( i, clusterA[i], cueArrA.cue( i ) );
}

ebs_FloatArr& evc_CueImage::simArr( const ege_Cluster2D& clusterA, const evc_CueCollection& cueArrA,
                                    ebs_FloatArr& simArrA ) const
{
    compareEach( clusterA, cueArrA, simArrA,
                 [this]( int32, const ets_Float2DVec& pointA, const evc_Cue& cueA )
                 { return sim( pointA.x, pointA.y, cueA ); } );
    return simArrA;
}

ebs_FloatArr& evc_CueImage::simArr( const evc_CueCollection& cueArrA, const ege_Cluster2D& clusterA,
                                    ebs_FloatArr& simArrA ) const
{
    compareEach( clusterA, cueArrA, simArrA,
                 [this]( int32, const ets_Float2DVec& pointA, const evc_Cue& cueA )
                 { return sim( cueA, pointA.x, pointA.y ); } );
    return simArrA;
}

ets_Float2DVecArr& evc_CueImage::dispArr( const ege_Cluster2D& clusterA, const evc_CueCollection& cueArrA,
                                          ebs_FloatArr& simArrA, ets_Float2DVecArr& vecArrA ) const
{
    vecArrA.size( clusterA.size() );
    compareEach( clusterA, cueArrA, simArrA,
                 [&]( int32 indexA, const ets_Float2DVec& pointA, const evc_Cue& cueA )
                 { return disp( pointA.x, pointA.y, cueA, vecArrA[indexA] ); } );
    return vecArrA;
}

ets_Float2DVecArr& evc_CueImage::dispArr( const evc_CueCollection& cueArrA, const ege_Cluster2D& clusterA,
                                          ebs_FloatArr& simArrA, ets_Float2DVecArr& vecArrA ) const
{
    vecArrA.size( clusterA.size() );
    compareEach( clusterA, cueArrA, simArrA,
                 [&]( int32 indexA, const ets_Float2DVec& pointA, const evc_Cue& cueA )
                 { return disp( cueA, pointA.x, pointA.y, vecArrA[indexA] ); } );
    return vecArrA;
}

evc_CueImagePtr& evc_CueImagePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( evc_CueImage::record() ) )
        ert_raiseError( "evc_CueImagePtr& evc_CueImagePtr::create( const ebs_ClassId& classIdA ): classIdA '%s' is not "
                        "a cue image",
                        classIdA.name() );
    ebs_ObjectPtr object;
    *this = ebs_as<evc_CueImage>( static_cast<ebs_Object*>( object.create( classIdA ) ) );
    return *this;
}
