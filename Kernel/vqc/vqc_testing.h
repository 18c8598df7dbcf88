#pragma once

#include "evc_testing.h"
#include "vqc_lib.h"
#include "vqc_Relator.h"

// What tests of quantised cues share.
namespace vqc_testing
{

using Values = std::vector<int32>;

inline vqc_Cue cueOf( const Values& valuesA, int32 bitsA = 4 )
{
    vqc_Cue cue;
    cue.alloc( int32( valuesA.size() ), bitsA );
    for( int32 i = 0; i < cue.size(); ++i )
        cue.setValue( i, valuesA[size_t( i )] );
    return cue;
}

// So many values that look random.
inline Values noise( int32 sizeA, uint32 seedA, int32 bitsA = 4 )
{
    Values values;
    for( uint32 random = seedA; int32( values.size() ) < sizeA; )
    {
        random = random * 1664525 + 1013904223;
        values.push_back( int32( random >> ( 32 - bitsA ) ) );
    }
    return values;
}

inline std::string listOf( const std::vector<float>& valuesA )
{
    std::string text;
    for( const float value : valuesA )
        text += ( text.empty() ? "" : ", " ) + std::string( ebs_general( value ).text() );
    return "ebs_FloatArr size = " + std::to_string( valuesA.size() ) + " ( " + text + " ) ";
}

// The data of a relator, and its settings as they stand in text.
struct Training
{
    std::vector<float> weights;
    int32 bits = 4;
    std::vector<float> thresholds = {};
    std::string groupFraction = "0";
    std::string simFactor = "1";
    std::string logisticMap = "false";
    std::string imageStampFactor = "1";
    int32 formatId = -1;
    std::string unbiasExp = "1";

    std::string text( const char* classNameA ) const
    {
        const bool isPlain = std::string( classNameA ) == "vqc_Relator";
        return std::string( classNameA ) + ( isPlain ? " 1.01 " : " 1.00 { " ) + "data = ebs_ObjectSet id = 0 " +
               listOf( weights ) + "id = 1 ebs_IntObj " + std::to_string( bits ) +
               " end_of_list trm thr arr = " + listOf( thresholds ) + "unbias exp = " + unbiasExp +
               " group fraction = " + groupFraction + " sim factor = " + simFactor +
               " sim delta = 0 logistic map = " + logisticMap +
               ( isPlain ? " image stamp factor = " + imageStampFactor + " image stamp thr = 0.98" : std::string() ) +
               " cue format id = " + std::to_string( formatId ) + ( isPlain ? "" : " }" );
    }
    vqc_Relator relator() const { return read<vqc_Relator>( "vqc_Relator" ); }
    vqc_AdvancedRelator advancedRelator() const { return read<vqc_AdvancedRelator>( "vqc_AdvancedRelator" ); }

private:
    template<class Relator>
    Relator read( const char* classNameA ) const
    {
        Relator relator;
        relator.fromString( text( classNameA ).c_str() );
        return relator;
    }
};

} // namespace vqc_testing
