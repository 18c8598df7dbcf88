#pragma once

#include "ebs_Fields.h"
#include "epi_FinderModule.h"
#include "ets_IntRect.h"
#include "vde_DetInfo.h"

class eim_ByteImage;
class vde_Detector;

// The base of the face finders: where they search, and at which rolls of the head.
class vfr_FinderModule : public epi_FinderModule
{
public:
    using epi_FinderModule::operator=;
    vfr_FinderModule() = default;
    vfr_FinderModule( const vfr_FinderModule& ) = default;
    vfr_FinderModule& operator=( const vfr_FinderModule& ) = default;
    void reset() override { foundE.clear(); }

protected:
    void slantFields( ebs_Fields& f );
    std::vector<Command> commands() override;
    float slantAngle( int32 stepA ) const { return slantStartAngleDegE + float( stepA ) * slantStepAngleDegE; }
    float slantWidth() const { return float( slantStepsE - 1 ) * slantStepAngleDegE; }

    // The landmarks of a model as a detection places them.
    static egp_SpatialGraph placed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA, int32 widthA,
                                    int32 heightA );

    struct Found
    {
        vde_DetInfoArr infos;
        ebs_IntArr order;
        int32 next = 0; // to be given out
    };
    void setFound( const vde_DetInfoArr& infosA ) const;
    Found& found() const { return *foundE; }

    int32 slantStepsE = 0;   // none: heads upright only
    ets_IntRect scanRegionE; // without area, the whole image

private:
    void setRoll( float rollA );

    float slantStartAngleDegE = 0;
    float slantStepAngleDegE = 22.5f;
    ebs_State<Found> foundE;
};
