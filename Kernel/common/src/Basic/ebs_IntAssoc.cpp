/*
 * Maps texts to numbers and back. pairsE holds the pairs as they were added, while byTextE and
 * byKeyE hold indexes into it, sorted by text and by number for binary search. The three must
 * change together, which add() and free() see to. Reading goes through add(), so the order in
 * which pairs are written decides which of several equal ones answers afterwards.
 */
#include "ebs_IntAssoc.h"

#include "ebs_Fields.h"

#include <map>
#include <numeric>

void ebs_IntAssoc::free()
{
    pairsE.clear();
    byTextE.clear();
    byKeyE.clear();
}

// The place of the first pair that does not come before.
ebs_IntAssoc::Order::const_iterator ebs_IntAssoc::find( const ebs_String& textA ) const
{
    return std::lower_bound( byTextE.begin(), byTextE.end(), textA,
                             [this]( int32 indexA, const ebs_String& textA )
                             { return pairsE[indexA].text.compare( textA ) < 0; } );
}
ebs_IntAssoc::Order::const_iterator ebs_IntAssoc::find( int32 keyA ) const
{
    return std::lower_bound( byKeyE.begin(), byKeyE.end(), keyA,
                             [this]( int32 indexA, int32 keyA ) { return pairsE[indexA].key < keyA; } );
}

void ebs_IntAssoc::add( const ebs_String& textA, int32 keyA )
{
    // size() is the index the pair is about to get, so pairsE must grow last. Each index goes in
    // front of its equals, so the latest pair answers: after "a" = 1 and "b" = 1, string( 1 )
    // gives "b".
    byTextE.insert( find( textA ), size() );
    byKeyE.insert( find( keyA ), size() );
    pairsE.push_back( { textA, keyA } );
}

bool ebs_IntAssoc::key( const ebs_String& textA, int32& keyA ) const
{
    const auto place = find( textA );
    // The search also stops at the next greater text, so equality is checked here. On a miss keyA
    // stays as it was.
    if( place == byTextE.end() || pairsE[*place].text != textA )
        return false;
    keyA = pairsE[*place].key;
    return true;
}

bool ebs_IntAssoc::string( int32 keyA, ebs_String& textA ) const
{
    const auto place = find( keyA );
    if( place == byKeyE.end() || pairsE[*place].key != keyA )
        return false;
    textA = pairsE[*place].text;
    return true;
}

void ebs_IntAssoc::fields( ebs_Fields& f )
{
    if( !f.reading() )
    {
        writePairs( f.out() );
        return;
    }
    // Old pairs must go first: they would mix with the new ones, and readPairs() recognises its
    // first pair by the size 0.
    free();
    if( f.text() )
        readPairs( f.in() );
    else
        readBinaryPairs( f.in() );
}

// In the order of the names. What was added last is to be found again, so where that order would let another name
// answer for a number, the pairs stand as they were added.
ebs_IntAssoc::Order ebs_IntAssoc::storedOrder() const
{
    Order added( pairsE.size() );
    std::iota( added.begin(), added.end(), 0 );
    Order order = added;
    // A stable sort keeps equal texts as added, so that the latest of them still answers after
    // reading.
    std::stable_sort( order.begin(), order.end(),
                      [this]( int32 index1A, int32 index2A )
                      { return pairsE[index1A].text.compare( pairsE[index2A].text ) < 0; } );
    // Later entries overwrite earlier ones, which leaves for each number the pair that would
    // answer after reading in this order. With "b" = 1 added before "a" = 1, "a" answers now, but
    // the order by name would let "b" answer, so the added order is returned.
    std::map<int32, int32> answers;
    for( const int32 index : order )
        answers[pairsE[index].key] = index;
    const bool isSame =
        std::all_of( answers.begin(), answers.end(),
                     [this]( const auto& answerA ) { return *find( answerA.first ) == answerA.second; } );
    return isSame ? order : added;
}

void ebs_IntAssoc::writePairs( esm_OutStream& outA ) const
{
    if( !outA.isText() )
        outA.write( size() );
    for( const int32 index : storedOrder() )
    {
        const Pair& pair = pairsE[index];
        if( outA.isText() )
        {
            outA.write( ebs_String( "\n%i = ", pair.key ).text() );
            pair.text.write( outA );
        }
        else
        {
            // In binary data the newline ends the name, as readLine() expects in
            // readBinaryPairs().
            pair.text.writeRaw( outA );
            outA.write( "\n" );
            outA.write( pair.key );
        }
    }
    if( outA.isText() )
        outA.write( "\nend_of_list\n" );
}

// Names stand in quotes, in older data alone on the rest of their line. The first one tells.
void ebs_IntAssoc::readPairs( esm_InStream& inA )
{
    // A list either tells its count at the start or runs up to end_of_list.
    const bool tellsCount = inA.accept( "numberOfAssocs =" );
    int32 left = tellsCount ? inA.count( 1 ) : 0;
    bool isQuoted = false;
    while( tellsCount ? left-- > 0 : !inA.accept( "end_of_list" ) )
    {
        int32 key;
        ebs_String text;
        inA.read( key );
        inA.expect( "=" );
        inA.skipWhite();
        // Decided once, at the first pair, and kept for the rest. In a list with a count, names
        // are read as lines even when they begin with a quote.
        if( size() == 0 )
            isQuoted = !tellsCount && inA.peek() == '"';
        isQuoted ? text.read( inA ) : text.readLine( inA );
        add( text, key );
    }
}

void ebs_IntAssoc::readBinaryPairs( esm_InStream& inA )
{
    // The smallest pair is an empty name, with just its newline and the number.
    for( int32 left = inA.count( 1 + sizeof( int32 ) ); left > 0; --left )
    {
        ebs_String text;
        int32 key;
        text.readLine( inA );
        inA.read( key );
        add( text, key );
    }
}
