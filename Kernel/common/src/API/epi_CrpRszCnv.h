#pragma once

#include "epi_Module.h"
#include "ets_FloatRect.h"

class eim_ImageInfo;

// Cuts the surroundings of a face out of the image and brings them to one size, with the landmarks and the image
// information. The region is that of the landmarks, of marked points, of the image information or the whole image;
// epi_FALLBACK takes the next of these when one is missing or empty.
class epi_CrpRszCnv : public epi_Module
{
    K_OBJECT( epi_CrpRszCnv, epi_Module )
    epi_CrpRszCnv() { processApprovedOnlyE = false; }
    void fields( ebs_Fields& f ) override;

protected:
    void inProcess() const override;

private:
    void fallBack( const char* formatA, const char* nameA = "" ) const;
    // The region around a centre, if the size is set, or within a box.
    ets_FloatRect around( const ets_FloatRect& boxA, const ets_Float2DVec& centerA, const eim_Image& imageA ) const;
    bool graphRegion( const eim_Image& imageA, ets_FloatRect& regionA ) const; // false: falls back
    bool clusterRegion( const eim_Image& imageA, ets_FloatRect& regionA ) const;
    bool infoRegion( const eim_Image& imageA, const eim_ImageInfo& infoA, ets_FloatRect& regionA ) const;
    ets_FloatRect imageRegion( const eim_Image& imageA ) const;
    ets_FloatRect region( const eim_Image& imageA, const eim_ImageInfo& infoA, float& scaleA ) const;
    ets_FloatRect shaped( const ets_FloatRect& regionA, float scaleA ) const;
    void toneDownOutside( const ets_FloatRect& imageA, const ets_FloatRect& sectionA, eim_Image& outA ) const;
    void mapRecords( const ets_FloatRect& sectionA, const eim_ImageInfo& infoA ) const;

    bool hasSize() const { return srcWidthE > 0 && srcHeightE > 0; }

    epi_ActionType actionTypeE = epi_FALLBACK;
    epi_ImageSectionType imageSectionTypeE = epi_BOUNDING_BOX;
    ebs_Flags groupIdMaskE = 0xFFFFFFFF;            // the landmarks that count
    ets_FloatRect subBoundingBoxE = { 0, 0, 1, 1 }; // the part of the region that counts
    int32 widthE = 128;                             // of the result
    int32 heightE = 128;
    float objectSizeRatioE = 0.7f; // the share of the result that the region takes up
    epi_DCRID inImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID inImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID inGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID inPoiClusterIdE = epi_UNUSED;
    epi_DCRID outImageIdE = epi_MAIN_BYTE_IMAGE;
    epi_DCRID outImageInfoIdE = epi_MAIN_IMAGE_INFO;
    epi_DCRID outGraphIdE = epi_MAIN_SPATIAL_GRAPH;
    epi_DCRID outPoiClusterIdE = epi_UNUSED;
    bool lockAspectRatioE = true;
    float srcWidthE = 0; // with the height, the size of the region as shares of the image
    float srcHeightE = 0;
    bool cropOnlyE = false; // takes as many pixels as the result has
};
