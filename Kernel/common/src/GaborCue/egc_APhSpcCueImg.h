#pragma once

#include "egc_GaborTrf.h"
#include "egc_SpcTrafo.h"
#include "eim_PyramidalImage.h"

// Computes each jet from the grey picture when it is asked for, also between pixels: for a few points. All calls give
// the same jet object. Copies and stored images are empty. Slots and parts of jets are those of egc_SpcTrafo.
class egc_APhSpcCueImg : public evc_CueImage
{
    K_OBJECT( egc_APhSpcCueImg, evc_CueImage )
    void fields( ebs_Fields& f ) override;
    void free() override { pictureE.clear(); }
    void create( const eim_Image& imageA, const egc_GaborParam& gaborParamA );

    int32 width() const override { return pictureE->image.width(); }
    int32 height() const override { return pictureE->image.height(); }
    bool acceptsCueClass( const ebs_ClassId& classIdA ) const override;
    const ebs_ClassId& collectionClassId() const override;
    evc_CueCollection& extractCues( const ege_Cluster2D& clusterA,
                                    evc_CueCollection& outCueCollectionA ) const override;

    const egc_APhCue& cue( float xA, float yA ) const override { return cue( xA, yA, -1 ); }
    const egc_APhCue& cue( float xA, float yA, int32 slotA ) const
    {
        return pictureE->trafo.jetAt( xA, yA, pictureE->image, slotA );
    }
    const egc_APhCue& cue( const ets_Float2DVec& vecA, int32 slotA = -1 ) const { return cue( vecA.x, vecA.y, slotA ); }
    const egc_APhCue& partOfCue( float xA, float yA, int32 firstA, int32 countA, int32 slotA = -1 ) const
    {
        return pictureE->trafo.jetAt( xA, yA, pictureE->image, firstA, countA, slotA );
    }
    const egc_APhCue& partOfCue( const ets_Float2DVec& vecA, int32 firstA, int32 countA, int32 slotA = -1 ) const
    {
        return partOfCue( vecA.x, vecA.y, firstA, countA, slotA );
    }

private:
    struct Picture
    {
        eim_PyramidalImage image;
        egc_SpcTrafo trafo;
    };
    ebs_State<Picture> pictureE;
};

class egc_APhSpcTrf : public egc_GaborTrf
{
    K_OBJECT( egc_APhSpcTrf, evc_Trafo )
    void fields( ebs_Fields& f ) override;
    const ebs_ClassId& cueImageClassId() const override { return egc_APhSpcCueImg::record(); }
    evc_CueImage& transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const override;
};
