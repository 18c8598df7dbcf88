/*
 * Tests of the arrays, lists, sets and stacks that hold objects of mixed classes. Small integer
 * objects serve as elements, so that one helper can fill a collection from plain numbers and
 * another can read it back as a vector to compare. The cases cover the text and binary forms,
 * cloning against sharing, growth, reuse of objects, and the messages raised on refusal. Where a
 * test compares addresses, it asks whether the very same object was kept, which equal values could
 * not show.
 */
#include "ebs_IntArr.h"
#include "ebs_ObjectArr.h"
#include "ebs_ObjectList.h"
#include "ebs_ObjectSet.h"
#include "ebs_ObjectStack.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "ebs_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using ebs_CollectionTest = Library<ebs_initLibrary>;

// Fits any class whose append() gives an element that can be assigned to. A set needs an id for
// each element, so the tests fill sets by hand.
template<class Collection>
static Collection collectionOf( std::initializer_list<int32> valuesA )
{
    Collection collection;
    for( const int32 value : valuesA )
        collection.append() = ebs_IntObj( value );
    return collection;
}

// Every element must be an ebs_IntObj: for an empty element or another class ebs_as gives none,
// and that would be dereferenced here.
static std::vector<int32> valuesOf( const ebs_ObjectCollection& collectionA )
{
    std::vector<int32> values;
    for( int32 i = 0; i < collectionA.size(); ++i )
        values.push_back( ebs_as<ebs_IntObj>( collectionA.at( i ) )->value() );
    return values;
}
using Values = std::vector<int32>;

TEST_F( ebs_CollectionTest, ReadsEveryFormOfASequence )
{
    // The four forms give a size first, stand in braces, close with a word, or just end with the
    // data.
    const char* const texts[] = {
        "ebs_ObjectArr size = 2 ebs_IntObj 1 ebs_IntObj 2", "ebs_ObjectArr { ebs_IntObj 1 ebs_IntObj 2 }",
        "ebs_ObjectArr ebs_IntObj 1 ebs_IntObj 2 end_of_list", "ebs_ObjectArr ebs_IntObj 1 ebs_IntObj 2" };
    for( const char* text : texts )
    {
        ebs_ObjectArr arr;
        ebs_ObjectList list;
        read( arr, text );
        read( list, text ); // converts the array
        EXPECT_EQ( valuesOf( arr ), ( Values{ 1, 2 } ) ) << text;
        EXPECT_EQ( valuesOf( list ), ( Values{ 1, 2 } ) ) << text;
    }
    // A lone integer is neither a list, an array nor names of files, so convert() has no way to
    // take it and the assignment is refused.
    ebs_ObjectList list;
    EXPECT_THAT( raised( [&] { read( list, "ebs_IntObj 1" ); } ),
                 HasSubstr( "ebs_ObjectList::operator=( const ebs_Object& objectA ): cannot convert" ) );
}

TEST_F( ebs_CollectionTest, ClonesOrSharesAndComparesByElement )
{
    const auto list = collectionOf<ebs_ObjectList>( { 1, 2, 3 } );
    // The clones have objects of their own, while the shared array points at those of the list.
    // Writing 7 through shared[1] therefore shows in the list and leaves the clones at 1, 2, 3.
    const ebs_ObjectArr clones( list, ebs_CLONE ), shared( list, ebs_SHARE );
    ebs_ObjectArr chosen = clones;
    *shared[1].pointer() = ebs_IntObj( 7 );
    EXPECT_EQ( valuesOf( list ), ( Values{ 1, 7, 3 } ) );
    EXPECT_EQ( valuesOf( clones ), ( Values{ 1, 2, 3 } ) );
    // Source and target are the same array here: positions 2 and 0 of { 1, 2, 3 } must give { 3, 1
    // }, although the old elements are being replaced.
    chosen.select( chosen, arrOf<ebs_IntArr>( { 2, 0 } ), ebs_SHARE );
    EXPECT_EQ( valuesOf( chosen ), ( Values{ 3, 1 } ) );

    // Equality runs over the elements of the left side: 1, 7, 3 match the start of 1, 7, 3, 4, but
    // turned round the 4 has no partner. The list holds the very same objects as the shared array
    // and still differs, since its class is another.
    const auto longer = collectionOf<ebs_ObjectArr>( { 1, 7, 3, 4 } );
    EXPECT_TRUE( shared == longer ); // as far as this one goes
    EXPECT_FALSE( longer == shared );
    EXPECT_FALSE( shared == list );

    // A search that finds nothing gives the size, here 3. Looking for an object goes by address:
    // the shared one is found at 2, while a new integer of equal value 3 is not.
    EXPECT_EQ( list.index( ebs_IntObj::record(), 1 ), 1 );
    EXPECT_EQ( list.index( ebs_StringObj::record() ), 3 );
    EXPECT_EQ( list.count( ebs_Object::record() ), 3 );
    EXPECT_EQ( list.index( *shared.at( 2 ) ), 2 );
    EXPECT_EQ( list.index( ebs_IntObj( 3 ) ), 3 );
}

