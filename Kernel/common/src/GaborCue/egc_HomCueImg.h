/*
 * Cue images that keep a finished jet for each pixel in one array, so that a lookup reads memory
 * instead of computing responses. The template holds the size, the array and the class queries.
 * The two images built on it fix the kind of jet and differ in what cue() does off the pixel grid:
 * one hands out the nearest jet as it is, the other moves its phases on first. The transforms at
 * the end tie egc_SpectralTrf to one image class each.
 */
#pragma once

#include "egc_GaborTrf.h"
#include "egc_HomCueArr.h"

// Holds the jets of all pixels. The picture continues on its opposite side.
template<class CueArr>
class egc_HomCueImg : public evc_CueImage
{
public:
    using evc_CueImage::operator=;
    using Cue = typename CueArr::Member;

    void init( int32 widthA, int32 heightA, const egc_GaborParam& gaborParamA ); // the jets are not set
    void create( const egc_GaborParam& gaborParamA, const egc_FrqTrafo& trafoA, const eim_ComplexImage& spectrumA );

    int32 width() const override { return widthE; }
    int32 height() const override { return heightE; }
    bool acceptsCueClass( const ebs_ClassId& classIdA ) const override { return classIdA.isKindOf( Cue::record() ); }
    const ebs_ClassId& collectionClassId() const override { return CueArr::record(); }

protected:
    const Cue& nearest( float xA, float yA ) const; // to that position
    void checkJets( ebs_Fields& f ) const;

    int32 widthE = 0;
    int32 heightE = 0;
    // In a picture 128 wide, the jet of x = 3, y = 2 is element 2 * 128 + 3 = 259.
    CueArr cueArrE; // row by row
};

class egc_APhHomCueImg : public egc_HomCueImg<egc_APhHomCueArr>
{
    K_OBJECT( egc_APhHomCueImg, evc_CueImage )
    void fields( ebs_Fields& f ) override;
    // Between pixels the phases of the nearest one are moved on.
    const egc_APhCue& cue( float xA, float yA ) const override;
    evc_CueCollection& extractCues( const ege_Cluster2D& clusterA,
                                    evc_CueCollection& outCueCollectionA ) const override; // not implemented

private:
    // cue() returns a reference, so a jet that is computed and not stored needs a place that
    // outlives the call.
    ebs_Cache<egc_APhCue> movedCueE;
};

class egc_AbsHomCueImg : public egc_HomCueImg<egc_AbsHomCueArr>
{
    K_OBJECT( egc_AbsHomCueImg, evc_CueImage )
    void fields( ebs_Fields& f ) override;
    bool subPixelPrecision() const override { return true; }
    const egc_AbsCue& cue( float xA, float yA ) const override { return nearest( xA, yA ); }
    const egc_AbsCue& cue( const ets_Float2DVec& vecA ) const { return cue( vecA.x, vecA.y ); }
    evc_CueCollection& extractCues( const ege_Cluster2D& clusterA,
                                    evc_CueCollection& outCueCollectionA ) const override;
};

class egc_APhHomTrf : public egc_SpectralTrf<egc_APhHomCueImg>
{
    K_OBJECT( egc_APhHomTrf, evc_Trafo )
    void fields( ebs_Fields& f ) override;
};

class egc_AbsHomTrf : public egc_SpectralTrf<egc_AbsHomCueImg>
{
    K_OBJECT( egc_AbsHomTrf, evc_Trafo )
    void fields( ebs_Fields& f ) override;
};
