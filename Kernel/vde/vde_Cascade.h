/*
 * Runs a patch through stages of weak records, adding up an activity that is compared with the
 * thresholds after each stage. The patch size, stage sizes and thresholds must be read before
 * records() is called, as it sizes dataArrE from them and checks the result. run() walks the
 * records in step with the stages, and judge() decides whether it goes on. roll() and mirror()
 * change records, patch size and specs together, so that the pose told by specs() stays that of
 * the records.
 */
#pragma once

#include "ebs_FloatArr.h"
#include "ebs_ShortArr.h"
#include "vde_CellPattern.h"
#include "vde_Feature.h"
#include "vde_Quantiser.h"

#include <algorithm>

// For records that must lie within the patch; nameA is their name.
inline void vde_checkRecord( bool holdsA, const char* nameA )
{
    if( !holdsA )
        ert_raiseError(
            "void %s::checkIntegrity( int32 patchWidthA, int32 patchHeightA ) const:\nIntegrity test failed", nameA );
}

// Records of weak features, stage after stage. After each stage a patch may be rejected, or accepted where the feature
// knows when. A record has turn() and checkIntegrity(), a name, and the Feature of its library.
template<class Data>
class vde_Cascade : public Data::Feature
{
    using Feature = typename Data::Feature;
    K_OBJECT( vde_Cascade, Feature )
    using Patch = typename Feature::Patch;
    using Opinion = typename Feature::Opinion;
    using Specs = typename Feature::Specs;
    int32 atoms() const override { return dataArrE.size(); }
    int32 stages() const override { return stageSizeArrE.size(); }
    int32 activeStages() const override { return activeStagesE; }
    void activeStages( int32 stagesA ) override { activeStagesE = std::min( stagesA, stages() ); }
    void resetActiveStages() override { activeStagesE = stages(); }
    void checkIntegrity() const override;
    const Specs& specs() const override { return specsE; }
    void specs( const Specs& specsA ) override { specsE = specsA; }
    int32 patchWidth() const override { return patchWidthE; }
    int32 patchHeight() const override { return patchHeightE; }
    void roll( float angleA ) override;
    void mirror( float angleA ) override;

protected:
    // The records, for which the stages tell the number; checks all that was read before. Each is read into a copy of
    // blankA.
    void records( ebs_Fields& f, const Data& blankA = {} );

    // Adds the stages in use to the opinion, from stageA on. addA( activity, first, end ) returns the activity with
    // those records.
    template<class Add>
    int32 run( Opinion& opinionA, const Add& addA, int32 stageA = 0 ) const;
    // What the activity after a stage means: see evaluate().
    int32 judge( int32 stageA, float activityA, float& confidenceA ) const
    {
        // The result is -1 for rejected, 1 for accepted and 0 to go on. An activity equal to
        // either threshold goes on. With a rejection threshold of -2, an activity of 1.5 adds 3.5
        // to the confidence; a rejection adds nothing.
        if( activityA < rejThrArrE[stageA] )
            return -1;
        confidenceA += activityA - rejThrArrE[stageA];
        return accThrArrE.size() && activityA > accThrArrE[stageA];
    }

    int32 patchWidthE = 0;
    int32 patchHeightE = 0;
    float minVarianceE = 0;
    ebs_ShortArr stageSizeArrE;
    ebs_FloatArr rejThrArrE;
    ebs_FloatArr accThrArrE; // none when patches are not accepted early
    ebs_FloatArr fprArrE;
    Specs specsE;
    // May be 0 or negative, which run() takes as no stages at all.
    int32 activeStagesE = 0;
    ert_TmplArr<Data> dataArrE;

private:
    void turn( vde_Turn turnA );
};

// Gives the record of the Feature beneath, not one of the cascade's own.
template<class Data>
const ebs_ClassId& vde_Cascade<Data>::record()
{
    return Feature::record();
}

