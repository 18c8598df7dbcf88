#include "egp_testing.h"
#include "eim_testing.h"
#include "epi_testing.h"
#include "epi_VisualCueCnv.h"
#include "evc_CueArr.h"
#include "evc_FloatCue.h"
#include "evc_IdCue.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using egp_testing::graphAt;
using testing::HasSubstr;

namespace
{

// A picture whose cues are its shades, and what makes it.
class exb_CueImage : public evc_CueImage
{
    K_OBJECT( exb_CueImage, evc_CueImage )
    exb_CueImage() { ++made; }
    int32 width() const override { return image.width(); }
    int32 height() const override { return image.height(); }
    const evc_Cue& cue( float xA, float yA ) const override
    {
        cueE->floatVec = arrOf<ets_FloatVec>( { float( image.row( int32( yA ) )[int32( xA )] ) } );
        return *cueE;
    }

    inline static int32 made = 0;
    eim_ByteImage image;

private:
    ebs_Cache<evc_FloatCue> cueE;
};

class exb_CueTrafo : public evc_Trafo
{
    K_OBJECT( exb_CueTrafo, evc_Trafo )
    void fields( ebs_Fields& ) override {}
    bool isEquivalent( const evc_Trafo& ) const override { return true; }
    const ebs_ClassId& cueImageClassId() const override { return exb_CueImage::record(); }
    evc_CueImage& transform( const eim_Image& imageA, evc_CueImage& outCueImageA ) const override
    {
        dynamic_cast<exb_CueImage&>( outCueImageA ).image = imageA;
        return outCueImageA;
    }
};

#define EXB_CLASSES( K_CLASS )                                                                                         \
    K_CLASS( 1, exb_CueImage, evc_CueImage )                                                                           \
    K_CLASS( 2, exb_CueTrafo, evc_Trafo )
K_TEST_LIBRARY( exb, 6, EXB_CLASSES )

void exb_initLib()
{
    epi_initLib();
    exb_registerLib();
}

class epi_VisualCueCnvTest : public Library<exb_initLib>
{
protected:
    epi_VisualCueCnvTest()
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, eim_testing::picture( 40, 30 ) );
        carrier.set( epi_MAIN_SPATIAL_GRAPH, graphAt( { { 10, 20, 0 }, { 30, 5, 0 } } ) );
        carrier.imageID( 7 );
        carrier.setApproved( true );
    }
    static epi_VisualCueCnv converter( const char* versionA, const char* settingsA )
    {
        epi_VisualCueCnv module;
        read( module, ebs_String( "epi_VisualCueCnv epi_Module version = 2.01 module id = 0 process approved only = 1 "
                                  "epi_VisualCueCnv version = %s trafo ref = %s",
                                  versionA, settingsA )
                          .text() );
        return module;
    }
    std::string refusal()
    {
        epi_VisualCueCnv module = converter( "1.00", "exb_CueTrafo" );
        return raised( [&] { carrier >> module; } );
    }

    epi_CommonDCR carrier;
};

} // namespace

TEST_F( epi_VisualCueCnvTest, StoresACueForEachLandmark )
{
    const auto& image = carrier.record<eim_ByteImage>( epi_MAIN_BYTE_IMAGE );
    epi_VisualCueCnv module = converter( "1.02", "exb_CueTrafo out cue ref = NULL" );
    exb_CueImage::made = 0;
    epi_CommonDCR result;
    for( int32 i = 0; i < 2; ++i )
        carrier >> module >> result;
    EXPECT_EQ( exb_CueImage::made, 1 );

    const auto& idCue = result.record<evc_IdCue>( epi_MAIN_VISUAL_CUE );
    EXPECT_EQ( idCue.id(), 7 );
    const auto& cues = dynamic_cast<const evc_CueArr&>( idCue.cue() );
    ASSERT_EQ( cues.count(), 2 );
    EXPECT_EQ( dynamic_cast<const evc_FloatCue&>( cues.cue( 0 ) ).floatVec[0], image.row( 20 )[10] );
    EXPECT_EQ( dynamic_cast<const evc_FloatCue&>( cues.cue( 1 ) ).floatVec[0], image.row( 5 )[30] );
    EXPECT_FALSE( carrier.contains( epi_MAIN_VISUAL_CUE ) );
}

TEST_F( epi_VisualCueCnvTest, BringsThemToTheFormThatIsAskedFor )
{
    for( epi_VisualCueCnv module : { converter( "1.01", "exb_CueTrafo out cue name = \"evc_IdCue\"" ),
                                     converter( "1.02", "exb_CueTrafo out cue ref = evc_IdCue evc_IdCue version = 1.00 "
                                                        "id = 0 cue collection ref = NULL" ) } )
    {
        epi_CommonDCR result;
        carrier >> module >> result;
        const auto* const inner = ebs_as<evc_IdCue>( &result.record<evc_IdCue>( epi_MAIN_VISUAL_CUE ).cue() );
        ASSERT_TRUE( inner );
        EXPECT_TRUE( ebs_as<evc_CueArr>( &inner->cue() ) );
    }
    epi_VisualCueCnv module =
        converter( "1.02", "exb_CueTrafo out cue ref = evc_FloatCue 1.00 vec = ets_FloatVec size = 0 ()" );
    EXPECT_THAT( raised( [&] { carrier >> module; } ), HasSubstr( "'evc_CueArr&' into 'evc_FloatCue&'" ) );
}

TEST_F( epi_VisualCueCnvTest, RefusesWhatIsMissing )
{
    epi_VisualCueCnv module;
    EXPECT_THAT( raised( [&] { carrier >> module; } ), HasSubstr( "cidA = evc_Trafo no object is referenced" ) );
    carrier.remove( epi_MAIN_SPATIAL_GRAPH );
    EXPECT_THAT( refusal(), HasSubstr( "init() const:main spatial graph missing in data carrier" ) );
    carrier.remove( epi_MAIN_BYTE_IMAGE );
    EXPECT_THAT( refusal(), HasSubstr( "init() const:main byte image missing in data carrier" ) );
}
