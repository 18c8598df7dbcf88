#include "vfh_TwinRelators.h"

#include "ebs_Fields.h"
#include "ebs_FloatArr.h"
#include "ebs_ObjectCollection.h"
#include "evc_Words.h"
#include "vfh_TwinCue.h"
#include "vfs_SimNormers.h"

void vfh_TwinFusion::fields( ebs_Fields& f, size_t tagLengthA )
{
    const struct
    {
        const char* tag;
        float& value;
    } rows[] = { { "ls 1 bound = ", ls1Bound }, { "us 1 bound = ", us1Bound }, { "ls 2 bound = ", ls2Bound },
                 { "us 2 bound = ", us2Bound }, { "ls 1 thr =   ", ls1Thr },   { "us 1 thr =   ", us1Thr },
                 { "min sim =    ", minSim },   { "lth sim =    ", lthSim },   { "uth sim =    ", uthSim },
                 { "max sim =    ", maxSim },   { "wgt 1 = ", wgt1 },          { "wgt 2 = ", wgt2 } };
    for( const auto& [name, value] : rows )
    {
        std::string tag = name;
        tag.resize( std::max( tag.size(), tagLengthA ), ' ' );
        f( tag.c_str(), value );
    }
}

// Carries one range of values onto another. All of a range without width go to one place, told from 0 to 1.
static float carry( float valueA, float lowerA, float upperA, float outLowerA, float outUpperA, float placeA )
{
    const float place = lowerA == upperA ? placeA : ( valueA - lowerA ) / ( upperA - lowerA );
    return outLowerA + place * ( outUpperA - outLowerA );
}

float vfh_TwinFusion::fuse( float sim1A, const std::optional<float>& sim2A ) const
{
    if( sim1A < ls1Thr )
        return carry( std::max( sim1A, ls1Bound ), ls1Bound, ls1Thr, minSim, lthSim, 0 );
    if( sim1A > us1Thr )
        return carry( std::min( sim1A, us1Bound ), us1Thr, us1Bound, uthSim, maxSim, 1 );
    if( !sim2A )
        return carry( sim1A, ls1Thr, us1Thr, lthSim, uthSim, 0.5f );
    const float lower = wgt1 * ls1Thr + wgt2 * ls2Bound, upper = wgt1 * us1Thr + wgt2 * us2Bound;
    const float sum = wgt1 * sim1A + wgt2 * *sim2A;
    return carry( std::max( std::min( sum, upper ), lower ), lower, upper, lthSim, uthSim, 0.5f );
}

void vfh_TwinRelator::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "rel 1 ref =  ", rel1RefE );
    f( "rel 2 ref =  ", rel2RefE );
    fusionE.fields( f );
}

float vfh_TwinRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    const char* const signature = "float vfh_TwinRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const";
    const vfh_TwinCue& twin1 = vfh_twinCue( cue1A, "cue1A", signature );
    const vfh_TwinCue& twin2 = vfh_twinCue( cue2A, "cue2A", signature );
    if( !twin1.cue1Ref || !twin2.cue1Ref )
        ert_raiseError( "%s:\ncue1 of either vfh_TwinCue is empty", signature );
    const float sim1 = vfh_sim( rel1RefE, twin1.cue1Ref, twin2.cue1Ref );
    std::optional<float> sim2;
    if( fusionE.isUnsure( sim1 ) && twin1.cue2Ref && twin2.cue2Ref )
        sim2 = vfh_sim( rel2RefE, twin1.cue2Ref, twin2.cue2Ref );
    return fusionE.fuse( sim1, sim2 );
}

