/*
 * Keeps the registry that turns class names and packed ids into class records, and carries class
 * identities to and from streams. The tables of branches and kernel libraries start empty;
 * registering a library checks that each class stands at the place its id names, then links the
 * records to library and base. Lookup goes from branch to library to class, by index for an id and
 * by letters for a name. Bases are resolved during registration, so their libraries come first.
 * Registration writes shared tables without a lock and has to end before threads look anything up.
 */
#include "ebs_ClassId.h"

#include "ebs_Object.h"
#include "esm_InStream.h"
#include "esm_OutStream.h"

#include <cstring>

// Only the first two branches and the libraries with a proper name hold classes. The records between keep the numbers.
static ebs_BranchId branches[] = { { 0, "Kernel", "e" },      { 1, "VisualSensing", "v" }, { 2, "Reserved2", "a" },
                                   { 3, "Reserved3", "b" },   { 4, "Reserved4", "c" },     { 5, "Reserved5", "d" },
                                   { 6, "Reserved6", "f" },   { 7, "Reserved7", "g" },     { 8, "Reserved8", "h" },
                                   { 9, "Reserved9", "i" },   { 10, "Reserved10", "j" },   { 11, "Reserved11", "k" },
                                   { 12, "Reserved12", "l" }, { 13, "Reserved13", "m" },   { 14, "Reserved14", "n" } };
static constexpr uint32 branchCount = sizeof branches / sizeof *branches;

static ebs_LibId kernelLibs[] = {
    { 0, "Basic", "bs" },       { 1, "Tensor", "ts" },      { 2, "Graphics", "gr" },    { 3, "Geometry", "ge" },
    { 4, "Image", "im" },       { 5, "Reserved5", "xa" },   { 6, "Reserved6", "xb" },   { 7, "Graph", "gp" },
    { 8, "Reserved8", "xc" },   { 9, "Reserved9", "xd" },   { 10, "Reserved10", "xe" }, { 11, "API", "pi" },
    { 12, "Statistics", "st" }, { 13, "NeuralNet", "nn" },  { 14, "Reserved14", "xf" }, { 15, "Reserved15", "xg" },
    { 16, "Reserved16", "xh" }, { 17, "Reserved17", "xi" }, { 18, "Reserved18", "xj" }, { 19, "Reserved19", "xk" },
    { 20, "Reserved20", "xl" }, { 21, "VisualCue", "vc" },  { 22, "GaborCue", "gc" },   { 23, "Reserved23", "xm" },
    { 24, "Reserved24", "xn" }, { 25, "Reserved25", "xo" }, { 26, "Reserved26", "xp" }, { 27, "Reserved27", "xq" },
    { 28, "Reserved28", "xr" }, { 29, "Reserved29", "xs" }, { 30, "Reserved30", "xt" }, { 31, "Reserved31", "xu" } };
static constexpr int32 kernelLibCount = sizeof kernelLibs / sizeof *kernelLibs;

// The id is unsigned, so no sign bits come in: 0x2F001 gives branch 0, library 47 and class 1. The
// result can reach 1023, far beyond the table, so ids from outside need ebs_isRegistered.
static uint32 branchOf( uint32 idA )
{
    return idA >> 22;
}
static int32 libOf( uint32 idA )
{
    return ( idA >> 12 ) & 0x3FF;
}
static int32 classOf( uint32 idA )
{
    return idA & 0xFFF;
}

// Compares the first letter only. An empty name matches no tag and gives null.
static const ebs_BranchId* findBranch( const char* classNameA )
{
    for( const ebs_BranchId& branch : branches )
        if( *branch.tag() == *classNameA )
            return &branch;
    return nullptr;
}

// The index is not checked; it has to be from 0 to 14.
const ebs_BranchId& ebs_branchId( int32 typeA )
{
    return branches[typeA];
}

// Indexes three tables without a check, so a caller with an id from a stream asks ebs_isRegistered
// first, as read() and peek() do.
const ebs_ClassId& ebs_classIdRecord( uint32 idA )
{
    return branches[branchOf( idA )].libId( libOf( idA ) ).classId( classOf( idA ) );
}

bool ebs_isRegistered( uint32 idA )
{
    // The order matters: each test bounds the index that the next one uses. Branches and libraries
    // that are not registered have size 0, so their null arrays are never indexed.
    if( branchOf( idA ) >= branchCount )
        return false;
    const ebs_BranchId& branch = branches[branchOf( idA )];
    return libOf( idA ) < branch.size() && classOf( idA ) < branch.libId( libOf( idA ) ).size() && classOf( idA ) != 0;
}

