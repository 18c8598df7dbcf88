/*
 * Tests of references to single objects, held directly or by file name, and of lists of such
 * files. Text goes in and out through streams in memory, while the file tests write small files
 * into a folder of their own. They create, change or empty those files between steps, so that the
 * value found afterwards tells when a file was really read. Others check which copy of a file is
 * found, what is written back, and that files naming themselves end in an error.
 */
#include "ebs_ObjectArr.h"
#include "ebs_ObjectList.h"
#include "ebs_ObjectRef.h"
#include "ebs_ObjectSet.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "ebs_testing.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace ebs_testing;

namespace
{

// The process id in the folder name keeps test runs at the same time apart. The folder member is
// set before the constructor body runs, so it can be used there although it is declared last.
class ebs_ObjectRefTest : public Library<ebs_initLibrary>
{
protected:
    ebs_ObjectRefTest() { std::filesystem::create_directories( folder / "sub" ); }
    ~ebs_ObjectRefTest() override { std::filesystem::remove_all( folder ); }

    // Replaces a file that exists. The stream is a temporary and closes with its statement, so the
    // text is in the file before the path is returned.
    std::string file( const char* nameA, const std::string& textA )
    {
        std::ofstream( folder / nameA ) << textA;
        return folder / nameA;
    }

    const std::filesystem::path folder =
        std::filesystem::path( testing::TempDir() ) / ( "refs" + std::to_string( getpid() ) );
};

template<class Ref>
std::string writtenRef( const Ref& refA )
{
    esm_OutMemStream out( esm_IO_ASCII );
    refA.write( out );
    return std::string( reinterpret_cast<char*>( out.data() ), size_t( out.length() ) );
}

template<class Ref>
Ref readRef( const std::string& textA )
{
    Ref ref;
    esm_InMemStream in( textA.data(), int64( textA.size() ), esm_IO_ASCII );
    ref.read( in );
    return ref;
}

} // namespace

TEST_F( ebs_ObjectRefTest, ReadsEveryFormOfAReference )
{
    // Each form is written back as an ebs_ObjectRef, also when it came as a file reference or a
    // bare object, since only the object is kept.
    const struct
    {
        const char *text, *written;
    } rows[] = { { "ebs_ObjectRef to ebs_IntObj 5", "ebs_ObjectRef to ebs_IntObj 5 " },
                 { "# five\nebs_IntObj 5", "ebs_ObjectRef to ebs_IntObj 5 " },
                 { "ebs_ObjectFRef to ebs_IntObj 5", "ebs_ObjectRef to ebs_IntObj 5 " },
                 { "ebs_ObjectRef to NULL", "ebs_ObjectRef to NULL " },
                 { "ebs_ObjectFRef to NULL", "ebs_ObjectRef to NULL " },
                 { " NULL", "ebs_ObjectRef to NULL " } };
    for( const auto& row : rows )
        EXPECT_EQ( writtenRef( readRef<ebs_ObjectRef>( row.text ) ), row.written ) << row.text;
    EXPECT_NE( raised( [] { readRef<ebs_ObjectRef>( "word and more" ); } )
                   .find( "Could not detect class ID.\nUnknown data format.\n...reading:\nword and more" ),
               std::string::npos );
}

TEST_F( ebs_ObjectRefTest, IsAValueUnlessShared )
{
    ebs_ObjectRef a( ebs_IntObj( 5 ) ), b = a, shared;
    EXPECT_TRUE( a == b );
    // Now two references hold one object while b has a clone: after the change to 6 the shared one
    // shows 6 and b still 5.
    shared.share( a.pointer() );
    *a.get() = ebs_IntObj( 6 );
    EXPECT_EQ( shared.as<ebs_IntObj>()->value(), 6 );
    EXPECT_EQ( b.as<ebs_IntObj>()->value(), 5 );
    EXPECT_FALSE( a == b );
    EXPECT_FALSE( a == ebs_ObjectRef() );

    // The message names the signature that was called, the plain one for a and the const one
    // below, and tells a wrong class from a missing object.
    EXPECT_EQ( raised( [&] { a.object<ebs_StringObj>(); } ),
               "ert_Error ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA ): cannot cast 'ebs_IntObj&' to "
               "'ebs_StringObj&'" );
    EXPECT_EQ( raised(
                   []
                   {
                       const ebs_ObjectRef none;
                       none.object( ebs_IntObj::record() );
                   } ),
               "ert_Error const ebs_Object& ebs_ObjectRef::object( const ebs_ClassId& cidA ) const: cidA = ebs_IntObj "
               "no object is referenced" );
}

TEST_F( ebs_ObjectRefTest, TakesAPartOfItsOwnObject )
{
    ebs_ObjectRef ref;
    ref = ebs_ObjectList();
    ref.as<ebs_ObjectList>()->append( ebs_IntObj( 5 ) );
    // The element belongs to the list that ref is about to let go, so it has to be cloned first.
    ref = ( *ref.as<ebs_ObjectList>() )[0];
    EXPECT_EQ( writtenRef( ref ), "ebs_ObjectRef to ebs_IntObj 5 " );
}