float vfh_TwinRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    const ert_Check check{ "float vfh_TwinRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, "
                           "int32 arr2SizeA ) const" };
    // The template that begins there; none when there is a 0.
    const auto member = [&check]( const evc_Words& wordsA )
    {
        check( wordsA.size > 0, "inconsistent cue data" );
        const evc_Words words = wordsA[0] == 0 ? evc_Words() : wordsA.own();
        check( wordsA[0] == 0 || words.size > 0, "inconsistent cue data" );
        return words;
    };
    const auto sim = []( const ebs_ObjectRef& relatorA, const evc_Words& cue1A, const evc_Words& cue2A )
    { return relatorA.object<evc_Relator>().sim( cue1A.data, cue1A.size, cue2A.data, cue2A.size ); };

    const evc_Words twin1 = evc_Words{ arr1A, arr1SizeA }.own(), twin2 = evc_Words{ arr2A, arr2SizeA }.own();
    check( twin1.size > 0 && twin2.size > 0, "inconsistent cue data" );
    check( twin1[1] == vfh_TwinCue::record().id(), "cues have incorrect class id" );
    check( twin2[1] == twin1[1], "cues have different class ids" );
    const evc_Words first1 = member( twin1.from( 2 ) ), first2 = member( twin2.from( 2 ) );
    check( first1.size > 0 && first2.size > 0, "cue1 of either twin cue is empty" );
    check( bool( rel1RefE ), "no relator 1 assigned" );
    check( bool( rel2RefE ), "no relator 2 assigned" );
    const float sim1 = sim( rel1RefE, first1, first2 );
    std::optional<float> sim2;
    if( fusionE.isUnsure( sim1 ) )
    {
        const evc_Words second1 = member( twin1.from( 2 + first1.size ) );
        const evc_Words second2 = member( twin2.from( 2 + first2.size ) );
        if( second1.size > 0 && second2.size > 0 )
            sim2 = sim( rel2RefE, second1, second2 );
    }
    return fusionE.fuse( sim1, sim2 );
}

void vfh_TwinArrRelator::fields( ebs_Fields& f )
{
    evc_ArrRelator::fields( f );
    f.version( record(), 100 );
    f( "rel 1 ref =        ", rel1RefE );
    f( "sim normer 1 ref = ", simNormer1RefE );
    f( "rel 2 ref =        ", rel2RefE );
    f( "sim normer 2 ref = ", simNormer2RefE );
    fusionE.fields( f, 19 );
}

void vfh_TwinArrRelator::sim( const evc_Cue& cueA, const ebs_ObjectCollection& cueArrA, ebs_FloatArr& simArrA ) const
{
    const char* const signature = "void vfh_TwinArrRelator::sim( const evc_Cue& cueA, const ebs_ObjectCollection& "
                                  "cueArrA, ebs_FloatArr& simArrA ) const";
    const std::vector<const evc_Cue*> cues = evc_cues( cueArrA );
    simArrA.size( cueArrA.size() );
    if( const auto* const relator = rel1RefE.as<evc_Relator>() )
        std::transform( cues.begin(), cues.end(), simArrA.begin(),
                        [&]( const evc_Cue* otherA ) { return relator->sim( cueA, *otherA ); } );
    else if( const auto* const arrRelator = rel1RefE.as<evc_ArrRelator>() )
        arrRelator->sim( cueA, cueArrA, simArrA );
    else
        ert_raiseError( "%s:\n: rel1RefE must either be evc_Relator or evc_ArrRelator", signature );
    if( simNormer1RefE )
        simNormer1RefE.object<vfs_SimNormer>().normalize( simArrA );

    const auto* const relator2 = rel2RefE.as<evc_Relator>();
    if( !relator2 )
        ert_raiseError( "%s:\n: rel2RefE must be evc_Relator", signature );
    for( int32 i = 0; i < simArrA.size(); ++i )
    {
        std::optional<float> sim2;
        if( fusionE.isUnsure( simArrA[i] ) )
            sim2 = relator2->sim( cueA, *cues[size_t( i )] );
        if( sim2 && *sim2 < 0 ) // there is nothing to compare
            sim2.reset();
        simArrA[i] = fusionE.fuse( simArrA[i], sim2 );
    }
    if( simNormer2RefE )
        simNormer2RefE.object<vfs_SimNormer>().normalize( simArrA );
}
