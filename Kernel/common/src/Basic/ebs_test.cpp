#include "ebs_lib.h"

#define K_LIBRARY ebs
#define K_INIT ebs_initLibrary
#include "ebs_ClassTest.h"

#include "ebs_Fields.h"
#include "ebs_Number.h"

using ebs_testing::raised;

using ebs = ebs_testing::Library<ebs_initLibrary>;

TEST_F( ebs, FindsClassesByNameAndId )
{
    ebs_initLibrary(); // once more does nothing
    EXPECT_EQ( ebs_classId( "ebs_ObjectArr" ).id(), 22u );
    EXPECT_STREQ( ebs_classIdRecord( 39 ).name(), "ebs_ObjectSSet" );
    const struct
    {
        const char* name;
        uint32 baseId;
        bool isKind;
    } kinds[] = { { "ebs_ObjectSSet", 22, true }, { "ebs_ObjectSSet", 33, true }, { "ebs_ObjectSSet", 11, true },
                  { "ebs_ObjectArr", 21, false }, { "ebs_ObjectArr", 22, true },  { "ebs_String", 14, true },
                  { "ebs_String", 11, false },    { "ebs_NoClass", 11, false } };
    for( const auto& row : kinds )
        EXPECT_EQ( ebs_classId( row.name ).isKindOf( row.baseId ), row.isKind ) << row.name;

    for( const uint32 id : { 0u, 0x1000u, 48u, 0x2F001u, 0x400001u, 2u << 22 | 1, 15u << 22 | 1, ~0u } )
        EXPECT_FALSE( ebs_isRegistered( id ) ) << id;
    uint32 id = 7;
    EXPECT_FALSE( ebs_findClassId( "ebs_NoClass", &id ) );
    for( const char* name : { "", "e", "eb", "ebs_", "ebs_Foo", "vde_Detector" } )
        EXPECT_FALSE( ebs_findClassId( name, &id ) ) << name;
    EXPECT_TRUE( ebs_findClassId( "ebs_IntObj", &id ) );
    EXPECT_EQ( id, 26u );

    EXPECT_EQ(
        raised( [] { ebs_classId( "qbs_Object" ); } ),
        "ert_Error const ebs_ClassId& ebs_classId( const char* classNameA ): could not find branch of class name "
        "qbs_Object" );
    EXPECT_EQ(
        raised( [] { ebs_classId( "ezz_Foo" ); } ),
        "ert_Error const ebs_LibId& ebs_BranchId::libId( const char* tagA ) const: could not find libary with tag "
        "'zz' in branch 'Kernel'" );
    EXPECT_EQ(
        raised( [] { ebs_classId( "ebs_Foo" ); } ),
        "ert_Error const ebs_ClassId& ebs_LibId::libId( const char* nameA ) const: could not find class 'ebs_Foo' in "
        "library 'Basic'" );
}

TEST_F( ebs, CreatesOnlyWhatTheListAllows )
{
    ebs_ObjectPtr object;
    object.adopt( ebs_create( 26 ) );
    EXPECT_EQ( object->refCount(), 1 );
    EXPECT_TRUE( ebs_as<ebs_IntObj>( object ) );
    const std::string function = "ert_Error ebs_Object* ebs_create( uint32 classIdA ): ";
    const std::string disabled = "' is disabled or not implemented";
    EXPECT_EQ( raised( [] { ebs_create( 11 ); } ), function + "creation of class 'ebs_Object" + disabled );
    EXPECT_EQ( raised( [] { ebs_create( 0 ); } ), function + "creation of class 'ebs_NoClass" + disabled );
    EXPECT_EQ( raised( [] { ebs_create( 0x1030 ); } ),
               function + "cannot create class of type number '4144' class is not registred" );
    EXPECT_EQ(
        raised( [] { ebs_ObjectPtr().create( ebs_classId( "ebs_String" ) ); } ),
        "ert_Error ebs_ObjectPtr& ebs_ObjectPtr::create( const ebs_ClassId& classIdA ): 'ebs_String' is not derived "
        "from ebs_Object" );
}

