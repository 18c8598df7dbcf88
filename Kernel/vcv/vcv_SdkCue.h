#pragma once

#include "ebs_IntArr.h"
#include "ebs_ObjectRef.h"
#include "evc_Relator.h"
#include "evc_Words.h"

class evc_ExtCue;

// A cue that consists of the words of a packed template.
class vcv_SdkCue : public evc_Cue
{
    K_OBJECT( vcv_SdkCue, evc_Cue )
    vcv_SdkCue() = default;
    explicit vcv_SdkCue( const ebs_Object& objectA ) { *this = objectA; } // also any other cue that can be exported
    void fields( ebs_Fields& f ) override;
    void create( const void* dataPtrA ); // from a template with a checksum

    evc_Words words() const { return { reinterpret_cast<const uint32*>( dataE.data() ), exportSize() }; }
    int32 formatId() const override;
    int32 exportSize() const override;
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override; // -1 when there is no room
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override; // -1 when the end is missing

    void import( const evc_ExtCue& cueA );
    void import( const evc_Cue& cueA );

protected:
    bool convert( const ebs_Object& objectA );

private:
    ebs_IntArr dataE; // the first word tells the size in bytes
};

// Compares two such cues by their words. Other cues are an error of the function.
float vcv_simOfWords( const evc_Relator& relatorA, const evc_Cue& cue1A, const evc_Cue& cue2A, const char* functionA );

// Compares such cues by another relator, which knows the templates.
class vcv_SdkCueRelator : public evc_Relator
{
    K_OBJECT( vcv_SdkCueRelator, evc_Relator )
    vcv_SdkCueRelator() = default;
    explicit vcv_SdkCueRelator( const ebs_Object& objectA ) { *this = objectA; } // also that other relator
    void fields( ebs_Fields& f ) override;

    bool acceptsCue1( const evc_Cue& cueA ) const override { return ebs_as<vcv_SdkCue>( &cueA ); }
    bool acceptsCue2( const evc_Cue& cueA ) const override { return ebs_as<vcv_SdkCue>( &cueA ); }
    const evc_Clusterer* clusterer() const override { return relator().clusterer(); }
    const evc_ClusterRelator* clusterRelator() const override { return relator().clusterRelator(); }
    int32 query( const void* arg1A, const void* arg2A ) const override { return relator().query( arg1A, arg2A ); }

    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override
    {
        return relator().sim( arr1A, arr1SizeA, arr2A, arr2SizeA );
    }
    uint32 imageStamp( const evc_Cue& cueA ) const override;
    uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const override
    {
        return relator().imageStamp( arr1A, arr1SizeA );
    }
    int32 repair( void* templatePtrA, int32 sizeInBytesA ) const override
    {
        return relator().repair( templatePtrA, sizeInBytesA );
    }
    int32 repair( void* templatePtrA ) const override { return relator().repair( templatePtrA ); }
    bool isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const override
    {
        return relator().isConsistent( templatePtrA, reportPtrA );
    }
    bool needsParent() const override { return relatorRefE && relator().needsParent(); }
    void setParent( const ebs_Object* objectPtrA ) override;

protected:
    bool convert( const ebs_Object& objectA );

private:
    const evc_Relator& relator() const { return relatorRefE.object<evc_Relator>(); }

    ebs_ObjectRef relatorRefE;
};
