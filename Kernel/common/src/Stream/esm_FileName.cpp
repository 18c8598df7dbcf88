#include "esm_FileName.h"

#include <cstdlib>
#include <unistd.h>

ert_String esm_currentDir()
{
    char* const directory = ::getcwd( nullptr, 0 );
    if( !directory )
        ert_printMessage( "ert_String esm_currentDir(): cannot determine current directory" );
    const ert_String result = directory;
    std::free( directory );
    return result;
}

bool esm_fileAccessible( const ert_String& fileA, int32 accessModeA )
{
    return ::access( fileA.text(), accessModeA ) == 0;
}

bool esm_isAbsolutePath( const ert_String& pathA )
{
    const char letter = char( pathA[0] | 0x20 );
    return pathA[0] == '/' ||
           ( pathA.length() > 2 && letter >= 'a' && letter <= 'z' && pathA[1] == ':' && pathA[2] == '/' );
}

void ert_String::normalizePath()
{
    replace( '\\', '/' );
    if( !esm_isAbsolutePath( *this ) )
    {
        ert_String path = esm_currentDir();
        path += '/';
        path += *this;
        *this = path;
    }
    for( int32 pos = 0; find( "/./", pos, pos ); )
        remove( pos, 2 );
    for( int32 pos = 0; find( "/../", pos, pos ); )
    {
        int32 parent = pos - 1;
        while( parent >= 0 && text()[parent] != '/' )
            --parent;
        if( parent < 0 )
        {
            ert_printMessage( "void ert_TmplString< T >::normalizePath(): processed path contains parent directory "
                              "string '..' but parent directory cannot be determined" );
            return;
        }
        remove( parent + 1, pos + 3 - parent );
        pos = parent;
    }
}
