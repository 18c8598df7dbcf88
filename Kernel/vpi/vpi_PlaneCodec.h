#pragma once

#include "ebs_ByteArr.h"
#include "ebs_IntArr.h"

class eim_ByteImage;
class eim_UVByteImage;

// How coarsely pictures are stored. The steps of the frequencies rise from the floor; that of a block's mean, which is
// told by its difference from those above and to the left, is the floor and the base.
struct vpi_PlaneParam
{
    void fields( ebs_Fields& f );
    void stepTable( ebs_IntArr& tableA ) const;   // 1 to 65536
    void factorTable( ebs_IntArr& tableA ) const; // their reciprocals, with 16 bits behind the point

    float floor = 10;
    float factor = 7;
    float base = 40;
    int32 radius = 100;   // of the ellipse of full quality, in percent of the half picture
    int32 outDownExp = 0; // outside it steps are 2^this as large
};

// Stores pictures with small losses: cosine transforms of 8 x 8 pixels, their coarse values, and those packed. Damaged
// bytes raise an error or give another picture, whose size they can hold.
void vpi_encode( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, ebs_ByteArr& bytesA );
void vpi_encode( const vpi_PlaneParam& paramA, const eim_UVByteImage& imageA, ebs_ByteArr& bytesA );
void vpi_decode( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_ByteImage& imageA );
void vpi_decode( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_UVByteImage& imageA );

// The bytes of a picture before they are packed.
void vpi_encodePlane( const vpi_PlaneParam& paramA, const eim_ByteImage& imageA, ebs_ByteArr& bytesA );
void vpi_decodePlane( const vpi_PlaneParam& paramA, const ebs_ByteArr& bytesA, eim_ByteImage& imageA );

// One block of it, whose column and row are counted in blocks. dcA is the sum of its pixels as its neighbours let
// expect it, and shiftA makes the steps larger. Returns the sum that it has once it is decoded.
int32 vpi_encodeBlock( const vpi_PlaneParam& paramA, int32 dcA, int32 shiftA, const eim_ByteImage& imageA,
                       int32 columnA, int32 rowA, ebs_ByteArr& bytesA );
int32 vpi_decodeBlock( const vpi_PlaneParam& paramA, int32 dcA, int32 shiftA, eim_ByteImage& imageA, int32 columnA,
                       int32 rowA, const ebs_ByteArr& bytesA );
