#pragma once

#include "epi_Module.h"
#include "vcv_SdkCue.h"

class ebs_ByteArr;

// How outside code makes templates. It takes what it needs of a face during the first call and may work on it while
// more faces come in; the second one asks for the template of the next face and returns its confidence.
struct vcv_ConverterHost
{
    void* context = nullptr; // handed back with each call
    void ( *process )( void* contextA, const epi_CommonDCR& faceA ) = nullptr;
    float ( *cue )( void* contextA, int32& templateIdA, ebs_ByteArr& bodyA ) = nullptr;
};

// Leaves it to a host to turn faces into cues. Its carrier is that of the results.
class vcv_ConverterPluginModule : public epi_Module
{
    K_OBJECT( vcv_ConverterPluginModule, epi_Module )
    void fields( ebs_Fields& f ) override;
    epi_CommonDCR& dcr() const override { return *resultE; }
    void setHost( const vcv_ConverterHost& hostA ) { hostE = hostA; }

    // The template: its size in bytes, the class of the cue, the id, the size of the body, a checksum, and the body,
    // filled up with zeros. A compact one has neither class nor size of the body.
    vcv_SdkCue createCue( int32 idA, const ebs_ByteArr& dataA ) const;

protected:
    void inProcess() const override;
    void outProcess() const override;

private:
    ebs_ObjectRef imageTrafoRefE; // a vde_ImageTrafo, before the host gets the face
    bool compactHeaderE = false;
    vcv_ConverterHost hostE;
    ebs_State<epi_CommonDCR> resultE;
    ebs_State<int32> pendingE; // faces whose templates were not asked for yet
};
