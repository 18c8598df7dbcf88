/*
 * Chains features so that they look like a single one to a detector. Evaluation hands one opinion
 * from feature to feature and ends at the first whose status is not 0. How many features take part
 * is a shared count, which the setters of active stages change and which evaluation and activity
 * obey. Settings such as specs, roll and mirror go to the whole chain, whether in use or not. The
 * objects are held in an array, and a cache keeps them as typed pointers for the loops.
 */
#pragma once

#include "ebs_Fields.h"
#include "ebs_ObjectArr.h"

#include <algorithm>

// Features one after the other: a patch must pass them all. Activities and confidences add up. FeatureT is the
// interface that a library made of vde_Feature.
template<class FeatureT>
class vde_Sequence : public FeatureT
{
    K_OBJECT( vde_Sequence, FeatureT )
    using Feature = FeatureT;
    using typename Feature::Opinion;
    using typename Feature::Patch;
    using typename Feature::Specs;

    // The first feature speaks for the geometry of the chain. An empty chain has a step of 1 and a
    // patch without area.
    int32 transStep() const override { return arrE.size() ? feature( 0 ).transStep() : 1; }
    int32 patchWidth() const override { return arrE.size() ? feature( 0 ).patchWidth() : 0; }
    int32 patchHeight() const override { return arrE.size() ? feature( 0 ).patchHeight() : 0; }
    int32 atoms() const override
    {
        return sum( arrE.size(), []( const Feature& featureA ) { return featureA.atoms(); } );
    }
    int32 stages() const override
    {
        return sum( arrE.size(), []( const Feature& featureA ) { return featureA.stages(); } );
    }
    int32 activeStages() const override
    {
        return sum( activeSizeE == -1 ? arrE.size() : activeSizeE,
                    []( const Feature& featureA ) { return featureA.activeStages(); } );
    }
    void activeStages( int32 stagesA ) override;
    // Brings back the features that a smaller number of stages had shut out, each with its own
    // full length.
    void resetActiveStages() override
    {
        forEach( []( Feature& featureA ) { featureA.resetActiveStages(); } );
        activeSizeE = arrE.size();
    }
    // There is no object to refer to in an empty sequence, hence the error.
    const Specs& specs() const override // those of the last one
    {
        if( arrE.size() == 0 )
            ert_raiseError( "const %s& %s::specs() const:\nsequence is empty", Specs::record().name(),
                            this->classId().name() );
        return feature( arrE.size() - 1 ).specs();
    }
    // Without the check the loop would do nothing, and the specs would be lost without notice.
    void specs( const Specs& specsA ) override
    {
        if( arrE.size() == 0 )
            ert_raiseError( "void %s::specs( const %s& specsA ):\nsequence is empty", this->classId().name(),
                            Specs::record().name() );
        forEach( [&]( Feature& featureA ) { featureA.specs( specsA ); } );
    }
    void checkIntegrity() const override
    {
        forEach( []( const Feature& featureA ) { featureA.checkIntegrity(); } );
    }
    void roll( float angleA ) override
    {
        forEach( [=]( Feature& featureA ) { featureA.roll( angleA ); } );
    }
    void mirror( float angleA ) override
    {
        forEach( [=]( Feature& featureA ) { featureA.mirror( angleA ); } );
    }

    // Unlike evaluate(), this does not stop early: each feature in use adds its share.
    float activity( const Patch& patchA ) const override;
    using Feature::evaluate;
    // Both forms differ only in the call they hand to evaluateAll(), which decides how far the
    // chain is followed.
    int32 evaluate( const Patch& patchA, Opinion& opinionA ) const override
    {
        return evaluateAll( opinionA,
                            [&]( const Feature& featureA ) { return featureA.evaluate( patchA, opinionA ); } );
    }
    int32 evaluate( const Patch& patchA, float invDevA, Opinion& opinionA ) const override
    {
        return evaluateAll( opinionA,
                            [&]( const Feature& featureA ) { return featureA.evaluate( patchA, invDevA, opinionA ); } );
    }

protected:
    void sequenceFields( ebs_Fields& f );

private:
    Feature& feature( int32 indexA ) const { return *features()[indexA]; }
    const ert_TmplArr<Feature*>& features() const;
    template<class Work>
    void forEach( const Work& workA ) const
    {
        for( Feature* const feature : features() )
            workA( *feature );
    }
    template<class Count>
    int32 sum( int32 sizeA, const Count& countA ) const
    {
        int32 sum = 0;
        for( int32 i = 0; i < sizeA; ++i )
            sum += countA( feature( i ) );
        return sum;
    }
    template<class Evaluate>
    int32 evaluateAll( Opinion& opinionA, const Evaluate& evaluateA ) const;

