#include "vlf_Sequence.h"

#include "ebs_Fields.h"

#include <numeric>

void vlf_Sequence::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "arr = ", arrE );
    f( "active size = ", activeSizeE );
    for( int32 i = 0; i < arrE.size(); ++i )
        f.check( ebs_as<vlf_Feature>( arrE.at( i ) ), "a sequence holds features" );
    f.check( activeSizeE <= arrE.size(), "more features are in use than there are" );
}

const ert_TmplArr<vlf_Feature*>& vlf_Sequence::features() const
{
    if( featuresE->size() != arrE.size() )
    {
        featuresE->size( arrE.size() );
        for( int32 i = 0; i < arrE.size(); ++i )
            ( *featuresE )[i] = const_cast<vlf_Feature*>( ebs_as<vlf_Feature>( arrE.at( i ) ) );
    }
    return *featuresE;
}

int32 vlf_Sequence::transStep() const
{
    return arrE.size() ? feature( 0 ).transStep() : 1;
}
int32 vlf_Sequence::patchWidth() const
{
    return arrE.size() ? feature( 0 ).patchWidth() : 0;
}
int32 vlf_Sequence::patchHeight() const
{
    return arrE.size() ? feature( 0 ).patchHeight() : 0;
}

template<class Count>
static int32 sum( const vlf_Feature* const* firstA, int32 countA, const Count& countOfA )
{
    return std::accumulate( firstA, firstA + countA, 0,
                            [&]( int32 sumA, const vlf_Feature* featureA ) { return sumA + countOfA( *featureA ); } );
}
int32 vlf_Sequence::atoms() const
{
    return sum( features().data(), arrE.size(), []( const vlf_Feature& featureA ) { return featureA.atoms(); } );
}
int32 vlf_Sequence::stages() const
{
    return sum( features().data(), arrE.size(), []( const vlf_Feature& featureA ) { return featureA.stages(); } );
}
int32 vlf_Sequence::activeStages() const
{
    return sum( features().data(), activeSizeE == -1 ? arrE.size() : std::max( activeSizeE, 0 ),
                []( const vlf_Feature& featureA ) { return featureA.activeStages(); } );
}

void vlf_Sequence::activeStages( int32 stagesA )
{
    if( stagesA < 1 )
        ert_raiseError( "%s:\nstagesA <= 0", "void vlf_Sequence::activeStages( int32 stagesA )" );
    int32 left = stagesA;
    for( activeSizeE = 0; activeSizeE < arrE.size() && left > 0; ++activeSizeE )
    {
        vlf_Feature& feature = this->feature( activeSizeE );
        feature.resetActiveStages();
        if( left < feature.stages() )
            feature.activeStages( left );
        left -= feature.stages();
    }
}
void vlf_Sequence::resetActiveStages()
{
    for( vlf_Feature* const feature : features() )
        feature->resetActiveStages();
    activeSizeE = arrE.size();
}

const vlf_Specs& vlf_Sequence::specs() const
{
    if( arrE.size() == 0 )
        ert_raiseError( "%s:\nsequence is empty", "const vlf_Specs& vlf_Sequence::specs() const" );
    return feature( arrE.size() - 1 ).specs();
}
void vlf_Sequence::specs( const vlf_Specs& specsA )
{
    if( arrE.size() == 0 )
        ert_raiseError( "%s:\nsequence is empty", "void vlf_Sequence::specs( const vlf_Specs& specsA )" );
    for( vlf_Feature* const feature : features() )
        feature->specs( specsA );
}

void vlf_Sequence::checkIntegrity() const
{
    for( const vlf_Feature* const feature : features() )
        feature->checkIntegrity();
}

float vlf_Sequence::activity( const vlf_Patch& patchA ) const
{
    float sum = 0;
    for( int32 i = 0; i < activeSizeE; ++i )
        sum += feature( i ).activity( patchA );
    return sum;
}

// Without a feature in use nobody accepts the patch.
template<class Evaluate>
int32 vlf_Sequence::evaluateAll( vlf_Opinion& opinionA, const Evaluate& evaluateA ) const
{
    if( activeSizeE <= 0 )
        return opinionA.status = -1;
    for( int32 i = 0; i < activeSizeE && evaluateA( feature( i ) ) == 0; ++i )
        ;
    return opinionA.status;
}
int32 vlf_Sequence::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    return evaluateAll( opinionA,
                        [&]( const vlf_Feature& featureA ) { return featureA.evaluate( patchA, opinionA ); } );
}
int32 vlf_Sequence::evaluate( const vlf_Patch& patchA, float invDevA, vlf_Opinion& opinionA ) const
{
    return evaluateAll( opinionA,
                        [&]( const vlf_Feature& featureA ) { return featureA.evaluate( patchA, invDevA, opinionA ); } );
}

void vlf_Sequence::roll( float angleA )
{
    for( vlf_Feature* const feature : features() )
        feature->roll( angleA );
}
void vlf_Sequence::mirror( float angleA )
{
    for( vlf_Feature* const feature : features() )
        feature->mirror( angleA );
}

static void checkFeature( ebs_Fields& f, const ebs_ObjectRef& refA )
{
    f.check( !refA || refA.as<vlf_Feature>(), "a tree holds features" );
}

void vlf_Branch::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "eval = ", evalE );
    f( "thr =  ", thrE );
    f( "pos =  ", posE );
    f( "neg =  ", negE );
    for( const ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        checkFeature( f, *ref );
}

float vlf_Branch::activity( const vlf_Patch& patchA ) const
{
    vlf_Opinion opinion;
    evaluate( patchA, opinion );
    return opinion.activity;
}

int32 vlf_Branch::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    if( !evalE )
        return opinionA.status;
    opinionA.activity += eval().activity( patchA );
    opinionA.confidence = opinionA.activity;
    opinionA.status = opinionA.activity < thrE ? -1 : 0;
    const auto* const next = ( opinionA.status ? negE : posE ).as<vlf_Feature>();
    return next ? next->evaluate( patchA, opinionA ) : opinionA.status;
}

void vlf_Branch::roll( float angleA )
{
    for( ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        if( auto* const feature = ref->as<vlf_Feature>() )
            feature->roll( angleA );
}
void vlf_Branch::mirror( float angleA )
{
    for( ebs_ObjectRef* const ref : { &evalE, &posE, &negE } )
        if( auto* const feature = ref->as<vlf_Feature>() )
            feature->mirror( angleA );
}

void vlf_Tree::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "root =  ", rootE );
    f( "specs = ", specsE );
    checkFeature( f, rootE );
}

float vlf_Tree::activity( const vlf_Patch& patchA ) const
{
    vlf_Opinion opinion;
    evaluate( patchA, opinion );
    return opinion.activity;
}
int32 vlf_Tree::evaluate( const vlf_Patch& patchA, vlf_Opinion& opinionA ) const
{
    const auto* const root = rootE.as<vlf_Feature>();
    return root ? root->evaluate( patchA, opinionA ) : 0;
}

void vlf_Tree::roll( float angleA )
{
    auto* const root = rootE.as<vlf_Feature>();
    if( !root )
        return;
    root->roll( angleA );
    specsE.rollBy( angleA );
}
void vlf_Tree::mirror( float angleA )
{
    auto* const root = rootE.as<vlf_Feature>();
    if( !root )
        return;
    root->mirror( angleA );
    specsE.mirror( angleA );
}
