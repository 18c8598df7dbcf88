#pragma once

#include "epi_Module.h"

// Stands for any other module, which it takes over by assignment or reading. Stored, it is that module.
class epi_GeneralModule : public epi_Module
{
    K_OBJECT( epi_GeneralModule, epi_Module )
    epi_GeneralModule() { processApprovedOnlyE = false; }
    esm_OutStream& write( esm_OutStream& outA ) const override;
    esm_InStream& read( esm_InStream& inA ) override;
    void collectivate() override { moduleE.collectivate(); }
    void free() override { moduleE.release(); }
    void reset() override;

    bool isCommand( const ebs_String& commandA ) const override;
    ebs_ObjectPtr execute( const ebs_String& commandA, const ebs_ObjectList& objectListA ) override;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;
    virtual int32 moduleTypeNumber() const { return 105; }

protected:
    void inProcess() const override;
    void outProcess() const override;
    bool convert( const ebs_Object& objectA );

private:
    epi_Module* module() const { return ebs_as<epi_Module>( moduleE.pointer() ); } // none when empty

    ebs_ObjectRef moduleE;
};
