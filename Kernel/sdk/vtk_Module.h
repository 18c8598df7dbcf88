#pragma once

#include "epi_Module.h"
#include "vtk_DCR.h"

// Starts all libraries of the vision library, so that data can create their classes.
void vtk_initSdk();

// A module as callers from outside the vision library use it. One that takes nothing in or gives nothing out reports
// that, and the carrier is empty.
class vtk_Module
{
public:
    virtual ~vtk_Module() = default;
    virtual epi_Module& module() = 0;
    virtual const epi_Module& module() const = 0;
    virtual void in( const vtk_DCR& dcrA );
    virtual vtk_DCR out();
};

// Any module, read from model data in memory.
class vtk_GeneralModule : public vtk_Module
{
public:
    bool read( const void* bufferPtrA, uint32 bufferSizeA ); // what it held stays when the data are no module
    bool isLoaded() const { return bool( moduleE ); }

    // These fail without a module.
    epi_Module& module() override;
    const epi_Module& module() const override;
    void in( const vtk_DCR& dcrA ) override { module().input( dcrA.carrier() ); }
    vtk_DCR out() override { return vtk_DCR( module().output() ); }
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
