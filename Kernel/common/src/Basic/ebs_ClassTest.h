// The one test for all classes of a module: what a class declares must survive both stored forms and every way of
// copying, and no bytes may crash its reader. est_test.cpp says
//
//     #define K_LIBRARY est
//     #define K_INIT est_initLibrary
//     #include "ebs_ClassTest.h"
//
// samples.txt beside it holds a text for each class that data create, exactly as the class writes it and with every
// field off its default, since a lost field shows only there. A class that is never stored has an empty one.
//
//     === est_GaussianKernel
//     est_GaussianKernel 1.00
//     sigma = 2
//     === ebs_IntObj
//     ebs_IntObj 5 \              the text ends here, without a line end

#pragma once

#include "ebs_ClassId.h"
#include "ebs_samples.h"
#include "ebs_String.h"
#include "ebs_testing.h"

#include <cstring>
#include <functional>

#include "ebs_ClassHeaders.h"

#define K_TESTS K_JOIN( K_LIBRARY, _tests )
#define K_SUITE K_JOIN( K_LIBRARY, _ClassTest )
#define K_TEST( suite, name ) TEST_P( suite, name )

namespace K_TESTS
{

using ebs_testing::read;
using ebs_testing::written;

// Reads bytes that may be damaged. What is accepted must be fit for use; an error's text is all that else may come.
void readDamaged( const ebs_ClassId& classIdA, const std::string& bytesA )
{
    std::string text;
    ert_attempt(
        [&]
        {
            const ebs_ObjectPtr object = ebs_ObjectPtr().create( classIdA );
            esm_InMemStream in( bytesA.data(), int64( bytesA.size() ), esm_IO_AUTO );
            object->read( in );
            written( *object->clone(), esm_IO_BINARY );
            written( *object );
        },
        text );
}

// Bytes that a checksum guards: their length stands before them and their sum behind.
struct Seal
{
    size_t begin;
    size_t end;
};

std::vector<Seal> sealsIn( const std::string& bytesA ) // the inner ones first
{
    const auto wordAt = [&]( size_t placeA )
    {
        uint32 word;
        std::memcpy( &word, bytesA.data() + placeA, sizeof word );
        return word;
    };
    std::vector<uint32> sums = { 0 }; // of the bytes before each place
    for( const char byte : bytesA )
        sums.push_back( sums.back() + uint8( byte ) );
    std::vector<Seal> seals;
    for( size_t begin = bytesA.size(); begin >= 4; --begin )
    {
        const size_t end = begin + wordAt( begin - 4 );
        if( end > begin && end + 4 <= bytesA.size() && wordAt( end ) == sums[end] - sums[begin] )
            seals.push_back( { begin, end } );
    }
    return seals;
}

// Changes a byte, and the sums that guard it: else no reader would look any further.
void damage( std::string& bytesA, size_t placeA, char byteA, const std::vector<Seal>& sealsA )
{
    bytesA[placeA] = byteA;
    for( const Seal& seal : sealsA )
        if( seal.begin <= placeA && placeA < seal.end )
        {
            uint32 sum = 0;
            for( size_t i = seal.begin; i < seal.end; ++i )
                sum += uint8( bytesA[i] );
            std::memcpy( &bytesA[seal.end], &sum, sizeof sum );
        }
}

class Stranger : public ebs_Object
{
public:
    using ebs_Object::operator=;
};

// What only the class itself can do.
struct Class
{
    const ebs_ClassId& ( *record )();
    bool isReady;                                             // its default can be stored
    std::function<ebs_ObjectPtr( const ebs_Object& )> copied; // and moved
    std::function<void( const ebs_Object& )> assignedThroughBases;
    bool ( *isNamedIn )( const std::string& textA ); // the class, or the base whose assignment it has

    friend std::ostream& operator<<( std::ostream& outA, const Class& classA )
    {
        return outA << classA.record().name();
    }
};

template<class C, class Through = C>
void assignThroughBases( const ebs_Object& sampleA )
{
    C target;
    static_cast<Through&>( target ) = static_cast<const Through&>( dynamic_cast<const C&>( sampleA ) );
    EXPECT_EQ( written( target ), written( sampleA ) ) << "assigned through " << Through::record().name();
    C moved;
    static_cast<Through&>( moved ) = static_cast<Through&&>( target );
    EXPECT_EQ( written( moved ), written( sampleA ) ) << "moved through " << Through::record().name();
    if constexpr( !std::is_same_v<Through, ebs_Object> )
        assignThroughBases<C, typename Through::Base>( sampleA );
}

template<class C>
bool isNamedIn( const std::string& textA )
{
    if constexpr( std::is_same_v<C, ebs_Object> )
        return false;
    else
        return textA.find( C::record().name() ) != std::string::npos || isNamedIn<typename C::Base>( textA );
}

template<class C>
Class describe( bool isReadyA )
{
    const auto copied = []( const ebs_Object& sampleA )
    {
        C copy( dynamic_cast<const C&>( sampleA ) );
        ebs_ObjectPtr moved;
        moved.adopt( new C( std::move( copy ) ) );
        return moved;
    };
    return { &C::record, isReadyA, copied, &assignThroughBases<C>, &isNamedIn<C> };
}

class K_SUITE : public testing::TestWithParam<Class>
{
protected:
    static void SetUpTestSuite()
    {
        K_INIT();
        ert_messageFunction = []( const char* ) {}; // damaged data give many warnings
    }
    static void TearDownTestSuite() { ert_messageFunction = nullptr; }

