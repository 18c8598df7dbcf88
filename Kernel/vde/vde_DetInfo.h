#pragma once

#include "ebs_FloatArr.h"
#include "ebs_IntArr.h"
#include "ets_Float2DVecArr.h"

// One detection: where the patch of the detector matches the image. It covers the rectangle from ( x, y ) on whose
// sides are those of the patch times z, the size.
class vde_DetInfo : public ebs_Object
{
    K_OBJECT( vde_DetInfo )
    vde_DetInfo() = default;
    vde_DetInfo( const ets_Float3DVec& ulsA, float actA, float tiltA = 0, float panA = 0, float rollA = 0,
                 int32 gdxA = 0, int32 hitA = 1 )
        : uls( ulsA ), tilt( tiltA ), pan( panA ), roll( rollA ), act( actA ), gdx( gdxA ), hit( hitA )
    {
    }
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_DetInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    // Between the corner and the centre of the rectangle; the size stays.
    static ets_Float3DVec ulsToRect( const ets_Float3DVec& ulsA, int32 widthA, int32 heightA );
    static ets_Float3DVec rectToUls( const ets_Float3DVec& centerA, int32 widthA, int32 heightA );

    ets_Float3DVec uls; // the upper left corner and the size
    float tilt = 0;     // the pose of the head in degrees
    float pan = 0;
    float roll = 0;
    float act = 0; // how strong it is; a candidate of 0 or less is not taken for found
    int32 gdx = 0; // the group that the detector puts it into
    int32 hit = 1; // how many detections it stands for
};

// Detections of one detector, whose patch has the width and height that the operations take. Two overlap when they
// share more than thrA times the smaller one's area. Suppression leaves the strongest ones, in falling order, and adds
// up the hits of those that they replace if group and roll agree; from a threshold of 1 on it does nothing.
class vde_DetInfoArr : public ebs_Object, public ert_TmplArr<vde_DetInfo>
{
    K_OBJECT( vde_DetInfoArr )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_DetInfoArr>( &objectA ); }
    void fields( ebs_Fields& f ) override;
    void free() override { clear(); }

    ebs_IntArr sortIndex( int32 modeA ) const; // orders by activity: see ebs_IntArr
    int32 pruneByHits( int32 minHitsA );       // keeps those with as many hits; returns their number
    int32 suppressOverlaps( float thrA, int32 widthA, int32 heightA );
    int32 suppressOverlapsSamePose( float thrA, int32 widthA, int32 heightA ); // keeps those of another tilt or pan

    // Groups what overlaps a strong detection. Returns the number of groups, which lie one behind the other in orderA,
    // each led by its strongest.
    int32 mergeOverlaps( float thrA, int32 widthA, int32 heightA, ebs_IntArr& orderA, ebs_IntArr& groupSizeA ) const;
};

// The same suppression over arrays that belong together.
int32 vde_suppressOverlaps( float thrA, int32 widthA, int32 heightA, ets_Float3DVecArr& ulsArrA,
                            ebs_FloatArr& actArrA );
int32 vde_suppressOverlaps( float thrA, int32 widthA, int32 heightA, ets_Float3DVecArr& ulsArrA, ebs_FloatArr& actArrA,
                            ebs_FloatArr& extraArrA );
