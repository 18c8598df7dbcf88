#pragma once

#include "ebs_testing.h"
#include "ets_Float2DVec.h"
#include "evc_CompactCue.h"
#include "evc_CueArr.h"
#include "evc_CueImage.h"
#include "evc_IdCue.h"
#include "evc_Words.h"

#include <map>
#include <vector>

// What tests of cues share.
namespace evc_testing
{

using Words = std::vector<uint32>;

inline evc_FloatCue floatCue( std::initializer_list<float> valuesA )
{
    evc_FloatCue cue;
    cue.floatVec = ebs_testing::arrOf<ets_FloatVec>( valuesA );
    return cue;
}

inline evc_CompactCue compactCue( const evc_FloatCue& cueA, int32 bitsA = 8 )
{
    evc_CompactCue cue;
    cue.create( cueA, bitsA );
    return cue;
}
inline evc_CompactCue compactCue( std::initializer_list<float> valuesA, int32 bitsA = 8 )
{
    return compactCue( floatCue( valuesA ), bitsA );
}

inline evc_CueArr arrOfCues( std::initializer_list<const evc_Cue*> cuesA )
{
    evc_CueArr arr;
    arr.arr().size( int32( cuesA.size() ) );
    for( int32 i = 0; i < arr.count(); ++i )
        arr.arr()[i] = *cuesA.begin()[i];
    return arr;
}

// A point as a cue, the more similar to another one the nearer that is. Copies are plain cues with the same numbers.
class Point : public evc_FloatCue
{
public:
    Point( float xA, float yA ) { floatVec = ebs_testing::arrOf<ets_FloatVec>( { xA, yA } ); }
    using evc_FloatCue::operator=;
    using evc_FloatCue::sim;
    float sim( const evc_Cue& cueA ) const override
    {
        ets_Float2DVec vec;
        return disp( cueA, vec );
    }
    float disp( const evc_Cue& cueA, ets_Float2DVec& vecA ) const override
    {
        const ets_FloatVec& other = dynamic_cast<const evc_FloatCue&>( cueA ).floatVec;
        vecA = { other[0] - floatVec[0], other[1] - floatVec[1] };
        return float( 1 / ( 1 + vecA.sqrNorm() ) );
    }
};

// Shows each of its points through the same cue.
class Points : public evc_CueImage
{
public:
    using evc_CueImage::operator=;
    int32 width() const override { return 16; }
    int32 height() const override { return 16; }
    const evc_Cue& cue( float xA, float yA ) const override
    {
        pointE.floatVec = ebs_testing::arrOf<ets_FloatVec>( { xA, yA } );
        return pointE;
    }

private:
    mutable Point pointE{ 0, 0 };
};

// A number as a cue. Two of them are as similar as their product says.
class Value : public evc_Cue
{
public:
    explicit Value( float valueA ) : valueE( valueA ) {}
    using evc_Cue::operator=;
    using evc_Cue::sim;
    float sim( const evc_Cue& cueA ) const override { return valueE * dynamic_cast<const Value&>( cueA ).valueE; }
    ebs_ObjectPtr clone() const override
    {
        ebs_ObjectPtr copy;
        copy.adopt( new Value( *this ) );
        return copy;
    }

private:
    float valueE;
};
inline ebs_ObjectArr valuesOf( std::initializer_list<float> valuesA )
{
    ebs_ObjectArr values;
    for( const float value : valuesA )
        values.append() = Value( value );
    return values;
}

// Tells how similar id cues are by their ids.
class SimTable : public evc_Relator
{
public:
    using evc_Relator::operator=;
    using evc_Relator::sim;
    float sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const override
    {
        ++callCount;
        const auto found = sims.find( std::minmax( idOf( cue1A ), idOf( cue2A ) ) );
        return found == sims.end() ? otherSim : found->second;
    }
    static int32 idOf( const evc_Cue& cueA ) { return dynamic_cast<const evc_IdCue&>( cueA ).id(); }

    std::map<std::pair<int32, int32>, float> sims; // the lower id comes first
    float otherSim = 0;                            // of all other pairs
    mutable int32 callCount = 0;
};

inline Words exported( const evc_Cue& cueA )
{
    Words words( size_t( cueA.exportSize() ) );
    EXPECT_EQ( cueA.exportArr( words.data(), int32( words.size() ) ), cueA.exportSize() );
    return words;
}
inline float sim( const evc_Relator& relatorA, const Words& words1A, const Words& words2A )
{
    return relatorA.sim( words1A.data(), int32( words1A.size() ), words2A.data(), int32( words2A.size() ) );
}

// Hands out the template cut off at each word, and with each word changed in several ways, also such that the last word
// saves the checksum. A reader may refuse them or take them for another cue; that it stays within them is for the
// sanitizer to see.
template<class Reader>
void eachDamaged( const Words& wordsA, const Reader& readerA )
{
    for( size_t size = 0; size < wordsA.size(); ++size )
        readerA( Words( wordsA.begin(), wordsA.begin() + std::ptrdiff_t( size ) ) );
    for( size_t i = 0; i < wordsA.size(); ++i )
        for( const uint32 value : { 0u, 1u, 17u, 0x7fffffffu, 0x80000000u, ~0u, wordsA[i] - 4, wordsA[i] + 4,
                                    wordsA[i] + 1, wordsA[i] << 1, wordsA[i] ^ 0x40000000 } )
        {
            Words words = wordsA;
            words[i] = value;
            readerA( words );
            words.back() -= value - wordsA[i];
            readerA( words );
        }
}

} // namespace evc_testing
