#pragma once

#include "ebs_ObjectRef.h"
#include "ets_Float3DVec.h"

class eim_ByteImage;
class ets_Float3DAlt;
class ets_FloatVec;
class ets_VectorMap2D;
class vfv_Gabor;

// A point on the model of a face and how the image is sampled there: through Gabor wavelets, or as a patch of pixels.
// Lengths are those of the model.
struct vfv_SamplePoint
{
    ets_Float3DVec position;
    ets_Float3DVec surface; // the normal of the skin; (0, 0, -1) faces the camera
    float kAbs = 0;         // the length of the wave vectors on the first level, in radians
    float factor = 0;       // from level to level
    float sigma = 0;        // the envelope's standard deviation is sigma / k
    float radius = 0;       // half the side of the patch
    float angle = 0;        // of the first wavelet of a level, in degrees
    float axp = 0;          // wavelets lie half a turn / their number * 0.5^axp apart
    int32 levels = 0;
    int32 spin = 0;      // so many wavelets a level; where it is negative all is seen in a mirror
    float precision = 0; // wavelets end where they fade to 1 / precision; 0 stands for 100
    float score = 0;
};

class vfv_CueInfo : public ebs_Object, public vfv_SamplePoint
{
    K_OBJECT( vfv_CueInfo )
    bool operator==( const ebs_Object& objectA ) const override { return ebs_as<vfv_CueInfo>( &objectA ); }
    void fields( ebs_Fields& f ) override;

    int32 jetSize() const;
    float effRadius() const;                            // of the largest wavelets
    float logPrecision( const char* signatureA ) const; // which an error names
    void mirror( float xCenterA );                      // at the plane x = xCenterA
    void share( const vfv_CueInfo& infoA );             // becomes the other one, with the same maps

    // The magnitudes of the wavelets, level by level. The pose brings the model into the image, and the map brings what
    // it gives to the landmarks.
    void getAbsGaborJet( const eim_ByteImage& imageA, const ets_Float3DAlt& poseA, const ets_VectorMap2D& mapA,
                         const vfv_Gabor& gaborA, ets_FloatVec& jetA ) const;

    ebs_ObjectRef ivmap; // an eim_ImageVecMap, which makes the vector of a patch
    ebs_ObjectRef map;   // an ets_VectorMap for that vector

private:
    void textFields( ebs_Fields& f );
    void oldTextFields( ebs_Fields& f );
    void binaryFields( ebs_Fields& f, int32 versionA );
};