TEST_F( ebs_CollectionTest, GrowWithTheirObjects )
{
    auto arr = collectionOf<ebs_ObjectArr>( { 1, 2, 3, 4 } );
    const ebs_Object* const first = arr.at( 0 );
    // A fifth element makes the room grow from 4 to 8. The first object must keep its address, and
    // the new element is empty until something is assigned.
    arr.append();
    EXPECT_EQ( arr.allocSize(), 8 );
    EXPECT_EQ( arr.at( 0 ), first );
    EXPECT_EQ( arr.at( 4 ), nullptr );
    EXPECT_STREQ( arr.classId( 4 ).name(), "ebs_NoClass" );
    // Shrinking keeps the objects behind the new size, so growing back to 4 shows 3 and 4 again.
    arr.size( 2 );
    arr.size( 4 );
    EXPECT_EQ( valuesOf( arr ), ( Values{ 1, 2, 3, 4 } ) );
    // An object of the same class is assigned into the one already there; another class needs a
    // new object.
    arr.set( 0, ebs_IntObj( 9 ) );
    EXPECT_EQ( arr.at( 0 ), first );
    arr.set( 0, ebs_StringObj( "a" ) );
    EXPECT_NE( arr.at( 0 ), first );
}

// The source belongs to an element of the target, so the old elements must live until the new ones
// have been made.
template<class Collection>
static void expectTakesOwnElement()
{
    Collection outer;
    outer.append() = ebs_IntObj( 0 );
    outer.append() = collectionOf<Collection>( { 1, 2, 3 } );
    outer = *ebs_as<Collection>( outer.at( 1 ) );
    EXPECT_EQ( valuesOf( outer ), ( Values{ 1, 2, 3 } ) );
}

TEST_F( ebs_CollectionTest, TakesAnElementOfItsOwn )
{
    expectTakesOwnElement<ebs_ObjectArr>();
    expectTakesOwnElement<ebs_ObjectList>();
    expectTakesOwnElement<ebs_ObjectFList>();

    // The same for a set: the inner one, with id 5, stands under id 3 of the outer, which
    // afterwards has id 5 alone.
    ebs_ObjectSet set, inner;
    inner.set( 5, ebs_IntObj( 1 ) );
    set.set( 3, inner );
    set = *ebs_as<ebs_ObjectSet>( set.object( 3 ) );
    EXPECT_EQ( set.id( 0 ), 5 );
    EXPECT_EQ( valuesOf( set ), Values{ 1 } );
}

