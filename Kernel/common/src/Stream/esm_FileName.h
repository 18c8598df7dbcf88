#pragma once

#include "ert_String.h"

ert_String esm_currentDir();
bool esm_isAbsolutePath( const ert_String& pathA ); // from "/" or "C:/" on
bool esm_fileAccessible( const ert_String& fileA, int32 accessModeA );
