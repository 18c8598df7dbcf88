#include "vcr_IdxSimArr.h"

#include "ebs_Fields.h"

void vcr_IdxSim::fields( ebs_Fields& f )
{
    f.word( " ( " );
    f.value( index );
    f.word( ", " );
    f.value( sim );
    f.word( ")" );
}

namespace
{

// All pairs on one line.
struct Pairs
{
    void fields( ebs_Fields& f )
    {
        if( f.reading() )
            arr.size( f.in().count( sizeof( vcr_IdxSim ) ) );
        else
            f.out().write( arr.size() );
        for( int32 i = 0; i < arr.size(); ++i )
            f.value( f.elements( arr )[i] );
        if( f.text() && !f.reading() )
            f.out().write( " " );
    }
    ert_TmplArr<vcr_IdxSim>& arr;
};

} // namespace

void vcr_IdxSimArr::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    Pairs pairs{ *this };
    f.block( [&] { f( "size = ", pairs ); } );
}

void vcr_IdxSimArr::reserve( int32 countA )
{
    const int32 count = size();
    if( countA > allocSize() )
        size( countA, true );
    size( count );
}

int32 vcr_IdxSimArr::find( int32 indexA ) const
{
    return int32( std::find_if( begin(), end(), [=]( const vcr_IdxSim& pairA ) { return pairA.index == indexA; } ) -
                  begin() );
}

vcr_IdxSim vcr_IdxSimArr::popLast()
{
    const vcr_IdxSim last = ( *this )[size() - 1];
    size( size() - 1 );
    return last;
}

void vcr_IdxSimArr::rise( int32 positionA )
{
    for( int32 i = positionA; i + 1 < size() && ( *this )[i].sim > ( *this )[i + 1].sim; ++i )
        std::swap( ( *this )[i], ( *this )[i + 1] );
}

void vcr_IdxSimArr::insertBounded( const vcr_IdxSim& pairA, int32 limitA )
{
    if( size() < limitA )
    {
        append( pairA );
        for( int32 i = size() - 1; i > 0 && ( *this )[i - 1].sim > ( *this )[i].sim; --i )
            std::swap( ( *this )[i - 1], ( *this )[i] );
    }
    else if( size() > 0 && pairA.sim > ( *this )[0].sim )
    {
        ( *this )[0] = pairA;
        rise( 0 );
    }
}

void vcr_IdxSimArr::updateBounded( const vcr_IdxSim& pairA, int32 limitA )
{
    if( size() == 0 || !( pairA.sim > ( *this )[0].sim ) )
        return;
    const int32 position = find( pairA.index );
    if( position == size() )
    {
        insertBounded( pairA, limitA );
        return;
    }
    ( *this )[position] = pairA;
    rise( position );
}