template<class Data>
void vde_Cascade<Data>::records( ebs_Fields& f, const Data& blankA )
{
    if( f.reading() )
    {
        int64 count = 0;
        // Stage sizes are stored in 16 bits and read as unsigned, here as in run(): a stored -1
        // stands for 65535 records. The sum is kept in 64 bits so that many large stages cannot
        // overflow it.
        for( const int16 size : stageSizeArrE )
            count += uint16( size );
        f.in().covers( count, Data::leastBytes );
        f.check( patchWidthE >= 0 && patchWidthE < 256 && patchHeightE >= 0 && patchHeightE < 256,
                 "places in a patch are bytes" );
        f.check( rejThrArrE.size() == stages() && ( accThrArrE.size() == 0 || accThrArrE.size() == stages() ),
                 "each stage has its thresholds" );
        dataArrE.clear();
        dataArrE.size( int32( count ) );
        std::fill( dataArrE.begin(), dataArrE.end(), blankA );
    }
    for( Data& data : dataArrE )
        f.value( data );
    if( f.reading() )
        this->checkIntegrity();
}

template<class Data>
void vde_Cascade<Data>::checkIntegrity() const
{
    for( const Data& data : dataArrE )
        data.checkIntegrity( patchWidthE, patchHeightE );
    // More active stages than sizes would make run() read past the end of stageSizeArrE and the
    // thresholds.
    if( activeStagesE > stages() )
        ert_raiseError( "void %s::checkIntegrity() const:\nactiveStagesE > stageSizeArrE.size()",
                        this->classId().name() );
}

template<class Data>
template<class Add>
int32 vde_Cascade<Data>::run( Opinion& opinionA, const Add& addA, int32 stageA ) const
{
    const int32 limit = std::max( activeStagesE, 0 );
    float activity = opinionA.activity, confidence = opinionA.confidence;
    int32 record = 0, stage = 0, status = 0;
    // Records lie one stage after another, so the skipped stages must still be counted to find
    // where stageA begins. They are not judged again; the activity in the opinion has to contain
    // them already.
    for( ; stage < stageA; ++stage )
        record += uint16( stageSizeArrE[stage] );
    for( ; stage < limit; ++stage )
    {
        const int32 end = record + uint16( stageSizeArrE[stage] );
        activity = addA( activity, record, end );
        record = end;
        status = judge( stage, activity, confidence );
        if( status )
            break;
    }
    opinionA.activity = activity;
    opinionA.confidence = confidence;
    // Both counts are added to what the opinion holds. The loop leaves stage at the one that
    // decided, or at limit when none did: of 5 active stages, a rejection in the third adds 5 to
    // stages and 2 to stage.
    opinionA.stages += limit;
    opinionA.stage += stage;
    return opinionA.status = status;
}

template<class Data>
void vde_Cascade<Data>::turn( vde_Turn turnA )
{
    for( Data& data : dataArrE )
        data.turn( turnA, patchWidthE, patchHeightE );
    // The records are turned within the old patch, so the sides may change places only after the
    // loop.
    if( vde_isQuarter( turnA ) )
        std::swap( patchWidthE, patchHeightE );
}

template<class Data>
void vde_Cascade<Data>::roll( float angleA )
{
    const int32 quarters = ebs_toInt32( angleA / 90 );
    // Multiplying back finds angles that are no whole quarters: 45 / 90 cannot come back as 45
    // from an integer.
    if( float( quarters ) * 90 != angleA || std::abs( quarters ) > 3 )
        ert_raiseError( "void %s::roll( float angleA ):\nangleA must be multiple of 90 within range -270, ..., 270",
                        this->classId().name() );
    // Brings -3 to 3 quarters into 0 to 3 turns to the right: -270 becomes 1 and -90 becomes 3.
    const int32 rights = ( quarters + 4 ) % 4;
    // Three turns to the right equal one to the left, which passes over the records once; the
    // specs go by -90 to match.
    if( rights == 3 )
    {
        turn( vde_LEFT );
        specsE.rollBy( -90 );
        return;
    }
    for( int32 i = 0; i < rights; ++i )
    {
        turn( vde_RIGHT );
        specsE.rollBy( 90 );
    }
}

template<class Data>
void vde_Cascade<Data>::mirror( float angleA )
{
    if( angleA != 0 && angleA != 90 )
        ert_raiseError( "void %s::mirror( float angleA ):\nonly angle values 0, 90 are allowed",
                        this->classId().name() );
    turn( angleA == 0 ? vde_MIRROR_X : vde_MIRROR_Y );
    specsE.mirror( angleA );
}
