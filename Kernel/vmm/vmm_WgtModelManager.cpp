#include "vmm_WgtModelManager.h"

#include "ebs_Fields.h"
#include "ebs_ScalarObj.h"
#include "ets_ScalarMap.h"
#include "evc_Relator.h"
#include "vmm_WgtModel.h"

#include <cmath>
#include <numeric>

void vmm_WgtModelManager::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f.block(
        [&]
        {
            f( "relator =             ", relatorE );
            f( "norm exp =            ", normExpE );
            f( "max size =            ", maxSizeE );
            f( "reject target sim =   ", rejectTargetSimE );
            f( "score pow arr =       ", scorePowArrE );
            f( "sim pow moments =     ", simPowMomentsE );
            f( "wgt base =            ", wgtBaseE );
            f( "info target map set = ", infoTargetMapSetE );
            f( "model sim map =       ", modelSimMapE );
            f( "default score =       ", defaultScoreE );
            f( "score accept filter = ", scoreAcceptFilterE );
        } );
    f.check( normExpE > 0, "the norm exp must be above 0" );
}

void vmm_WgtModelManager::free()
{
    relatorE.release();
    rejectTargetSimE.release();
    scorePowArrE.free();
    simPowMomentsE.free();
    infoTargetMapSetE.free();
    scoreAcceptFilterE.release();
}

const ebs_ClassId& vmm_WgtModelManager::modelClassId() const
{
    return vmm_WgtModel::record();
}

void vmm_WgtModelManager::setRelator( const evc_Relator& relatorA )
{
    relatorE = relatorA;
}

template<class Model>
static auto& wgtModel( Model& modelA, const char* signatureA, const char* nameA = "modelA" )
{
    auto* const model = ebs_as<vmm_WgtModel>( &modelA );
    if( !model )
        ert_raiseError( "%s:\nincorrect %s (%s)", signatureA, nameA, modelA.classId().name() );
    return *model;
}

const evc_Relator& vmm_WgtModelManager::relator( const char* signatureA ) const
{
    if( !relatorE )
        ert_raiseError( "%s:\nrelator missing", signatureA );
    return relatorE.object<evc_Relator>();
}

const vmm_ModelSimMap& vmm_WgtModelManager::simMap() const
{
    static const vmm_ModelSimMap identity;
    return modelSimMapE ? modelSimMapE.object<vmm_ModelSimMap>() : identity;
}

// A similarity below 0 counts as none.
static double power( double simA, double exponentA )
{
    return std::pow( std::max( 0.0, simA ), exponentA );
}

static double mean( const ets_DoubleVec& valuesA, const ets_DoubleVec& weightsA )
{
    const double weight = weightsA.sum();
    return weight > 0 ? std::inner_product( valuesA.begin(), valuesA.end(), weightsA.begin(), 0.0 ) / weight : 0;
}

static ets_DoubleVec positiveWeights( const vmm_WgtModel& modelA )
{
    ets_DoubleVec weights = modelA.wgtVec();
    for( double& weight : weights )
        weight = std::max( 0.0, weight );
    return weights;
}

ets_DoubleVec vmm_WgtModelManager::sims( const evc_Cue& cueA, const vmm_WgtModel& modelA, const char* signatureA ) const
{
    const evc_Relator& relator = this->relator( signatureA );
    ets_DoubleVec sims;
    sims.size( modelA.keyCount() );
    for( int32 i = 0; i < modelA.keyCount(); ++i )
        sims[i] = relator.sim( cueA, modelA.cue( i ) );
    return sims;
}

ets_DoubleVec vmm_WgtModelManager::powers( const evc_Cue& cueA, const vmm_WgtModel& modelA,
                                           const char* signatureA ) const
{
    ets_DoubleVec powers = sims( cueA, modelA, signatureA );
    for( double& sim : powers )
        sim = power( sim, normExpE );
    return powers;
}

float vmm_WgtModelManager::mapped( double rawSimA, double sizeA ) const
{
    return float(
        simMap().map( std::pow( std::max( 0.0, std::min( rawSimA, 1.0 ) ), 1 / double( normExpE ) ), sizeA ) );
}

float vmm_WgtModelManager::rawSim( const evc_Cue& cueA, const vcv_Model& modelA ) const
{
    const char* const signature = "float rawSim( const evc_Cue& cueA, const vcv_Model& modelA ) const";
    const vmm_WgtModel& model = wgtModel( modelA, signature );
    return float( mean( powers( cueA, model, signature ), positiveWeights( model ) ) );
}

float vmm_WgtModelManager::compare( const evc_Cue& cueA, const vcv_Model& modelA ) const
{
    return mapped( rawSim( cueA, modelA ), modelA.keyCount() );
}

float vmm_WgtModelManager::compare( const vcv_Model& model1A, const vcv_Model& model2A ) const
{
    const char* const signature =
        "float vmm_WgtModelManager::compare( const vcv_Model& model1A, const vcv_Model& model2A ) const";
    const vmm_WgtModel& model1 = wgtModel( model1A, signature, "model1A" );
    const vmm_WgtModel& model2 = wgtModel( model2A, signature, "model2A" );
    relator( signature );
    const ets_DoubleVec weights = positiveWeights( model2 );
    ets_DoubleVec means;
    for( int32 i = 0; i < model1.keyCount(); ++i )
        means.append( mean( powers( model1.cue( i ), model2, signature ), weights ) );
    return mapped( mean( means, positiveWeights( model1 ) ), double( model1.keyCount() ) * model2.keyCount() );
}

float vmm_WgtModelManager::scoreOf( const evc_Cue& cueA ) const
{
    const float score = cueA.score();
    return score > 0 ? score : defaultScoreE;
}

