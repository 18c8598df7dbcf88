#pragma once

#include "ert_Error.h"
#include "ert_Types.h"

// For the width or height of a picture that comes out of arithmetic: raises unless it is 1 to 32768.
inline void eim_checkSide( const char* signatureA, const char* nameA, int64 sizeA )
{
    if( sizeA < 1 )
        ert_raiseError( "%s:\n%s (%lli) < 1", signatureA, nameA, sizeA );
    if( sizeA > 32768 )
        ert_raiseError( "%s:\n%s (%lli) > 32768", signatureA, nameA, sizeA );
}

// For a picture that data ask for, such as a face at the size of a model: those take some ten thousand pixels.
inline void eim_checkSize( const char* signatureA, int64 widthA, int64 heightA )
{
    eim_checkSide( signatureA, "width", widthA );
    eim_checkSide( signatureA, "height", heightA );
    if( widthA * heightA > 1 << 24 )
        ert_raiseError( "%s:\n%lli x %lli pixels are too many", signatureA, widthA, heightA );
}
