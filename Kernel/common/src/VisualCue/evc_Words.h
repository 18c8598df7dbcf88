#pragma once

#include "ert_Types.h"

// A cue as outside code keeps it, a packed template: words, the first of which tells the size and the second the class.
// They come from files and networks. A reader asks own() for the words that are really there and reads no others.
struct evc_Words
{
    const uint32* data = nullptr;
    int32 size = 0;

    uint32 operator[]( int32 indexA ) const { return data[indexA]; }
    evc_Words from( int32 firstA ) const { return { data + firstA, size - firstA }; }
    static evc_Words whole( const uint32* templateA ); // of whose size nothing else is known
    uint32 sum() const;                                // that of a template with a checksum has all bits set
    const char* className() const;                     // for messages; the class may be unknown here

    // The template that begins here, without what lies behind it. Empty when its end is missing.
    evc_Words own() const;

    // Why these words are no cue of that class, exported with a checksum. Nothing when there are so many at least, and
    // they add up and begin as they should.
    const char* fault( int32 leastSizeA, uint32 classIdA ) const;

    // Takes the templates that stand one behind another from firstA on. False as soon as one is not wholly there.
    template<class Body>
    bool members( int32 firstA, uint32 countA, const Body& bodyA ) const
    {
        for( evc_Words rest = from( firstA ); countA > 0; --countA )
        {
            const evc_Words member = rest.own();
            if( member.size == 0 )
                return false;
            bodyA( member );
            rest = rest.from( member.size );
        }
        return true;
    }
};

// The word that completes a template's checksum, computed while it is 0.
uint32 evc_sumWord( const uint32* templateA, int32 sizeA );
bool evc_checkTemplate( const uint32* templatePtrA ); // its checksum; for templates of whose size nothing is known

// The similarity of two templates. An exported evc_CueArr stands for the best of its members.
float evc_sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA );
float evc_sim( const uint32* arr1A, const uint32* arr2A );

// The best similarity among the members of an exported evc_CueArr, and at least 0. Where the array holds less than it
// says, functionA has corrupt data.
[[noreturn]] void evc_refuseWords( const char* functionA );
constexpr int32 evc_arrHeaderSize = 4;
template<class Sim>
float evc_bestMember( const evc_Words& arrA, const char* functionA, const Sim& simA )
{
    float best = 0;
    const auto compare = [&]( const evc_Words& memberA )
    {
        const float sim = simA( memberA );
        if( sim > best )
            best = sim;
    };
    if( arrA.size < evc_arrHeaderSize || !arrA.members( evc_arrHeaderSize, arrA[2], compare ) )
        evc_refuseWords( functionA );
    return best;
}
