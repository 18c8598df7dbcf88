#include "epi_ModuleList.h"

#include "ebs_Fields.h"

#include <limits>

epi_ModuleList& epi_ModuleList::operator=( const epi_ModuleList& otherA )
{
    if( &otherA == this )
        return *this;
    ebs_ObjectList modules = otherA.modulesE;
    modeE = otherA.modeE;
    sharedItemManagerE = otherA.sharedItemManagerE;
    epi_Module::operator=( otherA );
    takeModules( modules ); // last: the other list may be one of the old modules
    return *this;
}

ebs_Object& epi_ModuleList::operator=( const ebs_Object& objectA )
{
    ebs_assign( *this, objectA, &epi_ModuleList::convert );
    return *this;
}

epi_Module& epi_ModuleList::operator=( const epi_Module& moduleA )
{
    *this = static_cast<const ebs_Object&>( moduleA );
    return *this;
}

bool epi_ModuleList::convert( const ebs_Object& objectA )
{
    if( !ebs_as<ebs_ObjectList>( &objectA ) && !ebs_as<ebs_ObjectFList>( &objectA ) )
        return false;
    const auto& objects = *ebs_as<ebs_ObjectCollection>( &objectA );
    ebs_ObjectList modules;
    for( int32 i = 0; i < objects.size(); ++i )
        if( const auto* const module = ebs_as<epi_Module>( objects.at( i ) ) )
            modules.append( *module );
    processApprovedOnlyE = false;
    modeE = epi_SEQUENTIAL_PROCESSING;
    sharedItemManagerE.free();
    takeModules( modules );
    return true;
}

void epi_ModuleList::takeModules( ebs_ObjectList& modulesA )
{
    setParents( nullptr );
    modulesE.swap( modulesA );
    setParents( this );
}

void epi_ModuleList::setParents( const epi_ModuleList* parentA )
{
    for( int32 i = 0; i < size(); ++i )
        module( i ).setParent( parentA );
}

void epi_ModuleList::collectivate()
{
    modulesE.collectivate();
    sharedItemManagerE.collectivate();
}

void epi_ModuleList::free()
{
    setParents( nullptr );
    modulesE.free();
}

void epi_ModuleList::reset()
{
    for( int32 i = 0; i < size(); ++i )
        module( i ).reset();
}

void epi_ModuleList::resetState()
{
    for( int32 i = 0; i < size(); ++i )
        module( i ).resetState();
}

void epi_ModuleList::setGraphics( const egr_GraphicsPtr& graphicsA )
{
    epi_Module::setGraphics( graphicsA );
    for( int32 i = 0; i < size(); ++i )
        module( i ).setGraphics( graphicsA );
}

epi_Module& epi_ModuleList::insert( int32 indexA, const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( epi_Module::record() ) )
        ert_raiseError( "epi_Module& epi_ModuleList::insert( int32 indexA, const ebs_ClassId& classIdA ): cannot put "
                        "class '%s' in module list since it is not derived from epi_Module",
                        classIdA.name() );
    ebs_ObjectRef created( classIdA );
    modulesE.insert( indexA ) = std::move( created );
    module( indexA ).setParent( this );
    return module( indexA );
}

epi_Module& epi_ModuleList::append( const epi_Module& moduleA )
{
    ebs_ObjectRef copy( moduleA ); // before the list grows, which it may be a copy of
    modulesE.append() = std::move( copy );
    module( size() - 1 ).setParent( this );
    return module( size() - 1 );
}

bool epi_ModuleList::isApproved() const
{
    return size() ? module( size() - 1 ).isApproved() : dcr().isApproved();
}

epi_DataFlowType epi_ModuleList::dataFlowType() const
{
    if( size() && module( 0 ).dataFlowType() == epi_DATA_SOURCE )
        return epi_DATA_SOURCE;
    if( size() && module( size() - 1 ).dataFlowType() == epi_DATA_SINK )
        return epi_DATA_SINK;
    return epi_DATA_PROCESS;
}

bool epi_ModuleList::isCommand( const ebs_String& commandA ) const
{
    for( int32 i = 0; i < size(); ++i )
        if( module( i ).isCommand( commandA ) )
            return true;
    return false;
}

