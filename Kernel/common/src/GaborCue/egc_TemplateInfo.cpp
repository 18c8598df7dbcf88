/*
 * Describes the jets of a template by a few numbers and moves these to and from its words. The
 * constructor takes them from the parameters or, for a bank that was not generated, works them out
 * from its vectors, and then refuses what would be too large. The free functions write the first
 * words of a template and check one that is to be read.
 */
#include "egc_TemplateInfo.h"

#include "egc_GaborParam.h"
#include "evc_Cue.h"

#include <cstring>
#include <tuple>

egc_TemplateInfo::egc_TemplateInfo( int32 cuesA, const egc_GaborParam& gaborParamA ) : cues( cuesA )
{
    const ets_Float2DVecArr& kArr = gaborParamA.kArr();
    if( gaborParamA.isGenerated() )
    {
        levels = gaborParamA.levels();
        directions = gaborParamA.directions();
        maximum = gaborParamA.maximum();
        factor = gaborParamA.factor();
        sigma = gaborParamA.sigma();
        precision = gaborParamA.precision();
    }
    else if( kArr.size() > 0 )
    {
        // The first vector of each level lies on the x axis.
        directions = 1;
        // Counts up to the next vector with y exactly 0. If 40 vectors have the next one at index
        // 8, there are 8 directions and 5 levels.
        while( directions < kArr.size() && kArr[directions].y != 0 )
            ++directions;
        levels = kArr.size() / directions;
        maximum = kArr[0].x;
        // With a single level there is no vector at that index, so the factor is 1.
        factor = levels > 1 ? kArr[directions].x / kArr[0].x : 1;
        sigma = gaborParamA.sigmaArr()[0];
        precision = gaborParamA.precisionArr()[0];
    }
    if( !isSound() )
        ert_raiseError( "a template cannot hold %i jets of %i elements", cuesA, gaborParamA.size() );
}

bool egc_TemplateInfo::isSound() const
{
    constexpr int32 most = std::numeric_limits<int16>::max();
    // Two numbers up to 32767 have a product of at most 1073676289, so jetSize() cannot overflow.
    // That is why elements() is only called after this test has passed.
    const bool isBank = levels >= 0 && levels <= most && directions >= 0 && directions <= most;
    return isBank && cues >= 0 && elements() <= std::numeric_limits<int32>::max() / 2;
}

void egc_TemplateInfo::exportBank( uint32* wordsA ) const
{
    // Copies the bits of the floats, so importBank() gets back exactly the same values. Both need
    // room for four words and the same order.
    const float values[bankSize] = { maximum, factor, sigma, precision };
    std::memcpy( wordsA, values, sizeof values );
}

void egc_TemplateInfo::importBank( const evc_Words& wordsA )
{
    float values[bankSize];
    std::memcpy( values, wordsA.data, sizeof values );
    std::tie( maximum, factor, sigma, precision ) = std::tie( values[0], values[1], values[2], values[3] );
}

int32 egc_beginTemplate( const evc_Cue& cueA, uint32* arrA, int32 arrSizeA )
{
    const int32 size = cueA.exportSize();
    // Fails before anything is written, so a buffer that is too small stays as it was.
    if( size > arrSizeA )
        ert_raiseError( "int32 %s::exportArr( uint32* arrA, int32 arrSizeA ) const:\nbuffer too small",
                        cueA.classId().name() );
    arrA[0] = uint32( size );
    arrA[1] = cueA.classId().id();
    arrA[2] = egc_templateVersion;
    return size;
}

evc_Words egc_template( const uint32* arrA, int32 arrSizeA, const char* functionA )
{
    const evc_Words words = evc_Words{ arrA, arrSizeA }.own();
    ert_Check{ functionA }( words.size > 0, "Buffer too small\n" );
    return words;
}

void egc_refuseClass( const evc_Words& templateA, const char* functionA )
{
    ert_raiseError( "%s:\nObject id mismatch (detected id is of object %s)\n", functionA, templateA.className() );
}
