#include "evc_ExtCue.h"
#include "evc_IdCue.h"
#include "evc_lib.h"
#include "evc_testing.h"

#include <functional>
#include <gmock/gmock.h>

using namespace ebs_testing;
using namespace evc_testing;
using testing::HasSubstr;

using evc_ExtCueTest = Library<evc_initLib>;

TEST_F( evc_ExtCueTest, IsComparedByItsTemplate )
{
    const Words face = exported( compactCue( { 0.6f, 0.8f } ) ), other = exported( compactCue( { 0.9f, 0.1f } ) );
    evc_ExtCue first, second;
    first.data( face.data() );
    second.data( other.data() );
    const float sim = evc_sim( face.data(), other.data() );
    EXPECT_EQ( first.sim( second ), sim );
    EXPECT_THAT( raised( [&] { first.sim( evc_ExtCue( second ) ); } ), HasSubstr( "has no template" ) );

    class Stamps : public evc_CompactCueRelator
    {
    public:
        using evc_CompactCueRelator::operator=;
        using evc_CompactCueRelator::imageStamp;
        uint32 imageStamp( const uint32* arr1A, int32 arr1SizeA ) const override { return arr1A[arr1SizeA - 1]; }
        int32 query( const void*, const void* ) const override { return 1; }
    } stamps;
    evc_ExtRelator relator;
    EXPECT_EQ( relator.sim( first, second ), sim );
    EXPECT_EQ( relator.imageStamp( first ), 0u );
    EXPECT_EQ( relator.query( nullptr, nullptr ), 0 );
    EXPECT_THAT( raised( [&] { relator.isConsistent( face.data(), nullptr ); } ), HasSubstr( "not supported" ) );
    relator.simRelator = &stamps;
    EXPECT_EQ( relator.sim( first, second ), sim );
    EXPECT_EQ( relator.imageStamp( first ), face.back() );
    EXPECT_EQ( relator.query( nullptr, nullptr ), 1 );
    EXPECT_FALSE( relator.isConsistent( face.data(), nullptr ) );
    for( const auto& compare : { std::function<void()>( [&] { relator.sim( first, evc_IdCue() ); } ),
                                 std::function<void()>( [&] { relator.imageStamp( evc_IdCue() ); } ) } )
        EXPECT_THAT( raised( compare ), HasSubstr( "cueA is 'evc_IdCue' but must be evc_ExtCue" ) );

    // The function of outside code goes first.
    relator.simFunction = []( void* contextA, const void* template1A, const void* template2A )
    { return template1A == *static_cast<const void**>( contextA ) && template1A != template2A ? 0.25f : 0; };
    const void* context = face.data();
    relator.simContext = &context;
    EXPECT_EQ( evc_ExtRelator( relator ).sim( first, second ), 0.25f );
}
