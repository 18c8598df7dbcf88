#pragma once

#include "epi_Module.h"
#include "vtk_DCR.h"

// Starts all libraries of the vision library, so that data can create their classes.
void vtk_initSdk();

// Any module, read from model data in memory.
class vtk_GeneralModule
{
public:
    bool read( const void* bufferPtrA, uint32 bufferSizeA ); // what it held stays when the data are no module
    bool isLoaded() const { return bool( moduleE ); }

    // These need a module.
    epi_Module& module() { return moduleE.object<epi_Module>(); }
    const epi_Module& module() const { return moduleE.object<epi_Module>(); }
    void in( const vtk_DCR& dcrA ) { module().input( dcrA.carrier() ); }
    vtk_DCR out() { return vtk_DCR( module().output() ); }
    bool isCommand( const char* commandA ) const { return module().isCommand( commandA ); }
    const void* execute( const char* commandA, const void* argPtrA ) { return module().execute( commandA, argPtrA ); }

private:
    ebs_ObjectRef moduleE;
};

// What compares templates, read from model data in memory.
class vtk_Relator
{
public:
    void read( const void* bufferPtrA, uint32 bufferSizeA ); // fails when the data are no relator

private:
    ebs_ObjectRef relatorE;
};
