/*
 * Bundles the cues that several methods make into one cue and compares two such bundles member by
 * member. A bundle can be packed into a single template of words, in which the templates of the
 * members follow a header. The relator takes either two bundles or two templates, gets a list of
 * member similarities from them, and both ways end in fused(), which makes one number of the list.
 * Position ties it all together: member i is compared by relator i and weighted by weight i, so
 * the lists must keep the same order.
 */
#include "vfr_FusedCue.h"

#include "ebs_Fields.h"
#include "ets_FloatVec.h"
#include "ets_ScalarMap.h"
#include "evc_Words.h"
#include "vfr_Names.h"

// A template begins with its size in bytes, the class, 0, the number of members, and the word that completes the sum.
static constexpr int32 headerSize = 5;

void vfr_FusedCue::fields( ebs_Fields& f )
{
    f.version( record(), 100 );
    f( "cue arr = ", cueArr );
}

int32 vfr_FusedCue::exportSize() const
{
    int32 size = headerSize;
    for( int32 i = 0; i < cueArr.size(); ++i )
        size += cue( i ).exportSize();
    return size;
}

int32 vfr_FusedCue::exportArr( uint32* arrA, int32 arrSizeA ) const
{
    const int32 size = exportSize();
    // Both sizes count words of 4 bytes; the message turns them into bytes.
    if( arrSizeA < size )
        ert_raiseError( "%s:\ninsufficient external cue-memory allocated\n%i bytes required\n%i bytes allocated\n",
                        "int32 vfr_FusedCue::exportArr( uint32* arrA, int32 arrSizeA ) const", 4 * size, 4 * arrSizeA );
    // Word 2 keeps this 0, and word 4 must still be 0 when the sum is taken at the end.
    std::fill_n( arrA, size, 0 );
    arrA[0] = uint32( size ) * 4;
    arrA[1] = record().id();
    arrA[3] = uint32( cueArr.size() );
    int32 position = headerSize;
    // Each member writes where the one before it ended and is told only the room that is left. Its
    // exportArr() must return the number of words that its exportSize() announced, or the total in
    // word 0 would not fit the contents.
    for( int32 i = 0; i < cueArr.size(); ++i )
        position += cue( i ).exportArr( arrA + position, arrSizeA - position );
    // Comes last because it covers the header and the members alike; any later change to a word
    // would spoil the sum.
    arrA[4] = evc_sumWord( arrA, size );
    return size;
}

float vfr_FusedCue::sim( const evc_Cue& cueA ) const
{
    const auto* const other = ebs_as<vfr_FusedCue>( &cueA );
    if( !other )
        ert_raiseError( "%s:\n cueA (%s) is not %s", "float vfr_FusedCue::sim( const evc_Cue& cueA ) const",
                        cueA.classId().name(), record().name() );
    // Surplus members of the longer cue are ignored: with 3 against 2, similarities of 0.5 and
    // 0.75 give 1.25 / 2 = 0.625. If either cue is empty, the result is 0 and nothing is divided.
    const int32 count = std::min( cueArr.size(), other->cueArr.size() );
    float sum = 0;
    for( int32 i = 0; i < count; ++i )
        sum += cue( i ).sim( other->cue( i ) );
    return count > 0 ? sum / float( count ) : 0;
}

// Once the clusterer's settings stood here too.
static void passOverClusterFields( ebs_Fields& f )
{
    // The values are read only to bring the reader past them, in the order in which they stand in
    // the text, and are then dropped.
    float thr = 0;
    int32 pairsCap = 0;
    vfr_SimNorm norm = vfr_SIM_NORM_MAX;
    for( const char* tag : { "sim thr =", "max sim thr =", "fuse thr =" } )
        f( tag, thr );
    for( const char* tag :
         { "create clusters pairs cap =", "assign clusters pairs cap =", "compare clusters pairs cap =" } )
        f( tag, pairsCap );
    for( const char* tag : { "compare clusters norm =", "compare to cluster norm =" } )
        f( tag, norm );
}

void vfr_FusedRelator::fields( ebs_Fields& f )
{
    const int32 version = f.version( record(), 103 );
    f( "relator arr = ", relatorArr );
    f( "weight arr = ", weightArr );
    if( version > 100 )
        f( "scl map = ", sclMap );
    // Version 102 alone has these settings behind the map, hence the test for equality: 101 and
    // 103 end with the map.
    if( version == 102 )
        passOverClusterFields( f );
}

void vfr_FusedRelator::free()
{
    relatorArr.free();
    weightArr.free();
}

