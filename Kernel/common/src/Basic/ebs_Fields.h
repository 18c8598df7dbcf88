#pragma once

#include "ebs_Names.h"
#include "ebs_Object.h"
#include "ebs_Version.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <type_traits>

// How a version stands in text: "1.03\n", "ebs_Sample version = 1.03\n" or "1.03 ". A label of the class's own may
// stand in place of the name.
enum ebs_VersionForm
{
    ebs_BARE,
    ebs_NAMED,
    ebs_INLINE
};
// Who checks it: classes that keep an ebs_Version leave a blank behind it and have their own words for newer data.
enum ebs_VersionKind
{
    ebs_NUMBER,
    ebs_VALUE
};

class ebs_ObjectRef;

// Values without an identity of their own may tell their form in fields() alone, as a base without identity does.
template<class T, class = void>
constexpr bool ebs_hasFieldsOnly = false;
template<class T>
constexpr bool
    ebs_hasFieldsOnly<T, std::void_t<decltype( std::declval<T&>().fields( std::declval<class ebs_Fields&>() ) )>> =
        !std::is_base_of_v<ebs_Object, T>;

// The fewest bytes that a value takes up in binary data: those of a number, or the identity of an object.
template<class T>
constexpr int64 ebs_leastBytes = std::is_arithmetic_v<T>            ? sizeof( T )
                                 : std::is_base_of_v<ebs_Object, T> ? 6
                                                                    : 1;
template<>
inline constexpr int64 ebs_leastBytes<ebs_ObjectRef> = 6;

// The stored form of a class, told once for reading and writing, text and binary. A value is a number, a bool, a
// string, an enumeration with ebs_names(), an object, or whatever has fields() or write() and read().
//
// The function that tells it also runs when the object is written, so it changes members only if reading(). What the
// data leave out keeps its value.
class ebs_Fields
{
public:
    explicit ebs_Fields( esm_InStream& inA ) : inE( &inA ) {}
    explicit ebs_Fields( esm_OutStream& outA ) : outE( &outA ) {}

    bool reading() const { return inE; }
    bool text() const { return inE ? inE->isText() : outE->isText(); }
    esm_InStream& in() const { return *inE; }
    esm_OutStream& out() const { return *outE; }

    // The version of the data, which is versionA when writing. Newer data are refused.
    int32 version( const ebs_ClassId& classIdA, int32 versionA, ebs_VersionForm formA = ebs_BARE,
                   ebs_VersionKind kindA = ebs_NUMBER );
    int32 version( const ebs_ClassId& classIdA, int32 versionA, const char* labelA,
                   ebs_VersionKind kindA = ebs_NUMBER );

    // A line of text: the tag as it stands, the value. It is read without the blanks at the tag's end.
    template<class T>
    void operator()( const char* tagA, T& valueA )
    {
        if( !begin( tagA ) )
            return;
        value( valueA );
        end();
    }

    // The same for a field that text may leave out, and binary data do unless inBinaryA.
    template<class T>
    void optional( const char* tagA, T& valueA, bool inBinaryA = true )
    {
        if( text() ? reading() && !isNext( tagA ) : !inBinaryA )
            return;
        ( *this )( tagA, valueA );
    }

    // Fields between braces, one level deeper. They are read in any order, so the body may run several times and holds
    // fields only.
    template<class Body>
    void block( const Body& bodyA )
    {
        if( !text() )
            bodyA();
        else if( reading() )
        {
            inE->expect( "{" );
            inBlockE = true;
            while( !inE->accept( "}" ) )
            {
                const int64 position = inE->tellg();
                bodyA();
                check( inE->tellg() != position, "'}' expected" );
            }
            inBlockE = false;
        }
        else
        {
            outE->write( "{\n" );
            outE->incIndent();
            bodyA();
            outE->decIndent();
            outE->write( "}\n" );
        }
    }

    // The elements of an array, each on its own line below "size = N".
    template<class Arr>
    void list( Arr& arrA )
    {
        if( !begin( "size = " ) )
            return;
        if( reading() )
            arrA.size( inE->count( ebs_leastBytes<std::decay_t<decltype( arrA[0] )>> ) );
        else
            outE->write( arrA.size() );
        end();
        for( int32 i = 0; i < arrA.size(); ++i )
        {
            value( arrA[i] );
            end();
        }
    }

    void line( const char* textA ); // a line without a value; nothing in binary data
    void word( const char* textA ); // the same between values; read without the blanks around it

    template<class T>
    void value( T& valueA ) // the value alone
    {
        if constexpr( std::is_enum_v<T> )
        {
            const ebs_Names& names = ebs_names( T() );
            if( reading() )
                valueA = T( names.read( *inE ) );
            else
                names.write( *outE, valueA );
        }
        else if constexpr( std::is_arithmetic_v<T> )
            reading() ? inE->read( valueA ) : outE->write( valueA );
        else if constexpr( ebs_hasFieldsOnly<T> )
            valueA.fields( *this );
        else if( reading() )
            valueA.read( *inE );
        else
            valueA.write( *outE );
    }

    // A parse error when what was read cannot be.
    void check( bool holdsA, const char* textA )
    {
        if( reading() && !holdsA )
            inE->parseError( "%s", textA );
    }

private:
    int32 versionValue( const ebs_ClassId& classIdA, int32 versionA );
    bool begin( const char* tagA ); // false when the field is not the next one of a block
    void end();
    bool isNext( const char* tagA );

    esm_InStream* inE = nullptr;
    esm_OutStream* outE = nullptr;
    bool inBlockE = false; // reading its text
};

// Stands in every reader that can come to call itself, so that data nested without end are a parse error.
class ebs_DepthGuard
{
public:
    explicit ebs_DepthGuard( esm_InStream& inA );
    ebs_DepthGuard(); // for what loads more data on its way
    ~ebs_DepthGuard() { --depthE; }
    ebs_DepthGuard( const ebs_DepthGuard& ) = delete;

private:
    static thread_local int32 depthE; // across streams: a file may name itself
};
