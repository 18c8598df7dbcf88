#include "ebs_Fields.h"
#include "ebs_lib.h"
#include "exa_Sample.h"

#define K_LIBRARY exa
#define K_TYPE 5 // a place without a library
#include "ebs_ClassList.h"
K_START( exa_initLib, ebs_initLibrary )

#define K_INIT exa_initLib
#include "ebs_ClassTest.h"

void exa_Sample::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101 );
    f( "sigma = ", sigmaE );
    if( version > 100 )
        f( "name =  ", nameE );
    f.check( sigmaE > 0, "sigma must be positive" );
}

float exa_Sample::weight() const
{
    if( *weightE == 0 )
        *weightE = 1 / ( sigmaE * sigmaE );
    return *weightE;
}

const ebs_Names& ebs_names( exa_Colour )
{
    static const ebs_Names names( "const char* exa_name( exa_Colour colourA ): unhandled type value '%i'",
                                  "exa_Colour exa_colour( const char* nameA ): could not parse '%s'",
                                  { { exa_RED, "exa_RED" }, { exa_BLUE, "exa_BLUE" }, { exa_BLUE, "Blue" } } );
    return names;
}

void exa_Circle::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f.block(
        [&]
        {
            f( "radius = ", radiusE );
            f( "colour = ", colourE );
        } );
}

bool exa_Circle::convert( const ebs_Object& objectA )
{
    const ebs_IntObj* radius = ebs_as<ebs_IntObj>( &objectA );
    if( radius )
        radiusE = float( radius->value() );
    return radius;
}

void exa_Ring::fields( ebs_Fields& f )
{
    exa_Circle::fields( f );
    f.version( record(), 203, "ring version =  ", ebs_VALUE );
    f.line( "marks:" );
    f( "closed = ", isClosedE );
    f.optional( "bytes =  ", marksE );
}

void exa_Circles::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE );
    f.list( *this );
}

void exa_Rings::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.bracedList( *this );
}

bool exa_Rings::convert( const ebs_Object& objectA )
{
    const auto* const rings = ebs_as<ebs_ObjectCollection>( &objectA );
    if( !rings )
        return false;
    clear();
    size( rings->size() );
    for( int32 i = 0; i < size(); ++i )
        if( const ebs_Object* ring = rings->at( i ) )
            ( *this )[i] = *ring;
    return true;
}

void exa_Mark::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_INLINE );
    f.inLine( "pos=(%+6.2f,%+6.2f)", xE, yE );
    f.inLineIf( radiusE != 0, " radius=%5.3f", radiusE );
    f.inLine( " levels=%i", levelsE );
    f.inLineIf( bool( shapeE ), " shape= %s", shapeE );
}

namespace
{

class exa : public testing::Test
{
protected:
    static void SetUpTestSuite() { exa_initLib(); }

    // What the object says when it reads a text, or an empty text.
    static std::string refusal( ebs_Object& objectA, const char* textA )
    {
        std::string text;
        ert_attempt( [&] { objectA.fromString( textA ); }, text );
        return text;
    }
};

} // namespace

TEST_F( exa, ReadsWhatPeopleAndOlderVersionsWrite )
{
    exa_Circle circle;
    circle.fromString( "exa_Circle exa_Circle version = 0.90 { colour=Blue radius = 1 # metres\n radius = 2 }" );
    EXPECT_EQ( exa_tests::written( circle ),
               "exa_Circle exa_Circle version = 1.00\n{\n\tradius = 2\n\tcolour = exa_BLUE\n}\n" );
    circle.fromString( "exa_Circle exa_Circle version = 1 { }" );
    EXPECT_EQ( circle.area(), 12 );

    exa_Sample sample;
    sample.fromString( "exa_Sample 1.00 sigma = 3" );
    exa_Ring ring;
    ring.fromString( "exa_Ring exa_Circle version = 1.00 { } ring version = 2.00 marks: closed = 1" );

    EXPECT_NE(
        refusal( circle, "exa_Circle exa_Circle version = 1.00\n{\n\tradios = 2 }" ).find( "line 3:\n'}' expected" ),
        std::string::npos );
    EXPECT_NE( refusal( circle, "exa_Circle exa_Circle version = 1.01 { }" ).find( "newer" ), std::string::npos );
    EXPECT_NE(
        refusal( circle, "exa_Circle exa_Circle version = 1.00 { colour = red }" ).find( "could not parse 'red'" ),
        std::string::npos );
    EXPECT_NE( refusal( sample, "exa_Sample 1.00 sigma = 0" ).find( "sigma must be positive" ), std::string::npos );
    EXPECT_NE( refusal( ring, "exa_Ring exa_Circle version = 1.00 { } ring version = 2.04" ).find( "ZUK" ),
               std::string::npos );
}

