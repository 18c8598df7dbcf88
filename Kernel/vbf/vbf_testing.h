#pragma once

#include "ebs_testing.h"
#include "eim_testing.h"
#include "vbf_CoverFeatures.h"
#include "vbf_ScanDetector.h"

// What tests of bit detectors share.
namespace vbf_testing
{

inline bool isInEllipse( float xA, float yA, float centerXA, float centerYA, float radiusXA, float radiusYA )
{
    const float x = ( xA - centerXA ) / radiusXA, y = ( yA - centerYA ) / radiusYA;
    return x * x + y * y < 1;
}

// A faint pattern with a pair of dark eyes and a mouth in a bright face, which is that wide and high.
inline eim_ByteImage facePicture( int32 widthA, int32 heightA, float xA, float yA, float sizeA )
{
    eim_ByteImage image( widthA, heightA );
    for( int32 row = 0; row < heightA; ++row )
        for( int32 column = 0; column < widthA; ++column )
        {
            const float x = ( float( column ) + 0.5f - xA ) / sizeA, y = ( float( row ) + 0.5f - yA ) / sizeA;
            const bool isDark = isInEllipse( x, y, 0.3f, 0.35f, 0.12f, 0.08f ) ||
                                isInEllipse( x, y, 0.7f, 0.35f, 0.12f, 0.08f ) ||
                                isInEllipse( x, y, 0.5f, 0.75f, 0.2f, 0.07f );
            image.row( row )[column] = isDark ? 40
                                       : isInEllipse( x, y, 0.5f, 0.5f, 0.45f, 0.5f )
                                           ? 200
                                           : 100 + ( 3 * column + 5 * row ) % 4;
        }
    return image;
}

// Knows the face by its bits: of the middle of the patch no more may differ than the limit.
inline vbf_FullFeature faceFeature( const vbf_BitParam& paramA, int16 limitA )
{
    vbf_Scanner scanner;
    scanner.assign( facePicture( 60, 60, 10, 10, 24 ), 1 );
    scanner.setBitParam( paramA );
    vbf_FullFeature feature;
    feature.patchSize( 24, 24 );
    scanner.goTo( 10, 10 );
    const uint32* const patch = scanner.patch();
    for( int32 x = 0; x < 24; ++x )
        for( const uint32 word : { 0x000FFFF0u, patch[x] } ) // the mask comes first
            feature.mpArr.append( int32( word ) );
    feature.thrArr.append( limitA );
    feature.ffcArr.append( 1 );
    return feature;
}

inline void expectFace( const ets_Float3DVec& ulsA, float xA, float yA, float scaleA )
{
    EXPECT_NEAR( ulsA.x, xA, 1.5f * scaleA );
    EXPECT_NEAR( ulsA.y, yA, 1.5f * scaleA );
    EXPECT_NEAR( ulsA.z, scaleA, 0.15f * scaleA );
}

} // namespace vbf_testing