ebs_FloatArr vfr_FusedRelator::memberSims( const evc_Cue& cue1A, const evc_Cue& cue2A, const char* functionA ) const
{
    const auto *const fused1 = ebs_as<vfr_FusedCue>( &cue1A ), *const fused2 = ebs_as<vfr_FusedCue>( &cue2A );
    if( !fused1 || !fused2 )
        ert_raiseError( "%s:\nCannot compare %s with %s", functionA, cue1A.classId().name(), cue2A.classId().name() );
    ebs_FloatArr sims;
    // The shortest list decides, so no index below runs past an end and weighted() finds a weight
    // for each similarity. Members without a relator or weight are left out silently, whereas the
    // comparison of templates raises an error.
    sims.size( std::min( { relatorArr.size(), weightArr.size(), fused1->cueArr.size(), fused2->cueArr.size() } ) );
    for( int32 i = 0; i < sims.size(); ++i )
        sims[i] = relator( i ).sim( fused1->cue( i ), fused2->cue( i ) );
    return sims;
}

ets_FloatVec vfr_FusedRelator::weighted( const ebs_FloatArr& simsA ) const
{
    ets_FloatVec vec;
    vec.size( simsA.size() );
    // The length comes from simsA alone, so weightArr must be at least as long. memberSims() cuts
    // its result to that length, and the comparison of templates demands equal counts.
    std::transform( simsA.begin(), simsA.end(), weightArr.begin(), vec.begin(), std::multiplies<>() );
    return vec;
}

float vfr_FusedRelator::fused( const ebs_FloatArr& simsA ) const
{
    // The map gets negative similarities too: 0.5, -0.2 and 0.8 with weights 1, 1 and 2 reach it
    // as 0.5, -0.2 and 1.6.
    if( sclMap )
        return sclMap.object<ets_ScalarMap>().map( weighted( simsA ) );
    // For the same numbers without a map, -0.2 drops out together with its weight: ( 0.5 + 1.6 ) /
    // ( 1 + 2 ) = 0.7. If no similarity counts, the weight stays 0 and so does the result.
    float sum = 0, weight = 0;
    for( int32 i = 0; i < simsA.size(); ++i )
        if( simsA[i] >= 0 )
        {
            sum += simsA[i] * weightArr[i];
            weight += weightArr[i];
        }
    return weight > 0 ? sum / weight : 0;
}

void vfr_FusedRelator::vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const
{
    vecA = weighted( memberSims(
        cue1A, cue2A,
        "float vfr_FusedRelator::vec( const evc_Cue& cue1A, const evc_Cue& cue2A, ets_FloatVec& vecA ) const" ) );
}

float vfr_FusedRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const
{
    return fused(
        memberSims( cue1A, cue2A, "float vfr_FusedRelator::sim( const evc_Cue& cue1A, const evc_Cue& cue2A ) const" ) );
}

float vfr_FusedRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* arr2A, int32 arr2SizeA ) const
{
    const ert_Check check{ "virtual float vfr_FusedRelator::sim( const uint32* arr1A, int32 arr1SizeA, const uint32* "
                           "arr2A, int32 arr2SizeA ) const" };
    const char* const corrupt = "Corrupt cue data";
    // The order of the checks matters: word 1 may be read only once two words are known to be
    // there, and the count in word 3 only once a whole header is.
    check( arr1SizeA >= 2 && arr2SizeA >= 2, "Incorrect cue formet" );
    const evc_Words cue1 = evc_Words{ arr1A, arr1SizeA }.own(), cue2 = evc_Words{ arr2A, arr2SizeA }.own();
    check( cue1.size > 0 && cue2.size > 0, corrupt );
    check( cue1[1] == vfr_FusedCue::record().id() && cue2[1] == cue1[1], "Cue relates to different object" );
    check( cue1.size >= headerSize && cue2.size >= headerSize, corrupt );
    check( cue1[3] == cue2[3], "Number of fused cues differ" );
    // The count must match the weights exactly, as fused() takes a weight for each similarity;
    // relators may be left over.
    check( cue1[3] == uint32( weightArr.size() ), "Improper amount of weights" );
    check( relatorArr.size() >= weightArr.size(), "Improper amount of relators" );

    std::vector<evc_Words> members1, members2;
    const auto into = []( std::vector<evc_Words>& membersA )
    { return [&membersA]( const evc_Words& memberA ) { membersA.push_back( memberA ); }; };
    check( cue1.members( headerSize, cue1[3], into( members1 ) ) &&
               cue2.members( headerSize, cue2[3], into( members2 ) ),
           corrupt );
    ebs_FloatArr sims;
    // One index serves both lists, which rests on the equal counts checked above.
    for( size_t i = 0; i < members1.size(); ++i )
        sims.append(
            relator( int32( i ) ).sim( members1[i].data, members1[i].size, members2[i].data, members2[i].size ) );
    return fused( sims );
}