TEST_F( exa, ConvertsForeignClassesAndComparesByKind )
{
    exa_Circle circle;
    circle = ebs_IntObj( 2 );
    EXPECT_EQ( circle.area(), 12 );
    exa_Ring ring; // would convert its base's part only
    std::string text;
    EXPECT_FALSE( ert_attempt( [&] { ring = ebs_IntObj( 2 ); }, text ) );
    EXPECT_EQ( text, "ert_Error ebs_Object& exa_Ring::operator=( const ebs_Object& objectA ) : cannot convert class "
                     "'ebs_IntObj&' into 'exa_Ring&'" );
    EXPECT_TRUE( circle == ring );
    EXPECT_FALSE( circle == ebs_IntObj() );
    EXPECT_FALSE( ebs_IntObj( 1 ) == ebs_IntObj( 2 ) );
}

TEST_F( exa, BeginsCachesAfreshAndKeepsItsState )
{
    exa_Sample sample;
    EXPECT_EQ( sample.weight(), 1 );
    sample.fromString( "exa_Sample 1.00 sigma = 0.5" );
    EXPECT_EQ( sample.weight(), 4 );
    sample = exa_Sample();
    EXPECT_EQ( sample.weight(), 1 );

    exa_Ring ring;
    ring.calls();
    ring = exa_Ring();
    EXPECT_EQ( ring.calls(), 2 );
    EXPECT_EQ( exa_Ring( ring ).calls(), 1 );
}

TEST_F( exa, ShowsAndCopiesSamples )
{
    exa_Signal signal, part;
    signal.fromString( "exa_Signal 1.00 { samples = ebs_FloatArr size = 3 ( 1, 2, 4 ) }" );
    part.show( signal, 1, 3 );
    EXPECT_NE( exa_tests::written( part ).find( "( 2, 4 )" ), std::string::npos );
    signal.amplify( 10 );
    EXPECT_EQ( part.sum(), 60 ) << "writing a view made it a copy";
    part.amplify( 2 );
    EXPECT_EQ( part.sum(), 120 );
    EXPECT_EQ( signal.sum(), 70 );
}

TEST_F( exa, ReadsBlocksWithinBlocksInAnyOrder )
{
    exa_Signal signal;
    signal.fromString(
        "exa_Signal 1.00 { as measured: samples = ebs_FloatArr size = 1 ( 2 ) range = { end = 5 begin = 4 } "
        "as measured: }" );
    EXPECT_EQ( exa_tests::written( signal ),
               "exa_Signal 1.00\n{\n\trange =   {\n\t\tbegin = 4\n\t\tend =   5\n\t}\n\n\tas measured:\n"
               "\tsamples = ebs_FloatArr size = 1 ( 2 )\n}\n" );
    for( const char* const text : { "{ range = { middle = 4 } }", "{ range = { begin = 4 }", "{ begin = 4 }" } )
        EXPECT_NE( refusal( signal, ( std::string( "exa_Signal 1.00 " ) + text ).c_str() ).find( "'}' expected" ),
                   std::string::npos )
            << text;
}

