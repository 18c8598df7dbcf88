#include "enn_LearnParam.h"

#include "ebs_Fields.h"

#include <tuple>

void enn_LearnParam::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
}

static auto valuesOf( const enn_MlpLearnParam& paramA )
{
    return std::tie( paramA.learnFactor, paramA.decayFactor, paramA.momentumFactor );
}
static auto valuesOf( const enn_TrainParam& paramA )
{
    return std::tie( paramA.noImproveEpochs, paramA.maxEpochs, paramA.minError, paramA.testFraction, paramA.shuffle );
}
static auto valuesOf( const enn_ActivityScheme& schemeA )
{
    return std::tie( schemeA.posDistance, schemeA.negDistance, schemeA.patternType, schemeA.positions,
                     schemeA.borderDistance );
}

template<class T>
static bool isEqual( const T& selfA, const ebs_Object& objectA )
{
    return selfA.classId().id() == objectA.classId().id() &&
           valuesOf( selfA ) == valuesOf( static_cast<const T&>( objectA ) );
}

bool enn_MlpLearnParam::operator==( const ebs_Object& objectA ) const
{
    return isEqual( *this, objectA );
}
bool enn_TrainParam::operator==( const ebs_Object& objectA ) const
{
    return isEqual( *this, objectA );
}
bool enn_ActivityScheme::operator==( const ebs_Object& objectA ) const
{
    return isEqual( *this, objectA );
}

void enn_MlpLearnParam::fields( ebs_Fields& f )
{
    Base::fields( f );
    f.version( record(), 100, ebs_NAMED, ebs_VALUE );
    f( "learn factor =     ", learnFactor );
    f( "decay factor =    ", decayFactor );
    f( "momentum factor = ", momentumFactor );
}

const enn_MlpLearnParam& enn_mlpLearnParam( const enn_LearnParam& paramA )
{
    if( const auto* const param = ebs_as<enn_MlpLearnParam>( &paramA ) )
        return *param;
    ebs_refuse( enn_MlpLearnParam::record(), paramA );
}

void enn_TrainParam::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 101, ebs_NAMED );
    f( "no improve epochs = ", noImproveEpochs );
    f( "max epochs =        ", maxEpochs );
    f( "min error =         ", minError );
    if( version < 101 )
        return;
    f( "test fraction =     ", testFraction );
    f( "shuffle =           ", shuffle );
}

void enn_ActivityScheme::fields( ebs_Fields& f )
{
    f.version( record(), 100, ebs_NAMED );
    f( "pos distance =    ", posDistance );
    f( "neg distance =    ", negDistance );
    f( "pattern type =    ", patternType );
    f( "positions =        ", positions );
    f( "border distance = ", borderDistance );
}
