#include "ebs_ObjectArr.h"
#include "ebs_testing.h"
#include "ets_Float2DAlt.h"
#include "ets_FloatMat.h"
#include "ets_lib.h"
#include "ets_VectorMapArr.h"

using ebs_testing::arrOf;
using ebs_testing::raised;

using ets_VectorMapArrTest = ebs_testing::Library<ets_initLibrary>;

TEST_F( ets_VectorMapArrTest, MapsInOrder )
{
    ets_FloatMat mat( 2, 1 );
    mat[0] = arrOf<ets_FloatVec>( { 10, 0 } );
    ebs_ObjectArr maps;
    maps.size( 2 );
    maps.set( 0, ets_Normalizer() );
    maps.set( 1, mat );
    ets_VectorMapArr chain;
    const ets_FloatVec vec = arrOf<ets_FloatVec>( { 3, 4 } );
    EXPECT_TRUE( chain.ets_VectorMap::map( vec ).isEqual( vec ) );
    chain = static_cast<const ebs_Object&>( maps );
    EXPECT_FLOAT_EQ( chain.ets_VectorMap::map( vec )[0], 6 );

    maps.set( 0, ebs_FloatArr() );
    chain = static_cast<const ebs_Object&>( maps );
    EXPECT_NE( raised( [&] { chain.ets_VectorMap::map( vec ); } ).find( "element 0" ), std::string::npos );
}

TEST_F( ets_VectorMapArrTest, MapsPoints )
{
    ebs_ObjectArr maps;
    maps.size( 2 );
    maps.set( 0, ets_Float2DAlt( { 1, 2 }, { 1, 0, 0, 1 } ) );
    maps.set( 1, ets_Float2DMat( 0, 1, 1, 0 ) );
    ets_VectorMap2DArr chain;
    chain = static_cast<const ebs_Object&>( maps );
    EXPECT_TRUE( chain.apply( { 10, 20 } ) == ets_Float2DVec( 22, 11 ) );
}
