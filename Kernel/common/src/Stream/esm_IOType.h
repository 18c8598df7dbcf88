#pragma once

#include "ert_String.h"

// How a stream carries values: as text, or as the raw bytes of any other type.
enum esm_IOType : int32
{
    esm_IO_AUTO = 1, // found out when the stream is opened
    esm_IO_ASCII,
    esm_IO_BINARY,
    esm_IO_BINARY_V1,
    esm_IO_BINARY_V2,
    esm_IO_TIFF,
    esm_IO_BMP,
    esm_IO_JPEG,
    esm_IO_GIF = 10,
    esm_IO_PCX,
    esm_IO_TGA,
    esm_IO_PNM,
    esm_IO_PNG,
    esm_IO_PGM,
    esm_IO_PPM
};

enum esm_SeekType : int32
{
    esm_SEEK_START,
    esm_SEEK_CURRENT,
    esm_SEEK_END
};

// The type of a picture file by the extension of its name.
bool esm_ioTypeOfExtension( const ert_String& extensionA, esm_IOType& ioTypeA );
