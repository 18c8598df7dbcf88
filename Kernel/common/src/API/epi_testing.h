#pragma once

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "ebs_StringObj.h"
#include "ebs_testing.h"
#include "ebs_testLibrary.h"
#include "epi_lib.h"
#include "epi_Module.h"

#include <functional>

// Modules for tests. exa_initLib() starts their library with the one of modules.

// Notes that it ran and gives a result of its confidence, and a temporary record.
class exa_Step : public epi_Module
{
    K_OBJECT( exa_Step, epi_Module )
    exa_Step( const char* nameA = "", float confidenceA = 0, bool approvesA = false )
        : nameE( nameA ), confidenceE( confidenceA ), approvesE( approvesA )
    {
    }
    void fields( ebs_Fields& f ) override
    {
        epi_Module::fields( f );
        f( "name = ", nameE );
        f( "confidence = ", confidenceE );
        f( "approves = ", approvesE );
        f( "data flow = ", dataFlowE );
    }
    epi_DataFlowType dataFlowType() const override { return dataFlowE; }
    void setDataFlow( epi_DataFlowType typeA ) { dataFlowE = typeA; }

    // The names of the steps whose work is in the carrier.
    static std::string trace( const epi_CommonDCR& carrierA )
    {
        const auto* const text = carrierA.find<ebs_StringObj>( epi_USER1 );
        return text ? text->value().text() : "";
    }

    bool isCommand( const ebs_String& commandA ) const override { return commandA == nameE; }
    using epi_Module::execute;
    const void* execute( const ebs_String&, const void* argPtrA ) override { return argPtrA; }

protected:
    void inProcess() const override
    {
        ebs_StringObj& trace = dcr().set<ebs_StringObj>( epi_USER1 );
        trace = ebs_StringObj( trace.value() + nameE.text() );
        dcr().confidence( confidenceE );
        dcr().setApproved( approvesE );
        dcr().set<ebs_StringObj>( epi_TOOLKIT_GRAPH ) = ebs_StringObj( nameE );
    }
    void outProcess() const override
    {
        if( dataFlowE == epi_DATA_SOURCE )
            inProcess();
    }

private:
    ebs_String nameE;
    float confidenceE;
    bool approvesE;
    epi_DataFlowType dataFlowE = epi_DATA_PROCESS;
};

// Does what the test says.
class exa_Hook : public epi_Module
{
    K_OBJECT( exa_Hook, epi_Module )
    void fields( ebs_Fields& f ) override { epi_Module::fields( f ); }
    bool isCommand( const ebs_String& ) const override { return true; }
    using epi_Module::execute;
    const void* execute( const ebs_String&, const void* ) override { return nullptr; }

    inline static std::function<void( epi_CommonDCR& )> in;
    inline static std::function<void( epi_CommonDCR& )> out;

protected:
    void inProcess() const override
    {
        if( in )
            in( dcr() );
    }
    void outProcess() const override
    {
        if( out )
            out( dcr() );
    }
};

#define EXA_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exa_Step, epi_Module )                                                                                 \
    K_CLASS( 2, exa_Hook, epi_Module )
K_TEST_LIBRARY( exa, 5, EXA_CLASSES )

inline void exa_initLib()
{
    epi_initLib();
    exa_registerLib();
}

// An approved carrier, to be sent through modules.
class exa_CarrierTest : public ebs_testing::Library<exa_initLib>
{
protected:
    exa_CarrierTest()
    {
        carrier.set( epi_IMAGE_ID, ebs_IntObj( 1 ) );
        carrier.setApproved( true );
    }

    epi_CommonDCR carrier;
};
