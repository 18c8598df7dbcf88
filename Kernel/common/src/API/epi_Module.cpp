/*
 * Carries out what modules have in common: the stored header, the run of a carrier and the refusal
 * of unknown names. input() takes over the caller's records and calls inProcess(); output() calls
 * outProcess() and hands out the result. Both work on the carrier that the module keeps between
 * the calls, so input() must come first and output() may follow several times. epi_ModulePtr holds
 * a module of any kind and stores it so that an empty pointer can be read back.
 */
#include "epi_Module.h"

#include "ebs_Fields.h"
#include "epi_ModuleList.h"

// The flag words that old modules store in place of a bool.
static void readMasks( ebs_Fields& f, const char* moduleNameA, bool& processApprovedOnlyA )
{
    // The top bit asks for approved carriers only, and the lowest is accepted silently: 0x80000001
    // sets the flag without a warning, while 0x3 clears it and warns. A warning does not stop the
    // reading.
    constexpr uint32 approved = 1u << 31, present = 1;
    ebs_Flags input, output;
    f( "input process mask =", input );
    f( "output process mask =", output );
    processApprovedOnlyA = input & approved;

    const auto warn = [&]( const char* maskNameA, uint32 maskA )
    {
        const char* const file = f.in().fileName();
        ert_printMessage( "esm_InStream& epi_Module::read( esm_InStream& inA ): module %s reading file %s\n"
                          "incompatible bits in %s mask '%x'",
                          moduleNameA, file ? file : "", maskNameA, maskA );
    };
    if( input & ~( approved | present ) )
        warn( "inprocess", input );
    if( output )
        warn( "outprocess", output );
}

void epi_Module::fields( ebs_Fields& f )
{
    f.line( "" );
    // Text without this header is accepted. The values are set here because processApprovedOnlyE
    // would otherwise stay true, its default.
    if( f.text() && f.reading() && !f.in().isNext( "epi_Module version =" ) )
    {
        moduleIdE = 0;
        processApprovedOnlyE = false;
        return;
    }
    const int32 version = f.version( record(), 201, "epi_Module version =    " );
    f( "module id =             ", moduleIdE );
    if( version > 200 )
        f( "process approved only = ", processApprovedOnlyE );
    else
        readMasks( f, classId().name(), processApprovedOnlyE );
}

void epi_Module::endFields( ebs_Fields& f, const ebs_ClassId& cidA )
{
    if( f.text() && !f.reading() )
        f.out().write( ebs_String( "#### END OF %s ####\n", cidA.name() ).text() );
}

// More would keep a run busy for seconds, and comes from damaged data only.
void epi_Module::checkImageSize( ebs_Fields& f, int32 widthA, int32 heightA )
{
    constexpr int32 largest = 4096;
    // The smaller side is tested against 0 and the larger against the limit, so 4096 by 1 passes,
    // while 0 by 10 and 4097 by 10 fail.
    f.check( std::min( widthA, heightA ) > 0 && std::max( widthA, heightA ) <= largest,
             "an image must have 1 to 4096 pixels a side" );
}

void epi_Module::input( const epi_CommonDCR& carrierA )
{
    const epi_CommonDCR incoming = carrierA; // keeps the objects whose places are taken
    dcrE->share( incoming );
    // The carrier is taken over even when it is not processed, so output() then gives out these
    // records and not those of an earlier run.
    if( processApprovedOnlyE && !incoming.isApproved() )
        return;
    // From here on the module may write; without a record set of its own its results would show up
    // in the caller's carrier.
    dcrE->separate();
    inProcess();
    ert_setTerminationMessage( "" );
}

epi_CommonDCR epi_Module::output()
{
    const epi_CommonDCR last = dcr(); // the same
    // Keeps carriers that were given out earlier from changing when outProcess() writes.
    dcr().separate();
    outProcess();
    const epi_CommonDCR result = dcr();
    // Clears the module's own carrier, not dcr(), which a derived class may override. Asking again
    // without new input then gives an unapproved carrier, unless outProcess() approves one, and so
    // loops over the results end.
    dcrE->setApproved( false );
    return result;
}

