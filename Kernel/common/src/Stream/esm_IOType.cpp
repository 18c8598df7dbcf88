#include "esm_IOType.h"

bool esm_ioTypeOfExtension( const ert_String& extensionA, esm_IOType& ioTypeA )
{
    static const struct
    {
        const char* extension;
        esm_IOType type;
    } types[] = { { "bmp", esm_IO_BMP },  { "ico", esm_IO_BMP },   { "jpg", esm_IO_JPEG }, { "jpeg", esm_IO_JPEG },
                  { "tif", esm_IO_TIFF }, { "tiff", esm_IO_TIFF }, { "pgm", esm_IO_PGM },  { "ppm", esm_IO_PPM },
                  { "png", esm_IO_PNG },  { "pnm", esm_IO_PNM },   { "tga", esm_IO_TGA },  { "gif", esm_IO_GIF },
                  { "pcx", esm_IO_PCX } };
    ert_String extension = extensionA;
    extension.toLower();
    for( const auto& row : types )
    {
        if( extension != row.extension )
            continue;
        ioTypeA = row.type;
        return true;
    }
    return false;
}
