#pragma once

#include "ebs_ObjectList.h"
#include "egp_SpatialGraph.h"
#include "vfv_CueInfo.h"

// The points at which a face is sampled.
class vfv_CueModel : public ebs_Object
{
    K_OBJECT( vfv_CueModel )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfv_CueModel>( &objectA ); }

    virtual int32 size() const = 0;
    virtual const vfv_CueInfo& cueInfo( int32 indexA ) const = 0; // valid until the next call
    int32 jetSize( int32 indexA ) const { return cueInfo( indexA ).jetSize(); }
    int32 vectorSize() const; // of all jets
};

class vfv_CueInfoList : public vfv_CueModel
{
    K_OBJECT( vfv_CueInfoList, vfv_CueModel )
    void fields( ebs_Fields& f ) override;
    int32 size() const override { return listE.size(); }
    const vfv_CueInfo& cueInfo( int32 indexA ) const override { return listE[indexA].object<vfv_CueInfo>(); }

private:
    ebs_ObjectList listE;
};

// The points of another model, each followed by its mirror image.
class vfv_SymCueModel : public vfv_CueModel
{
    K_OBJECT( vfv_SymCueModel, vfv_CueModel )
    vfv_SymCueModel( const ebs_ObjectPtr& baseModelA, float xCenterA ) : xCenterE( xCenterA ) // shares the model
    {
        baseModelE.share( baseModelA );
    }
    void fields( ebs_Fields& f ) override;
    int32 size() const override { return 2 * baseModel().size(); }
    const vfv_CueInfo& cueInfo( int32 indexA ) const override;

private:
    const vfv_CueModel& baseModel() const { return baseModelE.object<vfv_CueModel>(); }

    ebs_ObjectRef baseModelE;
    float xCenterE = 0; // of the plane that is the mirror
    ebs_Cache<vfv_CueInfo> mirroredE;
};

egp_SpatialGraph vfv_cueGraph( const vfv_CueModel& modelA ); // the positions, as nodes without ids
