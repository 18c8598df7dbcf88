#include "vcr_CueInfo.h"

#include "evc_ExtCue.h"
#include "evc_FloatCue.h"
#include "vcr_lib.h"
#include "vcr_testing.h"

#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace vcr_testing;
using testing::ElementsAre;
using testing::HasSubstr;

using vcr_CueInfoTest = Library<vcr_initLib>;

TEST_F( vcr_CueInfoTest, StandByWhomTheyRepel )
{
    Faces faces( 7 );
    faces.inClusters( { 0, 30, 0, -5, 0, 30, 0 } );
    const int64 repelIds[] = { 9, 8, 7, 9, 8, 0, 8 }, attractIds[] = { 1, 2, 0, 1, 3, 3, 0 };
    for( int32 i = 0; i < 7; ++i )
    {
        faces.infos[i].inRepelId = repelIds[i];
        faces.infos[i].inAttractId = attractIds[i];
    }
    const SimTable relator;
    const struct
    {
        vcr_IdInclusionMode mode;
        std::vector<int32> sources, ids, repelIds, attractIds;
    } rows[] = {
        { vcr_ALL,
          { 1, 4, 6, 0, 3, 2, 5 },
          { 1, -1, -1, -1, 0, -1, 1 },
          { 0, 0, 0, 1, 1, -1, -1 },
          { -1, 1, -1, 0, 0, -1, 1 } },
        { vcr_UNCLUSTERED, { 4, 6, 0, 2 }, { -1, -1, -1, -1 }, { 0, 0, -1, -1 }, { -1, -1, -1, -1 } },
        { vcr_CLUSTERED, { 1, 3, 5 }, { 1, 0, 1 }, { -1, -1, -1 }, { -1, -1, -1 } },
    };
    for( const auto& row : rows )
    {
        vcr_CueInfoBase base;
        base.relator = &relator;
        base.create( faces.infos, row.mode );
        ASSERT_EQ( size_t( base.size() ), row.sources.size() );
        for( int32 i = 0; i < base.size(); ++i )
        {
            EXPECT_EQ( base[i].sourceIndex, row.sources[size_t( i )] );
            EXPECT_EQ( base[i].id, row.ids[size_t( i )] );
            EXPECT_EQ( base[i].repelId, row.repelIds[size_t( i )] );
            EXPECT_EQ( base[i].attractId, row.attractIds[size_t( i )] );
        }
        ebs_Int64Arr ids;
        base.idMap( ids );
        EXPECT_THAT( ids, ElementsAre( -5, 30 ) );
        EXPECT_EQ( base.clusterCount(), row.mode == vcr_UNCLUSTERED ? 0 : 2 );
        EXPECT_EQ( base.maxId(), row.mode == vcr_UNCLUSTERED ? -1 : 1 );
    }
}

TEST_F( vcr_CueInfoTest, AttractionBeatsRepulsion )
{
    Faces faces( 2 );
    SimTable relator;
    relator.sims[{ 0, 1 }] = 0.5f;
    const struct
    {
        int32 repelId, attractId;
        float sim;
        bool areRepelled;
    } rows[] = { { -1, -1, 0.5f, false }, { 3, -1, 0, true }, { 3, 4, 1.5f, false }, { -1, 4, 1.5f, false } };
    for( const auto& row : rows )
    {
        vcr_CueInfo info;
        info.repelId = row.repelId;
        info.attractId = row.attractId;
        vcr_CueInfo other = info;
        info.cue = &faces.cues[0];
        other.cue = &faces.cues[1];
        EXPECT_EQ( info.sim( other, relator ), row.sim );
        EXPECT_EQ( info.areRepelled( other ), row.areRepelled );
    }
}

TEST_F( vcr_CueInfoTest, NewClustersGetFreeIds )
{
    const struct
    {
        std::vector<int64> ids;
        int64 count, offset;
    } rows[] = { { { 5 }, 4, 6 },    { { 10 }, 4, 1 },     { { 1, 2 }, 3, 3 },
                 { { 7, 1 }, 4, 2 }, { { -3, -1 }, 2, 1 }, { {}, 1, 1 } };
    const SimTable relator;
    for( const auto& row : rows )
    {
        Faces faces( int32( row.ids.size() ) );
        faces.inClusters( row.ids );
        vcr_CueInfoBase base;
        base.relator = &relator;
        base.create( faces.infos, vcr_ALL );
        EXPECT_EQ( base.newIdOffset( row.count ), row.offset );
    }
}

TEST_F( vcr_CueInfoTest, HashTellsTemplatesApart )
{
    uint32 words[] = { 12, 0, 7 };
    evc_ExtCue external;
    external.data( words );
    vcr_CueInfo info;
    EXPECT_EQ( info.tmplHash(), 5678u );
    info.cue = &external;
    uint32 hash = 5678;
    for( const uint32 word : words )
        hash = hash * 1664525 + 1013904223 + word;
    EXPECT_EQ( info.tmplHash(), hash );
    const uint32 before = info.hash();
    words[2] = 8;
    EXPECT_NE( info.hash(), before );

    external.data( nullptr );
    EXPECT_THAT( raised( [&] { info.tmplHash(); } ), HasSubstr( "evc_ExtCue::dataPtrE is NULL" ) );
    const evc_FloatCue plain; // has no words
    info.cue = &plain;
    EXPECT_EQ( info.tmplHash(), 5678u );
}

TEST_F( vcr_CueInfoTest, RefusesWhatCannotBeGrouped )
{
    const auto check = []( const char* textA, const evc_Relator* relatorA, const evc_Cue* cueA )
    {
        vcr_CueInfoBase base;
        read( base, std::string( "vcr_CueInfoBase 1.00 { " ) + textA + " }" );
        base.relator = relatorA;
        for( vcr_CueInfo& info : base )
            info.cue = cueA;
        return raised( [&] { base.checkConsistency(); } );
    };
    const char* const mixed = "size = 2 vcr_CueInfo 1.00 { } vcr_CueInfo 1.00 { repel id = 3 }";
    const char* const falling = "size = 2 vcr_CueInfo 1.00 { repel id = 4 } vcr_CueInfo 1.00 { repel id = 3 }";
    const SimTable relator;
    const evc_IdCue cue;
    EXPECT_THAT( check( "", nullptr, &cue ), HasSubstr( "relator not defined" ) );
    EXPECT_THAT( check( mixed, &relator, nullptr ), HasSubstr( "cue pointer is NULL at index position 0" ) );
    EXPECT_THAT( check( mixed, &relator, &cue ), HasSubstr( "incorrect repel id (3) at position 1" ) );
    EXPECT_THAT( check( falling, &relator, &cue ), HasSubstr( "incorrect repel id (3) at position 1" ) );
    EXPECT_THAT( raised( [&] { vcr_CueInfoBase().create( {}, vcr_IdInclusionMode( 3 ) ); } ),
                 HasSubstr( "invalid modeA" ) );
    EXPECT_THAT( raised( [&] { vcr_CueInfoBase().create( {}, vcr_ALL ); } ), HasSubstr( "relator not defined" ) );
}
