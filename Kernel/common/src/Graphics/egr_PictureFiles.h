#pragma once

class ebs_ClassId;
class egr_Bitmap;
class esm_InStream;
class esm_OutStream;

// The picture files that bitmaps can be: what a file holds is checked as it is read, and a format's oddities stay here.
// Numbers are written in the byte order of the machine, which is the little-endian one that the formats want.

// Files that are not understood give a warning and leave the bitmap as it is.
struct egr_Bmp
{
    static const ebs_ClassId& classId();
    static void write( esm_OutStream& outA, const egr_Bitmap& bitmapA ); // 8 bits for grey bitmaps, 24 for others
    static void write8Bit( esm_OutStream& outA, const egr_Bitmap& bitmapA );
    static void write24Bit( esm_OutStream& outA, const egr_Bitmap& bitmapA );
    static void read( esm_InStream& inA, egr_Bitmap& bitmapA );
};

// Grey bitmaps, in binary.
struct egr_Pgm
{
    static const ebs_ClassId& classId();
    static bool detect( esm_InStream& inA ); // whether such a file comes next
    static void write( esm_OutStream& outA, const egr_Bitmap& bitmapA );
    static void read( esm_InStream& inA, egr_Bitmap& bitmapA );
};

// The same for egr_LONG_RGB bitmaps.
struct egr_Ppm
{
    static const ebs_ClassId& classId();
    static bool detect( esm_InStream& inA );
    static void write( esm_OutStream& outA, const egr_Bitmap& bitmapA );
    static void read( esm_InStream& inA, egr_Bitmap& bitmapA );
};

// Both kinds, not compressed. Files of either byte order and with a palette are read.
struct egr_Tiff
{
    static const ebs_ClassId& classId();
    static void write( esm_OutStream& outA, const egr_Bitmap& bitmapA );
    static void read( esm_InStream& inA, egr_Bitmap& bitmapA );
};
