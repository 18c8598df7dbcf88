#pragma once

#include "egc_FFT2D.h"
#include "evc_FloatCue.h"
#include "vfh_PatchFrame.h"

// Makes a cue of the texture around the landmarks of a face: of each region, the magnitudes of a ring of frequencies.
class vfh_Converter : public epi_Module
{
    K_OBJECT( vfh_Converter, epi_Module )
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    // Of a region, by its place among the landmarks that get a patch.
    float fMin( int32 indexA ) const;
    float fMax( int32 indexA ) const;
    float eer( int32 indexA ) const;
    float thr( int32 indexA ) const;
    ets_FloatVec featureOf( const eim_ByteImage& faceA, const ets_Float2DVec& centerA, int32 indexA ) const;

    ebs_IntArr bestRegions( int32 countA ) const;
    ebs_FloatArr weights( const ebs_IntArr& regionsA ) const;
    ebs_ObjectRef packed( const ets_FloatVec& vecA ) const;

    ebs_ObjectRef lmRefE; // an epi_Module that finds the landmarks first
    vfh_PatchFrame frameE{ {}, 0, 0, 0, true };
    ebs_ObjectRef fMinE; // in radians per pixel
    ebs_ObjectRef fMaxE;
    ebs_ObjectRef uniMapE;         // an ets_VectorMap for all regions
    ebs_ObjectRef vectorMapArrE;   // a collection with one for each
    ebs_ObjectRef eerE;            // how often a region alone mistakes people
    ebs_ObjectRef thrE;            // the similarity at which it does
    ebs_ObjectRef regionAnalyzerE; // of old models; no longer possible
    int32 subDimE = -1;            // elements of each vector that stay; -1 for all
    int32 cueVectorsE = -1;        // regions that stay, the best ones; -1 for all
    bool zeroAvgE = false;
    bool normalizeE = true; // each region to length 1
    int32 cueBitsE = 0;     // of an element: 32 keeps floats, 1 their signs
    int32 cueFormatIdE = 0;
    evc_Fermi fermiE{ 0.5f, 4 };
    float minEyeDistanceE = -1; // what a face must have to get a cue; -1 asks for nothing
    float minConfidenceE = -1;
    bool createBitVecArrCueE = false; // which needs 1 cue bit

    egc_FFT2D fftE;
};
