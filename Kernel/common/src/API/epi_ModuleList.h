#pragma once

#include "epi_Module.h"
#include "epi_SharedItem.h"

// Runs other modules, one after the other or as alternatives from which it keeps the best result, and lets them share
// objects.
class epi_ModuleList : public epi_Module
{
    K_IDENTITY( epi_ModuleList, epi_Module )
    epi_ModuleList() = default;
    epi_ModuleList( const epi_ModuleList& otherA ) : epi_ModuleList() { *this = otherA; }
    ~epi_ModuleList() override { setParents( nullptr ); }

    virtual epi_ModuleList& operator=( const epi_ModuleList& otherA );
    ebs_Object& operator=( const ebs_Object& objectA ) override; // also from a list of objects: the modules among them
    epi_Module& operator=( const epi_Module& moduleA ) override;
    esm_InStream& read( esm_InStream& inA ) override;
    void fields( ebs_Fields& f ) override;
    void collectivate() override;
    void free() override;
    void reset() override;

    int32 size() const { return modulesE.size(); }
    epi_Module& module( int32 indexA ) const { return *ebs_as<epi_Module>( modulesE.objectPtr( indexA ) ); }
    epi_Module& insert( int32 indexA, const ebs_ClassId& classIdA );
    epi_Module& append( const epi_Module& moduleA ); // a copy of it
    void setMode( epi_ModuleListMode modeA ) { modeE = modeA; }

    bool isApproved() const override;
    epi_DataFlowType dataFlowType() const override;
    void resetState() override;
    void setGraphics( const egr_GraphicsPtr& graphicsA ) override;
    bool isCommand( const ebs_String& commandA ) const override;
    // A command is for the one module that knows it.
    ebs_ObjectPtr execute( const ebs_String& commandA, const ebs_ObjectList& objectListA ) override;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;
    ebs_ObjectPtr sharedObject( const ebs_String& nameA ) const override;

protected:
    void inProcess() const override;
    void outProcess() const override;
    bool convert( const ebs_Object& objectA );

private:
    void setParents( const epi_ModuleList* parentA );
    void takeModules( ebs_ObjectList& modulesA );
    void writeModules( esm_OutStream& outA ) const;
    void readModules( esm_InStream& inA );
    epi_Module* executor( const ebs_String& commandA, const char* signatureA ) const;

    void runInSequence( int32 firstA, int32 endA ) const;
    epi_CommonDCR resultOf( epi_Module& moduleA ) const;
    epi_CommonDCR bestResult() const;
    epi_ModulePtr copyOfBest() const;

    ebs_ObjectList modulesE;
    epi_ModuleListMode modeE = epi_SEQUENTIAL_PROCESSING;
    epi_SharedItemManager sharedItemManagerE;
};
