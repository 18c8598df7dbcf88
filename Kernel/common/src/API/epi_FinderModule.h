#pragma once

#include "ebs_FloatArr.h"
#include "eim_Image.h"
#include "epi_Module.h"

#include <functional>
#include <vector>

class egp_SpatialGraph;

// The base of modules that find objects in the image that comes in, and then give out one carrier for each of them. A
// carrier begins with the records that came in, without what was known about objects before; the last one is not
// approved.
class epi_FinderModule : public epi_Module
{
public:
    using epi_Module::operator=;

    bool isCommand( const ebs_String& commandA ) const override;
    using epi_Module::execute;
    const void* execute( const ebs_String& commandA, const void* argPtrA ) override;

    struct Command
    {
        const char* name;
        bool isAllowed;
        std::function<void( const void* argPtrA )> run;
    };

protected:
    virtual std::vector<Command> commands() = 0;

    // The arguments of a command that sets a region: xMin, yMin, xMax, yMax.
    ets_IntRect regionOf( const void* argPtrA ) const;

    void holdRecords() const;
    const epi_CommonDCR& held() const { return *heldE; }
    void beginResult() const; // in dcr(), with the records that came in
    void setResult( float activityA, const ets_FloatRect& boxA, const ebs_FloatArr& poseA,
                    const egp_SpatialGraph& graphA ) const; // an activity above 0 is approved

private:
    ebs_State<epi_CommonDCR> heldE;
};
