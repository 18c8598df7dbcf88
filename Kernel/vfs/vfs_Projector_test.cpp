#include "vfs_Projector.h"

#include "ets_CompactVec.h"
#include "vfs_testing.h"

#include <numeric>

using namespace ebs_testing;
using namespace vfs_testing;
using testing::HasSubstr;

namespace
{

constexpr int32 height = 21, width = 13; // whole blocks of rows and some more

Values directionAt( int32 indexA )
{
    Values values;
    for( int32 i = 0; i < width; ++i )
        values.push_back( std::sin( float( 37 * indexA + 59 * i + 3 * indexA * i ) ) );
    return values;
}

// The sum of the rows, each times its product with the first one and a factor.
Values projected( const std::function<double( int32 )>& factorA )
{
    const Values vec = directionAt( 0 );
    Values sum( width );
    for( int32 i = 0; i < height; ++i )
    {
        const Values direction = directionAt( i );
        const double product = std::inner_product( vec.begin(), vec.end(), direction.begin(), 0.0 ) * factorA( i );
        for( size_t k = 0; k < sum.size(); ++k )
            sum[k] += float( product * direction[k] );
    }
    return sum;
}

// Directions of both kinds; the factor of each is its place.
std::string ldpMap( const char* settingsA )
{
    ebs_ObjectArr directions;
    ebs_FloatArr factors;
    for( int32 i = 0; i < height; ++i )
    {
        const ets_FloatVec direction = vecOf( directionAt( i ) );
        directions.append() =
            i % 3 == 1 ? ebs_ObjectRef( ets_CompactVec( direction, 16 ) ) : ebs_ObjectRef( direction );
        factors.append( float( i ) );
    }
    return "vfs_LdpMap 1.03 vec arr = " + written( directions ) + " diag arr = " + written( factors ) + settingsA;
}

} // namespace

using vfs_ProjectorTest = Library<vfs_initLib>;

TEST_F( vfs_ProjectorTest, AddsUpRowsByTheirProducts )
{
    ets_FloatMat mat( width, height );
    for( int32 i = 0; i < height; ++i )
        mat[i] = vecOf( directionAt( i ) );
    const vfs_Projector projector( mat );
    Values in = directionAt( 0 );
    in.push_back( 99 ); // more than the rows have
    EXPECT_THAT( mapped( written( projector ), in ),
                 testing::Pointwise( testing::FloatNear( 1e-4f ), projected( []( int32 ) { return 1; } ) ) );
    EXPECT_THAT( raised( [&] { mapped( written( projector ), { 1 } ); } ), HasSubstr( "(1) < altE.width() (13)" ) );
    EXPECT_THAT( mapped( "vfs_Projector 1.00 alt = ets_FloatMat ets_FloatVecArr version = 1.00 size = 0 ( )", { 1 } ),
                 isNear( {} ) );
}

TEST_F( vfs_ProjectorTest, WeighsDirections )
{
    const Values vec = directionAt( 0 ), inside = projected( []( int32 ) { return 1; } ),
                 weighted = projected( []( int32 indexA ) { return indexA; } );
    const struct
    {
        const char* settings;
        float vec, inside, weighted, added;
    } rows[] = { { " complementary = false vec = ets_FloatVec size = 0 ( ) bijective = false", 0, 0, 1, 0 },
                 { " complementary = true vec = ets_FloatVec size = 0 ( ) bijective = true", 1, 0, -1, 0 },
                 { " complementary = false vec = ets_FloatVec size = 0 ( ) bijective = true", 1, -1, 1, 0 },
                 { " complementary = false vec = %s bijective = false", 0, 0, 1, 5 } };
    for( const auto& row : rows )
    {
        Values expected;
        for( size_t i = 0; i < vec.size(); ++i )
            expected.push_back( row.vec * vec[i] + row.inside * inside[i] + row.weighted * weighted[i] + row.added );
        const std::string settings = ebs_String( row.settings, text( Values( width, 5 ) ).c_str() ).text();
        EXPECT_THAT( mapped( ldpMap( settings.c_str() ), vec ),
                     testing::Pointwise( testing::FloatNear( 0.02f ), expected ) )
            << row.settings;
    }
}

TEST_F( vfs_ProjectorTest, ReadsOlderDirections )
{
    const std::string arr =
        " vec arr = ets_FloatVecArr ets_FloatVecArr version = 1.00 size = 1 ( " + text( { 1, 0 } ) + " )";
    const std::string settings = " diag arr = ebs_FloatArr size = 0 ( ) complementary = false";
    EXPECT_THAT( mapped( "vfs_LdpMap 1.00" + arr + settings, { 3, 4 } ), isNear( { 3, 0 } ) );
    EXPECT_THAT( mapped( "vfs_LdpMap 1.01" + arr + settings + " vec = " + text( { 1, 1 } ), { 3, 4 } ),
                 isNear( { 4, 1 } ) );
    EXPECT_THAT( raised( [&] { mapped( "vfs_LdpMap 1.00" + arr + settings, { 3 } ); } ),
                 HasSubstr( "inVecA.size() (1) != inDimL (2)" ) );
    EXPECT_THAT( raised(
                     [&]
                     {
                         objectOf( "vfs_LdpMap 1.02 vec arr = ebs_ObjectArr size = 2 " + text( { 1 } ) +
                                   text( { 1, 2 } ) + settings + " vec = " + text( {} ) );
                     } ),
                 HasSubstr( "equally long" ) );
}
