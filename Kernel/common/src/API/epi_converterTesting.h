#pragma once

#include "ebs_testing.h"
#include "eim_ImageInfo.h"
#include "eim_testing.h"
#include "epi_lib.h"
#include "epi_Module.h"

#include <map>

// What tests of converters share.

// A carrier with a picture and a face in it.
class epi_ConverterTest : public ebs_testing::Library<epi_initLib>
{
protected:
    epi_ConverterTest()
    {
        carrier.set( epi_MAIN_BYTE_IMAGE, eim_testing::picture( 320, 240 ) );
        carrier.set<eim_ImageInfo>( epi_MAIN_IMAGE_INFO ).boundingBox = { 100, 100, 200, 200 };
    }

    // A module with some of its settings changed, as people write them.
    template<class Module>
    static Module configured( const std::map<std::string, std::string>& settingsA )
    {
        Module module;
        std::string text = ebs_testing::written( module );
        for( const auto& [tag, value] : settingsA )
        {
            const size_t start = text.find( tag ) + tag.size();
            EXPECT_NE( text.find( tag ), std::string::npos ) << tag;
            text.replace( start, text.find( '\n', start ) - start, value );
        }
        ebs_testing::read( module, text );
        return module;
    }

    epi_CommonDCR carrier;
};

inline bool isNear( const ets_FloatRect& rect1A, const ets_FloatRect& rect2A )
{
    const auto isNear = []( const ets_Float2DVec& vec1A, const ets_Float2DVec& vec2A )
    { return std::abs( vec1A.x - vec2A.x ) < 0.01 && std::abs( vec1A.y - vec2A.y ) < 0.01; };
    return isNear( rect1A.vecMin, rect2A.vecMin ) && isNear( rect1A.vecMax, rect2A.vecMax );
}
