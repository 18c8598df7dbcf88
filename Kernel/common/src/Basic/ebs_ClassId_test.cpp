/*
 * Exercises the class registry: lookup, kinship, creation, refused registrations and the older
 * stored identity. The expected ids are places in the Basic class list and the messages are
 * matched as text, so a change to either shows up here. The registry lasts for the whole process,
 * so the refused libraries use numbers of their own and static tables, to which it may keep
 * pointers.
 */
#include "ebs_ClassId.h"

#include "ebs_ScalarObj.h"
#include "ebs_testing.h"

using ebs_testing::raised;
using ebs_testing::read;

using ebs_ClassIdTest = ebs_testing::Library<ebs_initLibrary>;

TEST_F( ebs_ClassIdTest, FindsClassesByNameAndId )
{
    ebs_initLibrary(); // once more does nothing
    EXPECT_EQ( ebs_classId( "ebs_ObjectArr" ).id(), 22u );
    EXPECT_STREQ( ebs_classIdRecord( 39 ).name(), "ebs_ObjectSSet" );
    // Covers a chain of several bases, a class as its own kind, a neighbour that is no base, and
    // classes outside ebs_Object.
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

    // In turn: class 0 twice, a class past the end of Basic, library 47 of 32, three branches
    // without libraries or beyond the table, and all bits set.
    for( const uint32 id : { 0u, 0x1000u, 48u, 0x2F001u, 0x400001u, 2u << 22 | 1, 15u << 22 | 1, ~0u } )
        EXPECT_FALSE( ebs_isRegistered( id ) ) << id;
    uint32 id = 7;
    EXPECT_FALSE( ebs_findClassId( "ebs_NoClass", &id ) );
    // Names shorter than a full prefix must end quietly, without an error.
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

TEST_F( ebs_ClassIdTest, CreatesOnlyWhatTheListAllows )
{
    ebs_ObjectPtr object;
    object.adopt( ebs_create( 26 ) );
    EXPECT_EQ( object->refCount(), 1 );
    EXPECT_TRUE( ebs_as<ebs_IntObj>( object ) );
    const std::string function = "ert_Error ebs_Object* ebs_create( uint32 classIdA ): ";
    const std::string disabled = "' is disabled or not implemented";
    EXPECT_EQ( raised( [] { ebs_create( 11 ); } ), function + "creation of class 'ebs_Object" + disabled );
    // Class 0 lies inside the table, so it gets the message for disabled classes.
    EXPECT_EQ( raised( [] { ebs_create( 0 ); } ), function + "creation of class 'ebs_NoClass" + disabled );
    // 0x1030 is 4144; its low twelve bits are 48, past the end of the table, so the number is
    // reported instead of a name.
    EXPECT_EQ( raised( [] { ebs_create( 0x1030 ); } ),
               function + "cannot create class of type number '4144' class is not registred" );
    EXPECT_EQ(
        raised( [] { ebs_ObjectPtr().create( ebs_classId( "ebs_String" ) ); } ),
        "ert_Error ebs_ObjectPtr& ebs_ObjectPtr::create( const ebs_ClassId& classIdA ): 'ebs_String' is not derived "
        "from ebs_Object" );
}

TEST_F( ebs_ClassIdTest, RefusesLibrariesThatDoNotFit )
{
    static ebs_ClassId twice[] = { { 0, "ebs_NoClass", "ebs_NoClass" } };
    EXPECT_NE(
        raised( [] { ebs_registerLib( 0, twice, 1, ebs_create ); } ).find( "library 'Basic' in branch 'Kernel' twice" ),
        std::string::npos );
    // The id says class 1 but the record stands at place 0.
    static ebs_ClassId shifted[] = { { 6 << 12 | 1, "exb_A", "" } };
    EXPECT_NE( raised( [] { ebs_registerLib( 6, shifted, 1, ebs_create ); } )
                   .find( "number '1' of class 'exb_A' and class registration position '0' does not match" ),
               std::string::npos );
    // Class 0 at place 0 passes the position check, so the missing base is what fails.
    static ebs_ClassId orphan[] = { { 8 << 12, "exc_A", "exc_Missing" } };
    EXPECT_NE(
        raised( [] { ebs_registerLib( 8, orphan, 1, ebs_create ); } ).find( "could not find base class 'exc_Missing'" ),
        std::string::npos );
    // 32 is the first number past the table and is refused before the records are looked at.
    EXPECT_NE( raised( [] { ebs_registerLib( 32, orphan, 1, ebs_create ); } ).find( "'32' is out of range [0, 31]" ),
               std::string::npos );
}

TEST_F( ebs_ClassIdTest, ReadsIdentitiesOfOlderData )
{
    const int16 words[] = { 0, 7, 0, 26 }; // branch, unused, library, class
    // Head byte 1 announces the older form; the four zero bytes after the words are the object's
    // value.
    std::string bytes =
        "\1" + std::string( reinterpret_cast<const char*>( words ), sizeof words ) + std::string( 4, 0 );
    // Starts at 3, so that the 0 below proves that the value was read.
    ebs_IntObj number( 3 );
    read( number, bytes );
    EXPECT_EQ( number.value(), 0 );

    ebs_ObjectPtr object;
    // Here the pointer starts empty, so the class has to come from the older identity alone.
    esm_InMemStream in( bytes.data(), int64( bytes.size() ), esm_IO_AUTO );
    object.load( in );
    EXPECT_TRUE( ebs_as<ebs_IntObj>( object ) );

    // Byte 7 is the low byte of the fourth word, after the head and three words of two bytes. It
    // makes the class 127, which Basic does not have.
    bytes[7] = 127;
    EXPECT_NE( raised( [&] { read( number, bytes ); } ).find( "(invalid id value)" ), std::string::npos );
    // The name is registered, so the lookup succeeds and the refusal comes from the object's own
    // read.
    EXPECT_NE(
        raised( [&] { number.fromString( "ebs_String \"x\"" ); } )
            .find( "ebs_Object(ebs_IntObj)::read( esm_InStream& inA ): reading file of class 'ebs_String' which is "
                   "not an object" ),
        std::string::npos );
}