// Unlike ebs_findClassId, this also returns the record of class 0, such as ebs_NoClass.
const ebs_ClassId& ebs_classId( const char* classNameA )
{
    const ebs_BranchId* branch = findBranch( classNameA );
    if( !branch )
        ert_raiseError(
            "const ebs_ClassId& ebs_classId( const char* classNameA ): could not find branch of class name %s",
            classNameA );
    return branch->classId( classNameA );
}

bool ebs_findClassId( const char* classNameA, uint32* idA )
{
    const ebs_BranchId* branch = findBranch( classNameA );
    // Stepping over the first letter is possible because a branch was found, so the name is not
    // empty.
    const ebs_LibId* lib = branch ? branch->find( classNameA + 1 ) : nullptr;
    const ebs_ClassId* found = lib ? lib->find( classNameA ) : nullptr;
    // Class 0 has a record but counts as not found, and then idA keeps its old value.
    if( !found || classOf( found->id() ) == 0 )
        return false;
    if( idA )
        *idA = found->id();
    return true;
}

const ebs_LibId* ebs_BranchId::find( const char* tagA ) const
{
    // The comparison stops at the end of a short name, so "e" or "eb" matches no two-letter tag
    // and nothing beyond the text is read.
    for( int32 i = 0; i < sizeE; ++i )
        if( std::strncmp( libIdArrE[i].tag(), tagA, 2 ) == 0 )
            return libIdArrE + i;
    return nullptr;
}

const ebs_LibId& ebs_BranchId::libId( const char* tagA ) const
{
    const ebs_LibId* found = find( tagA );
    if( !found )
        ert_raiseError(
            "const ebs_LibId& ebs_BranchId::libId( const char* tagA ) const: could not find libary with tag "
            "'%.2s' in branch '%s'",
            tagA, nameE );
    return *found;
}

const ebs_ClassId& ebs_BranchId::classId( const char* classNameA ) const
{
    // An empty name is not stepped over; its empty tag then fails in libId() with a message.
    return libId( *classNameA ? classNameA + 1 : classNameA ).libId( classNameA );
}

const ebs_ClassId* ebs_LibId::find( const char* nameA ) const
{
    // Compares the whole name, prefix included, and returns a pointer into the registered table,
    // not a copy.
    for( int32 i = 0; i < sizeE; ++i )
        if( std::strcmp( classIdArrE[i].name(), nameA ) == 0 )
            return classIdArrE + i;
    return nullptr;
}

const ebs_ClassId& ebs_LibId::libId( const char* nameA ) const
{
    const ebs_ClassId* found = find( nameA );
    if( !found )
        ert_raiseError( "const ebs_ClassId& ebs_LibId::libId( const char* nameA ) const: could not find class '%s' in "
                        "library '%s'",
                        nameA, nameE );
    return *found;
}

// An id is used directly as an index into branches, so each record's type must equal its position.
static void checkBranches()
{
    for( uint32 i = 0; i < branchCount; ++i )
        if( branches[i].type() != int32( i ) )
            ert_raiseError(
                "ebs_branchRegistryInit(): branch id number '%i' and branch registration position '%i' does "
                "not match",
                branches[i].type(), i );
}

void ebs_registerBranch( ebs_BranchType branchTypeA, const ebs_LibId* libIdArrA, uint32 sizeA )
{
    checkBranches();
    // The cast turns a negative type into a huge number, so one comparison refuses both ends: -1
    // becomes 4294967295.
    if( uint32( branchTypeA ) >= branchCount )
        ert_raiseError(
            "void ebs_registerBranch( ebs_BranchType branchTypeA, const ebs_LibId* libIdArrA, uint32 sizeA ): "
            "branch type number '%i' is out of range [0, %i]",
            branchTypeA, branchCount - 1 );
    branches[branchTypeA].init( int32( sizeA ), libIdArrA );
}

ebs_BranchId& ebs_BranchId::init( int32 sizeA, const ebs_LibId* libIdArrA )
{
    // A null array marks a branch that is not registered yet, so a second attempt fails before it
    // changes the first.
    if( libIdArrE )
        ert_raiseError(
            "ebs_BranchId& ebs_BranchId::init( int32 sizeA, const ebs_LibId* libIdArrA ): attempt to register "
            "branch '%s' twice",
            nameE );
    sizeE = sizeA;
    libIdArrE = libIdArrA;
    for( int32 i = 0; i < sizeE; ++i )
    {
        // A library type may carry its branch above the low ten bits: library 3 of branch 1 has
        // type 1027, and 1027 & 0x3FF is 3.
        const int32 index = libIdArrE[i].type() & 0x3FF;
        if( index != i )
            ert_raiseError(
                "ebs_BranchId& ebs_BranchId::init( int32 sizeA, const ebs_LibId* libIdArrA ): initializing "
                "branch '%s':\nmasked library id number '%i' of library '%s' and library registration position "
                "'%i' does not match",
                nameE, index, libIdArrE[i].name(), i );
    }
    return *this;
}

