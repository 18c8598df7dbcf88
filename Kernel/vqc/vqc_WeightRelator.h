#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ObjectRef.h"
#include "evc_Relator.h"
#include "evc_Words.h"

// The base of the relators of quantised cues. They add up the products of the values, each taken as its distance from
// the middle and each with a weight of its own. The last words of 4-bit values may have one weight each; there the
// comparison may end early when the cues differ too much.
class vqc_WeightRelator : public evc_Relator
{
public:
    using evc_Relator::operator=;

    void init() const; // prepares the weights, which else happens on first use
    int32 formatId() const override { return cueFormatIdE; }
    int32 query( const void*, const void* ) const override { return 1; }
    using evc_Relator::sim;
    float sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const override;
    bool isConsistent( const void* templatePtrA, ebs_String* reportPtrA ) const override;

protected:
    // The words of the templates' headers that differ between the kinds; 0 where there is none.
    struct Layout
    {
        uint32 classId;
        int32 size;
        int32 invNorm;
        int32 bits;
        int32 imageStamp;
    };
    virtual Layout layout() const = 0;
    virtual int32 requiredBits() const { return 0; } // 0: any

    float rawSim( const evc_Words& data1A, const evc_Words& data2A ) const; // of the words behind the headers
    float mapped( float rawSimA, float invNorm1A, float invNorm2A ) const;

    ebs_ObjectRef dataE;     // an ebs_ObjectSet: 0 the weights, 1 the bits of a value, 2 what is added to the sum
    ebs_FloatArr trmThrArrE; // sums below which the comparison ends: the last one at half of the words, and so on
    float unbiasExpE = 0;    // of the weights: 0 makes them equal
    float groupFractionE = 0;
    bool applyInternalDeltaE = false;
    float simFactorE = 0;
    float simDeltaE = 0;
    bool logisticMapE = false;
    float imageStampFactorE = 1; // for cues of one picture
    int32 cueFormatIdE = -1;     // -1: any

private:
    struct Weights
    {
        int32 bits = 0; // 0: not prepared
        int32 packSize = 0;
        int32 wordCount = 0;
        int32 singleCount = 0; // of the words whose values have weights of their own
        ebs_FloatArr ofValues;
        ebs_FloatArr ofWords; // of the others
        float delta = 0;
    };
    const Weights& weights() const;
    double sumOfNibbles( const uint32* data1A, const uint32* data2A ) const;
    double sumOfValues( const uint32* data1A, const uint32* data2A ) const;
    float templateSim( const evc_Words& cue1A, const evc_Words& cue2A ) const; // sound ones
    int32 headerFindings( const evc_Words& cueA, ebs_String& reportA ) const;  // their number
    bool isSound( const evc_Words& cueA, ebs_String& reportA ) const;
    [[noreturn]] void refuse( const evc_Words& cue1A, const evc_Words& cue2A, const char* textA ) const;

    ebs_Cache<Weights> weightsE;
};
