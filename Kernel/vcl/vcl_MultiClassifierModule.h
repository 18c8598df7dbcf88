#pragma once

#include "epi_Module.h"

// Runs a classifier with several classes on the face of a carrier and leaves there the best class, its value, and the
// values of all. Classes stand there as the numbers that the model gives to their tags, or as 32768 + their index.
class vcl_MultiClassifierModule : public epi_Module
{
    K_OBJECT( vcl_MultiClassifierModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    void collectivate() override { classifierE.collectivate(); }
    void reset() override;
    int32 classType( int32 classIdxA ) const;

    // Without a classifier tags are empty and types 0.
    bool isCommand( const ebs_String& commandA ) const override;
    using epi_Module::execute;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

protected:
    void inProcess() const override;

private:
    const char* classTag( int32 classIdxA, const char* signatureA ) const;

    // The id of a record. People may write its name in quotes.
    struct RecordId
    {
        void fields( ebs_Fields& f );
        int32 value = -1;
    };

    ebs_ObjectRef classifierE;     // a vcl_MultiClassifier
    ebs_ObjectRef classTypeAssocE; // an ebs_IntAssoc, or none
    bool passColorImageE = false;
    RecordId classValueDcrIdE; // where the best value stands too, or none
    ebs_State<int32> answerE;  // of the last command
};
