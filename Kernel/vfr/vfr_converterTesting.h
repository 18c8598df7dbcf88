/*
 * Lets tests run converters that are told by text. with() and olderText() derive variants of such
 * a text; the fixture keeps a carrier that show() fills, and sentThrough(), which converted() and
 * failure() use, passes it through a module made anew for each call. Call show() before
 * converted(), as it sets the image id that is expected in the cue.
 */
#pragma once

#include "epi_testing.h"
#include "evc_IdCue.h"
#include "vfr_faceTesting.h"
#include "vfr_ModuleParts.h"

// What tests of converters share.
namespace vfr_testing
{

// The text of an object with another value behind a tag.
inline std::string with( std::string textA, const std::string& tagA, const std::string& valueA )
{
    // The line break keeps the tag from matching in the middle of a line.
    const size_t tag = textA.find( "\n" + tagA );
    EXPECT_NE( tag, std::string::npos ) << tagA;
    const size_t begin = textA.find( '=', tag ) + 1;
    // On a last line without a break, find() gives npos, and the count then reaches to the end of
    // the text.
    return textA.replace( begin, textA.find( '\n', begin ) - begin, " " + valueA );
}

// The text of an object as an older version wrote it, which did not tell these fields.
inline std::string olderText( std::string textA, const std::string& versionA, const std::string& olderA,
                              const std::vector<std::string>& missingA )
{
    textA.replace( textA.find( versionA ), versionA.size(), olderA );
    for( const std::string& tag : missingA )
    {
        const size_t begin = textA.find( "\n" + tag + " =" );
        EXPECT_NE( begin, std::string::npos ) << tag;
        // Takes the line out with the break before it, so the lines around it stay whole; begin +
        // 1 steps over that break to find the next.
        textA.erase( begin, textA.find( '\n', begin + 1 ) - begin );
    }
    return textA;
}

class Converters : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        exa_initLib();
        vfr_initLib();
    }
    void show( const eim_ByteImage& imageA, const egp_SpatialGraph& graphA )
    {
        carrier.create<eim_ByteImage>( epi_MAIN_BYTE_IMAGE ) = imageA;
        carrier.create<egp_SpatialGraph>( epi_MAIN_SPATIAL_GRAPH ) = graphA;
        carrier.imageID( 5 );
        carrier.setApproved( true );
    }
    epi_CommonDCR sentThrough( const std::string& moduleA ) const
    {
        ebs_ObjectRef module = ebs_testing::objectOf( moduleA );
        epi_CommonDCR result;
        carrier >> module.object<epi_Module>() >> result;
        return result;
    }
    // The cue, as its text.
    std::string converted( const std::string& moduleA ) const
    {
        const epi_CommonDCR result = sentThrough( moduleA );
        EXPECT_EQ( result.record<evc_IdCue>( epi_MAIN_VISUAL_CUE ).id(), 5 );
        return ebs_testing::written( *vfr_cueOf( result ) );
    }
    std::string failure( const std::string& moduleA ) const
    {
        return ebs_testing::raised( [&] { sentThrough( moduleA ); } );
    }

    epi_CommonDCR carrier;
};

} // namespace vfr_testing
