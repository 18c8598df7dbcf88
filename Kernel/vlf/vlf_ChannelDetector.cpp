/*
 * Prepares a search with many channels, which are variants of stored features. Reading fills a
 * list of named groups and a list of instructions, and the setters keep ranges and limits and call
 * changed() when a value really differs. makePlan() applies the instructions to the groups through
 * makeChannels(), which sorts the channels into main and prescan ones. During the search
 * chooseChannels() runs the prescan channels on a patch and tells which main channels are worth a
 * try. channelsE is shared by these three, so the plan has to be made first.
 */
#include "vlf_ChannelDetector.h"

#include "ebs_StringObj.h"
#include "vlf_configure.h"

void vlf_ChannelDetector::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103 );
    const vde_WideTags wide = { f, 25 };
    wide( "patch size =", settingsE.patchSize );
    wide( "min default scale =", minDefaultScaleE );
    wide( "max default scale =", maxDefaultScaleE );
    wide( "default hit limit =", defaultHitLimitE );
    // Text has this field here, while other data have it after the instructions, so the two places
    // must stay as they are.
    if( f.text() )
        wide( "default clipped stages =", defaultClippedStagesE );
    settingsE.fields( wide, version );
    // The table is a short form for text written by hand. Writing puts out the plain list instead.
    if( f.reading() && f.text() && f.in().accept( "feature table:" ) )
        readFeatures( f.in() );
    else
        wide( "feature list =", featureListE );
    if( f.reading() && f.text() && f.in().accept( "channel table:" ) )
        readInstructions( f.in() );
    else
        wide( "channel instructions =", channelInstructionsE );
    if( !f.text() )
        f.value( defaultClippedStagesE );
    f.optional( "pan map =  ", settingsE.panMap );
    f.optional( "tilt map = ", settingsE.tiltMap );
    // Data up to 1.01 hold twice the deviation used now: a stored 0.5 becomes 0.25.
    if( f.reading() && version <= 101 )
        settingsE.merging.outlierCenterDev /= 2;
}

// "name" = ( features )
void vlf_ChannelDetector::readFeatures( esm_InStream& inA )
{
    featureListE.clear();
    while( !inA.accept( "end_of_table" ) )
    {
        ebs_ObjectRef& entry = featureListE.append();
        auto& group = static_cast<ebs_ObjectList&>( entry.create( ebs_ObjectList::record() ) );
        ebs_String name;
        name.read( inA );
        group.append( ebs_StringObj( name ) );
        inA.expect( "=" );
        inA.expect( "(" );
        while( !inA.accept( ")" ) )
        {
            ebs_ObjectRef& feature = group.append();
            feature.read( inA );
            // Checked before a change is applied, as vlf_configure() needs a vlf_Feature.
            if( !feature.as<vlf_Feature>() )
                ert_raiseError( "%s:\ninvalid feature (%s)",
                                "esm_InStream& vlf_ChannelDetector::read( esm_InStream& inA )",
                                feature ? feature.get()->classId().name() : "none" );
            // Applies to the feature just read and becomes part of the stored list, unlike the
            // channel instructions, which work later on a copy.
            if( inA.accept( "change:" ) )
            {
                ebs_String command;
                command.read( inA );
                vlf_configure( feature.object<vlf_Feature>(), command );
            }
            // Commas are optional.
            inA.accept( "," );
        }
    }
}

// "name" : ( commands )
void vlf_ChannelDetector::readInstructions( esm_InStream& inA )
{
    channelInstructionsE.clear();
    while( !inA.accept( "end_of_table" ) )
    {
        ebs_StringList instruction;
        instruction.append().read( inA );
        inA.expect( ":" );
        inA.expect( "(" );
        while( !inA.accept( ")" ) )
        {
            instruction.append().read( inA );
            inA.accept( "," );
        }
        channelInstructionsE.append( ebs_StringListObj( instruction ) );
    }
}

bool vlf_ChannelDetector::setRange( float minDistA, float maxDistA )
{
    // Distances are turned into scales first, and the scales are compared, so another distance
    // with the same scale costs no new plan.
    const vde_ScaleRange range = scales( minDistA, maxDistA, "setRange( float minDistA, float maxDistA )" );
    if( range.min != minScaleE || range.max != maxScaleE )
        changed();
    minScaleE = range.min;
    maxScaleE = range.max;
    return true;
}

bool vlf_ChannelDetector::setRollRange( float startA, float widthA )
{
    RollRange& range = *rollRangeE;
    if( range.start != startA || range.width != widthA )
        changed();
    range = { startA, widthA };
    return true;
}

// Whole steps below 0 ask for more hits, steps above 0 clip stages: -2 gives a limit of 3 hits, 3
// gives a limit of 1 and three clipped stages. After the call both values are at least 0, so the
// defaults no longer apply, even for a sensitivity of 0.
bool vlf_ChannelDetector::setSensitivity( float sensitivityA )
{
    const int32 steps = ebs_round( std::clamp( sensitivityA, -1e6f, 1e6f ) ); // more makes no difference
    const int32 hitLimit = 1 + std::max( 0, -steps ), clippedStages = std::max( 0, steps );
    if( hitLimit != hitLimitE || clippedStages != clippedStagesE )
        changed();
    hitLimitE = hitLimit;
    clippedStagesE = clippedStages;
    return true;
}