TEST_F( ebs_ObjectRefTest, FindsFilesBesideTheDataOrAlongThePath )
{
    // Two files of one name tell the searches apart. "./sub/m.txt" is taken from the folder of
    // beside.txt and gives 1. "m.txt" is not sought beside along.txt, which would give 1 as well,
    // but along ZUK_PATH, and gives 2.
    file( "sub/m.txt", "ebs_IntObj 1" );
    file( "m.txt", "ebs_IntObj 2" );
    const std::string beside = file( "beside.txt", "\"./sub/m.txt\"" ), along = file( "sub/along.txt", "\"m.txt\"" );
    setenv( "ZUK_PATH", folder.c_str(), 1 );
    const struct
    {
        const std::string& name;
        int32 value;
    } rows[] = { { beside, 1 }, { along, 2 } };
    for( const auto& row : rows )
    {
        ebs_ObjectRef ref;
        ref.load( row.name.c_str() );
        EXPECT_EQ( ref.object<ebs_IntObj>().value(), row.value ) << row.name;
    }

    // Each load finds the same name again until the depth guard stops it. The name has no "./", so
    // ZUK_PATH must still be set.
    const std::string self = file( "self.txt", "\"self.txt\"" );
    EXPECT_NE( raised( [&] { ebs_ObjectRef().load( self.c_str() ); } ).find( "nested more than 256" ),
               std::string::npos );
    unsetenv( "ZUK_PATH" );
}

TEST_F( ebs_ObjectRefTest, LoadsAFileWhenItIsFirstUsed )
{
    // The file does not exist yet, so reading and copying the reference would fail here if either
    // of them opened it.
    const std::string name = folder / "later.txt", text = "ebs_ObjectFRef to \"" + name + "\"";
    ebs_ObjectFRef ref = readRef<ebs_ObjectFRef>( text );
    const ebs_ObjectFRef copy = ref;
    file( "later.txt", "ebs_IntObj 1" );
    // The first comparison loads 1, and that object stays when the file changes. The copy has
    // loaded nothing so far and finds 2.
    EXPECT_TRUE( ref == ebs_IntObj( 1 ) );
    file( "later.txt", "ebs_IntObj 2" );
    EXPECT_TRUE( ref == ebs_IntObj( 1 ) );
    EXPECT_TRUE( copy == ebs_IntObj( 2 ) );
    EXPECT_EQ( writtenRef( ref ), text );
    // Afterwards the object is written in place of the name. setFile() brings the name back and
    // reads the file anew, although an object was there.
    ref.pointer().resolve();
    EXPECT_EQ( writtenRef( ref ), "ebs_ObjectFRef to ebs_IntObj 1 " );
    ref.pointer().setFile( name.c_str() );
    EXPECT_TRUE( ref == ebs_IntObj( 2 ) );
    EXPECT_EQ( writtenRef( ref ), text );

    // An empty file gives an empty reference and not an error.
    file( "later.txt", "" );
    EXPECT_EQ( readRef<ebs_ObjectFRef>( text ).get(), nullptr );
    EXPECT_EQ( ebs_ObjectFRef().get(), nullptr );
}

TEST_F( ebs_ObjectRefTest, ListsOfFilesKeepTheirNames )
{
    const std::string one = file( "one.txt", "ebs_IntObj 1" ), two = file( "two.txt", "ebs_IntObj 2" );
    // The blank line in the middle becomes an element with neither name nor object, which makes
    // three.
    const std::string names = file( "all.lst", one + "\n\n" + two + "\n" );
    ebs_ObjectFList files;
    files.load( names.c_str() );
    ASSERT_EQ( files.size(), 3 );
    EXPECT_EQ( files.at( 1 ), nullptr );
    EXPECT_EQ( files.classId( 2 ).id(), ebs_IntObj::record().id() );
    EXPECT_EQ( written( files ), "ebs_ObjectFList \nebs_ObjectFRef to \"" + one + "\"\nebs_ObjectFRef to NULL \n" +
                                     "ebs_ObjectFRef to \"" + two + "\"\nend_of_list\n" );

    *files.at( 2 ) = ebs_IntObj( 7 );
    // Drops the object that was set to 7, so the next access reads 2 from the file again.
    files.unload( 2, false );
    EXPECT_TRUE( *files.at( 2 ) == ebs_IntObj( 2 ) );

    ebs_ObjectSet outer;
    ebs_ObjectSet& inner = outer.set<ebs_ObjectSet>( 7 );
    ebs_ObjectFList& innerFiles = inner.set<ebs_ObjectFList>( 5 );
    innerFiles = files;
    *innerFiles.at( 0 ) = ebs_IntObj( 7 );
    // Goes from the outer set through the inner one down to the list of files, where the 7 gives
    // way to the 1 in the file.
    outer.unload( 7, true );
    EXPECT_TRUE( *innerFiles.at( 0 ) == ebs_IntObj( 1 ) );

    ebs_ObjectList list;
    // The text begins with no class, so its lines are taken as file names. This list keeps the
    // loaded objects and not the names.
    list.fromString( ( one + "\n" + two ).c_str() );
    ASSERT_EQ( list.size(), 2 );
    EXPECT_TRUE( *list.at( 1 ) == ebs_IntObj( 2 ) );
    list = files;
    EXPECT_EQ( list.size(), 3 );

    // Takes every object in and forgets the names, so the objects themselves are written; the
    // empty element stays NULL.
    files.collectivate();
    EXPECT_EQ( written( files ), "ebs_ObjectFList \nebs_ObjectFRef to ebs_IntObj 1 \nebs_ObjectFRef to NULL \n"
                                 "ebs_ObjectFRef to ebs_IntObj 2 \nend_of_list\n" );

    // Loading this list only notes its own name, which works. Taking the files in opens the same
    // list again and again until the depth guard raises the error.
    const std::string self = file( "self.lst", folder / "self.lst" );
    files.load( self.c_str() );
    EXPECT_NE( raised( [&] { files.collectivate(); } ).find( "nested more than 256" ), std::string::npos );
}
