#pragma once

#include "ebs_String.h"

// One line of a command language, taken word by word. Tokens are words, numbers, quoted texts with their quotes, single
// parentheses and semicolons, and runs of other signs, as "<=". A comment begins with '#'.
class ebs_Command : public ert_RefCounter
{
public:
    explicit ebs_Command( const ebs_String& textA );
    virtual const ebs_ClassId& classId() const;

    ebs_String token( int32 numberA ) const; // of those to come, the next one being number 1; empty behind the last
    ebs_String nextToken();

private:
    int32 tokenEnd( int32 startA ) const;
    int32 skipBlanks( int32 startA ) const;

    ebs_String textE;
    int32 positionE;
};
