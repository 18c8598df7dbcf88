#pragma once

#include "epi_Module.h"

// Runs a binary classifier on the face of a carrier. The value becomes the confidence and, under the classifier's tag,
// an attribute.
class vcl_BinClassifierModule : public epi_Module
{
    K_OBJECT( vcl_BinClassifierModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { classifierE.collectivate(); }
    void reset() override;
    bool isCommand( const ebs_String& commandA ) const override { return commandA == "get class tag"; }
    using epi_Module::execute;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;
    const ebs_ObjectRef& classifier() const { return classifierE; }

protected:
    void inProcess() const override;

private:
    ebs_ObjectRef classifierE; // a vcl_BinClassifier
    bool passColorImageE = false;
};