    ebs_ObjectArr arrE;
    // Counts from the front: features from this index on are neither evaluated nor added up.
    int32 activeSizeE = 0; // of them are in use
    ebs_Cache<ert_TmplArr<Feature*>> featuresE;
};

// The record is that of the interface, which is why messages and the version field take the name
// from classId() instead.
template<class Feature>
const ebs_ClassId& vde_Sequence<Feature>::record()
{
    return Feature::record();
}

// For the fields() of a derived class. The elements are checked right after reading, because
// features() later uses the cast pointers without a test.
template<class Feature>
void vde_Sequence<Feature>::sequenceFields( ebs_Fields& f )
{
    f.version( this->classId(), 100 );
    f( "arr = ", arrE );
    f( "active size = ", activeSizeE );
    for( int32 i = 0; i < arrE.size(); ++i )
        f.check( ebs_as<Feature>( arrE.at( i ) ), "a sequence holds features" );
    // The loops over the features in use run up to this number and do not compare it with the size
    // of the array.
    f.check( activeSizeE <= arrE.size(), "more features are in use than there are" );
}

template<class Feature>
const ert_TmplArr<Feature*>& vde_Sequence<Feature>::features() const
{
    if( featuresE->size() != arrE.size() )
    {
        featuresE->size( arrE.size() );
        // Const methods share these pointers with the setters, which change the features through
        // them; hence the cast.
        for( int32 i = 0; i < arrE.size(); ++i )
            ( *featuresE )[i] = const_cast<Feature*>( ebs_as<Feature>( arrE.at( i ) ) );
    }
    return *featuresE;
}

// Spends the stages from the front. With features of 10, 20 and 30 stages, 15 leaves the first
// whole, cuts the second to 5 and puts the third out of use. With 10 only the first is in use;
// with 60 or more nothing is cut.
template<class Feature>
void vde_Sequence<Feature>::activeStages( int32 stagesA )
{
    if( stagesA < 1 )
        ert_raiseError( "void %s::activeStages( int32 stagesA ):\nstagesA <= 0", this->classId().name() );
    int32 left = stagesA;
    for( activeSizeE = 0; activeSizeE < arrE.size() && left > 0; ++activeSizeE )
    {
        Feature& feature = this->feature( activeSizeE );
        // An earlier call may have shortened this feature, so it gets its full length before it is
        // perhaps cut again.
        feature.resetActiveStages();
        if( left < feature.stages() )
            feature.activeStages( left );
        // Falls to 0 or below at the last feature needed, which ends the loop after activeSizeE
        // has counted that feature.
        left -= feature.stages();
    }
}

template<class Feature>
float vde_Sequence<Feature>::activity( const Patch& patchA ) const
{
    float sum = 0;
    for( int32 i = 0; i < activeSizeE; ++i )
        sum += feature( i ).activity( patchA );
    return sum;
}

// Without a feature in use the opinion stays.
template<class Feature>
template<class Evaluate>
int32 vde_Sequence<Feature>::evaluateAll( Opinion& opinionA, const Evaluate& evaluateA ) const
{
    // With statuses of 0 and -1 a third feature is not asked. The work is all in the condition.
    for( int32 i = 0; i < activeSizeE && evaluateA( feature( i ) ) == 0; ++i )
        ;
    return opinionA.status;
}