void ebs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, ebs_CreateFPtr createFPtrA )
{
    // The first library to register brings in the kernel branch. Its size is nonzero from then on,
    // so this happens once.
    if( branches[0].size() == 0 )
        ebs_registerBranch( 0, kernelLibs, kernelLibCount );
    const int32 index = libTypeA & 0x3FF;
    if( index >= kernelLibCount )
        ert_raiseError( "void ebs_registerLib( ebs_LibType libTypeA, ebs_ClassId* classIdArrA, int32 sizeA, "
                        "ebs_CreateFPtr createFPtrA ): lib index number '%i' is out of range [0, %i]",
                        index, kernelLibCount - 1 );
    // The array name passes as a pointer to its first record, the kernel branch.
    kernelLibs[index].init( sizeA, classIdArrA, createFPtrA, branches );
}

ebs_LibId& ebs_LibId::init( int32 sizeA, ebs_ClassId* classIdArrA, ebs_CreateFPtr createFPtrA,
                            const ebs_BranchId* branchIdPtrA )
{
    if( branchIdPtrE )
        ert_raiseError( "ebs_LibId& ebs_LibId::init( int32 sizeA, const ebs_ClassId* classIdArrA, ebs_CreateFPtr "
                        "createFPtrA, const ebs_BranchId* branchIdPtrA ): attempt to initialize library '%s' in branch "
                        "'%s' twice",
                        nameE, branchIdPtrE->name() );
    // These are set before the classes are linked, because a class looks up its base through the
    // registry and may find it in this very library.
    sizeE = sizeA;
    classIdArrE = classIdArrA;
    createFPtrE = createFPtrA;
    branchIdPtrE = branchIdPtrA;
    // All positions are checked before the first record is linked, since lookup by id takes the
    // low twelve bits as the index.
    for( int32 i = 0; i < sizeA; ++i )
        if( classOf( classIdArrA[i].id() ) != i )
            ert_raiseError(
                "ebs_LibId& ebs_LibId::init( int32 sizeA, const ebs_ClassId* classIdArrA, ebs_CreateFPtr "
                "createFPtrA, const ebs_BranchId* branchIdPtrA ): \ninitializing library '%s' in branch "
                "'%s':\nmasked class id number '%i' of class '%s' and class registration position '%i' does "
                "not match",
                nameE, branchIdPtrE->name(), classOf( classIdArrA[i].id() ), classIdArrA[i].name(), i );
    // A base may stand later in the same table: only its address is taken, and its own links
    // follow in its turn.
    for( int32 i = 0; i < sizeA; ++i )
        classIdArrA[i].init( this );
    return *this;
}

ebs_ClassId& ebs_ClassId::init( const ebs_LibId* libIdPtrA )
{
    if( libIdPtrE )
        ert_raiseError(
            "ebs_ClassId& ebs_ClassId::init( const ebs_LibId* libIdPtrA ): attempt to initialize class '%s' "
            "twice",
            nameE );
    libIdPtrE = libIdPtrA;

    const char* const baseName = baseNameE ? baseNameE : "";
    // Matches the no-class name of whatever library: three letters, an underscore and NoClass make
    // 11 characters. The length is tested first, so the offset of 4 stays inside the text.
    const bool namesNoClass = std::strlen( baseName ) == 11 && std::strcmp( baseName + 4, "NoClass" ) == 0;
    // Class 0 is not found here, so a NoClass or empty base leaves basePtrE null, which ends the
    // chain in isKindOf(). Another unknown name is an error.
    if( ebs_findClassId( baseName, nullptr ) )
        basePtrE = &ebs_classId( baseName );
    else if( *baseName && !namesNoClass )
        ert_raiseError(
            "ebs_ClassId& ebs_ClassId::init( const ebs_LibId* libIdPtrA ): attempt to initialize class '%s': "
            "could not find base class '%s'",
            nameE, baseNameE );
    return *this;
}

ebs_ClassId& ebs_ClassId::operator=( uint32 idA )
{
    // Copies the whole record with its links, so isKindOf() and create() work on the copy too.
    return *this = ebs_classIdRecord( idA );
}
ebs_ClassId& ebs_ClassId::operator=( const char* nameA )
{
    return *this = ebs_classId( nameA );
}

bool ebs_ClassId::isKindOf( uint32 idA ) const
{
    // Begins with the class itself, so a class is a kind of itself. Ids are compared, not
    // addresses, so copies match.
    for( const ebs_ClassId* record = this; record; record = record->basePtrE )
        if( record->idE == idA )
            return true;
    return false;
}

