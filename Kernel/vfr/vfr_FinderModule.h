#pragma once

#include "ebs_Fields.h"
#include "epi_FinderModule.h"
#include "ets_IntRect.h"
#include "vde_ModuleParts.h"

class eim_ByteImage;
class vde_Detector;

// The base of the face finders: where they search, at which rolls of the head, and how they give out the faces.
class vfr_FinderModule : public epi_FinderModule
{
public:
    using epi_FinderModule::operator=;
    explicit vfr_FinderModule( float slantStepAngleDegA = 22.5f ) : slantStepAngleDegE( slantStepAngleDegA ) {}
    void reset() override { foundE.clear(); }

protected:
    virtual ets_Int2DVec patchSize() const = 0; // what a detection of size 1 covers
    virtual egp_SpatialGraph graphOf( const vde_DetInfo& infoA ) const = 0;
    void outProcess() const override;

    void slantFields( ebs_Fields& f );
    std::vector<Command> commands() override; // those for rolls
    Command regionCommand();
    static Command rangeCommand( const std::function<vde_Detector&()>& detectorA ); // the sizes of faces
    template<class Detector> // false when it only knows upright heads
    bool setRolls( Detector& detectorA ) const
    {
        if( slantStepsE > 0 )
            return detectorA.setRollRange( slantStartAngleDegE, float( slantStepsE - 1 ) * slantStepAngleDegE );
        detectorA.setRollRange( 0, 0 );
        return true;
    }

    // Turns the image for such a detector, which then searches what comes of it, some images at a time.
    using Search = std::function<std::vector<vde_DetInfoArr>( const std::vector<eim_ByteImage>& )>;
    vde_DetInfoArr searchTurned( const eim_ByteImage& imageA, const Search& searchA ) const;

    // The landmarks of a model as a detection places them.
    egp_SpatialGraph placed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA ) const;
    egp_SpatialGraph posed( const egp_SpatialGraph& refGraphA, const vde_DetInfo& infoA ) const; // also turns the head

    vde_Found& found() const { return *foundE; }

    int32 slantStepsE = 0;   // none: heads upright only
    ets_IntRect scanRegionE; // without area, the whole image

private:
    void searchSteps( const eim_ByteImage& imageA, int32 firstA, int32 countA, const Search& searchA,
                      vde_DetInfoArr& infoArrA ) const;
    void setRoll( float rollA );
    [[noreturn]] void refuse( const char* textA ) const; // a command

    float slantStartAngleDegE = 0;
    float slantStepAngleDegE;
    ebs_Cache<vde_Found> foundE;
};
