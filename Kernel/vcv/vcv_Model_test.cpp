#include "vcv_Model.h"

#include "ebs_Random.h"
#include "evc_IdCue.h"
#include "vcv_ModelManager.h"
#include "vcv_testing.h"

#include <gmock/gmock.h>
#include <vector>

using namespace ebs_testing;
using testing::HasSubstr;

namespace
{

// Holds keys; their cues tell the place by their id.
class Keys : public vcv_Model
{
public:
    using vcv_Model::operator=;
    explicit Keys( std::vector<ebs_String> keysA = {} ) : keys( std::move( keysA ) ) {}
    int32 keyCount() const override { return int32( keys.size() ); }
    const ebs_String& key( int32 indexA ) const override { return keys[size_t( indexA )]; }
    const evc_Cue& cue( int32 indexA ) const override
    {
        cueE.id( indexA );
        return cueE;
    }
    bool containsKey( const ebs_String& keyA ) const override
    {
        return keyA.length() < shortest || keyIndex( keyA ) >= 0;
    }
    int32 keyIndex( const ebs_String& keyA ) const override
    {
        const auto found = std::find( keys.begin(), keys.end(), keyA );
        return found == keys.end() ? -1 : int32( found - keys.begin() );
    }
    const evc_Cue& cueOfKey( const ebs_String& keyA ) const override { return cue( keyIndex( keyA ) ); }
    void removeKey( const ebs_String& ) override {}
    void remove( int32 ) override {}
    void setCue( const ebs_String&, const evc_Cue& ) override {}

    std::vector<ebs_String> keys;
    int32 shortest = 0; // all shorter ones are in use

private:
    mutable evc_IdCue cueE;
};

// Takes cues with an even id, and counts those that it refuses.
class Manager : public vcv_ModelManager
{
public:
    using vcv_ModelManager::operator=;
    const ebs_ClassId& modelClassId() const override { return vcv_Model::record(); }
    using vcv_ModelManager::accept;
    bool accept( const ebs_String& keyA, const evc_Cue& cueA, vcv_Model& modelA ) const override
    {
        const bool isTaken = dynamic_cast<const evc_IdCue&>( cueA ).id() % 2 == 0;
        if( isTaken )
            dynamic_cast<Keys&>( modelA ).keys.push_back( keyA );
        return isTaken;
    }
    using vcv_ModelManager::reject;
    bool reject( const evc_Cue& cueA, vcv_Model& ) const override
    {
        ++rejected;
        return dynamic_cast<const evc_IdCue&>( cueA ).id() == 0;
    }
    mutable int32 rejected = 0;
};

} // namespace

using vcv_ModelTest = Library<exb_initLib>;

TEST_F( vcv_ModelTest, MakesKeys )
{
    const auto letter = []( int32 valueA ) {
        return char( valueA < 10 ? '0' + valueA : valueA < 36 ? 'A' + valueA - 10 : 'a' + valueA - 36 );
    };
    const int32 first = ebs_random( ebs_random( 1234 ) ), second = ebs_random( first );
    const std::string expected = { letter( first % 62 ), letter( second % 62 ) };
    const ebs_String key = Keys().generateKey();
    EXPECT_EQ( key.text(), expected );

    Keys used( { "a", "b" } );
    const ebs_String next = used.generateKey();
    EXPECT_NE( next, key );
    EXPECT_EQ( Keys( { "a", "b" } ).generateKey(), next );

    Keys full;
    full.shortest = 4;
    const ebs_String longer = full.generateKey();
    EXPECT_EQ( longer.length(), 4 );
    EXPECT_EQ( longer.substring( 0, 2 ), key );
}

TEST_F( vcv_ModelTest, ChecksKeys )
{
    const struct
    {
        const char *key, *message;
    } rows[] = { { "ab", "nothing" },
                 { "", "nothing" },
                 { "a b\"", "key string contains space ' '" },
                 { "a\xE9", "key string contains an invalid character (value 233)" },
                 { "a\"", "key string contains quotes '\"'" },
                 { "a\\ ", "key string contains backslash '\\'" } };
    for( const auto& row : rows )
        EXPECT_THAT( raised( [&] { Keys().validateKey( row.key ); } ), HasSubstr( row.message ) );
}

TEST_F( vcv_ModelTest, IsManagedCueByCue )
{
    const Manager manager;
    const Keys source( { "a", "b", "c" } );
    Keys target;
    EXPECT_TRUE( manager.accept( source, target ) );
    EXPECT_EQ( target.keys, std::vector<ebs_String>( { "a", "c" } ) );
    EXPECT_EQ( manager.accept( source.cue( 1 ), target ), "" );
    const ebs_String key = manager.accept( source.cue( 2 ), target );
    EXPECT_EQ( target.keys.back(), key );
    EXPECT_TRUE( manager.reject( source, target ) );
    EXPECT_EQ( manager.rejected, 3 );
    EXPECT_THAT( raised( [&] { manager.compare( source, target ); } ),
                 HasSubstr( "const vcv_Model& model2A ) const:\nFunction is not available in vcv_ModelManager.\n" ) );
}
