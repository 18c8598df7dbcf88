#pragma once

#include "ebs_Names.h"
#include "ebs_Object.h"
#include "ebs_Version.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <functional>
#include <type_traits>
#include <utility>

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

    // One or more of several fields that share a line of text, as printf would write them:
    //
    //     f.inLine( " pos=(%+6.2f,%+6.2f)", posE.x, posE.y );
    //
    // "%s" stands for the object of a reference, whose lines are joined by blanks. What text leaves out is passed over.
    template<class... Values>
    void inLine( const char* formatA, Values&... valuesA )
    {
        if( !text() )
        {
            ( value( valuesA ), ... );
            return;
        }
        const char* next = formatA;
        if( reading() && !acceptTag( next ) )
            return;
        ( valueInLine( next, valuesA ), ... );
        word( next );
    }

    // The same for fields that text leaves out unless isToldA: then they are 0, or empty.
    template<class... Values>
    void inLineIf( bool isToldA, const char* formatA, Values&... valuesA )
    {
        if( reading() && text() )
            ( ( valuesA = Values() ), ... );
        if( isToldA || reading() || !text() )
            inLine( formatA, valuesA... );
    }

    // Fields that binary data guard: the length, the fields, the sum of their bytes. If the sum is wrong, the error
    // names the function by its signature. Text holds the fields alone.
    void sealed( const char* signatureA, const std::function<void()>& bodyA );

    // Fields between braces, one level deeper. They are read in any order, so the body may run several times and holds
    // only fields, lines and other blocks.
    template<class Body>
    void block( const Body& bodyA )
    {
        if( !text() )
            bodyA();
        else if( reading() )
        {
            if( inBlockE && !inE->isNext( "{" ) )
                return;
            inE->expect( "{" );
            const Scoped inner( inBlockE, true );
            while( !inE->accept( "}" ) )
            {
                const int64 position = inE->tellg();
                bodyA();
                check( inE->tellg() != position, "'}' expected" );
            }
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
        lines( arrA );
    }

    // Objects between braces, each on its own line, without their number, which binary data tell in 64 bits. Text may
    // hold any objects that the array takes over from a collection.
    template<class Arr>
    void bracedList( Arr& arrA )
    {
        if( text() && reading() )
            readBraced( arrA );
        else if( text() )
            block( [&] { lines( arrA ); } );
        else
        {
            if( reading() )
                arrA.size( inE->count64( ebs_leastBytes<std::decay_t<decltype( arrA[0] )>> ) );
            else
                outE->write( int64( arrA.size() ) );
            lines( arrA );
        }
    }

    // The elements of an array. Writing only looks at them, so that a view stays one.
    template<class Arr>
    auto* elements( Arr& arrA ) const
    {
        using Type = typename Arr::value_type;
        return reading() ? arrA.data() : const_cast<Type*>( std::as_const( arrA ).data() );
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
        {
            const Scoped inner( inBlockE, false );
            valueA.fields( *this );
        }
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
    // Sets a member until the scope ends.
    template<class T>
    class Scoped
    {
    public:
        Scoped( T& memberA, const T& valueA ) : memberE( memberA ), outerE( memberA ) { memberA = valueA; }
        ~Scoped() { memberE = outerE; }
        Scoped( const Scoped& ) = delete;

    private:
        T& memberE;
        const T outerE;
    };

    template<class Arr>
    void lines( Arr& arrA )
    {
        for( int32 i = 0; i < arrA.size(); ++i )
        {
            value( elements( arrA )[i] );
            end();
        }
    }

    template<class T>
    void valueInLine( const char*& formatA, T& valueA )
    {
        const char* const number = beginNumber( formatA );
        if( reading() )
            value( valueA );
        else if constexpr( std::is_floating_point_v<T> )
            writeNumber( number, valueA );
        else if constexpr( std::is_same_v<T, ebs_ObjectRef> )
            writeJoined( valueA.get() );
        else
            value( valueA );
    }

    int32 versionValue( const ebs_ClassId& classIdA, int32 versionA );
    bool begin( const char* tagA ); // false when the field is not the next one of a block
    void end();
    bool isNext( const char* tagA );
    void readBraced( ebs_Object& arrA );

    // These pass over what they handle of the format.
    bool acceptTag( const char*& formatA );
    const char* beginNumber( const char*& formatA ); // the "%5.3f" behind the next words
    void writeNumber( const char* numberA, double valueA );
    void writeJoined( const ebs_Object* objectA );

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
