/*
 * Forwards carriers, commands, reset and storage to the module it holds. input() and output() of
 * the base class still run around it, and inProcess() and outProcess() pass the carrier on from
 * there. While it is empty, carriers go through with their records unchanged, and commands fail in
 * the base class.
 */
#include "epi_GeneralModule.h"

bool epi_GeneralModule::convert( const ebs_Object& objectA )
{
    const auto* const other = ebs_as<epi_Module>( &objectA );
    // An object of another kind leaves the held module as it was.
    if( other )
        moduleE = *other;
    return other;
}

esm_OutStream& epi_GeneralModule::write( esm_OutStream& outA ) const
{
    return module() ? module()->write( outA ) : outA;
}

esm_InStream& epi_GeneralModule::read( esm_InStream& inA )
{
    // Looks ahead first, so that input without a module empties this one.
    if( epi_Module::record().isNext( inA ) )
        moduleE.read( inA );
    else
        moduleE.release();
    return inA;
}

void epi_GeneralModule::reset()
{
    if( module() )
        module()->reset();
}

bool epi_GeneralModule::isCommand( const ebs_String& commandA ) const
{
    return module() && module()->isCommand( commandA );
}

ebs_ObjectPtr epi_GeneralModule::execute( const ebs_String& commandA, const ebs_ObjectList& objectListA )
{
    return module() ? module()->execute( commandA, objectListA ) : epi_Module::execute( commandA, objectListA );
}

const void* epi_GeneralModule::execute( const ebs_String& commandA, const void* argPtrA )
{
    return module() ? module()->execute( commandA, argPtrA ) : epi_Module::execute( commandA, argPtrA );
}

void epi_GeneralModule::inProcess() const
{
    if( !module() )
        return;
    // Handed over before each run, since the graphics may have been set after the module was.
    module()->setGraphics( graphics() );
    module()->input( dcr() );
}

void epi_GeneralModule::outProcess() const
{
    if( !module() )
        return;
    module()->setGraphics( graphics() );
    dcr() = module()->output();
}
