#pragma once

#include "ebs_Fields.h"

// An element as text: a byte stands there as a number that may be signed.
template<class Type>
void ebs_elementText( ebs_Fields& f, Type& elementA )
{
    if constexpr( std::is_same_v<Type, uint8> )
    {
        int16 number = elementA;
        f.value( number );
        if( f.reading() )
            elementA = uint8( number );
    }
    else
        f.value( elementA );
}

// Bytes as they are.
inline void ebs_block( ebs_Fields& f, void* dataA, int64 sizeA )
{
    if( !f.reading() && f.out().writeBytes( dataA, sizeA ) != sizeA )
        ert_raiseError( "could not write an array of %lli bytes", sizeA );
    if( f.reading() && f.in().readBytes( dataA, sizeA ) != sizeA )
        f.in().parseError( "the array ends early" );
}

// Numbers travel as one block.
template<class Type>
void ebs_elementsBinary( ebs_Fields& f, ert_TmplArr<Type>& arrA )
{
    if( f.reading() )
        arrA.size( f.in().count( ebs_leastBytes<Type> ) );
    else
        f.out().write( arrA.size() );

    if constexpr( std::is_arithmetic_v<Type> )
        ebs_block( f, f.elements( arrA ), int64( sizeof( Type ) ) * arrA.size() );
    else
        for( int32 i = 0; i < arrA.size(); ++i )
            f.value( f.elements( arrA )[i] );
    if( std::is_same_v<Type, bool> && f.reading() ) // any byte but 0 is true
    {
        auto* const bytes = reinterpret_cast<uint8*>( arrA.data() );
        for( int32 i = 0; i < arrA.size(); ++i )
            bytes[i] = bytes[i] != 0;
    }
}

template<class Type>
void ebs_writeElements( ebs_Fields& f, ert_TmplArr<Type>& arrA, const char* beginA = " ( ",
                        const char* separatorA = ", " )
{
    f.out().write( "size = " );
    f.out().write( arrA.size() );
    f.out().write( beginA );
    for( int32 i = 0; i < arrA.size(); ++i )
    {
        if( i )
            f.out().write( separatorA );
        ebs_elementText( f, f.elements( arrA )[i] );
    }
    f.out().write( " )" );
}

template<class Type>
void ebs_readElements( esm_InStream& inA, ert_TmplArr<Type>& arrA )
{
    ebs_Fields f( inA );
    inA.expect( "size =" );
    arrA.size( inA.count( 1 ) );
    inA.expect( "(" );
    for( int32 i = 0; i < arrA.size(); ++i )
    {
        if( i )
            inA.expect( "," );
        ebs_elementText( f, arrA[i] );
    }
    inA.expect( ")" );
}

// The form of old data: a list in parentheses that tells no size and may leave out commas.
template<class Type>
void ebs_readOldElements( esm_InStream& inA, ert_TmplArr<Type>& arrA )
{
    ebs_Fields f( inA );
    arrA.size( 0 );
    inA.expect( "(" );
    while( !inA.accept( ")" ) )
    {
        const int64 position = inA.tellg();
        ebs_elementText( f, arrA.append() );
        inA.accept( "," );
        if( inA.tellg() == position )
            inA.expect( ")" );
    }
}

// The elements as the typed arrays store them: "size = 2 ( 1.5, -2 )", or in binary data the count and the elements.
template<class Type>
void ebs_elements( ebs_Fields& f, ert_TmplArr<Type>& arrA, bool readsOldFormA = false )
{
    if( !f.text() )
        ebs_elementsBinary( f, arrA );
    else if( !f.reading() )
        ebs_writeElements( f, arrA );
    else if( readsOldFormA && !f.in().isNext( "size =" ) )
        ebs_readOldElements( f.in(), arrA );
    else
        ebs_readElements( f.in(), arrA );
}

// The same with a line of text for each element: "size = 2 (", the elements and " )".
template<class Type>
void ebs_elementLines( ebs_Fields& f, ert_TmplArr<Type>& arrA )
{
    if( f.text() && !f.reading() )
        ebs_writeElements( f, arrA, " (\n", ", \n" );
    else
        ebs_elements( f, arrA );
}