    // The object of the sample, or the default one of a class that is never stored.
    void SetUp() override
    {
        static const auto texts = ebs_samples( K_FOLDER "/samples.txt" );
        const auto text = texts.find( classId().name() );
        ASSERT_TRUE( text != texts.end() ) << "samples.txt has no text for " << classId().name();
        sampleText = text->second;
        sample = created();
        if( !sampleText.empty() )
            read( *sample, sampleText );
    }
    const ebs_ClassId& classId() const { return GetParam().record(); }
    ebs_ObjectPtr created() const { return ebs_ObjectPtr().create( classId() ); }

    void expectKeptByBothForms( const ebs_Object& objectA ) const
    {
        for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
        {
            const ebs_ObjectPtr other = created();
            read( *other, written( objectA, ioType ) );
            EXPECT_EQ( written( *other ), written( objectA ) );
            EXPECT_EQ( written( *other, esm_IO_BINARY ), written( objectA, esm_IO_BINARY ) );
        }
    }

    std::string sampleText;
    ebs_ObjectPtr sample;
};

K_TEST( K_SUITE, StoresItsFields )
{
    EXPECT_EQ( sample->classId().id(), classId().id() );
    if( !sampleText.empty() )
    {
        EXPECT_EQ( written( *sample ), sampleText );
        expectKeptByBothForms( *sample );
    }
    if( GetParam().isReady )
    {
        const ebs_ObjectPtr plain = created();
        read( *plain, written( *plain ) ); // text rounds numbers
        expectKeptByBothForms( *plain );
        read( *sample, written( *plain ) );
        EXPECT_EQ( written( *sample ), written( *plain ) ) << "something of the former object is left";
    }
}

K_TEST( K_SUITE, CopiesAllOfItself )
{
    if( sampleText.empty() )
        GTEST_SKIP() << "never stored";
    EXPECT_EQ( written( *sample->clone() ), sampleText );
    EXPECT_EQ( written( *GetParam().copied( *sample ) ), sampleText );
    GetParam().assignedThroughBases( *sample );

    const ebs_ObjectPtr fresh = created();
    const std::string freshText = GetParam().isReady ? written( *fresh ) : sampleText;
    EXPECT_EQ( written( fresh->copy( *sample ) ), sampleText );

    *sample = *static_cast<const ebs_Object*>( sample );
    EXPECT_EQ( written( *sample ), sampleText ) << "assigned to itself";

    read( *sample->clone(), freshText );
    EXPECT_EQ( written( *sample ), sampleText ) << "a copy shares a part";
}

K_TEST( K_SUITE, RefusesStrangers )
{
    std::string text;
    EXPECT_FALSE( ert_attempt( [&] { *sample = Stranger(); }, text ) );
    EXPECT_TRUE( GetParam().isNamedIn( text ) ) << text;
}

K_TEST( K_SUITE, SurvivesDamagedData )
{
    if( sampleText.empty() )
        GTEST_SKIP() << "never stored";
    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        const std::string good = written( *sample, ioType );
        for( size_t size = 0; size < good.size(); ++size )
            readDamaged( classId(), good.substr( 0, size ) );

        const std::vector<Seal> seals = ioType == esm_IO_BINARY ? sealsIn( good ) : std::vector<Seal>();
        uint32 random = 1;
        for( int32 i = 0; i < 200; ++i )
        {
            random = random * 1664525 + 1013904223;
            std::string bad = good;
            const int8 extremes[] = { 0, 127, -128, -1, int8( random >> 24 ) };
            damage( bad, ( random >> 4 ) % bad.size(), extremes[i % std::size( extremes )], seals );
            readDamaged( classId(), bad );
        }
    }
}

const std::vector<Class> classes = {
#define K_CLASS( index, C, B ) describe<C>( true ),
#define K_UNREADY( index, C, B ) describe<C>( false ),
#define K_ABSTRACT( index, C, B )
#define K_NAME( index, name, baseName )
#include K_CLASSES
};
INSTANTIATE_TEST_SUITE_P( K_LIBRARY, K_SUITE, testing::ValuesIn( classes ), testing::PrintToStringParamName() );

} // namespace K_TESTS