TEST_F( ebs, RefusesLibrariesThatDoNotFit )
{
    static ebs_ClassId twice[] = { { 0, "ebs_NoClass", "ebs_NoClass" } };
    EXPECT_NE(
        raised( [] { ebs_registerLib( 0, twice, 1, ebs_create ); } ).find( "library 'Basic' in branch 'Kernel' twice" ),
        std::string::npos );
    static ebs_ClassId shifted[] = { { 6 << 12 | 1, "exb_A", "" } };
    EXPECT_NE( raised( [] { ebs_registerLib( 6, shifted, 1, ebs_create ); } )
                   .find( "number '1' of class 'exb_A' and class registration position '0' does not match" ),
               std::string::npos );
    static ebs_ClassId orphan[] = { { 8 << 12, "exc_A", "exc_Missing" } };
    EXPECT_NE(
        raised( [] { ebs_registerLib( 8, orphan, 1, ebs_create ); } ).find( "could not find base class 'exc_Missing'" ),
        std::string::npos );
    EXPECT_NE( raised( [] { ebs_registerLib( 32, orphan, 1, ebs_create ); } ).find( "'32' is out of range [0, 31]" ),
               std::string::npos );
}

TEST_F( ebs, ReadsIdentitiesOfOlderData )
{
    const int16 words[] = { 0, 7, 0, 26 }; // branch, unused, library, class
    std::string bytes =
        "\1" + std::string( reinterpret_cast<const char*>( words ), sizeof words ) + std::string( 4, 0 );
    ebs_IntObj number( 3 );
    ebs_tests::read( number, bytes );
    EXPECT_EQ( number.value(), 0 );

    ebs_ObjectPtr object;
    esm_InMemStream in( bytes.data(), int64( bytes.size() ), esm_IO_AUTO );
    object.load( in );
    EXPECT_TRUE( ebs_as<ebs_IntObj>( object ) );

    bytes[7] = 127;
    EXPECT_NE( raised( [&] { ebs_tests::read( number, bytes ); } ).find( "(invalid id value)" ), std::string::npos );
    EXPECT_NE(
        raised( [&] { number.fromString( "ebs_String \"x\"" ); } )
            .find( "ebs_Object(ebs_IntObj)::read( esm_InStream& inA ): reading file of class 'ebs_String' which is "
                   "not an object" ),
        std::string::npos );
}

TEST_F( ebs, ChecksVersions )
{
    const auto read = []( const char* textA )
    {
        esm_InMemStream in( textA, int64( strlen( textA ) ), esm_IO_ASCII );
        return ebs_version( in, ebs_IntObj::record(), 150, true );
    };
    EXPECT_EQ( read( "0.99" ), 99 );
    EXPECT_EQ( read( "1.5" ), 150 );
    EXPECT_EQ(
        raised( [&] { read( "1.51" ); } ),
        "ert_Error int32 ebs_version( ebs_InStream& inA, const ebs_ClassId& cidA, int32 versionA ):\nreading stream "
        "data into class 'ebs_IntObj'\nversion number '151' of stream data is newer than version number '150' of "
        "class" );
    EXPECT_STREQ( ebs_Version( 7 ).text().text(), "0.07" );
    EXPECT_STREQ( ebs_Version( 1234 ).text().text(), "12.34" );
    EXPECT_NE(
        raised( [] { ebs_Version( 100 ).checkNewer( 101, ebs_IntObj::record() ); } )
            .find( "class 'ebs_IntObj' of version '1.00':\nDetected data block with higher version number '1.01'" ),
        std::string::npos );
}

TEST( ebs_Number, RoundsAndSaturates )
{
    const double nan = std::nan( "" ), infinity = std::numeric_limits<double>::infinity();
    const int32 least = std::numeric_limits<int32>::min(), most = std::numeric_limits<int32>::max();
    EXPECT_EQ( ebs_toInt32( -1.9 ), -1 );
    EXPECT_EQ( ebs_toInt32( 1e30 ), most );
    EXPECT_EQ( ebs_toInt32( -infinity ), least );
    EXPECT_EQ( ebs_toInt32( nan ), 0 );
    EXPECT_EQ( ebs_toUInt32( -1 ), 0u );
    EXPECT_EQ( ebs_toUInt32( 4294967295.0 ), 4294967295u );
    EXPECT_EQ( ebs_round( 2.5 ), 2 );
    EXPECT_EQ( ebs_round( -3.5 ), -4 );
    EXPECT_EQ( ebs_round( 2147483646.6 ), most );
    EXPECT_EQ( ebs_round( -infinity ), least );
    EXPECT_EQ( ebs_round( nan ), 0 );
}

