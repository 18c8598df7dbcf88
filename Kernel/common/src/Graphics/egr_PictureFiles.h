#pragma once

class egr_Bitmap;
class esm_InStream;
class esm_OutStream;

// The picture files that bitmaps can be: what a file holds is checked as it is read, and a format's oddities stay here.
// Numbers are written in the byte order of the machine, which is the little-endian one that the formats want.

// Grey bitmaps become files of 8 bits, coloured ones of 24. Files that are not understood give a warning and leave the
// bitmap as it is.
void egr_writeBmp( esm_OutStream& outA, const egr_Bitmap& bitmapA );
void egr_writeGrayBmp( esm_OutStream& outA, const egr_Bitmap& bitmapA ); // 8 bits for coloured ones too
void egr_readBmp( esm_InStream& inA, egr_Bitmap& bitmapA );

// Grey and egr_LONG_RGB bitmaps, in binary.
void egr_writePgm( esm_OutStream& outA, const egr_Bitmap& bitmapA );
void egr_readPgm( esm_InStream& inA, egr_Bitmap& bitmapA );
void egr_writePpm( esm_OutStream& outA, const egr_Bitmap& bitmapA );
void egr_readPpm( esm_InStream& inA, egr_Bitmap& bitmapA );

// The same bitmaps, not compressed. Files of either byte order and with a palette are read.
void egr_writeTiff( esm_OutStream& outA, const egr_Bitmap& bitmapA );
void egr_readTiff( esm_InStream& inA, egr_Bitmap& bitmapA );
