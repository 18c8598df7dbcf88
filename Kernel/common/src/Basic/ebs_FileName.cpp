/*
 * Answers questions about file names by their text and finds files through an environment
 * variable. ebs_currentDir() and ebs_isAbsolutePath() pass straight on to esm_, and
 * ebs_searchFile() relies on the latter to leave absolute names alone. The extension that
 * ebs_fileExtension() cuts off can go to ebs_extensionType() in upper or lower case.
 */
#include "ebs_FileName.h"

#include "esm_FileName.h"

#include <cstdlib>
#include <cstring>

ebs_String ebs_currentDir()
{
    return esm_currentDir();
}

bool ebs_isAbsolutePath( const ebs_String& fileA )
{
    return esm_isAbsolutePath( fileA );
}

ebs_String ebs_fileExtension( const ebs_String& fileA )
{
    const char* const point = std::strrchr( fileA.text(), '.' );
    return point ? point + 1 : "";
}

// The result points to a string literal, so it stays valid and must not be freed.
const char* ebs_extensionType( const ebs_String& extensionA )
{
    static const char* const pictures[] = { "bmp", "dcx", "dib",  "eps", "gif",  "ico", "iff", "jpeg",
                                            "jpg", "pbm", "pcx",  "pct", "pict", "png", "pnm", "ppm",
                                            "tga", "tif", "tiff", "wmf", "xbm",  "xpm" };
    ebs_String extension = extensionA;
    ebs_toLower( extension );
    if( extension == "lst" )
        return "ebs_ObjectFList";
    if( extension == "pgm" )
        return "eim_ByteImage";
    const bool isPicture = std::any_of( std::begin( pictures ), std::end( pictures ),
                                        [&]( const char* pictureA ) { return extension == pictureA; } );
    return isPicture ? "eim_RGBByteImage" : "ebs_NoClass";
}

ebs_String ebs_searchFile( const ebs_String& fileA, const char* variableA, int32 accessModeA, bool* foundA )
{
    // Cleared first, so that both ways of returning without a hit report false; null means the
    // caller does not ask.
    if( foundA )
        *foundA = false;
    const char* const variable = std::getenv( variableA );
    if( !variable || ebs_isAbsolutePath( fileA ) )
        return fileA;

    ebs_String file = fileA, directories = variable;
    file.normaliseSlashes();
    directories.normaliseSlashes();
    const char* const separators = " ;";
    // Each step moves past one directory and its separator: "a;b" gives start 0, then 2.
    // Neighbouring separators give length 0 and are skipped, so length - 1 below is a valid index.
    for( int32 start = 0, length; start < directories.length(); start += length + 1 )
    {
        length = int32( std::strcspn( directories.text() + start, separators ) );
        if( length == 0 )
            continue;
        ebs_String path = directories.substring( start, length );
        if( path[length - 1] != '/' )
            path += '/';
        path += file;
        if( !esm_fileAccessible( path, accessModeA ) )
            continue;
        if( foundA )
            *foundA = true;
        return path;
    }
    return file;
}
