#pragma once

#include "evc_CueCollection.h"

class ege_Cluster2D;
class eim_Image;

// A picture with a cue at every position. A cue that it hands out may be a view that the next one replaces.
class evc_CueImage : public evc_Cue
{
    K_OBJECT( evc_CueImage, evc_Cue )
    virtual int32 width() const = 0;
    virtual int32 height() const = 0;
    virtual const evc_Cue& cue( float xA, float yA ) const = 0;
    virtual bool acceptsCueClass( const ebs_ClassId& classIdA ) const;
    virtual const ebs_ClassId& collectionClassId() const;    // of what extractCues() fills
    virtual bool subPixelPrecision() const { return false; } // whether cues change between whole positions

    virtual evc_CueCollection& extractCues( const ege_Cluster2D& clusterA, evc_CueCollection& outCueCollectionA ) const;

    // The order of the arguments is that of the comparison.
    using evc_Cue::disp;
    using evc_Cue::sim;
    virtual float sim( float xA, float yA, const evc_Cue& cueA ) const { return cue( xA, yA ).sim( cueA ); }
    virtual float sim( const evc_Cue& cueA, float xA, float yA ) const { return cueA.sim( cue( xA, yA ) ); }
    virtual float disp( float xA, float yA, const evc_Cue& cueA, ets_Float2DVec& vecA ) const
    {
        return cue( xA, yA ).disp( cueA, vecA );
    }
    virtual float disp( const evc_Cue& cueA, float xA, float yA, ets_Float2DVec& vecA ) const
    {
        return cueA.disp( cue( xA, yA ), vecA );
    }

    // The same for each point and the member in its place; the collection has as many, at least.
    virtual ebs_FloatArr& simArr( const ege_Cluster2D& clusterA, const evc_CueCollection& cueArrA,
                                  ebs_FloatArr& simArrA ) const;
    virtual ebs_FloatArr& simArr( const evc_CueCollection& cueArrA, const ege_Cluster2D& clusterA,
                                  ebs_FloatArr& simArrA ) const;
    virtual ets_Float2DVecArr& dispArr( const ege_Cluster2D& clusterA, const evc_CueCollection& cueArrA,
                                        ebs_FloatArr& simArrA, ets_Float2DVecArr& vecArrA ) const;
    virtual ets_Float2DVecArr& dispArr( const evc_CueCollection& cueArrA, const ege_Cluster2D& clusterA,
                                        ebs_FloatArr& simArrA, ets_Float2DVecArr& vecArrA ) const;
};

class evc_CueImagePtr : public ert_TmplPtr<evc_CueImage>
{
public:
    using ert_TmplPtr<evc_CueImage>::ert_TmplPtr;
    using ert_TmplPtr<evc_CueImage>::operator=;
    evc_CueImagePtr& create( const ebs_ClassId& classIdA );
};

// Makes cue images of pictures.
class evc_Trafo : public ebs_Object
{
    K_OBJECT( evc_Trafo )
    virtual bool isEquivalent( const evc_Trafo& trafoA ) const = 0; // it would make the same
    virtual const ebs_ClassId& cueImageClassId() const = 0;
    virtual evc_CueImage& transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const = 0;
};
using evc_TrafoPtr = ert_TmplPtr<evc_Trafo>;
