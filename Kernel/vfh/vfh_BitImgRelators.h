#pragma once

#include "ebs_ObjectRef.h"
#include "evc_Relator.h"

#include <vector>

struct ets_Int2DVec;
class vfh_BitImgCue;

// Look for patches of one bit image in another. Those of the same face move together with their neighbours, those of
// different faces each to somewhere else.

// Which part of a grid of patches moves in groups: two neighbours belong to one when their displacements are closer
// than maxDevA. Two patches of each group don't count.
float vfh_coherence( const std::vector<ets_Int2DVec>& displacementsA, int32 colsA, int32 maxDevA );

// With patches around landmarks.
class vfh_BitImgRelator : public evc_Relator
{
    K_OBJECT( vfh_BitImgRelator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    std::vector<ets_Int2DVec> centers( const vfh_BitImgCue& cueA, const char* signatureA ) const;
    ets_Int2DVec displacement( const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A,
                               const ets_Int2DVec& centerA ) const;

    int32 patchWidthE = 32; // or 16
    int32 searchWidthE = 96;
    int32 maxDevE = 0;
    ebs_ObjectRef refGraphE; // an egp_SpatialGraph, which goes onto the landmarks of the first cue
    int32 patchBitE = 12;    // the group of the nodes that form the grid; -1 for all
    int32 colsE = 0;
};

// With patches of 32 x 32 bits that stand side by side.
class vfh_BitImgRigid32Relator : public evc_Relator
{
    K_OBJECT( vfh_BitImgRigid32Relator, evc_Relator )
    void fields( ebs_Fields& f ) override;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;

private:
    float simOneWay( const vfh_BitImgCue& cue1A, const vfh_BitImgCue& cue2A ) const;

    int32 xbE = 0; // the first patch, counted in patches
    int32 ybE = 0;
    int32 colsE = 0;
    int32 rowsE = 0;
    int32 maxDevE = 0;
    bool symmetricE = false; // compares the second cue with the first one too
};