ebs_Object* ebs_ClassId::create() const
{
    // Records built by hand have no library, as has the one peek() gives when it recognises
    // nothing.
    if( !libIdPtrE )
        ert_raiseError( "ebs_Object* ebs_ClassId::create() const: the library of class '%s' is not initialized",
                        nameE );
    return libIdPtrE->create( idE );
}

void ebs_refuseCreation( const char* functionA, const ebs_ClassId* classIdArrA, int32 sizeA, uint32 classIdA )
{
    // An index inside the table means that the class is known but has no case in the create
    // function; beyond it, there is no name to report.
    if( classOf( classIdA ) < sizeA )
        ert_raiseError( "ebs_Object* %s( uint32 classIdA ): creation of class '%s' is disabled or not implemented",
                        functionA, classIdArrA[classOf( classIdA )].name() );
    ert_raiseError( "ebs_Object* %s( uint32 classIdA ): cannot create class of type number '%u' class is not registred",
                    functionA, classIdA );
}

esm_OutStream& ebs_ClassId::write( esm_OutStream& outA ) const
{
    if( outA.isText() )
    {
        // The blank ends the name, which read() takes as one token.
        outA.write( nameE );
        outA.write( " " );
    }
    else
    {
        // The zero byte tells this form from the older one, whose first byte is 1 to 3. With the
        // io type and the id it makes six bytes.
        outA.write( uint8( 0 ) );
        outA.write( uint8( outA.ioType() ) );
        outA.write( idE );
    }
    return outA;
}

// Older data name branch, library and class in the words 0, 2 and 3.
static uint32 oldId( const int16 ( &wordsA )[4] )
{
    // Going through uint16 turns negative words into 32768 or more, which the range tests refuse,
    // so no part spills into another's bits. Words 0, 7, 0, 26 give id 26; 0 means not valid.
    const uint32 branch = uint16( wordsA[0] ), lib = uint16( wordsA[2] ), index = uint16( wordsA[3] );
    return branch < branchCount && lib <= 0x3FF && index <= 0xFFF ? branch << 22 | lib << 12 | index : 0;
}

esm_InStream& ebs_ClassId::read( esm_InStream& inA )
{
    if( inA.isText() )
    {
        char name[1024];
        inA.skipWhite();
        inA.readToken( name, sizeof name, " \t\n\r" );
        *this = name;
        return inA;
    }

    uint8 head;
    uint32 id;
    inA.read( head );
    if( head == 0 )
    {
        uint8 ioType;
        // Read only to get past it; its value plays no part here.
        inA.read( ioType );
        inA.read( id );
    }
    else if( head <= 3 )
    {
        int16 words[4];
        for( int16& word : words )
            inA.read( word );
        id = oldId( words );
    }
    else
        inA.parseError( "esm_InStream& ebs_ClassId::read( esm_InStream& inA ): binary detection failed" );
    // Must come before the assignment by id, which indexes the tables unchecked.
    if( !ebs_isRegistered( id ) )
        inA.parseError(
            "esm_InStream& ebs_ClassId::read( esm_InStream& inA ): binary detection failed (invalid id value)" );
    *this = id;
    return inA;
}

void ebs_ClassId::peek( esm_InStream& inA )
{
    uint32 id = 0;
    if( inA.isText() )
    {
        char name[1024];
        inA.skipWhite();
        inA.peekToken( name, sizeof name, " \t\r\n" );
        // An unknown name is no error here, unlike in read(); it ends as class 0.
        if( !ebs_findClassId( name, &id ) )
            id = 0;
    }
    else
    {
        // Nine bytes hold the longer form, one head byte and four words. Near the end of the data
        // fewer may come, so each form checks the size it needs.
        uint8 bytes[9] = {};
        const int64 size = inA.peekRaw( bytes, 1, sizeof bytes );
        // The id begins at an odd place in the buffer for its type, so it is copied rather than
        // read through a pointer.
        if( size >= 6 && bytes[0] == 0 )
            std::memcpy( &id, bytes + 2, sizeof id );
        if( size == sizeof bytes && bytes[0] != 0 )
        {
            int16 words[4];
            std::memcpy( words, bytes + 1, sizeof words );
            id = oldId( words );
        }
    }
    *this = ebs_isRegistered( id ) ? ebs_classIdRecord( id ) : ebs_ClassId( 0, "ebs_NoClass", nullptr );
}

bool ebs_ClassId::isNext( esm_InStream& inA ) const
{
    ebs_ClassId next;
    next.peek( inA );
    // A derived class counts as well. Data that is not recognised gives id 0, which no registered
    // class matches.
    return next.isKindOf( *this );
}
