#include "ebs_testing.h"
#include "enn_FastMlpNet.h"
#include "enn_LearnParam.h"
#include "enn_lib.h"
#include "enn_MlpNet.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace ebs_testing;
using testing::HasSubstr;

using enn_FastMlpNetTest = Library<enn_initLib>;

static ebs_FloatArr wave( int32 sizeA )
{
    ebs_FloatArr arr;
    for( int32 i = 0; i < sizeA; ++i )
        arr.append( std::sin( float( i ) ) );
    return arr;
}

static enn_MlpNet netOf( std::initializer_list<int32> outNodesA, int32 inNodesA = 19 )
{
    enn_MlpNet net;
    for( const int32 outNodes : outNodesA )
        net.append( outNodes );
    net.recall( wave( inNodesA ) );
    return net;
}

TEST_F( enn_FastMlpNetTest, AnswersAsTheNetworkThatItWas )
{
    enn_MlpNet net = netOf( { 13, 3 } );
    net.learn( wave( 19 ), wave( 3 ), enn_MlpLearnParam() ); // gives it thresholds

    for( const esm_IOType ioType : { esm_IO_ASCII, esm_IO_BINARY } )
    {
        enn_FastMlpNet fast;
        read( fast, written( net, ioType ) );
        EXPECT_EQ( fast.inNodes(), 19 );
        EXPECT_TRUE( fast.recall( wave( 19 ) ).nearlyEqual( net.recall( wave( 19 ) ) ) );
        EXPECT_EQ( fast.recallActivity( wave( 19 ) ), fast.recall( wave( 19 ) )[0] );
    }
    enn_FastMlpNet fast;
    static_cast<ebs_Object&>( fast ) = net;
    enn_MlpNet back = netOf( { 1, 2, 3 } );
    static_cast<ebs_Object&>( back ) = fast;
    EXPECT_EQ( written( back ), written( net ) );
}

TEST_F( enn_FastMlpNetTest, RefusesOtherNetworks )
{
    enn_FastMlpNet fast;
    EXPECT_THAT( raised( [&] { fast.import( netOf( { 1 } ) ); } ), HasSubstr( "network with 1 layers" ) );
    EXPECT_THAT( raised( [&] { fast.import( netOf( { 1, 2, 3 } ) ); } ), HasSubstr( "network with 3 layers" ) );
    enn_MlpNet prenatal;
    prenatal.append( 2 );
    prenatal.append( 1 );
    EXPECT_THAT( raised( [&] { fast.import( prenatal ); } ), HasSubstr( "before its layers have nodes" ) );
    EXPECT_THAT( raised( [&] { read( fast, written( enn_TrainParam() ) ); } ),
                 HasSubstr( "cannot read object 'enn_TrainParam'" ) );
    EXPECT_THAT( raised(
                     [&]
                     {
                         read( fast, "enn_FastMlpNet 1.01 enn_FastMlpNet version = 1.00 in nodes = 1 hidden nodes = 2 "
                                     "out nodes = 1 weight arr = ebs_FloatArr size = 2 ( 1, 2 )" );
                     } ),
                 HasSubstr( "a weight for each input" ) );
    fast.import( netOf( { 2, 1 } ) );
    EXPECT_THAT( raised( [&] { fast.recall( wave( 18 ) ); } ), HasSubstr( "18 elements for 19 nodes" ) );
    const enn_MlpLearnParam param;
    EXPECT_THAT( raised( [&] { fast.learn( wave( 19 ), 1, param ); } ), HasSubstr( "cannot be trained" ) );
    EXPECT_THAT( raised( [&] { fast.learn( wave( 19 ), wave( 1 ), param ); } ), HasSubstr( "cannot be trained" ) );
    ebs_FloatArrArr batch;
    batch.append( wave( 19 ) );
    EXPECT_THAT( raised( [&] { fast.batchLearn( batch, batch, param ); } ), HasSubstr( "Function is not available" ) );
    fast.free();
    EXPECT_EQ( fast.weightArr().size(), 0 );
}
