#pragma once

#include "ets_IntRect.h"

class egp_SpatialGraph;
class eim_Image;

// Turns an image and the landmarks in it into others: what happens to the pixels happens to the nodes. Input and output
// may be the same.
class vde_ImageTrafo : public ebs_Object
{
    K_OBJECT( vde_ImageTrafo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vde_ImageTrafo>( &objectA ); }
    virtual bool handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const; // images of these classes
    virtual void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA ) const;
    virtual void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA,
                          egp_SpatialGraph& outGraphA ) const;
};

// Cuts out a region and makes it smaller: a pixel is the mean of factor x factor.
class vde_DownscaleImageTrafo : public vde_ImageTrafo
{
    K_OBJECT( vde_DownscaleImageTrafo, vde_ImageTrafo )
    vde_DownscaleImageTrafo() = default;
    vde_DownscaleImageTrafo( const ets_IntRect& regionA, int32 factorA ) : region( regionA ), factor( factorA ) {}
    void fields( ebs_Fields& f ) override;
    bool handles( const ebs_ClassId& inClassA, const ebs_ClassId& outClassA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA ) const override;
    void process( const eim_Image& inImageA, const egp_SpatialGraph& inGraphA, eim_Image& outImageA,
                  egp_SpatialGraph& outGraphA ) const override;

    ets_IntRect region; // without area the whole image
    int32 factor = 1;
};
