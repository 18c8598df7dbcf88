/*
 * Cuts a line into tokens on demand. positionE rests at the start of the next token, or at the '#'
 * or the end of the line, where tokens come out empty. tokenEnd() decides where a token stops;
 * token() walks ahead without moving positionE, and nextToken() moves it.
 */
#include "ebs_Command.h"

static bool isSign( char charA )
{
    // The last range stops before '_', which therefore belongs to words: a_1 is one token.
    return ( charA >= '!' && charA <= '/' ) || ( charA >= ':' && charA <= '@' ) || ( charA >= '[' && charA <= '^' );
}
static bool isBlank( char charA )
{
    return charA == ' ' || charA == '\t';
}
static bool isDigit( char charA )
{
    return charA >= '0' && charA <= '9';
}

ebs_Command::ebs_Command( const ebs_String& textA ) : textE( textA ), positionE( skipBlanks( 0 ) ) {}

const ebs_ClassId& ebs_Command::classId() const
{
    return ebs_classIdRecord( 4 );
}

int32 ebs_Command::skipBlanks( int32 startA ) const
{
    int32 position = startA;
    while( isBlank( textE[position] ) )
        ++position;
    return position;
}

int32 ebs_Command::tokenEnd( int32 startA ) const
{
    const char first = textE[startA];
    if( startA == textE.length() || first == '#' )
        return startA;
    int32 end = startA + 1;
    // A quote that is never closed takes the rest of the line.
    if( first == '"' )
        return textE.find( "\"", end, end ) ? end + 1 : textE.length();
    if( first == '(' || first == ')' || first == ';' )
        return end;
    if( isSign( first ) )
    {
        while( isSign( textE[end] ) && textE[end] != '#' )
            ++end;
        return end;
    }
    // Only a token that begins with a digit may hold points: 3.14 stays whole, while a.b gives
    // three tokens.
    const auto belongs = [isNumber = isDigit( first )]( char charA )
    { return ( isNumber && charA == '.' ) || !( isBlank( charA ) || isSign( charA ) ); };
    while( end < textE.length() && belongs( textE[end] ) )
        ++end;
    return end;
}

ebs_String ebs_Command::token( int32 numberA ) const
{
    int32 start = positionE;
    // At the end tokenEnd() returns its start, so further steps stay there.
    for( int32 i = 1; i < numberA; ++i )
        start = skipBlanks( tokenEnd( start ) );
    return textE.substring( start, tokenEnd( start ) - start );
}

ebs_String ebs_Command::nextToken()
{
    const ebs_String next = token( 1 );
    positionE = skipBlanks( positionE + next.length() );
    return next;
}