epi_Module* epi_ModuleList::executor( const ebs_String& commandA, const char* signatureA ) const
{
    epi_Module* found = nullptr;
    for( int32 i = 0; i < size(); ++i )
    {
        if( !module( i ).isCommand( commandA ) )
            continue;
        if( found )
            ert_raiseError( "%s:\nAmbiguous command '%s' in ModuleList\nMore than one submodule executes command",
                            signatureA, commandA.text() );
        found = &module( i );
    }
    return found;
}

ebs_ObjectPtr epi_ModuleList::execute( const ebs_String& commandA, const ebs_ObjectList& objectListA )
{
    epi_Module* const module = executor(
        commandA,
        "ebs_ObjectPtr epi_ModuleList::execute( const ebs_String& commandA, const ebs_ObjectList& objectListA )" );
    return module ? module->execute( commandA, objectListA ) : epi_Module::execute( commandA, objectListA );
}

const void* epi_ModuleList::execute( const ebs_String& commandA, const void* argPtrA )
{
    epi_Module* const module =
        executor( commandA, "const void* epi_ModuleList::execute( const ebs_String& commandA, const void* argPtrA )" );
    return module ? module->execute( commandA, argPtrA ) : epi_Module::execute( commandA, argPtrA );
}

ebs_ObjectPtr epi_ModuleList::sharedObject( const ebs_String& nameA ) const
{
    const int32 index = sharedItemManagerE.index( nameA );
    return index < 0 ? epi_Module::sharedObject( nameA ) : sharedItemManagerE.item( index ).sharedObject();
}

// Each module works on what the one before it gave out.
void epi_ModuleList::runInSequence( int32 firstA, int32 endA ) const
{
    for( int32 i = firstA; i < endA; ++i )
        dcr() >> module( i ) >> dcr();
}

static epi_CommonDCR withoutTemporaryRecords( const epi_CommonDCR& carrierA )
{
    epi_CommonDCR carrier = carrierA;
    carrier.separate();
    epi_removeTemporaryRecords( carrier.records() );
    return carrier;
}

epi_CommonDCR epi_ModuleList::resultOf( epi_Module& moduleA ) const
{
    epi_CommonDCR result;
    return withoutTemporaryRecords( dcr() ) >> moduleA >> result;
}

// For comparisons: a result without a proper confidence comes last.
static float rank( const epi_CommonDCR& resultA )
{
    constexpr float worst = std::numeric_limits<float>::lowest();
    const float confidence = resultA.confidence();
    return confidence > worst ? confidence : worst;
}

epi_CommonDCR epi_ModuleList::bestResult() const
{
    epi_CommonDCR best;
    float bestRank = std::numeric_limits<float>::lowest();
    for( int32 i = 0; i < size(); ++i )
    {
        const epi_CommonDCR result = resultOf( module( i ) );
        if( modeE == epi_SELECT_FIRST_APPROVAL && result.isApproved() )
            return result;
        if( rank( result ) < bestRank )
            continue;
        best = result;
        bestRank = rank( result );
    }
    return withoutTemporaryRecords( best );
}

// Only copies run, and no result is kept; the best one runs again.
epi_ModulePtr epi_ModuleList::copyOfBest() const
{
    const auto copyOf = [this]( int32 indexA )
    {
        epi_ModulePtr copy;
        copy = module( indexA ).clone();
        copy->setParent( this );
        return copy;
    };
    int32 bestIndex = 0;
    float bestRank = std::numeric_limits<float>::lowest();
    for( int32 i = 0; i < size(); ++i )
    {
        const float thisRank = rank( resultOf( *copyOf( i ) ) );
        if( thisRank <= bestRank )
            continue;
        bestIndex = i;
        bestRank = thisRank;
    }
    return copyOf( bestIndex );
}

