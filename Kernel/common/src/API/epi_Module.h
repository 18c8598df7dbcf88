#pragma once

#include "ebs_ObjectList.h"
#include "egr_Graphics.h"
#include "epi_CommonDCR.h"

class epi_ModuleList;

// A step of processing: a face finder, a landmarker, a classifier, a converter. It is read from model data, set up with
// parameters and commands, and then run by sending a carrier through it: carrier >> module >> carrier.
//
// A module reads its carrier dcr() in inProcess() and writes its results there. The caller's carrier stays as it was:
// the module's has a record set of its own, whose objects are the caller's until the module asks for one to write to.
//
//     void epi_Sample::inProcess() const
//     {
//         const auto& image = dcr().record<eim_ByteImage>( inImageIdE ); // stays valid when a result takes its place
//         dcr().create<eim_ByteImage>( outImageIdE ).rotate( image, 1, {} ); // a new object
//         dcr().change<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ).node( 0 ).id = 5; // a copy of what came in
//         dcr().set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).confidence = 0.5; // the same, or a new one if there was none
//
//         epi_CommonDCR inner = dcr().branch(); // for a module within this one: approved, or it would not run
//         inner >> *moduleE >> inner;
//     }
//
// It overrides getParameter(), setParameter(), isCommand() and execute() for the names that it knows; all others fail.
class epi_Module : public ebs_Object
{
    K_OBJECT( epi_Module )
    void fields( ebs_Fields& f ) override;

    virtual epi_CommonDCR& dcr() const { return *dcrE; }
    virtual bool isApproved() const { return dcr().isApproved(); }
    virtual epi_DataFlowType dataFlowType() const { return epi_DATA_PROCESS; }

    virtual void input( const epi_CommonDCR& carrierA ); // works on the records that came in
    virtual epi_CommonDCR output();                      // hands them on; they are approved only once
    virtual void resetState() {} // makes it forget what it keeps from run to run, as reset() does for what it holds

    virtual const egr_GraphicsPtr& graphics() const { return graphicsE; }
    virtual void setGraphics( const egr_GraphicsPtr& graphicsA ) { graphicsE = graphicsA; }
    virtual ebs_ObjectPtr getParameter( const ebs_String& idStringA ) const;
    virtual void setParameter( const ebs_String& idStringA, const ebs_Object& objectA );
    virtual bool isCommand( const ebs_String& ) const { return false; }
    virtual ebs_ObjectPtr execute( const ebs_String& commandA, const ebs_ObjectList& objectListA );
    virtual const void* execute( const ebs_String& commandA, const void* argPtrA );
    virtual ebs_ObjectPtr sharedObject( const ebs_String& nameA ) const; // from the lists around it; none when unknown

    const ebs_ObjectPtr& attachedObject() const { return attachedObjectE; }
    void attachObject( const ebs_ObjectPtr& objectA ) { attachedObjectE = objectA; }
    void setParent( const epi_ModuleList* parentA ) { *parentE = parentA; }

protected:
    static void endFields( ebs_Fields& f, const ebs_ClassId& cidA );          // shows people where the text ends
    static void checkImageSize( ebs_Fields& f, int32 widthA, int32 heightA ); // of results: 1 to 4096 a side
    virtual void inProcess() const {}                                         // works on what has come in
    virtual void outProcess() const {}                                        // produces what is asked for

    int32 moduleIdE = 0;
    bool processApprovedOnlyE = true;

private:
    egr_GraphicsPtr graphicsE;
    ebs_ObjectPtr attachedObjectE;
    ebs_State<epi_CommonDCR> dcrE;
    ebs_State<const epi_ModuleList*> parentE;
};

// carrier >> module >> carrier
epi_Module& operator>>( const epi_CommonDCR& carrierA, epi_Module& moduleA );
epi_CommonDCR& operator>>( epi_Module& moduleA, epi_CommonDCR& carrierA );

class epi_ModulePtr : public ert_TmplPtr<epi_Module>
{
public:
    using ert_TmplPtr<epi_Module>::ert_TmplPtr;
    using ert_TmplPtr<epi_Module>::operator=;
    epi_ModulePtr& create( const ebs_ClassId& classIdA );
    epi_ModulePtr& operator=( const ebs_ObjectPtr& objectPtrA ); // refuses what is no module
    esm_OutStream& write( esm_OutStream& outA ) const;
    esm_InStream& read( esm_InStream& inA ); // text that begins with no module leaves it empty
};
