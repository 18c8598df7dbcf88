#pragma once

#include "ebs_IntArr.h"
#include "ebs_ShortArr.h"
#include "vbf_Bits.h"
#include "vbf_Feature.h"

#include <vector>

// Features that compare a patch with stored bits, block by block, and add up what the blocks that differ or agree are
// worth. The first part of a name tells how: L00 counts bits, L01 those under a mask, L04 and L06 weigh each by so many
// bits, I04 looks four of them up in a table, and W16 weighs whole rows. The rest tells what is compared:
//
//     Tld1x1          single pixels
//     Dns2x2          blocks at every place; all their bits must differ
//     Dns2x4 to 4x4   the same, but a threshold tells how many may
//     Tld2x4          such blocks side by side
//     Raa, Rao, Roo   one bit made of 2 x 2 by AND and OR, Sum by two of four
//     Cpt             one bit for the majority of a larger block, the columns taken in a circle

class vbf_PatternFeature : public vbf_PatchFeature
{
public:
    using vbf_PatchFeature::operator=;
    ebs_IntArr dataArr; // the stored words, one group of columns after the other
    float activityFactor = 0;

    // How the columns of a patch are grouped: at every place, or side by side; and how many words each group has.
    struct Groups
    {
        int32 columns;
        bool isDense;
        int32 words;
    };

protected:
    int32 groupCount( const Groups& groupsA ) const;
    void dataFields( ebs_Fields& f, const Groups& groupsA, bool isNarrowA = false );
    void check( ebs_Fields& f, int64 wordsA ) const;

    // Dense groups, eight of them side by side: word 0 of each, then word 1 and so on.
    struct Blocks
    {
        std::vector<vbf_Words> words;
        std::vector<uint32> patch; // with room behind it
    };
    template<class Dense>
    void setBlocks( const ebs_IntArr& dataA, int32 thresholdsA = Dense::Compare::patterns, int32 layersA = 1 ) const;
    template<class Dense, class Score>
    void eachBlock( const uint32* patchA, int32 layersA, const Score& scoreA ) const;
    template<class Dense>
    float weighted( const uint32* patchA, int32 thresholdsA = Dense::Compare::patterns, int32 layersA = 1 ) const;
    template<class Reduce>
    float reduced( const uint32* patchA, const Reduce& reduceA ) const;

    ebs_Cache<Blocks> blocksE;
};

// With a table: 16 numbers for each four bits of a group.
class vbf_TableFeature : public vbf_PatternFeature
{
public:
    using vbf_PatternFeature::operator=;
    ebs_ShortArr table;

protected:
    void tableFields( ebs_Fields& f, const char* dataTagA );
    void checkTable( ebs_Fields& f, const Groups& groupsA, int32 numbersA ) const;
    template<class Dense>
    float tabulated( const uint32* patchA ) const;
};

// With the column and the row where the circle begins.
class vbf_CompactFeature : public vbf_PatternFeature
{
public:
    using vbf_PatternFeature::operator=;
    int16 xOff = 0;
    int16 yOff = 0;

protected:
    void compactFields( ebs_Fields& f, int32 ( *wordsA )( int32 patchWidthA ) );
    uint32 column( const uint32* patchA, int32 indexA ) const;
    uint32 majorities( const uint32* patchA, int32 columnA ) const;
};

// With a weight for each row of a group, for when it has too many differences.
class vbf_RowFeature : public vbf_PatternFeature
{
public:
    using vbf_PatternFeature::operator=;
    ebs_IntArr thrArr; // the thresholds; dataArr holds the patterns alone
    ebs_ShortArr ffcArr;
    int32 sumOffs = 0;

protected:
    template<class Dense>
    void rowFields( ebs_Fields& f );
    template<class Dense>
    float weightedRows( const uint32* patchA ) const;
};

#define VBF_PATTERN( C, B )                                                                                            \
    class C : public B                                                                                                 \
    {                                                                                                                  \
        K_OBJECT( C, vbf_Feature )                                                                                     \
        void fields( ebs_Fields& f ) override;                                                                         \
        float activity( const uint32* patchA ) const override;                                                         \
    };
VBF_PATTERN( vbf_L00Tld1x1Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Tld1x1Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Raa2x2Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Rao2x2Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Roo2x2Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Sum2x2Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Dns2x4Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L04Dns2x4Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L04Dns3x3Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L06Dns3x3Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L06Dns4x4Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L01Tld2x4Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_L04Tld2x4Ftr, vbf_PatternFeature )
VBF_PATTERN( vbf_I04Dns2x2Ftr, vbf_TableFeature )
VBF_PATTERN( vbf_I04Dns2x4Ftr, vbf_TableFeature )
VBF_PATTERN( vbf_I04Tld2x4Ftr, vbf_TableFeature )
VBF_PATTERN( vbf_L01Cpt4x4Ftr, vbf_CompactFeature )
VBF_PATTERN( vbf_L04Cpt4x4Ftr, vbf_CompactFeature )
VBF_PATTERN( vbf_L04Cpt6x6Ftr, vbf_CompactFeature )
VBF_PATTERN( vbf_W16Dns3x3Ftr, vbf_RowFeature )
VBF_PATTERN( vbf_W16Dns4x4Ftr, vbf_RowFeature )
#undef VBF_PATTERN

// Each block that differs is worth wShift more.
class vbf_L04Dns2x2Ftr : public vbf_PatternFeature
{
    K_OBJECT( vbf_L04Dns2x2Ftr, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;

    float wShift = 0;
};

// Several sets of words, each for the whole patch.
class vbf_L06DnsNx4x4Ftr : public vbf_PatternFeature
{
    K_OBJECT( vbf_L06DnsNx4x4Ftr, vbf_Feature )
    void fields( ebs_Fields& f ) override;
    float activity( const uint32* patchA ) const override;

    int32 layers = 0;
};