void epi_ModuleList::inProcess() const
{
    if( size() == 0 )
        return;
    const epi_DataFlowType flow = dataFlowType();
    if( flow == epi_DATA_SINK )
    {
        runInSequence( 0, size() - 1 );
        dcr() >> module( size() - 1 );
        return;
    }
    if( flow != epi_DATA_PROCESS )
        ert_raiseError( "void epi_ModuleList::inProcess() const: Data flow type is %s. Module cannot receive data.",
                        ebs_names( flow ).name( flow ) );
    switch( modeE )
    {
    case epi_SEQUENTIAL_PROCESSING:
        runInSequence( 0, size() );
        break;
    case epi_SELECT_HIGHEST_CONFIDENCE:
    case epi_SELECT_FIRST_APPROVAL:
        dcr() = bestResult();
        break;
    case epi_SELECT_HIGHEST_CONFIDENCE_MEMORY_EFFICIENT:
        dcr() >> *copyOfBest() >> dcr();
        break;
    }
}

void epi_ModuleList::outProcess() const
{
    const epi_DataFlowType flow = dataFlowType();
    if( flow == epi_DATA_SOURCE )
    {
        module( 0 ) >> dcr();
        runInSequence( 1, size() );
    }
    else if( flow != epi_DATA_PROCESS )
        ert_raiseError( "void epi_ModuleList::outProcess() const: Data flow type is %s. Module cannot submit data.",
                        ebs_names( flow ).name( flow ) );
}

esm_InStream& epi_ModuleList::read( esm_InStream& inA )
{
    const ebs_DepthGuard guard( inA );
    if( inA.isText() && inA.accept( "epi_ModuleList via" ) )
    {
        ebs_ObjectRef other;
        *this = other.read( inA ).object<ebs_Object>();
        return inA;
    }
    ebs_ClassId classId;
    classId.peek( inA );
    if( classId.isKindOf( record() ) )
        return epi_Module::read( inA );
    if( !classId.isKindOf( ebs_ObjectFList::record() ) && !classId.isKindOf( ebs_ObjectList::record() ) )
        ert_raiseError( "esm_InStream& epi_ModuleList::read( esm_InStream& inA ): cannot convert file of '%s' to '%s'",
                        classId.name(), record().name() );
    ebs_ObjectFList objects;
    objects.read( inA );
    *this = static_cast<const ebs_Object&>( objects );
    return inA;
}

void epi_ModuleList::fields( ebs_Fields& f )
{
    epi_Module::fields( f );
    const int32 version = f.version( record(), 201, ebs_NAMED );
    f( "module list mode = ", modeE );
    if( f.reading() )
        readModules( f.in() );
    else
        writeModules( f.out() );
    if( version > 200 )
        f( "shared item manager = ", sharedItemManagerE );
    endFields( f, record() );
}

// Frames a module for the eyes of people. To the reader it is a comment.
static void writeBanner( esm_OutStream& outA, int32 indexA, const char* classNameA )
{
    const std::string bar( 80, '#' ), side = "#" + std::string( 78, ' ' ) + "#";
    std::string title = "#         ( " + std::to_string( indexA ) + " )   Module " + classNameA;
    title.resize( std::max<size_t>( title.size(), 79 ), ' ' );
    for( const std::string& line : { std::string(), bar, side, title + "#", side, bar } )
        outA.write( ( line + "\n" ).c_str() );
}

void epi_ModuleList::writeModules( esm_OutStream& outA ) const
{
    if( !outA.isText() )
        outA.write( size() );
    for( int32 i = 0; i < size(); ++i )
    {
        if( outA.isText() )
            writeBanner( outA, i, module( i ).classId().name() );
        module( i ).write( outA );
        outA.write( outA.isText() ? "\n" : "" );
    }
    outA.write( outA.isText() ? "\nend_of_list\n" : "" );
}

void epi_ModuleList::readModules( esm_InStream& inA )
{
    ebs_ObjectList modules;
    int32 left = inA.isText() ? 0 : inA.count( ebs_leastBytes<ebs_Object> );
    while( inA.isText() ? !inA.accept( "end_of_list" ) : left-- > 0 )
    {
        if( inA.isText() && inA.peek() == 0 )
            ert_raiseError(
                "epi_ModuleList::read( esm_InStream& inA ): unexpected end of file; 'end_of_list' expected" );
        ebs_ObjectPtr object;
        epi_ModulePtr module;
        object.load( inA );
        module = object; // refuses other classes
        if( !module )
            inA.parseError( "a module expected" );
        modules.append().share( object );
    }
    takeModules( modules );
}
