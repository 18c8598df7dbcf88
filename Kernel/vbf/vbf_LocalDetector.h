#pragma once

#include "vbf_LocalScanner.h"
#include "vde_LandmarkSearch.h"

// Moves the nodes of a graph onto the landmarks near them by their bits. The result is a confidence.
class vbf_LocalDetector : public ebs_Object
{
    K_OBJECT( vbf_LocalDetector )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vbf_LocalDetector>( &objectA ); }
    virtual const ebs_FloatArr& actArr() const; // of each landmark, the last time
    virtual float process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                           egp_SpatialGraph& outGraphA ) const = 0;
};

// Finds landmarks by a bit feature each, at the place of its highest activity in a small window around the one where
// the rough graph has the landmark. There may be several levels of features: the best of them counts, or they are a
// filter one after the other.
class vbf_AdvancedLocalScanDetector : public vbf_LocalDetector
{
    K_OBJECT( vbf_AdvancedLocalScanDetector, vbf_LocalDetector )
    void fields( ebs_Fields& f ) override;
    const ebs_FloatArr& actArr() const override { return workE->search.activities; }
    float process( const eim_ByteImage& imageA, const egp_SpatialGraph& inGraphA,
                   egp_SpatialGraph& outGraphA ) const override;

protected:
    void shapeFields( ebs_Fields& f );
    void check( ebs_Fields& f );
    virtual bool isPlain() const { return false; }

    int32 patchWidthE = 0; // in bits
    int32 patchHeightE = 0;
    int32 scanWidthE = 0; // how far around the predicted place the patch is moved, in pixels
    int32 scanHeightE = 0;
    int32 scaleExpE = 0; // see vbf_LocalScanner
    vde_LandmarkModel modelE;
    ebs_ObjectRef featureArrE;
    ebs_ObjectRef bitParamE;     // a vbf_BitParam, or one for each level
    float outlierDistanceE = -1; // none when it is not above 0
    bool sequentialFilterE = false;
    ebs_ObjectRef pcaMapE; // the shapes of a model, as objects with known numbers
    int32 dimPcaSubSpaceE = 0;
    ebs_StringList labelListE;
    ebs_StringList featureTagListE;
    bool weightedPositionE = false; // see vbf_LocalScanInfo

private:
    struct Level
    {
        vbf_BitParam bitParam;
        std::vector<const vbf_Feature*> features; // of each landmark
    };
    using Levels = std::vector<Level>;
    struct Work
    {
        vde_LandmarkSearch search;
        vbf_LocalScanner scanner;
    };
    const Levels& levels() const;
    void findBest( const Levels& levelsA ) const;
    void sequentialScan( const Levels& levelsA ) const;
    void constrainShape( egp_SpatialGraph& graphA ) const;

    ebs_Cache<Levels> levelsE;
    ebs_State<Work> workE;
};

// The same without all of these choices. The best place counts, however bad it is. The bits are those of a vbf_Scanner,
// which has no use for the last column and row of an image.
class vbf_LocalScanDetector : public vbf_AdvancedLocalScanDetector
{
    K_OBJECT( vbf_LocalScanDetector, vbf_AdvancedLocalScanDetector )
    void fields( ebs_Fields& f ) override;

protected:
    bool isPlain() const override { return true; }
};