vlf_ChannelSearch::Plan vlf_ChannelDetector::makePlan() const
{
    const char* const signature = "void vlf_ChannelDetector::init() const";
    Channels& channels = *channelsE;
    // Drops the channels of an earlier plan, as makeChannels() adds to the lists.
    channels = {};
    channels.groups = featureListE; // those of the list stay as they are stored
    std::vector<ebs_ObjectList*> groups;
    // These pointers lead into channels.groups, so that list must not change its length while they
    // are in use.
    for( int32 i = 0; i < channels.groups.size(); ++i )
        groups.push_back( &channels.groups[i].object<ebs_ObjectList>() );
    for( int32 i = 0; i < channelInstructionsE.size(); ++i )
    {
        const ebs_StringList& instruction = channelInstructionsE[i].object<ebs_StringListObj>().value();
        const ebs_String name = instruction.size() ? instruction[0] : ebs_String();
        // The name is the first member, so an empty group matches nothing. Of groups with the same
        // name the first is taken.
        const auto isNamed = [&]( const ebs_ObjectList* groupA )
        { return groupA->size() && ( *groupA )[0].object<ebs_StringObj>().value() == name; };
        const auto group = std::find_if( groups.begin(), groups.end(), isNamed );
        if( group == groups.end() )
            ert_raiseError( "%s:\ncould not find feature of name '%s'", signature, name.text() );
        makeChannels( **group, instruction );
    }
    // The index of a prescan channel also stands for a main channel, so the two lists must be
    // equally long. No prescan at all is allowed.
    if( !channels.pre.empty() && channels.pre.size() != channels.main.size() )
        ert_raiseError( "%s:\nnumbers of prescan features and main features differ", signature );

    // A negative value means that it was not set, and the default from the data applies. The same
    // goes for the scales and the hit limit below.
    const int32 clippedStages = clippedStagesE < 0 ? defaultClippedStagesE : clippedStagesE;
    Plan plan;
    for( const ert_TmplPtr<vlf_Feature>& channel : channels.main )
    {
        // At least one stage stays active: 5 stages less 8 give 1. Prescan channels are not
        // clipped.
        if( clippedStages > 0 )
            channel->activeStages( std::max( channel->activeStages() - clippedStages, 1 ) );
        plan.channels.push_back( channel );
    }
    plan.preChannels.assign( channels.pre.begin(), channels.pre.end() );
    channels.invArea = float( 1 / ( double( patchWidth() ) * patchHeight() ) );
    plan.minScale = minScaleE < 0 ? minDefaultScaleE : minScaleE;
    plan.maxScale = maxScaleE < 0 ? maxDefaultScaleE : maxScaleE;
    plan.hitLimit = hitLimitE < 0 ? defaultHitLimitE : hitLimitE;
    return plan;
}

// Makes a channel for each feature and command, and keeps it if its rolls meet the range asked
// for. Commands build on each other: "roll 90;" given twice yields turns of 90 and 180 degrees,
// even if the first of them is out of range and left out.
void vlf_ChannelDetector::makeChannels( ebs_ObjectList& groupA, const ebs_StringList& instructionA ) const
{
    for( int32 i = 1; i < groupA.size(); ++i )
    {
        ert_TmplPtr<vlf_Feature> channel = &groupA[i].object<vlf_Feature>();
        // Any limit stored with the feature is lifted before the commands are applied.
        channel->resetActiveStages();
        for( int32 k = 1; k < instructionA.size(); ++k )
        {
            ebs_String command = instructionA[k];
            // Without blanks "reference ;" is known as well, and vlf_configure() gets its commands
            // in this form.
            command.replace( " ", "" );
            if( !( command == "reference;" ) )
            {
                // A clone leaves the channels already in the lists as they are. "reference;" needs
                // none, as it takes the channel unchanged.
                channel = ebs_as<vlf_Feature>( channel->clone() );
                vlf_configure( *channel, command );
            }
            // Ranges that just touch have an overlap of 0 and still count, with a little room for
            // rounding. The last feature of the group goes to the main search.
            if( channel->specs().rollOverlap( rollRangeE->start, rollRangeE->width ) > -0.01f )
                ( i + 1 == groupA.size() ? channelsE->main : channelsE->pre ).push_back( channel );
        }
    }
}

// The result is a list inside channelsE that the next call overwrites, so it must be used before
// that.
const std::vector<int32>& vlf_ChannelDetector::chooseChannels( const vlf_Patch& patchA ) const
{
    Channels& channels = *channelsE;
    channels.chosen.clear();
    const float invDev = vde_invDev( patchA, channels.invArea, settingsE.minVariance );
    // Without a positive inverse deviation, as for a patch with too little variance, no channel is
    // chosen.
    for( size_t i = 0; invDev > 0 && i < channels.pre.size(); ++i )
        if( channels.pre[i]->evaluate( patchA, invDev ) != -1 )
            channels.chosen.push_back( int32( i ) );
    return channels.chosen;
}
