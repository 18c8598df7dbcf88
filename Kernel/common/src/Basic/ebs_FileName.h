#pragma once

#include "ebs_String.h"

ebs_String ebs_currentDir();
bool ebs_isAbsolutePath( const ebs_String& fileA );            // "/a" or "C:/a"
ebs_String ebs_fileExtension( const ebs_String& fileA );       // behind the last point; empty when there is none
const char* ebs_extensionType( const ebs_String& extensionA ); // the name of the class that such files hold

// Looks for a file in the directories that an environment variable lists, separated by blanks or semicolons. The access
// mode is that of access(). When the file is in none of them, the name comes back.
ebs_String ebs_searchFile( const ebs_String& fileA, const char* variableA, int32 accessModeA, bool* foundA = nullptr );