ebs_ObjectPtr epi_Module::getParameter( const ebs_String& idStringA ) const
{
    ert_raiseError( "ebs_ObjectPtr epi_Module::getParameter( const ebs_String& idStringA ) const: '%s' is not handled",
                    idStringA.text() );
}

void epi_Module::setParameter( const ebs_String& idStringA, const ebs_Object& )
{
    ert_raiseError( "void epi_Module::setParameter( const ebs_String& idStringA, const ebs_Object& ): '%s' is not "
                    "handled",
                    idStringA.text() );
}

ebs_ObjectPtr epi_Module::execute( const ebs_String& commandA, const ebs_ObjectList& )
{
    ert_raiseError( "ebs_ObjectPtr epi_Module::execute( const ebs_String& commandA, const ebs_ObjectList& ): no "
                    "function matches comand '%s'",
                    commandA.text() );
}

// The end of the line for commands: derived classes call this for names they do not handle, so a
// misspelt command raises an error.
const void* epi_Module::execute( const ebs_String& commandA, const void* )
{
    ert_raiseError( "virtual void* epi_Module::execute( const ebs_String& commandA, void* ): no function matches "
                    "command '%s'",
                    commandA.text() );
}

ebs_ObjectPtr epi_Module::sharedObject( const ebs_String& nameA ) const
{
    // Each list can pass the question on to the one around it; a module without a parent ends the
    // search with an empty pointer.
    return *parentE ? ( *parentE )->sharedObject( nameA ) : ebs_ObjectPtr();
}

epi_Module& operator>>( const epi_CommonDCR& carrierA, epi_Module& moduleA )
{
    moduleA.input( carrierA );
    return moduleA;
}

epi_CommonDCR& operator>>( epi_Module& moduleA, epi_CommonDCR& carrierA )
{
    // Returning the carrier allows a loop such as while( ( module >> carrier ).isApproved() ).
    return carrierA = moduleA.output();
}

epi_ModulePtr& epi_ModulePtr::create( const ebs_ClassId& classIdA )
{
    if( !classIdA.isKindOf( epi_Module::record() ) )
        ert_raiseError( "epi_ModulePtr& epi_ModulePtr::create( const ebs_ClassId& classIdA ): '%s' is not derived from "
                        "epi_Module",
                        classIdA.name() );
    return *this = ebs_ObjectPtr().create( classIdA );
}

epi_ModulePtr& epi_ModulePtr::operator=( const ebs_ObjectPtr& objectPtrA )
{
    epi_Module* const module = ebs_as<epi_Module>( static_cast<ebs_Object*>( objectPtrA ) );
    // An empty pointer is accepted and empties this one. The check comes before the assignment, so
    // a refused object leaves the old module in place.
    if( objectPtrA && !module )
        ert_raiseError( "epi_ModulePtr& epi_ModulePtr::operator=( const ebs_ObjectPtr& objectPtrA ): referenced class "
                        "'%s' is not an 'epi_Module'",
                        objectPtrA->classId().name() );
    *this = module;
    return *this;
}

esm_OutStream& epi_ModulePtr::write( esm_OutStream& outA ) const
{
    const epi_Module* const module = *this;
    // Binary data needs a mark for whether a module follows. Text needs none, as read() recognizes
    // the beginning of a module.
    if( !outA.isText() )
        outA.write( module != nullptr );
    return module ? module->write( outA ) : outA;
}

esm_InStream& epi_ModulePtr::read( esm_InStream& inA )
{
    // Released first, so the pointer is empty when no module follows.
    release();
    bool holdsModule = inA.isText() && epi_Module::record().isNext( inA );
    if( !inA.isText() )
        inA.read( holdsModule );
    if( !holdsModule )
        return inA;
    ebs_ObjectPtr object;
    object.load( inA );
    *this = object;
    return inA;
}
