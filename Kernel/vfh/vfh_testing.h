#pragma once

#include "evc_testing.h"
#include "vfr_converterTesting.h"
#include "vfr_photoTesting.h"

#include <gmock/gmock.h>

// What tests of converters share.
namespace vfh_testing
{

// A module as it begins, but with these fields.
template<class Module>
Module moduleWith( const std::vector<std::pair<std::string, std::string>>& fieldsA )
{
    std::string text = ebs_testing::written( Module() );
    for( const auto& [tag, value] : fieldsA )
        text = vfr_testing::with( text, tag, value );
    Module module;
    ebs_testing::read( module, text );
    return module;
}

inline epi_CommonDCR carrierOf( const vfr_testing::Photo& photoA )
{
    epi_CommonDCR carrier;
    photoA.image >> carrier;
    carrier.set( epi_MAIN_SPATIAL_GRAPH, photoA.landmarks );
    carrier.imageID( 3 );
    return carrier;
}

// What a converter makes of a photo.
template<class Cue>
Cue cueOf( const vfr_testing::Photo& photoA, epi_Module& converterA )
{
    epi_CommonDCR carrier = carrierOf( photoA );
    carrier >> converterA >> carrier;
    const auto& idCue = carrier.record<evc_IdCue>( epi_MAIN_VISUAL_CUE );
    EXPECT_EQ( idCue.id(), 3 );
    return dynamic_cast<const Cue&>( idCue.cue() );
}

} // namespace vfh_testing
