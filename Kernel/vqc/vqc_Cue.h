#pragma once

#include "ebs_IntArr.h"
#include "evc_Cue.h"
#include "evc_Words.h"

// The header of the templates of both kinds: its size in words, and the place of the format id.
constexpr int32 vqc_headerSize = 11, vqc_formatWord = 3;

// A face as small integers, packed into words from the lowest bits up. A template tells all of it.
class vqc_Cue : public evc_Cue
{
    K_OBJECT( vqc_Cue, evc_Cue )
    vqc_Cue() = default;
    explicit vqc_Cue( const ebs_Object& objectA ) { *this = objectA; }
    void fields( ebs_Fields& f ) override;

    void alloc( int32 sizeA, int32 bitsA );      // zeros, of 1 to 31 bits each
    void setValue( int32 indexA, int32 valueA ); // of one that is 0
    int32 size() const { return sizeE; }
    int32 bits() const { return bitsE; }
    evc_Words data() const { return { reinterpret_cast<const uint32*>( dataE.data() ), dataE.size() }; }

    int32 formatId() const override { return formatIdE; }
    void formatId( int32 idA ) { formatIdE = idA; }
    float invNorm() const { return invNormE; } // relators multiply similarities by it
    void invNorm( float invNormA ) { invNormE = invNormA; }
    uint32 imageStamp() const { return imageStampE; } // of the picture; 0 when it is unknown
    void imageStamp( uint32 stampA ) { imageStampE = stampA; }

    int32 exportSize() const override { return vqc_headerSize + dataE.size(); }
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override;

private:
    int32 sizeE = 0;
    int32 bitsE = 0;
    int32 packSizeE = 0; // values in a word
    ebs_IntArr dataE;
    int32 formatIdE = 0;
    float invNormE = 1;
    uint32 imageStampE = 0;
};

// The same with values of 4 bits, kept as the template itself, in which a flipped bit can be found and mended. It also
// has a score.
class vqc_AdvancedCue : public evc_Cue
{
    K_OBJECT( vqc_AdvancedCue, evc_Cue )
    vqc_AdvancedCue() = default;
    explicit vqc_AdvancedCue( const ebs_Object& objectA ) { *this = objectA; } // also a vqc_Cue
    void fields( ebs_Fields& f ) override;
    void free() override { dataE.free(); }

    void alloc( int32 cueSizeA );  // zeros, a multiple of 8
    void finalize();               // after every change
    void checkConsistency() const; // fails when a bit has changed since
    evc_Words words() const { return { reinterpret_cast<const uint32*>( dataE.data() ), dataE.size() }; }
    evc_Words data() const; // the words of the values

    int32 formatId() const override;
    float score() const override;
    void score( float scoreA ) override;
    void invNorm( float invNormA );

    int32 exportSize() const override { return dataE.size(); }
    int32 exportArr( uint32* arrA, int32 arrSizeA ) const override;
    int32 importArr( const uint32* arrA, int32 arrSizeA ) override;
    void import( const vqc_Cue& cueA );

protected:
    bool convert( const ebs_Object& objectA ) { return ebs_import<vqc_Cue>( *this, objectA ); }

private:
    ebs_IntArr dataE;
};