TEST( ebs_Number, PrintsAsPrintfDoes )
{
    for( const double value : { 0.0, -0.0, 1.0, -2.345, 999999.5, 1e-5, 6.02e23, 1e300 } )
    {
        char text[400];
        snprintf( text, sizeof text, "%g", value );
        EXPECT_STREQ( ebs_general( value ).text(), text );
        snprintf( text, sizeof text, "%+6.2f", value );
        EXPECT_STREQ( ebs_fixed( value, 6, 2, true ).text(), text );
        snprintf( text, sizeof text, "%8.3f", value );
        EXPECT_STREQ( ebs_fixed( value, 8, 3 ).text(), text );
    }
}

TEST( ebs_Number, ReadsTheNearestDouble )
{
    std::vector<std::string> texts = { "0",
                                       "",
                                       "-",
                                       ".",
                                       "e5",
                                       "-0",
                                       " \t+12.5 mm",
                                       "1e",
                                       "1.e+",
                                       ".5e1",
                                       "1.2.3",
                                       "00.0001",
                                       "1e400",
                                       "-1e400",
                                       "1e-400",
                                       "0e99999999999",
                                       "1e99999999999",
                                       "inf",
                                       "9007199254740993",
                                       "9007199254740992.99999999999999999999",
                                       "1.7976931348623158e308",
                                       "1.7976931348623159e308",
                                       "2.2250738585072011e-308",
                                       "2.4703282292062327e-324",
                                       "2.4703282292062328e-324",
                                       "9007199254740993." + std::string( 900, '0' ) + "1" };
    uint32 random = 1;
    const auto next = [&random]( uint32 endA ) { return ( random = random * 1664525 + 1013904223 ) / 65536 % endA; };
    for( int32 i = 0; i < 3000; ++i )
        texts.push_back( std::to_string( next( 65536 ) ) + "." + std::to_string( next( 65536 ) ) +
                         std::to_string( next( 65536 ) ) + std::to_string( next( 65536 ) ) + "e" +
                         std::to_string( int32( next( 660 ) ) - 340 ) );
    for( const std::string& text : texts )
        EXPECT_EQ( ebs_parseDouble( text.c_str() ), std::strtod( text.c_str(), nullptr ) ) << text;
    EXPECT_TRUE( std::signbit( ebs_parseDouble( "-0" ) ) );
    EXPECT_TRUE( std::isnan( ebs_parseDouble( "nan" ) ) );
}

TEST( ebs_Number, HasTheFunctionsOfTheDetectors )
{
    EXPECT_EQ( ebs_wrapAngle( 190 ), -170 );
    EXPECT_EQ( ebs_wrapAngle( -540 ), -180 );
    EXPECT_LE( std::fabs( ebs_wrapAngle( 1e30f ) ), 180 );
    for( const double value : { -800.0, -1.0, 0.0, 0.3, 900.0 } )
        EXPECT_NEAR( ebs_tanhHalf( value ), std::tanh( value / 2 ), 1e-15 );

    EXPECT_EQ( fastFermi( 0 ), 0.5f );
    EXPECT_EQ( fastFermi( -10.5f ), 0.00001f );
    EXPECT_EQ( fastFermi( 1e9f ), 0.99999f );
    EXPECT_EQ( fastFermi( NAN ), 0.00001f );
    EXPECT_NEAR( fastFermi( 9.9f ), 0.999925 + 0.4 * 5.88894e-05, 1e-6 );
    for( float x = -9.9f; x < 10; x += 0.37f )
        EXPECT_NEAR( fastFermi( x ), 1 / ( 1 + std::exp( -x ) ), 0.003 ) << x;
}