ets_FloatVec vmm_WgtModelManager::infoVec( const evc_Cue& cueA, const vcv_Model& modelA ) const
{
    const char* const signature =
        "ets_FloatVec vmm_WgtModelManager::infoVec( const evc_Cue& cueA, const vcv_Model& modelA ) const";
    const vmm_WgtModel& model = wgtModel( modelA, signature );
    const ets_DoubleVec sims = this->sims( cueA, model, signature );
    const auto anyPower = []( double valueA, double exponentA )
    {
        const double result = std::pow( valueA, exponentA );
        return result == result ? result : power( valueA, exponentA );
    };
    ets_FloatVec info;
    for( const float exponent : scorePowArrE )
        info.append( float( anyPower( scoreOf( cueA ), exponent ) ) );
    for( const float exponent : simPowMomentsE )
    {
        double sum = 0, product = 1;
        for( const double sim : sims )
        {
            sum += anyPower( sim, exponent );
            product *= sim;
        }
        const double count = std::max( sims.size(), 1 );
        info.append( float( exponent == 0 ? anyPower( product, 1 / count ) : sum / count ) );
    }
    return info;
}

double vmm_WgtModelManager::weightOf( const evc_Cue& cueA, const vmm_WgtModel& modelA ) const
{
    const int32 size = modelA.keyCount();
    if( size == 0 || infoTargetMapSetE.size() == 0 )
        return 1;
    // The map for the largest size that the model has reached, or else that for the smallest one.
    int32 best = 0;
    for( int32 i = 1; i < infoTargetMapSetE.size(); ++i )
    {
        const int64 least = infoTargetMapSetE.key( i ), bestLeast = infoTargetMapSetE.key( best );
        if( least <= size ? least > bestLeast || bestLeast > size : least < bestLeast )
            best = i;
    }
    const auto& map = infoTargetMapSetE[best].object<ets_ScalarMap>();
    return std::pow( double( wgtBaseE ), double( map.map( infoVec( cueA, modelA ) ) ) );
}

bool vmm_WgtModelManager::accept( const ebs_String& keyA, const evc_Cue& cueA, vcv_Model& modelA ) const
{
    const char* const signature = "bool vmm_WgtModelManager::accept( const ebs_String& keyA, const evc_Cue& cueA, "
                                  "vcv_Model& modelA ) const";
    relator( signature );
    vmm_WgtModel& model = wgtModel( modelA, signature );
    model.validateKey( keyA );
    if( scoreAcceptFilterE )
    {
        const auto* const filter = scoreAcceptFilterE.as<ets_FlagOperator>();
        if( !filter )
            ert_raiseError( "%s:\nincorrect scoreAcceptFilterE (%s)", signature,
                            scoreAcceptFilterE.get()->classId().name() );
        if( !filter->map( scoreOf( cueA ) ) )
            return false;
    }

    const vmm_WgtCue cue( cueA, weightOf( cueA, model ) );
    if( !model.containsKey( keyA ) && model.keyCount() >= maxSizeE )
    {
        const ets_DoubleVec weights = model.wgtVec();
        if( weights.size() == 0 || !( weights.min() < cue.weight() ) )
            return false;
        model.remove( weights.minIndex() );
    }
    model.set( keyA, cue );
    return true;
}

float vmm_WgtModelManager::rejectTarget( float simA, const char* signatureA ) const
{
    if( const auto* const target = rejectTargetSimE.as<ebs_FloatObj>() )
        return target->value();
    if( const auto* const target = rejectTargetSimE.as<ets_ScalarOperator>() )
        return target->map( simA );
    ert_raiseError( "%s:\nunhandled rejectTargetSimE (%s)", signatureA, rejectTargetSimE.get()->classId().name() );
}

bool vmm_WgtModelManager::reject( const evc_Cue& cueA, vcv_Model& modelA ) const
{
    const char* const signature = "bool vmm_WgtModelManager::reject( const evc_Cue& cueA, vcv_Model& modelA ) const";
    vmm_WgtModel& model = wgtModel( modelA, signature );
    if( !rejectTargetSimE )
        ert_raiseError( "%s:\nrejectTargetSimE not defined", signature );
    const int32 size = model.keyCount();
    if( size <= 1 )
        return false;
    const float sim = compare( cueA, model );
    const float target = rejectTarget( sim, signature );
    if( sim <= target )
        return false;

    // The smallest change of the weights that brings the mean of the powers to that of the target.
    const double targetPower = power( simMap().inverseMap( target, size ), normExpE );
    ets_DoubleVec excess = powers( cueA, model, signature );
    for( double& value : excess )
        value -= targetPower;
    const auto product = [&excess]( const ets_DoubleVec& vecA )
    { return std::inner_product( vecA.begin(), vecA.end(), excess.begin(), 0.0 ); };
    if( product( excess ) == 0 )
        return false;
    ets_DoubleVec weights = model.wgtVec();
    weights -= ets_doubleVecScaled( excess, product( weights ) / product( excess ) );
    constexpr double leastWeight = 1e-10;
    for( double& weight : weights )
        weight = std::max( leastWeight, weight );
    weights *= size / weights.sum();
    model.wgtVec( weights );
    return true;
}

bool vmm_WgtModelManager::shrink( int32 sizeA, vcv_Model& modelA ) const
{
    const char* const signature = "bool vmm_WgtModelManager::shrink( int32 sizeA, vcv_Model& modelA ) const";
    if( sizeA < 0 )
        ert_raiseError( "%s:\nsizeA (%i) < 0", signature, sizeA );
    vmm_WgtModel& model = wgtModel( modelA, signature );
    if( model.keyCount() <= sizeA )
        return false;
    while( model.keyCount() > sizeA )
        model.remove( model.wgtVec().minIndex() );
    return true;
}