TEST_F( ebs_CollectionTest, SetKeepsIdsInOrder )
{
    ebs_ObjectSet set;
    // This reference must hold while other ids are put in before and behind it. The order becomes
    // -2, 5, 7, 9, so 6 then goes to position 2.
    const ebs_ObjectRef& five = set.set( 5 );
    for( const int32 id : { 9, -2, 7 } )
        set.set( id, ebs_IntObj( id ) );
    EXPECT_EQ( &set.set( 5 ), &five );
    EXPECT_EQ( set.id( 0 ), -2 );
    EXPECT_EQ( set.id( 3 ), 9 );
    EXPECT_EQ( set.addId( 6 ), 2 );
    EXPECT_EQ( set.removeId( 6 ), 2 );
    EXPECT_EQ( set.removeId( 6 ), -1 );
    // Id 5 never got an object and has to go before valuesOf() may run.
    set.remove( 5 );
    EXPECT_EQ( valuesOf( set ), ( Values{ -2, 7, 9 } ) );

    const ebs_Object* const seven = set.object( 7 );
    // An object that already is of the wanted kind stays; only the string class, which an integer
    // is not, brings a new one.
    EXPECT_EQ( &set.set( 7, ebs_Object::record() ), seven ); // is one
    EXPECT_EQ( &set.set<ebs_IntObj>( 7 ), seven );
    EXPECT_NE( &set.set( 7, ebs_StringObj::record() ), seven );

    ebs_ObjectSet shared;
    shared.share( set );
    EXPECT_EQ( shared.object( 9 ), set.object( 9 ) );
    EXPECT_TRUE( shared == set );
    shared.remove( 9 );
    // The same object under 10 instead of 9 makes the sets differ, so ids count as well as
    // objects.
    shared.add( 10 ).share( set.objectPtr( 9 ) );
    EXPECT_FALSE( shared == set );

    EXPECT_THAT( raised( [&] { set.object( 6 ); } ), HasSubstr( "id '6' is not contained" ) );
    EXPECT_THAT( raised( [&] { set.add( 9 ); } ), HasSubstr( "id = 9 is already in use" ) );
}

TEST_F( ebs_CollectionTest, SetReadsWhatPeopleWriteAndRefusesDisorder )
{
    ebs_ObjectSet set;
    // Text may give ids in any order and they are sorted in, but an id given twice is refused.
    read( set, "ebs_ObjectSet { id = 7 ebs_IntObj 1 id = 3 NULL }" );
    EXPECT_EQ( set.id( 0 ), 3 );
    EXPECT_EQ( set.at( 0 ), nullptr );
    EXPECT_THAT( raised( [] { ebs_ObjectSet().fromString( "ebs_ObjectSet { id = 7 NULL id = 7 NULL }" ); } ),
                 HasSubstr( "already in use" ) );

    for( const esm_IOType ioType : { esm_IO_BINARY, esm_IO_BINARY_V1 } )
    {
        std::string bytes = written( set, ioType );
        ebs_ObjectSet other;
        read( other, bytes );
        EXPECT_TRUE( other == ebs_ObjectSet( set ) );
        // The ids 3, 7 become 8, 7. Binary data is not sorted on reading, so this is refused.
        bytes[16] = 8; // the first id, behind two identities and a count
        EXPECT_THAT( raised( [&] { read( other, bytes ); } ), HasSubstr( "must ascend" ) );
    }
}

TEST_F( ebs_CollectionTest, StackUsesItsObjectsAgain )
{
    ebs_ObjectStack stack;
    const ebs_Object* const number = &stack.push( ebs_IntObj::record() );
    const ebs_Object* const text = &stack.push( ebs_StringObj::record() );
    // Popped objects are kept for later pushes. The string is taken again although the number lay
    // lower, and the number then serves for ebs_Object, being a kind of it.
    stack.pop( 2 );
    EXPECT_EQ( &stack.push( ebs_StringObj::record() ), text ); // which changes places with the number
    EXPECT_EQ( &stack.push( ebs_Object::record() ), number );
    EXPECT_THAT( raised( [&] { stack.pop( 3 ); } ), HasSubstr( "Stack size (2) is smaller than sizeA (3)." ) );
    stack.pop();
    {
        const ebs_ScratchObject<ebs_IntObj> scratch( stack );
        EXPECT_EQ( &*scratch, number );
        EXPECT_EQ( stack.size(), 2 );
    }

    // The text tells a size and no objects. The two objects made so far are enough for 2, but not
    // for 3.
    read( stack, "ebs_ObjectStack 1.00 { size = 2 }" );
    EXPECT_EQ( stack.size(), 2 );
    EXPECT_THAT( raised( [&] { read( stack, "ebs_ObjectStack 1.00 { size = 3 }" ); } ), HasSubstr( "stack" ) );
    stack.free();
    EXPECT_THAT( raised( [&] { stack.pop(); } ), HasSubstr( "Stack is empty." ) );
}
