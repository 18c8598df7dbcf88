#pragma once

#include "epi_Module.h"
#include "evc_FloatCue.h"

// The base of converters that make a cue of a feature vector. The command "get template id" tells its format.
class vfr_VectorConverter : public epi_Module
{
public:
    using epi_Module::operator=;

    bool isCommand( const ebs_String& commandA ) const override { return commandA == "get template id"; }
    ebs_ObjectPtr execute( const ebs_String& commandA, const ebs_ObjectList& objectListA ) override;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

protected:
    virtual int32 templateId() const = 0;
    ebs_String signature() const; // of inProcess(), for errors
    void findLandmarks() const;   // by a module of its own, if there is one

    // The cue mapper sends the vector through its maps, and may tell where and how steeply the similarity steps.
    const ebs_ObjectSet& cueMapper() const;
    void mapCue( evc_FloatCue& cueA ) const;

    static ebs_ObjectRef packed( const evc_FloatCue& cueA, int32 bitsA ); // 32 bits leave it as it is
    static void shorten( ets_FloatVec& vecA, int32 sizeA );               // to so many elements at most; -1 keeps all

    // What stands in that place of a collection, which must be a T.
    template<class T>
    const T& elementAt( const ebs_ObjectCollection& collectionA, int32 positionA ) const
    {
        const auto* const element = ebs_as<T>( collectionA.at( positionA ) );
        if( !element )
            ert_raiseError( "%s:\nplace %i of a collection holds no %s", signature().text(), positionA,
                            T::record().name() );
        return *element;
    }

    ebs_ObjectRef lmRefE;     // an epi_Module
    ebs_ObjectRef cueMapperE; // an ebs_ObjectSet

private:
    ebs_State<int32> templateIdE;
};
