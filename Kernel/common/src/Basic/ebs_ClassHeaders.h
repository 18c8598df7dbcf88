// Reads the headers of the classes in the list of K_LIBRARY. After it, the list is K_CLASSES and each of its rows is
// nothing until the reader says what it wants. K_TERSE is read here only.

#define K_JOIN_EXPANDED( first, second ) first##second
#define K_JOIN( first, second ) K_JOIN_EXPANDED( first, second )
#define K_STRING_EXPANDED( text ) #text
#define K_STRING( text ) K_STRING_EXPANDED( text )
#define K_CLASSES K_STRING( K_JOIN( K_LIBRARY, _classes.def ) )

#define K_CLASS( index, C, B )
#define K_UNREADY( index, C, B )
#define K_ABSTRACT( index, C, B )
#define K_NAME( index, name, baseName )
#ifndef K_TERSE
#define K_TERSE( C )
#endif
#include K_CLASSES
#undef K_CLASS
#undef K_UNREADY
#undef K_ABSTRACT
#undef K_NAME
#undef K_TERSE
#define K_TERSE( C )