TEST_F( exa, FindsDamageBehindASeal )
{
    exa_Signal signal;
    signal.fromString( "exa_Signal 1.00 { range = { begin = 4 end = 5 } }" );
    const std::string good = exa_tests::written( signal, esm_IO_BINARY );
    const auto seals = exa_tests::sealsIn( good );
    ASSERT_EQ( seals.size(), 1 );
    EXPECT_EQ( seals[0].end + 4, good.size() );
    std::string text;
    for( const size_t place : { seals[0].begin, seals[0].end - 1, seals[0].end } )
    {
        std::string bad = good;
        ++bad[place];
        EXPECT_FALSE( ert_attempt( [&] { exa_tests::read( signal, bad ); }, text ) );
        EXPECT_EQ( text, "ert_Error esm_InStream& exa_Signal::read( esm_InStream& inA ):\nchecksum test failed" );
    }
    std::string other = good;
    exa_tests::damage( other, seals[0].begin, 3, seals );
    exa_tests::read( signal, other );
    EXPECT_NE( exa_tests::written( signal ).find( "begin = 3" ), std::string::npos );
    exa_tests::damage( other, seals[0].end - 4, 1, seals ); // a sample more than the seal holds
    EXPECT_FALSE( ert_attempt( [&] { exa_tests::read( signal, other ); }, text ) );
    EXPECT_NE( text.find( "only 0 bytes follow" ), std::string::npos ) << text;
}

TEST_F( exa, TakesOverTheObjectsOfABracedList )
{
    exa_Rings rings;
    rings.fromString( "exa_Rings 1.00 { NULL ebs_ObjectRef to exa_Ring exa_Circle version = 1.00 { radius = 3 } ring "
                      "version = 2.03 marks: closed = 1 }" );
    ASSERT_EQ( rings.size(), 2 );
    EXPECT_EQ( rings[0].area(), 0 );
    EXPECT_EQ( rings[1].area(), 27 );
    EXPECT_NE( refusal( rings, "exa_Rings 1.00 { NULL" ), "" );
}

TEST_F( exa, LeavesOutFieldsThatShareALine )
{
    exa_Mark mark;
    mark.fromString( "exa_Mark 1.00 radius=2 levels=7" );
    EXPECT_EQ( exa_tests::written( mark ), "exa_Mark 1.00 pos=( +0.00, +0.00) radius=2.000 levels=7" );
    mark.fromString( "exa_Mark 1.00 pos=(1,-20.125) radius=0 shape= exa_Circle exa_Circle version = 1 { }" );
    EXPECT_EQ( exa_tests::written( mark ), "exa_Mark 1.00 pos=( +1.00,-20.12) levels=7 shape= exa_Circle exa_Circle "
                                           "version = 1.00 { \tradius = 0 \tcolour = exa_RED } " );
    mark.fromString( "exa_Mark 1.00 radius=2" );
    mark.fromString( "exa_Mark 1.00 levels=3" );
    EXPECT_EQ( exa_tests::written( mark ), "exa_Mark 1.00 pos=( +1.00,-20.12) levels=3" );
}

TEST_F( exa, MovesWhatIsGivenAway )
{
    exa_Circles circles;
    circles.size( 3 );
    const exa_Circle* const first = circles.data();
    exa_Circles constructed( std::move( circles ) );
    EXPECT_EQ( constructed.data(), first );
    std::vector<exa_Circles> list( 1 );
    list[0] = std::move( constructed );
    EXPECT_EQ( list[0].data(), first );
    list.reserve( 100 );
    EXPECT_EQ( list[0].data(), first );
}

TEST_F( exa, StopsDataThatNestWithoutEnd )
{
    esm_InMemStream in( "", 0, esm_IO_ASCII );
    const std::function<void( int32 )> nest = [&]( int32 depthA )
    {
        const ebs_DepthGuard guard( in );
        if( depthA > 1 )
            nest( depthA - 1 );
    };
    std::string text;
    for( const int32 depth : { 256, 257, 256 } )
        EXPECT_EQ( ert_attempt( [&] { nest( depth ); }, text ), depth == 256 ) << text;
}
