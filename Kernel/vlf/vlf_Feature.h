#pragma once

#include "vde_RefDistance.h"

class eim_ByteImage;
class eim_IntImage;

// The pose and the tolerances for which a feature was trained, in degrees and pixels.
class vlf_Specs : public ebs_Object
{
    K_OBJECT( vlf_Specs )
    void fields( ebs_Fields& f ) override;
    void rollBy( float angleA );
    void mirror( float angleA ); // 0: left and right, 90: top and bottom
    // How much of the feature's roll range lies in another one; below 0 when they are apart.
    float rollOverlap( float startA, float widthA ) const;
    bool covers( float tiltA, float panA, float rollA, float tolA ) const;

    float tilt = 0;
    float pan = 0;
    float roll = 0;
    float tiltDev = 0;
    float panDev = 0;
    float rollDev = 0;
    float transDev = 0;
    float scaleDev = -1;
    vde_RefDistance refDistance;
};

// A place in an image, with the tables of sums that belong to the image. It owns none of them.
class vlf_Patch : public ebs_Object
{
    K_OBJECT( vlf_Patch )
    vlf_Patch() = default;
    vlf_Patch( int32 widthA, int32 heightA, int32 imgWidthA, int32 imgHeightA, int32 intWidthA )
        : width( widthA ), height( heightA ), imgWidth( imgWidthA ), imgHeight( imgHeightA ), intWidth( intWidthA )
    {
    }
    void fields( ebs_Fields& f ) override;

    void attach( const eim_ByteImage& imageA, eim_IntImage& sumsA, eim_IntImage& squaresA ); // fills both; all of it
    bool move( int32 dxA, int32 dyA ); // false when that would leave the image
    bool stepRight() { return move( 1, 0 ); }
    bool moveTo( int32 xA, int32 yA ) { return move( xA - x, yA - y ); }
    void check( int32 widthA, int32 heightA ) const; // fails unless a feature of that size can look at it

    int32 width = 0;
    int32 height = 0;
    int32 imgWidth = 0;
    int32 imgHeight = 0;
    int32 intWidth = 0; // from row to row of the tables
    int32 x = 0;
    int32 y = 0;
    int32 stride = 1;
    const uint8* pixels = nullptr; // at the patch
    const uint32* sums = nullptr;
    const uint32* squares = nullptr;
};

// What cascades think of a patch so far. They add to it.
class vlf_Opinion : public ebs_Object
{
    K_OBJECT( vlf_Opinion )
    void fields( ebs_Fields& f ) override;
    double score() const;                 // the stages passed, and the confidence from 0 to 1
    int32 missing( int32 stagesA ) const; // of so many; at least 0
    // The confidence. That of a rejected patch is multiplied by baseA for each stage that it lacks.
    float weight( int32 stagesA, float baseA ) const;

    float activity = 0;
    uint32 stage = 0; // passed
    uint32 stages = 0;
    int32 status = 0; // what evaluate() returned
    float confidence = 0;
    int32 hit = 1;
};

class vlf_PatchSize : public ebs_Object
{
    K_OBJECT( vlf_PatchSize )
    vlf_PatchSize() = default;
    vlf_PatchSize( int32 widthA, int32 heightA ) : width( widthA ), height( heightA ) {}
    esm_InStream& read( esm_InStream& inA ) override; // also "(24,24)"
    void fields( ebs_Fields& f ) override;

    int32 width = 0;
    int32 height = 0;
};

// Judges patches stage by stage, so that most of them are rejected early. What a class does not offer fails with its
// name.
class vlf_Feature : public ebs_Object
{
    K_OBJECT( vlf_Feature )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vlf_Feature>( &objectA ); }

    virtual int32 transStep() const; // by how many pixels a search may step
    virtual int32 atoms() const;     // weak features
    virtual int32 stages() const;
    virtual int32 activeStages() const; // those in use
    virtual void activeStages( int32 stagesA );
    virtual void resetActiveStages();         // all of them
    virtual float fpr( int32 stagesA ) const; // the rate of false positives after so many stages
    virtual const vlf_Specs& specs() const;
    virtual void specs( const vlf_Specs& specsA );
    virtual int32 patchWidth() const;
    virtual int32 patchHeight() const;
    virtual void checkIntegrity() const;

    virtual float activity( const vlf_Patch& patchA ) const = 0; // of all stages, without rejection
    // 0 when all stages are passed, 1 when the patch is accepted before, -1 when it is rejected. Some classes take over
    // 1 / the standard deviation of the patch, if it is known.
    virtual int32 evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const = 0;
    virtual int32 evaluate( const vlf_Patch& patchA, float invDevA, vlf_Opinion& opinionA ) const;
    int32 evaluate( const vlf_Patch& patchA ) const;
    int32 evaluate( const vlf_Patch& patchA, float invDevA ) const;

    virtual void roll( float angleA ) = 0;   // by quarter turns, up to 270 degrees either way
    virtual void mirror( float angleA ) = 0; // as that of vlf_Specs
};
